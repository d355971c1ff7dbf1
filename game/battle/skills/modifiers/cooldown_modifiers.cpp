/*
 * Changes how long a fighter waits for his skills, in two ways. One shifts what remains of the
 * running waits a single time on attach and has nothing to undo. The other scales the cooldown
 * lengths on attach and reverts them in End, by the inverse factor or from lengths it saved
 * beforehand.
 */
#include "game/battle/skills/modifiers/cooldown_modifiers.h"
#include "game/battle/skills/core/casting.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/config/hero_config.h"

namespace battle {

namespace {

bool Shortens(const CooldownModifier::Info& info) {
    return (info.mode == CooldownMode::Percentage && info.bonus <= 0) ||
           (info.mode == CooldownMode::RawValue && info.rawBonus <= 0);
}

bool IsActiveOrAncient(const std::string& skillId) {
    items::SkillConfigId id(skillId);
    return id.IsAncient() || config::GetConfig<config::HeroConfig>()->GetCharacterActiveSkillStat(id);
}

}

CooldownModifier::CooldownModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::Cooldown, 0, Shortens(info)}, target), info(info) {}

void CooldownModifier::OnAttach(const Ref<Character>& character) {
    if (!target->HasComponent<SkillComponent>()) return;
    for (const auto& [skillId, requirement] : character->GetSkillCastingRequirements()) {
        // The skill that the buff names as its source keeps its own wait unchanged.
        if (skillId.empty() || skillId == info.source || !IsActiveOrAncient(skillId)) continue;
        bool raw = info.mode == CooldownMode::RawValue;
        // A percentage is taken of what remains, not of the full length: with 8 seconds left and a
        // bonus of -0.25 the adjustment is -2.
        requirement->AdjustRemainingOfTimeCooldownByRawValue(raw ? info.rawBonus
                                                                 : requirement->GetRemaining() * info.bonus);
    }
}

ActiveSkillCooldownModifier::ActiveSkillCooldownModifier(const Info& info)
    : TimedModifier({ModifierType::ActiveSkillCooldown, info.duration, true}), info(info) {}

void ActiveSkillCooldownModifier::OnAttach(const Ref<Character>& character) {
    // Must run before the adjustment below, since afterwards the old lengths could no longer be
    // read from the timers. Cooldowns that aren't timers are left out.
    if (info.ratio <= 0)
        for (const auto& [skillId, requirement] : character->GetSkillCastingRequirements())
            if (auto timer = Cast<TimeCooldown>(requirement->GetCooldown()))
                savedDurations.emplace_back(timer, timer->Duration());
    character->AdjustCooldownDurationOfActiveSkills(info.ratio);
}

void ActiveSkillCooldownModifier::End(const Ref<Character>& character) {
    // A ratio of 0.5 is undone by a factor of 2. In that case nothing was saved and the loop below
    // does nothing.
    if (info.ratio > 0) character->AdjustCooldownDurationOfActiveSkills(1 / info.ratio);
    for (const auto& [timer, duration] : savedDurations) timer->SetDuration(duration);
}

}
