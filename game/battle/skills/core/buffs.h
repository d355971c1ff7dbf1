#pragma once
#include "engine/core/math.h"
#include "game/battle/skills/core/skill_terms.h"
#include "game/battle/terms/damage_terms.h"

namespace battle {

// Who receives a buff. The relative position is never mirrored by the caster's facing.
struct BuffTargetModeInfo {
    BuffTargetMode targetMode = BuffTargetMode::Self;
    Vector2 relativePositionToCaster{};
    float radius = 0;
    Vector2 size{};
};

inline BuffTargetModeInfo SelfBuffTargetModeInfo() { return {}; }
// The caster's whole side, himself and the dead included.
inline BuffTargetModeInfo AoeBuffTargetModeInfo(Vector2 at, float radius) { return {BuffTargetMode::Aoe, at, radius}; }
inline BuffTargetModeInfo AllyBuffTargetModeInfo(Vector2 at, float radius) {
    return {BuffTargetMode::Ally, at, radius};
}
inline BuffTargetModeInfo AllyBoxBuffTargetModeInfo(Vector2 at, Vector2 size) {
    return {BuffTargetMode::AllyBox, at, 0, size};
}
inline BuffTargetModeInfo EnemyBuffTargetModeInfo(Vector2 at, float radius) {
    return {BuffTargetMode::Enemy, at, radius};
}
inline BuffTargetModeInfo EnemyBoxBuffTargetModeInfo(Vector2 at, Vector2 size) {
    return {BuffTargetMode::EnemyBox, at, 0, size};
}

// What a Buff frame asks the buff factory to make of each target. What all kinds share comes first, then the kind's own
// values:
//     EventFrame::OfBuff(time, AttackBuff{{SelfBuffTargetModeInfo(), duration, successRate}, bonus});
//     frame->buff->As<AttackBuff>().bonus *= 2;
struct Buff {
    const BuffType type;
    BuffTargetModeInfo buffTargetModeInfo;
    float duration;
    float successRate;
    bool isLifeCycleDependOnParentSkill;  // the modifier goes when the skill ends

