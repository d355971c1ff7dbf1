#include "game/battle/skills/fighter/skill_triggers.h"
#include "game/battle/skills/core/event_frame.h"

namespace battle {

using authored::TriggerType;

static bool ComesFromProjectiles(TriggerType type) {
    return type == TriggerType::OnHitTarget || type == TriggerType::OnHitObstacle ||
           type == TriggerType::OnProjectileFinish;
}

SkillTriggerController::SkillTriggerController(const SkillData& skillData, Callback<Batch> callback)
    : skillConfig(skillData.skillConfig), callback(std::move(callback)) {}

void SkillTriggerController::OnAddEventFrame(const Ref<EventFrame>& eventFrame) {
    for (auto& modifier : GetAllModifierOfHitbox(eventFrame))
        if (ComesFromProjectiles(modifier->triggerType)) waiting.push_back({eventFrame, modifier});
}

void SkillTriggerController::OnTrigger(TriggerType triggerType, const Ref<EventFrame>& eventFrame,
                                       const Ref<Projectile>& sourceProjectile, const Types& filteredModifierTypes,
                                       const Types& ignoredModifierTypes) const {
    bool anyWaits = false;
    Batch batch;
    for (auto& [frame, modifier] : waiting) {
        if (frame != eventFrame || modifier->triggerType != triggerType) continue;
        anyWaits = true;
        if (ignoredModifierTypes && std::ranges::count(*ignoredModifierTypes, modifier->modifierType)) continue;
        if (filteredModifierTypes && !std::ranges::count(*filteredModifierTypes, modifier->modifierType)) continue;
        batch.push_back({triggerType, modifier, sourceProjectile});
    }
    if (anyWaits) callback(std::move(batch));
}

std::vector<Ref<ModifierConfig>> SkillTriggerController::GetAllModifierOfHitbox(const Ref<EventFrame>& frame) const {
    auto all = skillConfig->modifierConfigs;
    if (frame->damage) std::ranges::copy(frame->damage->hitboxModifiers.modifierConfigs, std::back_inserter(all));
    return all;
}

}
