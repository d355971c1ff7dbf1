#pragma once
#include "game/battle/states/hero_state_machine.h"
#include "game/battle/world/entity.h"

namespace battle {

// The action state machine of an entity. While it is switched off, its states keep all they know.
class CharacterStateMachineComponent : public IComponent {
public:
    explicit CharacterStateMachineComponent(Ref<battle::HeroStateMachine> machine)
        : HeroStateMachine(std::move(machine)) {}

    void Update(float deltaTime) {
        if (enable) HeroStateMachine->Update(deltaTime);
    }
    void SetEnable(bool on) { enable = on; }
    const std::string& GetCurrentStateName() const { return HeroStateMachine->GetCurrentStateName(); }

    const Ref<battle::HeroStateMachine> HeroStateMachine;
    bool enable = true;
};

}
