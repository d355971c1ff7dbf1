/*
 * Reads a hero's active, signature and passive skills at the levels stored in his loadout. Each
 * lookup fetches the skill's row from the hero table, asks the loadout for the level and lets the
 * row turn it into a value. Results start at 0 outside the guarded call, so a failed lookup leaves
 * them there.
 */
#include "game/config/skill_values.h"
#include "engine/core/guard.h"

namespace config {
namespace {

template <class LookUp>
void LogFailureOf(LookUp lookUp) {
    Guard(LogLevel::Error, lookUp);
}

}

SkillRuneValue::SkillRuneValue(int skillId, const Ref<HeroConfig>& heroConfig,
                               const Ref<items::SkillEquippedData>& loadout, const Ref<AbsHeroData>& heroData) {
    LogFailureOf([&] {
        auto row = heroConfig->GetCharacterActiveSkillStat({heroData->groupId, heroData->subId, skillId});
        auto valueOf = [&](items::SkillRuneType rune) {
            return row->GetValue(rune, loadout->GetRuneLevel(skillId, rune));
        };
        // Assigned one by one: a failure part way keeps the values already set and leaves the rest
        // at 0.
        power = valueOf(items::SkillRuneType::Power);
        arcane = valueOf(items::SkillRuneType::Arcane);
        tactic = valueOf(items::SkillRuneType::Tactic);
    });
}

float SignatureSkillValue(const items::SkillConfigId& id, const Ref<HeroConfig>& heroConfig,
                          const Ref<items::SkillEquippedData>& loadout) {
    double value = 0;
    LogFailureOf([&] {
        value = heroConfig->GetCharacterSignatureSkillStat(id)->GetValue(loadout->GetSignatureSkillLevel(id.skillId));
    });
    return float(value);
}

float PassiveSkillValue(const items::SkillConfigId& id, const Ref<HeroConfig>& heroConfig,
                        const Ref<items::SkillEquippedData>& loadout) {
    double value = 0;
    LogFailureOf([&] {
        value = heroConfig->GetCharacterPassiveSkillStat(id)->GetValue(loadout->GetPassiveSkillLevel(id.skillId));
    });
    return float(value);
}

}
