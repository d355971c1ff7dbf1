/*
 * Declares the base for skills that shoot, and a variant whose shots fly on after a hit. The base
 * offers virtual hooks with defaults, so a subclass changes where a shot starts, how it is aimed
 * or whether a hit ends it by overriding one small method instead of the launch. Waiting launches,
 * effects, falling starts and the last target are fields of the skill object, so the frames of a
 * cast share them.
 */
#pragma once
#include "game/battle/animation/timer_action.h"
#include "game/battle/skills/core/default_skill.h"
#include "game/battle/skills/core/skill_effects.h"
#include <list>

namespace battle {

// A skill whose Damage frames shoot: singly, in a fan or all round. No shot outlives it, so its duration must cover
// their flight.
class DefaultRangerSkill : public DefaultSkill {
public:
    // CastingMoment stands for what the two AtCasting fields hold, CurrentMoment for the caster as
    // he is when asked; they differ once he moves or turns during a cast.
    enum class CharacterPositionAndFacingDirection { CastingMoment, CurrentMoment };

    explicit DefaultRangerSkill(const Dependencies& dependencies);

    void OnCast(const Ref<Character>& caster) override;
    void OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& hitTargets) override;
    void OnProjectileHitObstacles(const Ref<Projectile>& projectile, const Obstacles& hitObstacles) override;
    void Interrupt() override;
    void OnFinish(const Ref<Character>& caster) override;

protected:
    // ---- Hooks of a launch
    virtual void PlayAnimation() { PlayCastAnimation(character); }
    virtual CharacterPositionAndFacingDirection SelectCharacterPositionAndFacingDirection() {
        return CharacterPositionAndFacingDirection::CurrentMoment;
    }
    // Start point and aim ask separate questions, so a subclass can drop the facing from one and
    // keep it in the other.
    virtual bool UseCharacterFacingDirectionForCalculatingProjectileSpawnPosition() { return true; }
    virtual bool UseCharacterFacingDirectionForCalculatingProjectileVelocity() { return true; }
    // Receives the position already worked out, so an override can shift it instead of finding it
    // anew.
    virtual Vector3 OverrideProjectilePositionForRangerProjectileTowardTarget(const Ref<EventFrame>& /*ef*/,
                                                                              Vector3 position) {
        return position;
    }
    virtual void OnProjectileCreated(const Ref<Projectile>& /*projectile*/, const Ref<Entity>& /*entity*/) {}

    // ---- Hooks of a hit, and of its looks
    virtual bool ShouldDestroyProjectileOnTargetHit() { return true; }
    virtual bool ShouldDestroyProjectileOnObstacleHit() { return true; }
    virtual bool ShouldPlayBeHitVfx() { return true; }
    virtual bool ShouldPlayImpactVfx() { return true; }
    virtual void OnAfterVfxPlayed(const Ref<EventFrame>& /*ef*/, const Ref<GameObject>& /*vfx*/) {}
    virtual void OnUpdateGizmoDrawRequest(const Ref<Projectile>& /*projectile*/,
                                          const Ref<GizmoDrawRequest>& /*drawRequest*/) {}

    Projectiles OnLaunchProjectiles(const Ref<EventFrame>& ef) override;  // none: they join when their wait is over
    Ref<DamageInfo> ConstructDamageInfo(const Ref<EventFrame>& eventFrame, int hitTargetId,
                                        const Ref<Projectile>& projectile) override;
    float AdjustDamageEachTarget(float currentDamage, const Ref<Projectile>& projectile,
                                 const Ref<Character>& hitTarget) override;
    void PlayVfx(const Ref<EventFrame>& ef) override;
    void OnUpdate(float dt) override;

    // Needs at least one stored effect, as back() on an empty vector is undefined. The reference
    // points into the vector and may dangle once another effect is added, so copy the Ref to keep
    // it.
    const Ref<LentEffect>& PlayedVfx() const { return vfxs.back(); }  // within OnAfterVfxPlayed

    // At the moment that SelectCharacterPositionAndFacingDirection names.
    Vector3 CharacterPosition();
    Direction CharacterFacingDirection();
    void LaunchProjectilesAtOnce(const Ref<EventFrame>& ef);  // without the casting delay and its effect
    // The caller passes finished values: position and velocity are worked out before the wait, not
    // after it.
    void DelayLaunchProjectile(const Ref<EventFrame>& ef, float delay, Vector3 position, Vector2 velocity);

private:
    struct Flight {
        Vector3 position;
        Vector2 velocity;
    };
    struct FallingStart {
        Ref<EventFrame> ef;
        Vector3 position;
    };

    Vector3 PickFallingPosition(const RangerDamage& damage);
    Vector3 FallingPositionOf(const Ref<EventFrame>& ef) const;
    Vector3 GetProjectileSpawnAnchorPosition(const RangerDamage& damage);
    Flight SingleFlight(const Ref<EventFrame>& ef);
    Flight FlightAcrossMap(const RangerDamage& damage) const;
    Vector2 VelocityTowardTargetWithMaxAngleRestriction(const RangerDamage& damage, Vector3 position);
    Vector2 VelocityTowardLockedTarget(const RangerDamage& damage, Vector3 position, float facing);
    Vector2 GetLockedTargetPosition(const RangerDamage& damage, float facing) const;
    void LaunchFan(const Ref<EventFrame>& ef);
    void LaunchAllRound(const Ref<EventFrame>& ef);
    void LaunchRays(const Ref<EventFrame>& ef, Vector3 position, const std::vector<Vector2>& rays);
    void CreateProjectile(const Ref<EventFrame>& ef, Flight flight);
    void AimJump(const RangerDamage& damage);
    void DestroyProjectiles();

    Ref<ProjectileEntityFactory> projectileEntityFactory;
    Vector3 characterPosAtCasting;
    Direction characterFacingDirectionAtCasting = Direction::Left;
    std::vector<FallingStart> launchingPositionForFallingProjectile;
    std::optional<Vector2> lastTargetPosition;
    // A list, since adding to it leaves references and iterators to the other actions valid,
    // whereas a growing vector would move them.
    std::list<TimerAction> timerActions;  // one may add others while it fires
    std::vector<Ref<LentEffect>> vfxs;
};

// Its shots pass through targets and obstacles.
class DefaultBoomerangSkill : public DefaultRangerSkill {
public:
    using DefaultRangerSkill::DefaultRangerSkill;
    void OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& hitTargets) override;

protected:
    // With this and the next hook false, neither kind of hit asks for the shot's end; it flies on
    // until something else ends it, at the latest the end of the skill.
    bool ShouldDestroyProjectileOnTargetHit() override { return false; }
    bool ShouldDestroyProjectileOnObstacleHit() override { return false; }
};

}
