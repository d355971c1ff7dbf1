#include "game/battle/skills/modifiers/stats_adjustment.h"
#include "game/config/hero_config.h"
#include "game/config/skill_values.h"
#include "game/config/stat_builders.h"
#include "game/records/items/hero_skills.h"

namespace battle {

float ModifierStatsAdjustment::AdjustCritRateOverride(float origin) const {
    std::optional<float> passive = PassiveValue(Passive::CritRate);
    return passive ? *passive : Tactic(ModifierStats::CritRate, origin);
}

HeroModifierStatsAdjustment::HeroModifierStatsAdjustment(const items::SkillConfigId& skillConfigId,
                                                         const Ref<config::HeroConfig>& heroConfig,
                                                         const Ref<items::SkillEquippedData>& characterSkillData,
                                                         const Ref<config::HeroData>& heroData)
    : skillConfigId(skillConfigId),
      heroConfig(heroConfig),
      characterSkillData(characterSkillData),
      heroData(heroData) {}

ModifierStats HeroModifierStatsAdjustment::ShowModifierStatsOfSkillTactic(const items::SkillConfigId& sci) const {
    auto stats = heroConfig->GetCharacterActiveSkillStat(sci);
    if (!stats) return ModifierStats::Undefined;
    for (const auto& [name, value] : NamesOf(ModifierStats{}).Members())
        if (name == stats->tacticRuneStatsType) return ModifierStats(value);
    LogError("Skill {} is misconfigured with tactic rune stat type of '{}'", sci.ParseConfigId(),
             stats->tacticRuneStatsType);
    return ModifierStats::Undefined;
}

float HeroModifierStatsAdjustment::Tactic(ModifierStats stat, float origin) const {
    int skillId = skillConfigId.skillId;
    if (ShowModifierStatsOfSkillTactic(skillConfigId) != stat) return origin;
    if (characterSkillData->GetRuneLevel(skillId, items::SkillRuneType::Tactic) < 1) return origin;
    auto strengthened = float(config::SkillRuneValue(skillId, heroConfig, characterSkillData, heroData).Tactic());
    return std::max(origin, strengthened);  // one rune serves all lines of a skill, also those that need none
}

std::optional<float> HeroModifierStatsAdjustment::PassiveValue(Passive kind) const {
    if (IdOf(kind) != skillConfigId) return {};
    return config::PassiveSkillValue(skillConfigId, heroConfig, characterSkillData);
}

std::optional<float> HeroModifierStatsAdjustment::DashValue() const {
    std::string dash = heroConfig->Dash(skillConfigId.characterGroupId, skillConfigId.characterSubId);
    if (dash != skillConfigId.ParseConfigId()) return {};
    return config::SignatureSkillValue(skillConfigId, heroConfig, characterSkillData);
}

items::SkillConfigId HeroModifierStatsAdjustment::IdOf(Passive kind) const {
    int group = skillConfigId.characterGroupId;
    int sub = skillConfigId.characterSubId;
    switch (kind) {
        case Passive::Attack: return heroConfig->SkillIdOfAttackIncreasePassiveSkill(group, sub);
        case Passive::CritRate: return heroConfig->SkillIdOfCritRatePassiveSkill(group, sub);
        case Passive::CritDamage: return heroConfig->SkillIdOfCritDamagePassiveSkill(group, sub);
        case Passive::MaxHp: return heroConfig->SkillIdOfMaxHpPassiveSkill(group, sub);
        case Passive::Def: return heroConfig->SkillIdOfDefPassiveSkill(group, sub);
        case Passive::MagicResist: return heroConfig->SkillIdOfMagicResistPassiveSkill(group, sub);
    }
    return {};
}

}
