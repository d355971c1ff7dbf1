#pragma once
#include "engine/core/math.h"
#include "game/battle/skills/core/skill_terms.h"
#include "game/battle/skills/data/authored_terms.h"
#include "game/battle/terms/damage_terms.h"
#include "game/battle/terms/modifier_infos.h"

// Buffs as they are authored: for Buff frames, and for what a hit leaves on its target.
namespace battle {

// Whom a buff reaches. The class must be the one that `targetMode` names.
struct BuffTargetModeInfoConfig : Object {
    RECORD(BuffTargetModeInfoConfig)
    FIELD(std::string, targetMode, NameOf<BuffTargetMode>{});
    BuffTargetMode ShowTargetMode() const { return ToEnum<BuffTargetMode>(targetMode); }
};
struct SelfBuffTargetModeInfoConfig : BuffTargetModeInfoConfig {
    RECORD(SelfBuffTargetModeInfoConfig, BuffTargetModeInfoConfig)
    static constexpr BuffTargetMode kind = BuffTargetMode::Self;
    SelfBuffTargetModeInfoConfig() { targetMode = "Self"; }
};
struct AoeBuffTargetModeInfoConfig : BuffTargetModeInfoConfig {
    RECORD(AoeBuffTargetModeInfoConfig, BuffTargetModeInfoConfig)
    static constexpr BuffTargetMode kind = BuffTargetMode::Aoe;
    FIELD(Vector2, relativePositionToCaster);
    FIELD(float, radius) = 0;
};
struct AllyBuffTargetModeInfoConfig : BuffTargetModeInfoConfig {
    RECORD(AllyBuffTargetModeInfoConfig, BuffTargetModeInfoConfig)
    static constexpr BuffTargetMode kind = BuffTargetMode::Ally;
    FIELD(Vector2, relativePositionToCaster);
    FIELD(float, radius) = 0;
};
struct AllyBoxBuffTargetModeInfoConfig : BuffTargetModeInfoConfig {
    RECORD(AllyBoxBuffTargetModeInfoConfig, BuffTargetModeInfoConfig)
    static constexpr BuffTargetMode kind = BuffTargetMode::AllyBox;
    FIELD(Vector2, relativePositionToCaster);
    FIELD(Vector2, size);
};
struct EnemyBuffTargetModeInfoConfig : BuffTargetModeInfoConfig {
    RECORD(EnemyBuffTargetModeInfoConfig, BuffTargetModeInfoConfig)
    static constexpr BuffTargetMode kind = BuffTargetMode::Enemy;
    FIELD(Vector2, relativePositionToCaster);
    FIELD(float, radius) = 0;
};
struct EnemyBoxBuffTargetModeInfoConfig : BuffTargetModeInfoConfig {
    RECORD(EnemyBoxBuffTargetModeInfoConfig, BuffTargetModeInfoConfig)
    static constexpr BuffTargetMode kind = BuffTargetMode::EnemyBox;
    FIELD(Vector2, relativePositionToCaster);
    FIELD(Vector2, size);
};

template <class Mode>
Ref<Mode> MakeTargetModeConfig() {
    auto mode = Make<Mode>();
    mode->targetMode = ToText(Mode::kind);
    return mode;
}

// What all kinds share. The class must be the one that `type` names.
struct BuffConfig : Object {
    RECORD(BuffConfig)
    FIELD(std::string, type, NameOf<BuffType>{});
    FIELD(Ref<BuffTargetModeInfoConfig>, buffTargetModeInfo);
    FIELD(float, duration) = 0;
    FIELD(float, successRate) = 1;
    FIELD(bool, isLifeCycleDependOnParentSkill) = false;  // ends with the skill that cast it

