#pragma once
#include "game/battle/world/entity_system.h"

namespace battle {

// Advances each fighter's state machine. The error of one is logged and doesn't hold up the others.
class CharacterStateMachineSystem : public EntityProcessingSystemWithTime {
public:
    explicit CharacterStateMachineSystem(bool subscribeSimTime = true);

protected:
    void Process(const Ref<Entity>& entity, float deltaTime) override;
};

}
