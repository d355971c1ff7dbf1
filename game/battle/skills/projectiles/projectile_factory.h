#pragma once
#include "game/battle/skills/core/projectile.h"

namespace battle {

class EffectPool;
class Entity;
class EventFrame;

// A box or a circle that its projectile moves about.
class DefaultCollider : public Collider {
public:
    DefaultCollider(Vector3 relativePositionToCharacter, Vector2 dimension, float angle);
    DefaultCollider(Vector3 relativePositionToCharacter, float radius);

    ColliderShape Shape() const override { return shape; }
    Vector2 Dimension() const override { return dimension; }
    void SetDimension(Vector2 to) { dimension = to; }
    float Radius() const override { return radius; }
    Vector3 RelativePositionToCharacter() const override { return relativePositionToCharacter; }
    float RelativeEulerAngle() const override { return relativeEulerAngle; }
    Vector3 WorldPosition() const override { return worldPos; }
    void SetWorldPosition(Vector3 position) override { worldPos = position; }
    Quaternion WorldRotation() const override { return worldRotation; }
    void SetWorldRotation(float angle) override;

private:
    ColliderShape shape;
    Vector3 relativePositionToCharacter;
    Vector2 dimension;
    float radius = 0;
    float relativeEulerAngle = 0;
    Vector3 worldPos;
    Quaternion worldRotation;
};

// Asks the scene what a shape touches.
class DefaultCollision : public Collision {
public:
    Characters FindCharactersCollideWith(const Ref<Collider>& collider) override;
    std::vector<Ref<Obstacle>> FindObstaclesCollideWith(const Ref<Collider>& collider) override;
};

// Makes the entity that carries a shot's picture.
class ProjectileEntityFactory : public RegionObject {
public:
    explicit ProjectileEntityFactory(bool areShotsFaint = false) : areShotsFaint(areShotsFaint) {}
    virtual Ref<Entity> CreateProjectileEntity(const Ref<Character>& caster, const Ref<Skill>& skill,
                                               const Ref<EventFrame>& ef, Vector3 position);

private:
    bool areShotsFaint;
};

// Makes the hitbox or shot that a Damage frame describes. The frame stays in its extras.
class ProjectileFactory : public RegionObject {
public:
    ProjectileFactory(Ref<Collision> collision, Ref<EffectPool> effectPool);

    // Hitboxes use the caster's place and facing at his skill's first launch, shots the entity and the velocity.
    // Hitboxes and boomerangs live as long as their frame says.
    Ref<Projectile> CreateProjectile(const Ref<Character>& character, const Ref<Skill>& skill,
                                     const Ref<EventFrame>& ef, const Ref<Entity>& projectileEntity, Vector2 velocity,
                                     float ttl, Vector3 firstPosition, Direction firstFacing) const;

private:
    Ref<Collision> collision;
    Ref<EffectPool> effectPool;
};

}