    BuffType ShowBuffType() const { return ToEnum<BuffType>(type); }
    template <class Kind>
    const Kind& As() const {
        auto* own = dynamic_cast<const Kind*>(this);
        if (!own) Raise(ErrorKind::InvalidCast, TypeName(typeid(*this)) + " is no " + Kind::recordName);
        return *own;
    }
};

template <class Kind>
Ref<Kind> MakeBuffConfig(Ref<BuffTargetModeInfoConfig> targetMode, float duration, float successRate) {
    auto buff = Make<Kind>();
    buff->type = ToText(Kind::kind);
    buff->buffTargetModeInfo = std::move(targetMode);
    buff->duration = duration;
    buff->successRate = successRate;
    return buff;
}

// The outermost value of a text bears no type hint, so a buff is stored inside this.
struct BuffConfigJsonWrapper {
    RECORD(BuffConfigJsonWrapper)
    FIELD(Ref<BuffConfig>, buffConfig);
};

struct ImmuneBuffConfig : BuffConfig {
    RECORD(ImmuneBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Immune;
    FIELD(bool, physical) = false;
    FIELD(bool, magical) = false;
    FIELD(bool, pure) = false;
    FIELD(bool, playLoopVfx) = false;
    FIELD(bool, playFlashVfx) = false;
};
struct MovementSpeedBuffConfig : BuffConfig {
    RECORD(MovementSpeedBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::MovementSpeed;
    FIELD(float, bonus) = 0;
    FIELD(bool, playVfx) = true;
};
struct AttackBuffConfig : BuffConfig {
    RECORD(AttackBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Attack;
    FIELD(float, bonus) = 0;
};
struct DefBuffConfig : BuffConfig {
    RECORD(DefBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Def;
    FIELD(float, bonus) = 0;
};
struct BurnBuffConfig : BuffConfig {
    RECORD(BurnBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Burn;
    FIELD(float, interval) = 0;
    FIELD(float, damageScale) = 0;
    FIELD(bool, playVfx) = true;
};
struct HpBuffConfig : BuffConfig {
    RECORD(HpBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Hp;
    FIELD(float, interval) = 0;
    FIELD(float, percent) = 0;
};
struct ReduceDamageByDistanceBuffConfig : BuffConfig {
    RECORD(ReduceDamageByDistanceBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::ReduceDamageByDistance;
    FIELD(float, distance) = 0;
    FIELD(float, from) = 0;
    FIELD(float, to) = 0;
};
struct ReduceDamagePercentageBuffConfig : BuffConfig {
    RECORD(ReduceDamagePercentageBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::ReduceDamagePercentage;
    FIELD(float, reduction) = 0;
};
struct CritDamageBuffConfig : BuffConfig {
    RECORD(CritDamageBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::CritDamageOverride;
    FIELD(float, damageMultiplier) = 0;
};
struct AttackOverrideBuffConfig : BuffConfig {
    RECORD(AttackOverrideBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::AttackOverride;
    FIELD(float, bonus) = 0;
};
struct CritRateOverrideBuffConfig : BuffConfig {
    RECORD(CritRateOverrideBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::CritRateOverride;
    FIELD(float, rate) = 0;
};
struct MaxHpOverrideBuffConfig : BuffConfig {
    RECORD(MaxHpOverrideBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::MaxHpOverride;
    FIELD(float, percentage) = 0;
};
struct DefOverrideBuffConfig : BuffConfig {
    RECORD(DefOverrideBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::DefOverride;
    FIELD(float, percentage) = 0;
};
struct MagicResistOverrideBuffConfig : BuffConfig {
    RECORD(MagicResistOverrideBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::MagicResistOverride;
    FIELD(float, percentage) = 0;
};
struct CursedBuffConfig : BuffConfig {
    RECORD(CursedBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Cursed;
    FIELD(float, attackBonus) = 0;
    FIELD(float, movementSpeedBonus) = 0;
};
struct FreezeBuffConfig : BuffConfig {
    RECORD(FreezeBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Freeze;
    FIELD(bool, playMaterialVfx) = true;
    FIELD(bool, playLockVfx) = false;
    FIELD(float, respite) = 0;  // seconds after the thaw in which nothing holds him
};
struct ScreamBuffConfig : BuffConfig {
    RECORD(ScreamBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Scream;
    FIELD(float, attackBonus) = 0;
    FIELD(float, movementSpeedBonus) = 0;
    FIELD(float, damageMultiplier) = 0;
};
struct VanishBuffConfig : BuffConfig {
    RECORD(VanishBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Vanish;
};
struct DamageBlockBuffConfig : BuffConfig {
    RECORD(DamageBlockBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::DamageBlock;
    FIELD(int, blockCount) = 0;
    FIELD(float, percentage) = 0;
};
struct KnockbackWeightBuffConfig : BuffConfig {
    RECORD(KnockbackWeightBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::KnockbackWeight;
    FIELD(float, weight) = 0;
};
struct KnockdownWeightBuffConfig : BuffConfig {
    RECORD(KnockdownWeightBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::KnockdownWeight;
    FIELD(float, weight) = 0;
};
struct ColdBurnBuffConfig : BuffConfig {
    RECORD(ColdBurnBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::ColdBurn;
    FIELD(float, movementSpeedBonus) = 0;
    FIELD(float, burnInterval) = 0;
    FIELD(float, burnDamageScale) = 0;
    FIELD(bool, playVfx) = true;
};
struct ShockBuffConfig : BuffConfig {
    RECORD(ShockBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Shock;
    FIELD(float, movementSpeedBonus) = 0;
    FIELD(float, additionalDamageAmplifier) = 0;
};
struct SkillCritRateBuffConfig : BuffConfig {
    RECORD(SkillCritRateBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::SkillCritRate;
    FIELD(float, rate) = 0;
};
struct HolyBuffConfig : BuffConfig {
    RECORD(HolyBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Holy;
    FIELD(float, damageReduction) = 0;
    FIELD(float, attackBonus) = 0;
    FIELD(float, instantHp) = 0;
    FIELD(float, luckyAttackBonus) = 0;  // beside attackBonus, if he is lucky
    FIELD(float, luck) = 0;              // how likely that is, from 0 to 1
};
struct WarcryBuffConfig : BuffConfig {
    RECORD(WarcryBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Warcry;
    FIELD(float, defBonus) = 0;
    FIELD(float, attackBonus) = 0;
};
struct BlessBuffConfig : BuffConfig {
    RECORD(BlessBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Bless;
    FIELD(float, defBonus) = 0;
    FIELD(float, attackBonus) = 0;
    FIELD(float, instantHp) = 0;
};
struct WildHowlBuffConfig : BuffConfig {
    RECORD(WildHowlBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::WildHowl;
    FIELD(float, attackBonus) = 0;
};
struct BleedBuffConfig : BuffConfig {
    RECORD(BleedBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Bleed;
    FIELD(float, interval) = 0;
    FIELD(float, damageScale) = 0;
    FIELD(std::string, damageType, NameOf<DamageType>{});
};
struct DisableJumpBuffConfig : BuffConfig {
    RECORD(DisableJumpBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::DisableJump;
};
struct DarkArcaneBuffConfig : BuffConfig {
    RECORD(DarkArcaneBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::DarkArcane;
    FIELD(float, skillDurationExtensionPerKill) = 0;
};
struct CcImmuneBuffConfig : BuffConfig {
    RECORD(CcImmuneBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::CcImmune;
    FIELD(bool, isPurification) = false;
    FIELD(bool, enableVfx) = false;
};
struct DamageImmuneBuffConfig : BuffConfig {
    RECORD(DamageImmuneBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::DamageImmune;
};
struct SkillDamageBuffConfig : BuffConfig {
    RECORD(SkillDamageBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::SkillDamage;
    FIELD(float, bonus) = 0;
};
struct MagicDamageBlockBuffConfig : BuffConfig {
    RECORD(MagicDamageBlockBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::MagicDamageBlock;
    FIELD(float, bonus) = 0;
};
struct BloodBoundBuffConfig : BuffConfig {
    RECORD(BloodBoundBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::BloodBond;
    FIELD(float, damageScale) = 0;
    FIELD(float, interval) = 0;
    FIELD(std::string, jointNames);
};
struct InstantHpBuffConfig : BuffConfig {
    RECORD(InstantHpBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::InstantHp;
    FIELD(float, point) = 0;
    FIELD(float, percent) = 0;
    FIELD(bool, isShowDamage) = false;
    FIELD(bool, playVfx) = false;
};
struct DodgeBuffConfig : BuffConfig {
    RECORD(DodgeBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Dodge;
    FIELD(float, bonus) = 0;
    FIELD(float, rawBonus) = 0;
};
struct DamageReductionBuffConfig : BuffConfig {
    RECORD(DamageReductionBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::DamageReduction;
    FIELD(float, bonus) = 0;
    FIELD(float, rawBonus) = 0;
    FIELD(bool, playVfx) = false;
};
struct CooldownBuffConfig : BuffConfig {
    RECORD(CooldownBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Cooldown;
    FIELD(float, bonus) = 0;
    FIELD(float, rawBonus) = 0;
    FIELD(bool, playVfx) = false;
    FIELD(CooldownMode, mode) = CooldownMode::Percentage;
};
struct HardCcImmuneBuffConfig : BuffConfig {
    RECORD(HardCcImmuneBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::HardCcImmune;
};
struct PoisonBuffConfig : BuffConfig {
    RECORD(PoisonBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Poison;
    FIELD(float, movementSpeedBonus) = 0;
    FIELD(float, damageInterval) = 0;
    FIELD(float, damageScale) = 0;
    FIELD(bool, playVfx) = true;
    FIELD(std::string, fxPath);
    FIELD(DamageType, damageType) = DamageType::Magical;
};
struct SilentBuffConfig : BuffConfig {
    RECORD(SilentBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Silent;
    FIELD(bool, playVfx) = false;
};
struct FrostBuffConfig : BuffConfig {
    RECORD(FrostBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Frost;
    FIELD(float, freezeDuration) = 0;
    FIELD(float, movementSpeedBonus) = 0;
    FIELD(int, freezeStack) = 0;
};
struct DevourBuffConfig : BuffConfig {
    RECORD(DevourBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Devour;
    FIELD(Vector2, runValue);
    FIELD(Vector2, dashValue);
    FIELD(Vector2, jumpValue);
    FIELD(DevourDirectionMode, directionMode) = DevourDirectionMode::Global;
};
struct BubbleBuffConfig : BuffConfig {
    RECORD(BubbleBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::Bubble;
    FIELD(float, damageInterval) = 0;
    FIELD(float, damageScale) = 0;
    FIELD(bool, playVfx) = true;
    FIELD(std::string, fxPath);
    FIELD(DamageType, damageType) = DamageType::Physical;
    FIELD(Vector2, floatSpeed);
    FIELD(BubbleDirectionMode, directionMode) = BubbleDirectionMode::Default;
};
struct WarcryFxBuffConfig : BuffConfig {
    RECORD(WarcryFxBuffConfig, BuffConfig)
    static constexpr BuffType kind = BuffType::WarcryFx;
    FIELD(float, defBonus) = 0;
    FIELD(float, attackBonus) = 0;
    FIELD(std::string, startupFx);
    FIELD(std::string, prefabFx);
    FIELD(Vector3, offset);
    FIELD(Vector3, scale);
};

}
