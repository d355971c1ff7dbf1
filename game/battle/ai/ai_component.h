#pragma once
#include "game/battle/ai/ai_config.h"
#include "game/battle/world/entity.h"

namespace battle {

// The mind of a fighter whom the player doesn't steer.
// TODO(fight): actions, targets and the decision loop
class NewMonsterAIComponent : public IComponent {
public:
    NewMonsterAIComponent(Ref<Entity> self, const std::vector<Ref<ActionConfig>>& /*actionConfigs*/,
                          Ref<NewAIDelayEnableConfig> /*delayConfig*/, Ref<NewAIAdvanceConfig> /*advanceConfig*/,
                          std::string mobType, std::vector<int> skillEquipped = {})
        : self(std::move(self)), mobType(std::move(mobType)), skillEquipped(std::move(skillEquipped)) {}

    void SetEnable(bool on) { enable = on; }
    bool Enable() const { return enable; }

    Ref<Entity> self;
    std::string mobType;
    std::vector<int> skillEquipped;

private:
    bool enable = true;
};

// TODO(fight): the buffs that a mind gives its fighter
class AIBuffComponent : public IComponent {};

}
