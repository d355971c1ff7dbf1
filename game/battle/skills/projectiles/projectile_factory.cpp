/*
 * Builds projectiles from event frames and answers what their hitboxes touch. The factory derives
 * a hitbox and a target filter from the frame, then makes either a melee projectile or a shot,
 * handing it the shared collision service and effect pool. The collision service later turns such
 * a hitbox into the shape that ColliderManager queries at the hitbox's world position. A shot's
 * entity is created separately and must be passed in to CreateProjectile.
 */
#include "game/battle/skills/projectiles/projectile_factory.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/collider_manager.h"
#include "game/battle/skills/core/skill.h"
#include "game/battle/skills/core/skill_utils.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/projectiles/shots.h"
#include "game/battle/templates/object_templates.h"

namespace battle {

namespace {

class DefaultObstacle : public Obstacle {
public:
    explicit DefaultObstacle(Ref<engine::Collider> collider) : collider(std::move(collider)) {}
    std::string Name() const override { return collider->gameObject->name; }

private:
    Ref<engine::Collider> collider;
};

// Carries shape and rotation but no position, which the queries pass on their own. A circle needs
// no rotation.
ICollider CreateCollider(const Collider& collider) {
    switch (collider.Shape()) {
        case ColliderShape::Rect: return RectangleCollider{collider.Dimension(), collider.WorldRotation()};
        case ColliderShape::Circle: return CircleCollider{collider.Radius()};
    }
    Raise(ErrorKind::NotSupported, fmt::format("Cannot create collider for shape '{}'", ToText(collider.Shape())));
}

// Picks shape, size and offset by projectile type. Boomerang and the Ranger types read their
// radius from rangerDamage, so the frame must have it, while the others use the common damage
// data.
Ref<Collider> HitboxOf(const EventFrame& ef) {
    Vector3 offset = ef.damage->GetSpawnPosition();
    switch (ProjectileType type = ef.damage->projectileType) {
        using enum ProjectileType;
        case Melee: return Make<DefaultCollider>(offset, ef.damage->meleeDimension, ef.damage->hitboxRotation);
        case MeleeSphere: return Make<DefaultCollider>(offset, ef.damage->hitboxRadius);
        // Falling uses the melee box but ignores the frame's hitboxRotation; its angle is fixed at
        // 0.
        case Falling: return Make<DefaultCollider>(offset, ef.damage->meleeDimension, 0.0f);
        case Boomerang: return Make<DefaultCollider>(offset, ef.rangerDamage->rangerProjectileHitboxRadius);
        case Ranger:
        case RangerTowardTarget:
        case RangerCrossingMap:
        case RangerTowardTarget2:
        // The zero offset centers the hitbox on the shot; the frame's spawn offset is not applied
        // to it.
        case RangerPenetrate: return Make<DefaultCollider>(Vector3(), ef.rangerDamage->rangerProjectileHitboxRadius);
        default: Raise(ErrorKind::NotSupported, fmt::format("Cannot create projectile of type '{}'", ToText(type)));
    }
}

// Built the same way for melee and shots, so the melee hit count and interval reach the filter of
// a shot too.
ProjectileTargetFilterParams TargetFilterOf(const Damage& damage) {
    const HitboxParams& hitbox = damage.hitboxParams;
    return {
        .hitboxId = hitbox.id,
        .partId = hitbox.partId,
        .rehitRate = hitbox.rehitRate,
        .maxEnemyHitCount = damage.maxEnemyHitCount,
        .numberOfHit = damage.meleeNumberOfHit,
        .intervalBetweenHit = damage.meleeIntervalBetweenHit,
        .hitEnemy = hitbox.hitEnemy,
        .hitAlly = hitbox.hitAlly,
    };
}

// Boomerangs get neither ttl nor splash radius from here. Of the rest, only Ranger and
// RangerPenetrate receive the frame's splash radius.
Ref<Projectile> NewShot(const ShotSetup& setup, const RangerDamage& damage, float ttl) {
    float splash = damage.rangerProjectileDamageRadius;
    switch (damage.projectileType) {
        case ProjectileType::Boomerang: return Make<DefaultBoomerangProjectile>(setup, damage);
        case ProjectileType::RangerPenetrate: return Make<PenetrateRangerProjectile>(setup, damage, ttl, splash);
        case ProjectileType::Ranger: return Make<DefaultRangerProjectile>(setup, damage, ttl, splash);
        // Of the shot types that HitboxOf accepts, this takes Falling, RangerTowardTarget,
        // RangerCrossingMap and RangerTowardTarget2. A damage radius set in their frame has no
        // effect here.
        default: return Make<DefaultRangerProjectile>(setup, damage, ttl, DefaultRangerProjectile::ZERO_DAMAGE_RADIUS);
    }
}

}

// The world rotation starts at the relative angle, but the world position is not derived from the
// offset. Call SetWorldPosition before asking what the box touches.
DefaultCollider::DefaultCollider(Vector3 relativePositionToCharacter, Vector2 dimension, float angle)
    : shape(ColliderShape::Rect),
      relativePositionToCharacter(relativePositionToCharacter),
      dimension(dimension),
      relativeEulerAngle(angle) {
    DefaultCollider::SetWorldRotation(angle);
}

DefaultCollider::DefaultCollider(Vector3 relativePositionToCharacter, float radius)
    : shape(ColliderShape::Circle), relativePositionToCharacter(relativePositionToCharacter), radius(radius) {}

// Replaces the rotation instead of adding to it, so a caller that turns the hitbox must include
// RelativeEulerAngle() in the angle if it should still count.
void DefaultCollider::SetWorldRotation(float angle) { worldRotation = Quaternion::AngleAxis(angle, {0, 0, 1}); }

// Makes no test of side or hit count; those limits travel in the projectile's target filter. The
// entities found must have a SkillComponent.
Characters DefaultCollision::FindCharactersCollideWith(const Ref<Collider>& collider) {
    Characters touched;
    for (auto& entity : ColliderManager::GetEntitiesCollide(collider->WorldPosition(), CreateCollider(*collider)))
        touched.push_back(entity->GetComponent<SkillComponent>()->character);
    return touched;
}

// Wraps the colliders anew on each call, so the same obstacle comes back as a different object
// next time.
std::vector<Ref<Obstacle>> DefaultCollision::FindObstaclesCollideWith(const Ref<Collider>& collider) {
    std::vector<Ref<Obstacle>> touched;
    for (auto& found : ColliderManager::GetObstacleCollide(collider->WorldPosition(), CreateCollider(*collider)))
        touched.push_back(Make<DefaultObstacle>(found));
    return touched;
}

// Caster and skill are ignored here but are there for overrides. The frame must have rangerDamage,
// which names the prefab.
Ref<Entity> ProjectileEntityFactory::CreateProjectileEntity(const Ref<Character>&, const Ref<Skill>&,
                                                            const Ref<EventFrame>& ef, Vector3 position) {
    auto shot = DungeonService::World()->CreateEntityFromTemplate(ProjectileTemplate::Name,
                                                                  {ef->rangerDamage->rangerProjectilePrefab, position});
    if (areShotsFaint) ShowFaint(ModelOf(shot));
    return shot;
}

ProjectileFactory::ProjectileFactory(Ref<Collision> collision, Ref<EffectPool> effectPool)
    : collision(std::move(collision)), effectPool(std::move(effectPool)) {}

Ref<Projectile> ProjectileFactory::CreateProjectile(const Ref<Character>& character, const Ref<Skill>& skill,
                                                    const Ref<EventFrame>& ef, const Ref<Entity>& projectileEntity,
                                                    Vector2 velocity, float ttl, Vector3 firstPosition,
                                                    Direction firstFacing) const {
    // Comes first because an unsupported type raises here, before a projectile is made.
    Ref<Collider> hitbox = HitboxOf(*ef);
    ProjectileTargetFilterParams filter = TargetFilterOf(*ef->damage);
    ProjectileType type = ef->damage->projectileType;
    Ref<Projectile> projectile;
    // Also decides which part of the frame is read: these two types need meleeDamage, the others
    // rangerDamage.
    if (type == ProjectileType::Melee || type == ProjectileType::MeleeSphere)
        projectile = Make<MeleeProjectile>(
            HitboxSetup{character, skill, collision, hitbox, filter, effectPool, firstPosition, firstFacing},
            *ef->meleeDamage);
    else
        projectile = NewShot({character, skill, collision, hitbox, filter, projectileEntity, effectPool, velocity},
                             *ef->rangerDamage, ttl);
    // Set after construction in both cases, so a projectile's constructor can't find the frame in
    // its extras yet.
    projectile->PutExtras(ProjectileExtrasKeys::EVENT_FRAME, ef);
    return projectile;
}

}
