#pragma once
#include "game/battle/skills/core/melee_projectile.h"

namespace battle {

class CharacterMediatorComponent;
class Entity;
struct RangerDamage;

// What a shot is made of besides the values of its frame.
struct ShotSetup {
    Ref<Character> caster;
    Ref<Skill> skill;
    Ref<Collision> collision;
    Ref<Collider> collider;
    ProjectileTargetFilterParams filter;
    Ref<Entity> entity;
    Ref<EffectPool> effectPool;
    Vector2 velocity;
};

// A projectile that is seen: it moves an entity's object, and takes both away at its end.
class Shot : public Projectile {
public:
    Ref<Collider> GetCollider() const override { return collider; }
    Vector3 Position() const override { return collider->WorldPosition(); }
    void SetPosition(Vector3 position) override;
    Vector3 Velocity() const override { return velocity; }
    void SetVelocity(Vector3 to) override { velocity = to; }
    Quaternion Rotation() const override { return collider->WorldRotation(); }
    float ElapsedTime() const { return elapsed; }
    Ref<GameObject> GetGameObject() const;
    void PlayDestroyVfx();  // its end does this by itself

protected:
    Shot(const ShotSetup& setup, const RangerDamage& damage, float delayHandleObstacleCollision);
    Characters PickInterestedOnesFrom(const Characters& touched) override {
        return filter.TakeAction(elapsed, touched);
    }
    void OnDestroy() override;
    virtual void PlaceDestroyVfx(const Ref<GameObject>& effect) = 0;
    Vector2 ObjectPosition() const;
    void WarnOfMissingVfx(std::string_view which) const;
    Ref<GameObject> Obtain(const Ref<GameObject>& effectPrefab) const;

    const Ref<Character> caster;
    const Ref<EffectPool> effectPool;
    const Ref<GameObject> destroyVfxPrefab, impactVfxPrefab;
    Vector2 velocity;
    float elapsed = 0;

private:
    Ref<Entity> entity;
    Ref<CharacterMediatorComponent> characterMediatorComponent;
    bool isFaint;
    MeleeProjectile::HitIntervalAndHitCountFilter filter;
};

// Flies straight, and along its trajectory if it has one. Its splash stays where it first touched somebody.
class DefaultRangerProjectile : public Shot {
public:
    enum class DestroyVfxPositioning { AtProjectileCenter, AtCollisionPosition };
    using LifeCycle = std::function<bool()>;  // true: it ends
    static constexpr float ZERO_DAMAGE_RADIUS = 0;

    DefaultRangerProjectile(const ShotSetup& setup, const RangerDamage& damage, float timeToLive, float damageRadius);

    Ref<Trajectory> GetTrajectory() const override { return trajectory; }
    void SetTrajectory(const Ref<Trajectory>& to) override { trajectory = to; }
    void AlterLifeCycle(LifeCycle to);  // in place of its time to live
    void SetDestroyVfxPositioning(DestroyVfxPositioning to) { dvp = to; }
    bool DontDestroyOnObstacleHit() const { return dontDestroyOnObstacleHit; }
    void PlayImpactVfx(Vector3 position);
    bool IsFinish() const override { return lifeCycle ? lifeCycle() : elapsed >= timeToLive; }

protected:
    void UpdateTrajectory(float dt) override;
    Characters FindAdditionalCollidedCharacters() override;
    void PlaceDestroyVfx(const Ref<GameObject>& effect) override;

private:
    Vector3 DestroyVfxOffset() const;

    float timeToLive, damageRadius;
    bool destroyInCenter, dontDestroyOnObstacleHit;
    DestroyVfxPositioning dvp = DestroyVfxPositioning::AtCollisionPosition;
    Ref<Trajectory> trajectory;
    LifeCycle lifeCycle;
    Ref<Collider> damageRadiusCollider;
    std::optional<Vector3> pos;  // after its last step
    Vector2 flyDirectionFromLastUpdate;
};

// Goes through its targets, weaker with each hit, until its hits are spent.
class PenetrateRangerProjectile : public DefaultRangerProjectile {
public:
    PenetrateRangerProjectile(const ShotSetup& setup, const RangerDamage& damage, float timeToLive, float damageRadius);

    int NumberOfHit() const { return mehcf.NumberOfHit(); }
    float DamageReductionMultiplier() const { return damageReductionMultiplier; }
    bool IsFinish() const override { return mehcf.IsMaxNumberOfHitExceeded() || DefaultRangerProjectile::IsFinish(); }

protected:
    Characters PickInterestedOnesFrom(const Characters& touched) override {
        return mehcf.FilterForThisHit(elapsed, touched);
    }
    bool ShouldFilterMaxEnemyHitCount() const override { return false; }

private:
    MeleeProjectile::MaxEnemyHitCountFilter mehcf;
    float damageReductionMultiplier;
};

// Slows to a stop at half its time, then seeks the point beside its thrower from which it left.
class DefaultBoomerangProjectile : public Shot {
public:
    DefaultBoomerangProjectile(const ShotSetup& setup, const RangerDamage& damage);

    void SetPosition(Vector3 position) override;
    Ref<Trajectory> GetTrajectory() const override;       // raises
    void SetTrajectory(const Ref<Trajectory>&) override;  // raises
    Vector2 CasterPosWithOffset() const;
    void PlayImpactVfx(Vector3 position);
    bool IsFinish() const override { return isReturnedToThrower; }

protected:
    void UpdateTrajectory(float dt) override;
    void PlaceDestroyVfx(const Ref<GameObject>& effect) override { effect->SetPosition(Position()); }

private:
    float ttl;
    Vector2 initialVelocity, offsetWithCaster;
    float lastEasingValue = 0;
    bool isReturnedToThrower = false;
};

}
