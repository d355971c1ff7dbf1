#pragma once
#include "game/battle/skills/data/skill_data.h"

namespace battle {

class EventFrame;
class Projectile;

struct SkillTriggerData {
    authored::TriggerType triggerType{};
    Ref<ModifierConfig> modifierConfig{};
    Ref<Projectile> sourceProjectile{};

    authored::ModifierType ModifierType() const { return modifierConfig->modifierType; }
};

// Knows for each frame of one cast which modifier entries wait for its projectiles to hit, end or meet an obstacle.
class SkillTriggerController {
public:
    using Batch = std::vector<SkillTriggerData>;
    using Types = std::optional<std::vector<authored::ModifierType>>;

    SkillTriggerController(const SkillData& skillData, Callback<Batch> callback);

    void OnAddEventFrame(const Ref<EventFrame>& eventFrame);
    // Calls back, even with an empty batch, if anything waits for this trigger of this frame.
    void OnTrigger(authored::TriggerType triggerType, const Ref<EventFrame>& eventFrame,
                   const Ref<Projectile>& sourceProjectile, const Types& filteredModifierTypes = {},
                   const Types& ignoredModifierTypes = {}) const;
    // The modifiers of the whole skill, then those of the frame's hit box.
    std::vector<Ref<ModifierConfig>> GetAllModifierOfHitbox(const Ref<EventFrame>& eventFrame) const;

private:
    struct Waiting {
        Ref<EventFrame> eventFrame;
        Ref<ModifierConfig> modifierConfig;
    };
    Ref<SkillConfig> skillConfig;
    Callback<Batch> callback;
    std::vector<Waiting> waiting;
};

}
