/*
 * Runs skills that hit with the monster's body: the shared part creates the hitboxes, marks them
 * as skill hits and keeps a debug box on each. The two skills steer through DirectionTowardTarget,
 * which also stops the horizontal movement left from before. One ends in the caster's death,
 * reached from a hit, an obstacle or a landing; the other remembers where its smash began in order
 * to return there.
 */
#include "game/fighters/generic/ramming_skills.h"
#include "engine/core/guard.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/gizmos.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/core/skill_utils.h"

namespace battle {

Projectiles RammingSkill::OnLaunchProjectiles(const Ref<EventFrame>& ef) {
    const Color magenta{1, 0, 1, 1};
    const MeleeDamage& damage = *ef->meleeDamage;
    Projectiles hitboxes;
    for (int i = 0; i < damage.projectileCount; ++i) {
        Ref<Projectile> hitbox = hitboxes.emplace_back(NewProjectile(ef));
        auto shape = Make<CubeShape>(hitbox->Position(), Vector3(damage.meleeDimension), magenta);
        // The duration is virtual, so a derived skill decides how long its boxes stay visible.
        gizmosDrawRequestByProjectiles.Add(hitbox, ShowGizmo(shape, GizmoDuration(damage)));
    }
    return hitboxes;
}

Ref<DamageInfo> RammingSkill::ConstructDamageInfo(const Ref<EventFrame>& eventFrame, int hitTargetId,
                                                  const Ref<Projectile>& projectile) {
    auto hit = NewDamageInfo(eventFrame, hitTargetId, projectile);
    // Set after NewDamageInfo, so these two values win over whatever it filled in.
    hit->damageSource = DamageSource::Skill;
    hit->isWindbox = false;
    return hit;
}

void RammingSkill::OnUpdate(float) { gizmosDrawRequestByProjectiles.FollowHitboxes(); }

// Leaves the vertical speed alone, so a fall goes on.
void RammingSkill::StopHorizontally() { EntityOf(character)->GetComponent<MovementComponent>()->velocity.x = 0; }

// ---- Suicide

void SuicideMeleeSkill::OnCast(const Ref<Character>& caster) {
    RammingSkill::OnCast(caster);
    Guard(LogLevel::Error, [&] { PlayCastAnimation(caster); });
    // Remembered because a cast from the ground is grounded from the start and would otherwise
    // kill the caster at the first update.
    isFlying = !IsGrounded();
}

bool SuicideMeleeSkill::IsGrounded() const {
    return EntityOf(character)->GetComponent<CharacterMediatorComponent>()->IsGrounded();
}

Vector3 SuicideMeleeSkill::DirectionTowardTarget(bool) {
    Ref<Character> target = FindNearestTarget();
    // Comes before the target check, so the monster also stops when there is nobody to fly at.
    StopHorizontally();
    if (!target) return {};
    // Height counts too: a target 3 to the right and 4 below gives (0.6, -0.8).
    Vector3 direction = (target->Position() - character->Position()).Normalized();
    EntityOf(character)->GetComponent<CharacterMediatorComponent>()->UpdateDirection(
        direction.x < 0 ? Direction::Left : Direction::Right);
    return direction;
}

void SuicideMeleeSkill::OnUpdate(float dt) {
    if (isFlying && IsGrounded()) Suicide();
    RammingSkill::OnUpdate(dt);
}

void SuicideMeleeSkill::OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& hitTargets) {
    // The base handles the hit before the caster dies of it.
    RammingSkill::OnProjectileHitTargets(projectile, hitTargets);
    Suicide();
}

void SuicideMeleeSkill::Suicide() {
    EntityOf(character)->GetComponent<HealthComponent>()->ChangeToDeath(DeathReason::InstantKill);
    // Also clears the debug boxes, through the override below.
    Interrupt();
}

void SuicideMeleeSkill::Interrupt() {
    RammingSkill::Interrupt();
    ClearGizmosDrawRequests();
}

float SuicideMeleeSkill::GizmoDuration(const MeleeDamage& damage) const {
    constexpr float oneGlimpse = 0.03f;
    if (!damage.meleeDrawGizmos) return RammingSkill::GizmoDuration(damage);
    // A lifetime of 0 would show nothing, so it becomes 0.03; a lifetime of 0.2 stays 0.2.
    return damage.timeToLive > 0 ? damage.timeToLive : damage.timeToLive + oneGlimpse;
}

// ---- Stone form

void StoneFormSkill::OnCast(const Ref<Character>& caster) {
    RammingSkill::OnCast(caster);
    PlayCastAnimation(caster);
}

Vector3 StoneFormSkill::DirectionTowardTarget(bool) {
    Vector3 here = character->Position();
    // A stored position means the way down has been taken, so this aims back: begun at (2, 5) and
    // now at (2, 0), it gives (0, 1).
    if (positionAtStartOfSmashing) return (*positionAtStartOfSmashing - here).Normalized();
    // Stored before the move starts, as the return needs the height from which the smash began.
    positionAtStartOfSmashing = here;
    StopHorizontally();
    return (BattleUtils::ClampPositionToGround(here) - here).Normalized();
}

void StoneFormSkill::PlayVfx(const Ref<EventFrame>& ef) {
    // Placed once, where the caster is now; it does not follow him.
    Guard(LogLevel::Error,
          [&] { environment->ObtainSceneObject(ef->vfx->vfxPrefab)->SetPosition(character->Position()); });
}

static const SkillClasses<SuicideMeleeSkill, StoneFormSkill> classes;

}