    template <class Kind>
    bool Is() const {
        return type == Kind::kind;
    }
    // Raises for another kind.
    template <class Kind>
    Kind& As() {
        return RecordAs<Kind>(*this);
    }
    template <class Kind>
    const Kind& As() const {
        return RecordAs<const Kind>(*this);
    }
};

template <BuffType Type>
struct BuffOf : Buff {
    static constexpr BuffType kind = Type;
    BuffOf(BuffTargetModeInfo targets = {}, float duration = 0, float successRate = 1,
           bool isLifeCycleDependOnParentSkill = false)
        : Buff{Type, targets, duration, successRate, isLifeCycleDependOnParentSkill} {}
};

// ---- Stats

struct MovementSpeedBuff : BuffOf<BuffType::MovementSpeed> {
    float bonus = 0;
    bool playVfx = true;
};
struct AttackBuff : BuffOf<BuffType::Attack> {
    float bonus = 0;
};
struct DefBuff : BuffOf<BuffType::Def> {
    float bonus = 0;
};
struct CritDamageBuff : BuffOf<BuffType::CritDamageOverride> {
    float damageMultiplier = 0;
};
struct AttackOverrideBuff : BuffOf<BuffType::AttackOverride> {
    float bonus = 0;
};
struct CritRateOverrideBuff : BuffOf<BuffType::CritRateOverride> {
    float rate = 0;
};
struct MaxHpOverrideBuff : BuffOf<BuffType::MaxHpOverride> {
    float percentage = 0;
};
struct DefOverrideBuff : BuffOf<BuffType::DefOverride> {
    float percentage = 0;
};
struct MagicResistOverrideBuff : BuffOf<BuffType::MagicResistOverride> {
    float percentage = 0;
};
struct KnockbackWeightBuff : BuffOf<BuffType::KnockbackWeight> {
    float weight = 0;
};
struct KnockdownWeightBuff : BuffOf<BuffType::KnockdownWeight> {
    float weight = 0;
};
struct SkillCritRateBuff : BuffOf<BuffType::SkillCritRate> {
    float rate = 0;
};
struct SkillDamageBuff : BuffOf<BuffType::SkillDamage> {
    float bonus = 0;
};
struct DodgeBuff : BuffOf<BuffType::Dodge> {
    float bonus = 0;
    float rawBonus = 0;
};
struct DamageReductionBuff : BuffOf<BuffType::DamageReduction> {
    float bonus = 0;
    float rawBonus = 0;
};
struct CooldownBuff : BuffOf<BuffType::Cooldown> {
    float bonus = 0;
    float rawBonus = 0;
    bool playVfx = false;
    CooldownMode mode = CooldownMode::Percentage;
    std::string source{};
};

// ---- Healing and blessings

struct HpBuff : BuffOf<BuffType::Hp> {
    float interval = 0;
    float percent = 0;
};
struct InstantHpBuff : BuffOf<BuffType::InstantHp> {
    float point = 0;
    float percent = 0;
    bool isShowDamage = false;
    bool playVfx = false;
};
struct HolyBuff : BuffOf<BuffType::Holy> {
    float damageReduction = 0;
    float attackBonus = 0;
    float instantHp = 0;
    float luckyAttackBonus = 0;
    float luck = 0;
};
struct WarcryBuff : BuffOf<BuffType::Warcry> {
    float defBonus = 0;
    float attackBonus = 0;
};
struct WarcryFxBuff : BuffOf<BuffType::WarcryFx> {
    float defBonus = 0;
    float attackBonus = 0;
    std::string startupFxPath{};
    std::string activeFxPath{};
    Vector3 offset{};
    Vector3 scale{};
};
struct BlessBuff : BuffOf<BuffType::Bless> {
    float defBonus = 0;
    float attackBonus = 0;
    float heal = 0;
};
struct WildHowlBuff : BuffOf<BuffType::WildHowl> {
    float atkBonus = 0;
};
struct DarkArcaneBuff : BuffOf<BuffType::DarkArcane> {
    float skillDurationExtensionPerKill = 0;
};

// ---- Shields and immunities

struct ImmuneBuff : BuffOf<BuffType::Immune> {
    bool physical = false;
    bool magical = false;
    bool pure = false;
    bool playLoopVfx = false;
    bool playFlashVfx = false;
};
struct CcImmuneBuff : BuffOf<BuffType::CcImmune> {
    bool isPurification = false;
    bool enableVfx = false;
};
struct HardCcImmuneBuff : BuffOf<BuffType::HardCcImmune> {};
struct DamageImmuneBuff : BuffOf<BuffType::DamageImmune> {};
struct VanishBuff : BuffOf<BuffType::Vanish> {};
struct DamageBlockBuff : BuffOf<BuffType::DamageBlock> {
    int blockCount = 0;
    float percentage = 0;
};
struct MagicDamageBlockBuff : BuffOf<BuffType::MagicDamageBlock> {
    float bonus = 0;
};
struct ReduceDamageByDistanceBuff : BuffOf<BuffType::ReduceDamageByDistance> {
    float distance = 0;
    float from = 0;
    float to = 0;
};
struct ReduceDamagePercentageBuff : BuffOf<BuffType::ReduceDamagePercentage> {
    float reduction = 0;
};

// ---- Afflictions

struct BurnBuff : BuffOf<BuffType::Burn> {
    float interval = 0;
    float damageScale = 0;
    bool playVfx = false;
};
struct PoisonBuff : BuffOf<BuffType::Poison> {
    float movementSpeedBonus = 0;
    float damageInterval = 0;
    float damageScale = 0;
    bool playVfx = false;
    std::string fxPath{};
    DamageType damageType = DamageType::Physical;
};
struct SilentBuff : BuffOf<BuffType::Silent> {
    bool playVfx = false;
};
struct DisableJumpBuff : BuffOf<BuffType::DisableJump> {};
struct DevourBuff : BuffOf<BuffType::Devour> {
    Vector2 runValue{};
    Vector2 dashValue{};
    Vector2 jumpValue{};
    DevourDirectionMode directionMode = DevourDirectionMode::Global;
};

// ---- Of use only to a skill that handles the frame itself: the buff factory makes nothing of these

struct CursedBuff : BuffOf<BuffType::Cursed> {
    float attackBonus = 0;
    float movementSpeedBonus = 0;
};
struct BleedBuff : BuffOf<BuffType::Bleed> {
    float damageScale = 0;
    DamageType damageType = DamageType::Physical;
    float interval = 0;
};
struct FreezeBuff : BuffOf<BuffType::Freeze> {
    bool playMaterialVfx = false;
    bool playLockVfx = false;
};
struct BloodBondBuff : BuffOf<BuffType::BloodBond> {};

}
