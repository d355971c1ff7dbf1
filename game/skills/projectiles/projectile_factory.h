/*
 * Provides the collision queries and the factories for projectiles; DefaultCollision answers both
 * queries with an empty list, and ProjectileFactory keeps the collision and the effect pool it is
 * given.
 */
#pragma once
#include "game/skills/core/projectile.h"

namespace battle {
class EffectPool;
}

// TODO(fight): making projectiles and their entities, and the queries
namespace skills {

class DefaultCollision : public Collision {
public:
    // The result is empty whatever the collider, so a loop over it runs zero times.
    Characters FindCharactersCollideWith(const Ref<Collider>&) override { return {}; }
    std::vector<Ref<Obstacle>> FindObstaclesCollideWith(const Ref<Collider>&) override { return {}; }
};

class ProjectileFactory : public RegionObject {
public:
    ProjectileFactory(Ref<Collision> collision, Ref<battle::EffectPool> effectPool)
        : collision(std::move(collision)), effectPool(std::move(effectPool)) {}

private:
    Ref<Collision> collision;
    Ref<battle::EffectPool> effectPool;
};

class ProjectileEntityFactory : public RegionObject {};

}
