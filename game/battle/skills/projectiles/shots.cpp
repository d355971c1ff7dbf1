/*
 * Moves the visible projectiles of ranged skills from launch to their closing effect. A step runs
 * through UpdateTrajectory, which reads the object's position, adds the velocity and hands the
 * result to SetPosition; that writes it to the object and the collider, and Position() reads it
 * back from the collider. Effects come from a shared pool through Obtain. At the end OnDestroy
 * gives the object back, deletes the entity and lets the subclass place the destroy effect, which
 * needs only the collider or a remembered position.
 */
#include "game/battle/skills/projectiles/shots.h"
#include "engine/core/guard.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/effects/particle_rotation.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/core/skill.h"
#include "game/battle/skills/core/skill_effects.h"
#include "game/battle/skills/core/skill_utils.h"
#include "game/battle/skills/projectiles/projectile_factory.h"

namespace battle {

// A missing object, or one without the item, counts as not faint.
static bool IsFaint(const Ref<GameObject>& shot) {
    auto item = shot ? shot->Get<EffectGameObjectItem>() : nullptr;
    return item && item->IsFaint();
}

// The order of the members in the class matters: the component is looked up on the entity,
// GetGameObject() reads the component, and isFaint is read from that object. Declared any earlier,
// isFaint would be computed from a member that isn't set yet. It is read once, so a later change
// to the object doesn't reach the effects.
Shot::Shot(const ShotSetup& setup, const RangerDamage& damage, float delayHandleObstacleCollision)
    : Projectile(setup.skill, setup.collision, setup.collider, setup.filter, delayHandleObstacleCollision,
                 damage.delayHandleObjectCollision),
      caster(setup.caster),
      effectPool(setup.effectPool),
      destroyVfxPrefab(damage.rangerProjectileDestroyVfxPrefab),
      impactVfxPrefab(damage.rangerProjectileImpactVfxPrefab),
      velocity(setup.velocity),
      entity(setup.entity),
      characterMediatorComponent(entity->GetComponent<CharacterMediatorComponent>()),
      isFaint(IsFaint(GetGameObject())),
      filter(setup.filter.numberOfHit, setup.filter.intervalBetweenHit) {}

Ref<GameObject> Shot::Obtain(const Ref<GameObject>& effectPrefab) const {
    auto effect = effectPool->Obtain(effectPrefab);
    if (isFaint) ShowFaint(effect);
    return effect;
}

Ref<GameObject> Shot::GetGameObject() const {
    return characterMediatorComponent ? characterMediatorComponent->GetGameObject() : nullptr;
}

Vector2 Shot::ObjectPosition() const { return characterMediatorComponent->Position(); }

void Shot::SetPosition(Vector3 position) {
    // The collider moves even after the end, so Position() still answers when the object is back
    // in the pool.
    if (!IsDestroyed()) characterMediatorComponent->SetPosition(position);  // by then the object may serve another
    collider->SetWorldPosition(position);
}

void Shot::OnDestroy() {
    // When the entity is already being deleted, its object isn't returned from here and no destroy
    // effect plays.
    if (entity->DeletingState) return;
    // The object is reached through the entity's component, so it must go back before the entity
    // is deleted.
    effectPool->Return(GetGameObject()->Get<GameObjectItem>());
    entity->Delete();
    PlayDestroyVfx();
}

void Shot::PlayDestroyVfx() {
    if (!destroyVfxPrefab) return WarnOfMissingVfx("Destroy");
    Guard(LogLevel::Error, [&] { PlaceDestroyVfx(Obtain(destroyVfxPrefab)); });
}

void Shot::WarnOfMissingVfx(std::string_view which) const {
    const Skill& owner = *skill;
    if (LogStream::Enabled(LogLevel::Warning))
        LogWarning("{} Vfx of projectile of skill {} is not configured", which, TypeName(typeid(owner)));
}

// ---- Straight shots

DefaultRangerProjectile::DefaultRangerProjectile(const ShotSetup& setup, const RangerDamage& damage, float timeToLive,
                                                 float damageRadius)
    : Shot(setup, damage, damage.delayHandleObstacleCollision),
      timeToLive(timeToLive),
      damageRadius(damageRadius),
      destroyInCenter(damage.destroyInCenterProjectile),
      dontDestroyOnObstacleHit(damage.dontDestroyOnObstacleHit) {}

// An empty function is ignored and the rule in force stays. Once set, a function replaces the time
// to live altogether: with a timeToLive of 2 and a function that returns false, the shot flies on
// past 2 seconds.
void DefaultRangerProjectile::AlterLifeCycle(LifeCycle to) {
    if (to) lifeCycle = std::move(to);
}

void DefaultRangerProjectile::UpdateTrajectory(float dt) {
    Vector3 before = pos.value_or(Position());
    elapsed += dt;
    // The trajectory starts from where this straight step ends, so the two motions add up: from x
    // = 2 with velocity 10 and dt 0.1 the shot reaches 3, and the trajectory is given 3. The fly
    // direction is the net of both, measured from the end of the last step.
    SetPosition(ObjectPosition() + velocity * dt);
    if (trajectory) trajectory->Update(dt, this, Position());
    flyDirectionFromLastUpdate = Vector2(Position() - before).Normalized();
    pos = Position();
}

Characters DefaultRangerProjectile::FindAdditionalCollidedCharacters() {
    if (damageRadius <= ZERO_DAMAGE_RADIUS) return {};
    // Built on the first call and placed once. Later calls search the same spot, however far the
    // shot has flown since.
    if (!damageRadiusCollider) {
        damageRadiusCollider = Make<DefaultCollider>(collider->RelativePositionToCharacter(), damageRadius);
        damageRadiusCollider->SetWorldPosition(Position());
    }
    return collision->FindCharactersCollideWith(damageRadiusCollider);
}

void DefaultRangerProjectile::PlayImpactVfx(Vector3 position) {
    if (!impactVfxPrefab) return;
    Guard(LogLevel::Error, [&] {
        Ref<GameObject> effect = Obtain(impactVfxPrefab);
        effect->SetPosition(position);
        auto rotation = effect->Get<ParticleRotation>();
        if (!rotation) return;
        // The effect is pooled, so its flip is reset first; otherwise the result would depend on
        // its last use. It is flipped only for a caster who faces right.
        rotation->ResetFlip();
        if (!caster->FacesLeft()) rotation->Flip();
    });
}

Vector3 DefaultRangerProjectile::DestroyVfxOffset() const {
    // The effect stays at the shot's position when it is asked to, or when the last step went
    // downwards. Otherwise it moves to the front edge, on the side the caster faces now: a circle
    // of radius 0.5 at x = 4 gives 3.5 for a caster facing left.
    if (dvp != DestroyVfxPositioning::AtCollisionPosition || destroyInCenter || flyDirectionFromLastUpdate.y < 0)
        return {};
    float reach = collider->Shape() == ColliderShape::Circle ? collider->Radius() : collider->Dimension().x;
    return {caster->FacesLeft() ? -reach : reach, 0};
}

void DefaultRangerProjectile::PlaceDestroyVfx(const Ref<GameObject>& effect) {
    // A shot that ends before its first step has no pos yet and uses the collider's position. The
    // tilt follows the shot's own velocity with x mirrored, (3, 4) becoming (-3, 4); the motion of
    // a trajectory doesn't count.
    effect->SetPosition(pos.value_or(Position()) + DestroyVfxOffset());
    RotateEffectAlong(effect, {-velocity.x, velocity.y});
}

// The override of PickInterestedOnesFrom asks mehcf instead of the filter in Shot, and IsFinish
// reads the same mehcf, so the hits it lets through are also the ones that use up the shot.
PenetrateRangerProjectile::PenetrateRangerProjectile(const ShotSetup& setup, const RangerDamage& damage,
                                                     float timeToLive, float damageRadius)
    : DefaultRangerProjectile(setup, damage, timeToLive, damageRadius),
      mehcf(setup.filter.maxEnemyHitCount, setup.filter.numberOfHit, setup.filter.intervalBetweenHit),
      damageReductionMultiplier(damage.penetrateProjectileDamageReductionMultiplier) {}

// ---- Boomerangs

DefaultBoomerangProjectile::DefaultBoomerangProjectile(const ShotSetup& setup, const RangerDamage& damage)
    : Shot(setup, damage, 0), ttl(damage.timeToLive), initialVelocity(std::exchange(velocity, {})) {}

void DefaultBoomerangProjectile::UpdateTrajectory(float dt) {
    constexpr float catchDistance = 1;
    if (IsFinish()) return;
    elapsed = std::min(elapsed + dt, ttl);
    // True on the first step, while the object is still where it was launched. The offset must be
    // taken before the move below.
    if (elapsed == dt) offsetWithCaster = ObjectPosition() - Vector2(caster->Position());

    float half = ttl / 2;
    // pastTurn runs from -1 at launch through 0 at the turn towards 1, where the root becomes
    // zero; the last value is kept instead of dividing by it. With ttl 2, the factor is about 0.58
    // at 0.5 s, 0 at 1 s and -0.58 at 1.5 s.
    if (ttl > elapsed + dt) {  // at its very end the curve is vertical
        float pastTurn = elapsed / half - 1;
        lastEasingValue = -half * pastTurn / std::sqrt(1 - pastTurn * pastTurn);
    }
    // Rewritten on every step from the launch velocity, so a value given to SetVelocity doesn't
    // last.
    velocity = initialVelocity * lastEasingValue;
    if (elapsed > half) {
        // The target follows the caster as he moves. Only the length of the velocity is used here,
        // so the negative factor doesn't turn the shot away. Time alone doesn't end it: after ttl
        // it keeps its last speed until it comes within catchDistance.
        Vector2 wayHome = CasterPosWithOffset() - ObjectPosition();
        velocity = wayHome.Normalized() * velocity.Length();
        isReturnedToThrower = wayHome.Length() < catchDistance;
    }
    SetPosition(ObjectPosition() + velocity * dt);
}

Vector2 DefaultBoomerangProjectile::CasterPosWithOffset() const {
    return Vector2(caster->Position()) + offsetWithCaster;
}

void DefaultBoomerangProjectile::SetPosition(Vector3 position) {
    Guard(LogLevel::Error, [&] { Shot::SetPosition(position); });
}

Ref<Projectile::Trajectory> DefaultBoomerangProjectile::GetTrajectory() const {
    Raise(ErrorKind::NotImplemented, "A boomerang has no trajectory");
}

void DefaultBoomerangProjectile::SetTrajectory(const Ref<Trajectory>&) {
    Raise(ErrorKind::NotImplemented, "A boomerang takes no trajectory");
}

void DefaultBoomerangProjectile::PlayImpactVfx(Vector3 position) {
    if (!impactVfxPrefab) return WarnOfMissingVfx("Impact");
    Guard(LogLevel::Error, [&] { Obtain(impactVfxPrefab)->SetPosition(position); });
}

}
