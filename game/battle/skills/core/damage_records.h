#pragma once
#include "engine/scene/scene.h"
#include "game/battle/skills/core/skill_terms.h"
#include "game/battle/skills/data/authored_terms.h"

// The values of Damage frames. A skill's text fills the FIELDs; what isn't one is set as the frame is made
// (skills/factory) or by code alone. Times are seconds.
namespace battle {

class ModifierConfig;

struct HitboxParams {
    RECORD(HitboxParams)
    FIELD(int, id) = 0;         // of the hitboxes of one part that touch an enemy, the lowest hits
    FIELD(int, partId) = -1;    // hitboxes of one part share their memory of whom they hit; negative: of no part
    FIELD(int, rehitRate) = 0;  // authored frames until the part may hit the same enemy again; 0: never
    FIELD(CoordinateOrigin, spawnAnchor) = CoordinateOrigin::CasterPosition;
    FIELD(bool, hitEnemy) = true;
    FIELD(bool, hitAlly) = false;
};

// What the hits of one frame bring with them.
struct HitboxModifiers {
    RECORD(HitboxModifiers)
    FIELD(std::vector<Ref<ModifierConfig>>, modifierConfigs);
};

// What a skill's text says of any Damage frame. The authored frame and what it launches both derive from this.
struct DamageValues {
    RECORD(DamageValues)
    FIELD(authored::ActionType, actionType) = authored::ActionType::CastMeleeProjectile;
    FIELD(bool, shouldTriggerOnHitTarget) = false;  // hits carry the skill's on-hit effects and play its impact sound
    FIELD(bool, shouldTriggerOnHitTargetWithFirstHitOnly) = true;
    FIELD(float, damageMultiplier) = 1;
    FIELD(int, maxEnemyHitCount) = 1;
    FIELD(float, timeToLive) = 0;
    FIELD(float, delayHandleObstacleCollision) = 0;
    FIELD(float, delayHandleObjectCollision) = 0;
    FIELD(float, hitboxRotation) = 0;
    FIELD(bool, isWindbox) = false;
    FIELD(int, meleeNumberOfHit) = 1;
    FIELD(float, meleeIntervalBetweenHit) = 0;
    FIELD(Vector2, meleeRelativePositionToCharacter);
    FIELD(Vector2, meleeDimension);  // of every kind that is a box
    FIELD(float, hitboxRadius) = 0;  // of a MeleeSphere
    FIELD(bool, meleeDrawGizmos) = false;
    FIELD(std::string, meleeIgnoreWhileSkillIdsAreUsing);  // joined by commas
    FIELD(std::string, meleeNotificationVfxPrefabPath);
    FIELD(std::string, meleeImpactVfxPrefabPath);
    FIELD(float, meleeDefIgnoreChance) = 0;
    FIELD(bool, meleeIgnoreHeroPosOnYAxis) = false;
    FIELD(bool, meleeStandstillAfterCreation) = false;
};

// What a skill's text says of a shot besides. Velocities and rays are for a caster facing right.
struct ShotValues {
    RECORD(ShotValues)
    FIELD(RangerProjectileDirectionSpread, rangerProjectileDirectionSpread,
          NameOf<RangerProjectileDirectionSpread>{}) = RangerProjectileDirectionSpread::Single;
    FIELD(Vector2, rangerProjectileVelocity);
    FIELD(Vector2, rangerProjectileRay1);      // an outer direction of a spread
    FIELD(Vector2, rangerProjectileRay2);      // the other outer direction
    FIELD(int, rangerProjectileRayCount) = 0;  // how many rays come between the outer ones
    FIELD(float, rangerProjectileHitboxRadius) = 0;
    FIELD(float, rangerProjectileDamageRadius) = 0;
    FIELD(bool, destroyInCenterProjectile) = false;
    FIELD(bool, dontDestroyOnObstacleHit) = false;
    FIELD(bool, rangerProjectileSpawnPositionRelativeToFacingDirection) = true;
    FIELD(float, projectileCastingDelay) = 0;
    FIELD(CoordinateOrigin, coordinateOrigin, NameOf<CoordinateOrigin>{}) = CoordinateOrigin::CasterPosition;
    FIELD(int, xAxisDensity) = 1;  // evenly spaced places across the amplitude
    FIELD(int, yAxisDensity) = 1;
    FIELD(float, xAxisAmplitude) = 0;
    FIELD(float, yAxisAmplitude) = 0;
    FIELD(float, waitTimeFromLockToLaunch) = 0;
    FIELD(float, penetrateProjectileDamageReductionMultiplier) = 1;
    FIELD(float, speed) = 0;
    FIELD(float, angleStep) = 0;
    FIELD(int, spreadCount) = 1;
    FIELD(float, maxAngleFromDownVector) = 0;
    FIELD(bool, lockTargetPosition) = false;
    FIELD(Vector2, lockTargetOffset);
    FIELD(HitboxLockTargetDirection, lockTargetDirection) = HitboxLockTargetDirection::Global;
};

struct ProjectileTrajectoryParams {
    ProjectileTrajectoryType type = ProjectileTrajectoryType::Default;
    Ref<ITrajectoryConfig> config{};

    bool IsDefaultTrajectory() const { return type == ProjectileTrajectoryType::Default; }
};

// What a Damage frame launches.
struct Damage : DamageValues {
    ProjectileType projectileType = ProjectileType::Melee;
    int projectileCount = 1;
    HitboxParams hitboxParams;
    HitboxModifiers hitboxModifiers;
    Vector2 spawnPosition;
    ProjectileTrajectoryParams trajectoryParams;

    Vector2 GetSpawnPosition() const { return spawnPosition; }
    void SetSpawnPosition(Vector2 position) { spawnPosition = position; }
    CoordinateOrigin GetSpawnAnchor() const { return hitboxParams.spawnAnchor; }
    void SetWorldPosition(Vector2 position) {  // whatever the caster does until then
        spawnPosition = position;
        hitboxParams.spawnAnchor = CoordinateOrigin::WorldPosition;
    }
};

// A hitbox held beside the caster, or standing at a place of the world.
struct MeleeDamage : Damage {
    Ref<GameObject> meleeNotificationVfxPrefab;
    Ref<GameObject> meleeImpactVfxPrefab;
};

// Something that flies, falls or comes back.
struct RangerDamage : Damage, ShotValues {
    Ref<GameObject> rangerProjectilePrefab;
    Ref<GameObject> rangerProjectileDestroyVfxPrefab;
    Ref<GameObject> rangerProjectileImpactVfxPrefab;
    Ref<GameObject> vfxPrefab;  // at the launch
};

}
