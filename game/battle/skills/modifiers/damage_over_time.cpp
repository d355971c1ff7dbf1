/*
 * Deals repeated damage to a target while a timed modifier lasts. The base class fixes the damage
 * of a hit on construction and counts the time between hits in Update; the derived classes supply
 * duration, interval, scale and damage type, and add their effects and slowdowns on attach.
 */
#include "game/battle/skills/modifiers/damage_over_time.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/terms/damage_terms.h"
#include "game/battle/terms/effect_path_index.h"

namespace battle {

using Fx = EffectPathIndex;

// The caster must have an attack component here, as it is read without a check. With an attack of
// 80 and a scale of 0.5 each hit is worth 40, whatever happens to the attack later.
DamageOverTime::DamageOverTime(Terms terms, Tick tick, const Ref<Entity>& caster, const Ref<Entity>& target)
    : TimedModifier(terms, target),
      tick(tick),
      caster(caster),
      damage(caster->GetComponent<AttackComponent>()->CurAttackDamage() * tick.damageScale) {}

void DamageOverTime::Update(float dt) {
    TimedModifier::Update(dt);
    elapsedSinceLastTick += dt;
    if (elapsedSinceLastTick < tick.interval) return;
    Hurt(caster, tick.damageType, damage, false);
    // Subtracting keeps the surplus, so the rhythm doesn't drift with the step length. At an
    // interval of 1 and steps of 0.3 the first hit falls at 1.2 and leaves 0.2; the next comes
    // three steps later, not four.
    elapsedSinceLastTick -= tick.interval;
}

BurnModifier::BurnModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target)
    : DamageOverTime({ModifierType::Burn, info.duration}, {info.interval, info.damageScale, DamageType::Magical},
                     caster, target),
      info(info) {}

void BurnModifier::OnAttach(const Ref<Character>&) {
    if (info.playVfx) ShowLoop(Fx::BurnLoop, BodyPlace::Spine);
}

BleedModifier::BleedModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target)
    : DamageOverTime({ModifierType::Bleed, info.duration}, {info.interval, info.damageScale, info.damageType}, caster,
                     target),
      info(info) {}

void BleedModifier::OnAttach(const Ref<Character>&) {
    ShowTimed({Fx::BleedStartup, Fx::BleedActive, Fx::BleedRecovery});
}

ColdBurnModifier::ColdBurnModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target)
    : DamageOverTime({ModifierType::ColdBurn, info.duration},
                     {info.burnInterval, info.burnDamageScale, DamageType::Magical}, caster, target),
      info(info) {}

void ColdBurnModifier::OnAttach(const Ref<Character>& character) {
    // Comes before the test of playVfx, so that he is slowed even when no effect is shown.
    LendRunSpeed(character, info.movementSpeedBonus);
    if (info.playVfx) ShowLoop(Fx::ColdBurn, BodyPlace::Spine);
}

PoisonModifier::PoisonModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target)
    : DamageOverTime({ModifierType::Poison, info.duration}, {info.damageInterval, info.damageScale, info.damageType},
                     caster, target),
      info(info) {}

void PoisonModifier::OnAttach(const Ref<Character>& character) {
    LendRunSpeed(character, info.movementSpeedBonus);
    if (!info.playVfx) return;
    // A path given in the info takes precedence over the common poison effect.
    ShowLoop(info.fxPath.empty() ? HeldEffect::PathOf(Fx::Poison) : info.fxPath, BodyPlace::Spine);
}

}
