/*
 * Declares a hitbox that stays with its caster until its time to live is over, and the two filters
 * that ration its hits. The setup brings the objects it works with, the damage values bring its
 * timing and looks, and the base class drives each step through the protected overrides. Position
 * and rotation are kept in the collider alone, so moving the hitbox means moving that.
 */
#pragma once
#include "engine/scene/scene.h"
#include "game/battle/skills/core/projectile.h"

namespace battle {

class EffectPool;
struct MeleeDamage;

// What a hitbox is made of besides the values of its frame.
struct HitboxSetup {
    Ref<Character> caster;
    Ref<Skill> skill;
    Ref<Collision> collision;
    // Has to be set: the hitbox places it in its first step, before the base class would ask for
    // one.
    Ref<Collider> collider;
    ProjectileTargetFilterParams filter;
    Ref<EffectPool> effectPool;
    Vector3 firstPosition;  // of the caster, at his skill's first launch
    Direction firstFacing = Direction::Right;
};

// A hitbox that follows its caster for a while.
class MeleeProjectile : public Projectile {
public:
    // Lets hits through in waves: so many waves, so far apart, each of the nearest so many.
    class MaxEnemyHitCountFilter {
    public:
        MaxEnemyHitCountFilter(int maxEnemyHitCountPerHit, int numberOfHit, float intervalBetweenHit)
            : maxEnemyHitCountPerHit(maxEnemyHitCountPerHit),
              numberOfHit(numberOfHit),
              intervalBetweenHit(intervalBetweenHit) {}
        Characters FilterForThisHit(float elapsedTime, const Characters& touched);
        bool CheckValidHitTime(float elapsedTime);
        // Zero waves means that nothing is ever let through.
        bool IsMaxNumberOfHitExceeded() const { return waves >= numberOfHit; }
        int NumberOfHit() const { return waves; }

    private:
        int maxEnemyHitCountPerHit;
        int numberOfHit;
        float intervalBetweenHit;
        int waves = 0;
        // Empty until the first wave, which therefore never waits for the interval.
        std::optional<float> lastRecognizedElapsedTime;
    };

    // Lets each character be hit so many times, so far apart.
    class HitIntervalAndHitCountFilter {
    public:
        HitIntervalAndHitCountFilter(int numberOfHit, float intervalBetweenHit)
            : numberOfHit(numberOfHit), intervalBetweenHit(intervalBetweenHit) {}
        Characters TakeAction(float elapsed, const Characters& touched);

    private:
        struct Hits {
            Ref<Character> character;
            int count = 0;
            float time = 0;
        };
        int numberOfHit;
        float intervalBetweenHit;
        // Entries are only added, so a character who leaves the hitbox and comes back keeps his
        // count.
        std::vector<Hits> hits;
    };

    MeleeProjectile(const HitboxSetup& setup, const MeleeDamage& damage);

    // Sets the whole life and not the time left: a value of 2 given at age 1.5 leaves half a
    // second.
    void AdjustTimeToLive(float newValue) { timeToLive = newValue; }
    bool IsImpactVfxPlayable() const { return bool(impactVfxPrefab); }
    void PlayImpactVfx(Vector3 position);

    // The base class asks this only in steps without a hit, so a hitbox that keeps hitting can
    // outlast its time.
    bool IsFinish() const override { return AgeInSeconds() >= timeToLive; }
    Ref<Collider> GetCollider() const override { return collider; }
    Vector3 Position() const override { return collider->WorldPosition(); }
    // Holds only until the next UpdateTrajectory, which places the collider by the caster again.
    void SetPosition(Vector3 position) override { collider->SetWorldPosition(position); }
    Vector3 Velocity() const override { return velocity; }
    void SetVelocity(Vector3 to) override { velocity = to; }
    Quaternion Rotation() const override { return collider->WorldRotation(); }
    Ref<Trajectory> GetTrajectory() const override;  // raises
    void SetTrajectory(const Ref<Trajectory>& to) override { trajectory = to; }

protected:
    void UpdateTrajectory(float dt) override;
    Characters PickInterestedOnesFrom(const Characters& touched) override;
    // This answer makes PickInterestedOnesFrom use the wave filter, and frees the base class's
    // list of hit characters from the cap.
    bool ShouldFilterMaxEnemyHitCount() const override { return false; }
    void OnDestroy() override {}

private:
    Ref<Character> character;
    float timeToLive;
    Ref<GameObject> impactVfxPrefab;
    Ref<EffectPool> effectPool;
    bool ignoreHeroPosOnYAxis;
    // This and the facing are only handed to the trajectory, which may anchor the hitbox to where
    // the caster stood at first.
    Vector3 firstPosition;
    Direction firstFacing;
    Ref<Trajectory> trajectory;
    MaxEnemyHitCountFilter maxEnemyHitCountFilter;
    HitIntervalAndHitCountFilter hitIntervalAndHitCountFilter;
    Vector3 velocity;
};

}
