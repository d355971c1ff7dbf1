#pragma once
#include "game/records/items/skill_config_id.h"

namespace config {
class HeroConfig;
class HeroData;
}
namespace items {
class SkillEquippedData;
}

namespace battle {
using namespace engine;

// What the tactic rune of a skill can improve.
ENUM(ModifierStats, Undefined = 0, BurnSuccessRate, KnockbackSuccessRate, DefSuccessRate, AttackBonusSuccessRate,
     IgnoreDefRate, CritRate, MoveSuccessRate, CursedSuccessRate, ColdBurnSuccessRate, ShockSuccessRate, SkillCritRate,
     DarkArcaneDuration)

// A skill's authored values pass through here on their way to its modifiers. Each comes back as it is, or replaced by
// what the hero has learned: from the skill's tactic rune, one of his stat passives or his dash.
class ModifierStatsAdjustment : public RegionObject {
public:
    float AdjustBurnSuccessRate(float origin) const { return Tactic(ModifierStats::BurnSuccessRate, origin); }
    float AdjustKnockbackSuccessRate(float origin) const { return Tactic(ModifierStats::KnockbackSuccessRate, origin); }
    float AdjustDefSuccessRate(float origin) const { return Tactic(ModifierStats::DefSuccessRate, origin); }
    float AdjustAttackBonusSuccessRate(float origin) const {
        return Tactic(ModifierStats::AttackBonusSuccessRate, origin);
    }
    float AdjustIgnoreDefChance(float origin) const { return Tactic(ModifierStats::IgnoreDefRate, origin); }
    float AdjustMoveSuccessRate(float origin) const { return Tactic(ModifierStats::MoveSuccessRate, origin); }
    float AdjustCursedSuccessRate(float origin) const { return Tactic(ModifierStats::CursedSuccessRate, origin); }
    float AdjustColdBurnSuccessRate(float origin) const { return Tactic(ModifierStats::ColdBurnSuccessRate, origin); }
    float AdjustShockSuccessRate(float origin) const { return Tactic(ModifierStats::ShockSuccessRate, origin); }
    float AdjustSkillCritRate(float origin) const { return Tactic(ModifierStats::SkillCritRate, origin); }
    float AdjustDarkArcaneDurationExtension(float origin) const {
        return Tactic(ModifierStats::DarkArcaneDuration, origin);
    }

    float AdjustAttackOverrideBonus(float origin) const { return PassiveValue(Passive::Attack).value_or(origin); }
    float AdjustCritRateOverride(float origin) const;
    float AdjustCritDamageOverrideMultiplier(float origin) const {
        return PassiveValue(Passive::CritDamage).value_or(origin);
    }
    float AdjustMaxHpOverride(float origin) const { return PassiveValue(Passive::MaxHp).value_or(origin); }
    float AdjustDefOverride(float origin) const { return PassiveValue(Passive::Def).value_or(origin); }
    float AdjustMagicResistOverride(float origin) const { return PassiveValue(Passive::MagicResist).value_or(origin); }

    float AdjustReduceDamagePercentageReduction(float origin) const { return DashValue().value_or(origin); }
    virtual bool AutoRecoveryHpAfterAdjust() const { return false; }

protected:
    enum class Passive { Attack, CritRate, CritDamage, MaxHp, Def, MagicResist };
    ModifierStatsAdjustment() = default;
    virtual float Tactic(ModifierStats, float origin) const { return origin; }
    virtual std::optional<float> PassiveValue(Passive) const { return {}; }  // when the skill is that passive
    virtual std::optional<float> DashValue() const { return {}; }            // when the skill is the dash
};

// Leaves the values as authored: for all skills but a hero's.
class ModifierStatsAdjustmentWithOriginValue final : public ModifierStatsAdjustment {};

// Adjusts one skill of one hero. It reads his levels anew each time.
class HeroModifierStatsAdjustment final : public ModifierStatsAdjustment {
public:
    HeroModifierStatsAdjustment(const items::SkillConfigId& skillConfigId, const Ref<config::HeroConfig>& heroConfig,
                                const Ref<items::SkillEquippedData>& characterSkillData,
                                const Ref<config::HeroData>& heroData);
    ModifierStats ShowModifierStatsOfSkillTactic(const items::SkillConfigId& sci) const;
    bool AutoRecoveryHpAfterAdjust() const override { return true; }

private:
    float Tactic(ModifierStats stat, float origin) const override;
    std::optional<float> PassiveValue(Passive kind) const override;
    std::optional<float> DashValue() const override;
    items::SkillConfigId IdOf(Passive kind) const;

    items::SkillConfigId skillConfigId;
    Ref<config::HeroConfig> heroConfig;
    Ref<items::SkillEquippedData> characterSkillData;
    Ref<config::HeroData> heroData;
};

}
