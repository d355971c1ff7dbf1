#pragma once
#include "game/battle/terms/action_type.h"
#include <array>

namespace battle {
using namespace engine;

class Entity;

// Which action each of the hero's buttons sends. A skill may change that while it lasts, but only for the hero.
class InputMappingDataManager : public RegionObject {
public:
    void SetMain(const Ref<Entity>& entity) { main = entity; }

    ActionType GetInputAttack() const { return inputAttack; }
    ActionType GetInputDash() const { return inputDash; }
    ActionType GetInputSkill(int inputIndex) const;  // four skills, then two ancients

    void SetInputAttack(const Ref<Entity>& entity, ActionType action);
    void SetInputDash(const Ref<Entity>& entity, ActionType action);
    void SetInputSkill(const Ref<Entity>& entity, int inputIndex, ActionType action);

private:
    bool IsMain(const Ref<Entity>& entity) const;
    bool IsButton(int inputIndex) const { return inputIndex >= 0 && inputIndex < int(inputCastSkill.size()); }

    ActionType inputAttack = ActionType::ATTACK, inputDash = ActionType::DASH;
    std::array<ActionType, 6> inputCastSkill{ActionType::CAST_SKILL1,          ActionType::CAST_SKILL2,
                                             ActionType::CAST_SKILL3,          ActionType::CAST_SKILL4,
                                             ActionType::CAST_SKILL_ANCIENT_1, ActionType::CAST_SKILL_ANCIENT_2};
    Ref<Entity> main;
};

}
