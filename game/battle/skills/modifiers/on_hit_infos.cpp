#include "game/battle/skills/modifiers/on_hit_infos.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/skills/data/buff_configs.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/skills/modifiers/stats_adjustment.h"

namespace battle {

using Kind = authored::ModifierType;

namespace {

template <class Config>
const Config& Sub(const ModifierConfig& config) {
    return config.GetConfigObject()->As<Config>();
}

DefaultKnockBackInfo KnockbackOf(const ModifierConfig& c, const ModifierStatsAdjustment& adjustment) {
    return {adjustment.AdjustKnockbackSuccessRate(c.successRate),
            {c.knockbackDashDistance, c.knockbackDashDuration},
            c.knockbackLevel,
            c.knockbackShouldInterruptTargetSkill,
            c.knockbackTowardProjectile,
            c.useCasterPositionForKnockbackDirection,
            c.alwaysKnockbackAccordingToCasterFacingDirection};
}

DefaultKnockdownInfo KnockdownOf(const ModifierConfig& c) {
    return {c.successRate,
            c.knockdownLevel,
            c.knockdownJumpHeight,
            c.knockdownJumpDurationReachMaxHeight,
            c.knockdownJumpDurationLandGround,
            c.knockdownJumpDistance,
            c.knockdownDuration,
            c.useCasterPositionForKnockdownDirection,
            c.useCasterFacingDirectionForKnockdownDirection,
            c.useProjectileVelocityForKnockdownDirection,
            c.knockdownFloatingDuration,
            c.shouldPerformBouncing};
}

DefaultBloodBondInfo BloodBondOf(const BloodBoundBuffConfig& c, const OnHitSource& source) {
    return {c.successRate,
            c.duration,
            c.damageScale,
            c.interval,
            c.isLifeCycleDependOnParentSkill,
            source.projectilePath(),
            source.casterProjectile(),
            c.jointNames.empty() ? std::vector<std::string>() : Split(c.jointNames, ","),
            source.damageType};
}

void AddControlState(const ModifierConfig& config, const OnHitSource& source, DamageInfo& hit) {
    switch (config.modifierType) {
        case Kind::Knockback: return hit.AddKnockbackInfo(KnockbackOf(config, source.adjustment));
        case Kind::Knockdown: return hit.AddKnockdownInfo(KnockdownOf(config));
        case Kind::Stun:
            return hit.AddStunInfo(
                {config.successRate, config.stunDuration, config.stunPlayVfx, config.stunAnimTransitionTime});
        case Kind::Shackle:
            return hit.AddShackleInfo({config.successRate, config.shackleDuration, config.shacklePlayVfx,
                                       source.shackleVfxPath(), config.respite});
        case Kind::BloodBond: return hit.AddBloodBondInfo(BloodBondOf(Sub<BloodBoundBuffConfig>(config), source));
        case Kind::Freeze: {
            auto& c = Sub<FreezeBuffConfig>(config);
            return hit.AddFreezeInfo({c.duration, c.successRate, c.playMaterialVfx, c.playLockVfx, c.respite});
        }
        case Kind::Bubble: {
            auto& c = Sub<BubbleBuffConfig>(config);
            return hit.AddBubbleInfo({c.successRate, c.duration, c.damageInterval, c.damageScale, c.playVfx, c.fxPath,
                                      c.damageType, c.floatSpeed, c.directionMode});
        }
        default: return;
    }
}

void AddStatChange(const ModifierConfig& config, const ModifierStatsAdjustment& adjustment, DamageInfo& hit) {
    switch (config.modifierType) {
        case Kind::MovementSpeed: {
            auto& c = Sub<MovementSpeedBuffConfig>(config);
            return hit.AddMovementSpeedInfo({adjustment.AdjustMoveSuccessRate(c.successRate), c.duration, c.bonus,
                                             c.playVfx, c.isLifeCycleDependOnParentSkill});
        }
        case Kind::Attack: {
            auto& c = Sub<AttackBuffConfig>(config);
            return hit.AddAttackInfo(
                {.successRate = c.successRate, .duration = c.duration, .bonus = c.bonus, .shouldPlayVfx = true});
        }
        case Kind::Def: {
            auto& c = Sub<DefBuffConfig>(config);
            return hit.AddDefInfo({adjustment.AdjustDefSuccessRate(c.successRate), c.duration, c.bonus});
        }
        case Kind::DamageReduction: {
            auto& c = Sub<DamageReductionBuffConfig>(config);
            return hit.AddDamageReductionInfo({c.successRate, c.duration, c.bonus, c.rawBonus, c.playVfx});
        }
        default: return;
    }
}

void AddOverTime(const ModifierConfig& config, const ModifierStatsAdjustment& adjustment, DamageInfo& hit) {
    switch (config.modifierType) {
        case Kind::Burn: {
            auto& c = Sub<BurnBuffConfig>(config);
            return hit.AddBurnInfo(
                {adjustment.AdjustBurnSuccessRate(c.successRate), c.duration, c.interval, c.damageScale, c.playVfx});
        }
        case Kind::ColdBurn: {
            auto& c = Sub<ColdBurnBuffConfig>(config);
            return hit.AddColdBurnInfo({adjustment.AdjustColdBurnSuccessRate(c.successRate), c.duration,
                                        c.movementSpeedBonus, c.burnInterval, c.burnDamageScale, c.playVfx});
        }
        case Kind::Bleed: {
            auto& c = Sub<BleedBuffConfig>(config);
            return hit.AddBleedInfo(
                {c.successRate, c.duration, c.interval, c.damageScale, ToEnum<DamageType>(c.damageType)});
        }
        case Kind::Poison: {
            auto& c = Sub<PoisonBuffConfig>(config);
            return hit.AddPoisonInfo({c.successRate, c.duration, c.movementSpeedBonus, c.damageInterval, c.damageScale,
                                      c.playVfx, c.fxPath, c.damageType});
        }
        case Kind::HP: {
            auto& c = Sub<HpBuffConfig>(config);
            return hit.AddHpInfo({c.successRate, c.duration, c.interval, c.percent});
        }
        default: return;
    }
}

void AddDebuff(const ModifierConfig& config, const ModifierStatsAdjustment& adjustment, DamageInfo& hit) {
    switch (config.modifierType) {
        case Kind::Cursed: {
            auto& c = Sub<CursedBuffConfig>(config);
            return hit.AddCursedInfo({c.duration, adjustment.AdjustCursedSuccessRate(c.successRate),
                                      c.movementSpeedBonus, c.attackBonus, true});
        }
        case Kind::Scream: {
            auto& c = Sub<ScreamBuffConfig>(config);
            return hit.AddScreamInfo(
                {c.duration, c.successRate, c.movementSpeedBonus, c.attackBonus, c.damageMultiplier});
        }
        case Kind::Shock: {
            auto& c = Sub<ShockBuffConfig>(config);
            return hit.AddShockInfo({adjustment.AdjustShockSuccessRate(c.successRate), c.duration, c.movementSpeedBonus,
                                     c.additionalDamageAmplifier});
        }
        case Kind::Silent: {
            auto& c = Sub<SilentBuffConfig>(config);
            return hit.AddSilentInfo({c.successRate, c.duration, c.playVfx});
        }
        case Kind::Frost: {
            auto& c = Sub<FrostBuffConfig>(config);
            return hit.AddFrostInfo({c.duration, c.freezeDuration, c.successRate, c.movementSpeedBonus, c.freezeStack});
        }
        case Kind::Devour: {
            auto& c = Sub<DevourBuffConfig>(config);
            return hit.AddDevourInfo({c.duration, c.runValue, c.dashValue, c.jumpValue, c.directionMode});
        }
        default: return;
    }
}

}

void AddOnHitInfo(const ModifierConfig& config, const OnHitSource& source, DamageInfo& damageInfo) {
    if (config.triggerType != authored::TriggerType::OnHitTarget) return;
    AddControlState(config, source, damageInfo);
    AddStatChange(config, source.adjustment, damageInfo);
    AddOverTime(config, source.adjustment, damageInfo);
    AddDebuff(config, source.adjustment, damageInfo);
}

}
