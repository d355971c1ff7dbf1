#pragma once
#include "engine/scene/scene.h"
#include "game/battle/skills/core/skill_terms.h"

namespace battle {

class ModifierConfig;

struct HitboxParams {
    int id = 0;         // of the hitboxes of one part that touch an enemy, the lowest hits
    int partId = -1;    // hitboxes of one part share their memory of whom they hit; negative: of no part
    int rehitRate = 0;  // authored frames until the part may hit the same enemy again; 0: never
    int maxEnemyHitCount = 0;
    bool hitEnemy = true;
    bool hitAlly = false;
};

struct HitboxPositionParams {
    CoordinateOrigin spawnAnchor = CoordinateOrigin::CasterPosition;
    Vector2 spawnPosition{};
    bool lockedByFacingDirection = false;
};

// What the hits of one frame bring with them.
struct HitboxModifiers {
    std::vector<Ref<ModifierConfig>> modifierConfigs{};
};

struct HitboxLockTargetParams {
    bool enabledLockTargetPosition = false;
    Vector2 lockTargetOffset{};
    HitboxLockTargetDirection lockTargetDirection = HitboxLockTargetDirection::Global;
};

struct ProjectileTrajectoryParams {
    ProjectileTrajectoryType type = ProjectileTrajectoryType::Default;
    Ref<ITrajectoryConfig> config{};

    bool IsDefaultTrajectory() const { return type == ProjectileTrajectoryType::Default; }
};

// What a Damage frame launches. Times are seconds.
struct Damage {
    ProjectileType projectileType = ProjectileType::Melee;
    int projectileCount = 1;
    bool shouldTriggerOnHitTarget = false;  // hits carry the skill's on-hit effects and play its impact sound
    bool shouldTriggerOnHitTargetWithFirstHitOnly = false;
    bool isWindbox = false;
    float damageMultiplier = 1;
    float timeToLive = 0;
    float delayHandleObstacleCollision = 0;
    float delayHandleObjectCollision = 0;
    HitboxParams hitboxParams;
    HitboxPositionParams hitboxPositionParams;
    HitboxModifiers hitboxModifiers;
    ProjectileTrajectoryParams trajectoryParams;
    Vector2 meleeDimension;  // of every kind that is a box
    int meleeNumberOfHit = 1;
    float meleeIntervalBetweenHit = 0;
    bool showTrueGizmo = false;

    int MaxEnemyHitCount() const { return hitboxParams.maxEnemyHitCount; }
    Vector2 GetSpawnPosition() const { return hitboxPositionParams.spawnPosition; }
    void SetSpawnPosition(Vector2 position) { hitboxPositionParams.spawnPosition = position; }
    CoordinateOrigin GetSpawnAnchor() const { return hitboxPositionParams.spawnAnchor; }
    void SetWorldPosition(Vector2 position) {  // whatever the caster does until then
        hitboxPositionParams.spawnPosition = position;
        hitboxPositionParams.spawnAnchor = CoordinateOrigin::WorldPosition;
    }
    bool IsSpawnPositionLockedByFacingDirection() const { return hitboxPositionParams.lockedByFacingDirection; }
};

// A hitbox held beside the caster, or standing at a place of the world.
struct MeleeDamage : Damage {
    float meleeRotation = 0;
    float hitboxRadius = 0;  // of a MeleeSphere
    std::vector<std::string> meleeIgnoreWhileSkillIdsAreUsing;
    Ref<GameObject> meleeNotificationVfxPrefab;
    Ref<GameObject> meleeImpactVfxPrefab;
    float ignoreDefChance = 0;
    bool meleeIgnoreHeroPosOnYAxis = false;
    bool standstillAfterCreation = false;
};

// Something that flies, falls or comes back. Velocities and rays are for a caster facing right.
struct RangerDamage : Damage {
    Ref<GameObject> rangerProjectilePrefab;
    int rangerProjectileDirectionSpread = 0;  // single, multiple, all round
    Vector2 rangerProjectileVelocity;
    Vector2 rangerProjectileRay1;
    Vector2 rangerProjectileRay2;
    int rangerProjectileRayCount = 0;  // between the two
    float rangerProjectileHitboxRadius = 0;
    float rangerProjectileDamageRadius = 0;
    bool destroyInCenterProjectile = false;
    bool dontDestroyOnObstacleHit = false;
    Ref<GameObject> rangerProjectileDestroyVfxPrefab;
    Ref<GameObject> rangerProjectileImpactVfxPrefab;
    float projectileCastingDelay = 0;
    Ref<GameObject> vfxPrefab;  // at the launch
    CoordinateOrigin coordinateOrigin = CoordinateOrigin::CasterPosition;
    int xAxisDensity = 1;
    float xAxisAmplitude = 0;
    int yAxisDensity = 1;
    float yAxisAmplitude = 0;
    float speed = 0;
    float angleStep = 0;
    int spreadCount = 0;
    float maxAngleFromDownVector = 0;
    float waitTimeFromLockToLaunch = 0;
    float penetrateProjectileDamageReductionMultiplier = 1;
    HitboxLockTargetParams lockTargetParams;
};

}
