#include "game/battle/skills/modifiers/on_hit_infos.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/skills/modifiers/modifier_table.h"
#include "game/battle/skills/modifiers/stats_adjustment.h"

namespace battle {

using Kind = authored::ModifierType;

namespace {

DefaultKnockBackInfo KnockbackOf(const ModifierConfig& c, const ModifierStatsAdjustment& adjustment) {
    return {
        .successRate = adjustment.AdjustKnockbackSuccessRate(c.successRate),
        .dashInfo = {c.knockbackDashDistance, c.knockbackDashDuration},
        .knockbackLevel = c.knockbackLevel,
        .shouldInterruptTargetSkill = c.knockbackShouldInterruptTargetSkill,
        .shouldKnockbackTowardProjectile = c.knockbackTowardProjectile,
        .shouldUseCasterPositionForKnockbackDirection = c.useCasterPositionForKnockbackDirection,
        .alwaysKnockbackAccordingToCasterFacingDirection = c.alwaysKnockbackAccordingToCasterFacingDirection,
    };
}

DefaultKnockdownInfo KnockdownOf(const ModifierConfig& c) {
    return {
        .successRate = c.successRate,
        .level = c.knockdownLevel,
        .height = c.knockdownJumpHeight,
        .durationReachMaxHeight = c.knockdownJumpDurationReachMaxHeight,
        .durationLandGround = c.knockdownJumpDurationLandGround,
        .distance = c.knockdownJumpDistance,
        .duration = c.knockdownDuration,
        .shouldUseCasterPositionForKnockdownDirection = c.useCasterPositionForKnockdownDirection,
        .shouldUseCasterFacingDirectionForKnockdownDirection = c.useCasterFacingDirectionForKnockdownDirection,
        .shouldUserProjectileVelocityForKnockdownDirection = c.useProjectileVelocityForKnockdownDirection,
        .floatingDuration = c.knockdownFloatingDuration,
        .shouldPerformBouncing = c.shouldPerformBouncing,
    };
}

DefaultStunInfo StunOf(const ModifierConfig& c) {
    return {
        .successRate = c.successRate,
        .duration = c.stunDuration,
        .playVfx = c.stunPlayVfx,
        .animTransitionTime = c.stunAnimTransitionTime,
    };
}

DefaultShackleInfo ShackleOf(const ModifierConfig& c, const OnHitSource& source) {
    return {
        .successRate = c.successRate,
        .duration = c.shackleDuration,
        .playVfx = c.shacklePlayVfx,
        .vfxPath = source.shackleVfxPath(),
        .respite = c.respite,
    };
}

void AddBuff(const ModifierRow& row, const Buff& authored, const OnHitSource& source, DamageInfo& hit) {
    Buff& buff = row.addToHit(hit, authored);
    if (row.chanceOnHit) buff.successRate = (source.adjustment.*row.chanceOnHit)(buff.successRate);
    if (!buff.Is<BloodBoundBuff>()) return;
    auto& bond = buff.As<BloodBoundBuff>();
    bond.damageType = source.damageType;
    bond.path = source.projectilePath();
    bond.casterProjectile = source.casterProjectile();
}

}

void AddOnHitInfo(const ModifierConfig& config, const OnHitSource& source, DamageInfo& damageInfo) {
    if (config.triggerType != authored::TriggerType::OnHitTarget) return;
    switch (config.modifierType) {
        case Kind::Knockback: damageInfo.Add(KnockbackOf(config, source.adjustment)); return;
        case Kind::Knockdown: damageInfo.Add(KnockdownOf(config)); return;
        case Kind::Stun: damageInfo.Add(StunOf(config)); return;
        case Kind::Shackle: damageInfo.Add(ShackleOf(config, source)); return;
        default: break;
    }
    auto row = std::ranges::find(ModifierRow::All(), config.modifierType, &ModifierRow::onHit);
    if (row != ModifierRow::All().end()) AddBuff(*row, *config.GetConfigObject(), source, damageInfo);
}

}
