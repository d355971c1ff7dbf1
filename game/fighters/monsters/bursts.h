#pragma once
#include "game/fighters/generic/skill_parts.h"

// Fans of shots that stand in the air for a moment before they fly, and the chains that drag their catch along.
namespace battle {

ENUM(SpawnMode, Clockwise = 1, CounterClockwise = -1)
ENUM(LaunchMode, Together = 0, Independent)
ENUM(SpawnerPickingMode, Random = 0, RandomInList, Sequential)

// Angles are degrees, counter-clockwise from straight up. Nothing is mirrored by the caster's facing.
struct BurstsInfo {
    struct SpawnInfo {
        RECORD(SpawnInfo)
        FIELD(int, projectileIndex) = 1;  // among the Damage frames, from 1
        FIELD(int, projectileCount) = 0;
        FIELD(Vector2, spawnCenter);
        FIELD(float, spawnRadius) = 0;
        FIELD(float, spawnAngle) = 0;    // the width of the fan
        FIELD(float, initialAngle) = 0;  // its middle
        FIELD(SpawnMode, spawnMode) = SpawnMode::Clockwise;
        FIELD(float, spawnInterval) = 0;
        FIELD(LaunchMode, launchMode) = LaunchMode::Together;
        FIELD(float, delayLaunch) = 0;
        FIELD(float, projectileSpeed) = 0;
    };

    RECORD(BurstsInfo)
    FIELD(float, starupTime) = 0;
    FIELD(int, waveCount) = 0;
    FIELD(float, waveInterval) = 0;
    FIELD(float, delaySpawnProjectile) = 0;
    FIELD(std::vector<SpawnInfo>, spawnInfos);
    FIELD(SpawnerPickingMode, spawnerPickingMode) = SpawnerPickingMode::Random;
    FIELD(std::string, spawnerList);  // numbers of spawnInfos, from 1, joined by commas
    FIELD(float, initialAngleAmplitude) = 0;
    FIELD(int, initialAngleDensity) = 1;
};

// Its patterns: all Damage frames, and an effect marked Startup that announces each shot.
class Monster2000001Skill1_1 : public SkillWith<DefaultRangerSkill, BurstsInfo> {
public:
    // Holds a shot where it first was, until its time has come.
    class CustomTrajectory : public Projectile::Trajectory {
    public:
        explicit CustomTrajectory(float standbyTime) : standbyTime(standbyTime) {}
        void Update(float dt, const Ref<Projectile>& projectile, Vector3 currentPosition) override;

    private:
        float standbyTime, elapsedTime = 0;
        Vector3 startPos;
    };

    using SkillWith::SkillWith;
    void AddEventFrame(const Ref<EventFrame>& frame) override;
    void OnCast(const Ref<Character>& caster) override;
    bool IsChannelingFinish() const override;

protected:
    virtual void SetTrajectory(const Ref<Projectile>& projectile, float delay);
    void ScheduleEffect(const Ref<EventFrame>& pattern, float time, Vector2 position, Vector2 direction);

    void OnUpdate(float dt) override;
    void OnEnd() override { RestoreAnimationSpeed(); }
    void OnAfterVfxPlayed(const Ref<EventFrame>& ef, const Ref<GameObject>& vfx) override;
    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>& entity) override;
    bool UseCharacterFacingDirectionForCalculatingProjectileSpawnPosition() override { return false; }
    bool UseCharacterFacingDirectionForCalculatingProjectileVelocity() override { return false; }

private:
    struct Placing {
        Vector2 position, direction;
    };

    std::vector<int> PatternPool() const;
    int PickPattern();
    void GetWave();
    void InitVelocities();
    void SpawnProjectile(int index);
    void RestoreAnimationSpeed() const;

    std::vector<Ref<EventFrame>> damageEventFrame;
    Ref<EventFrame> vfxStartupEventFrame;
    float intervalWave = 0, randomInitialAngle = 0;
    mutable std::optional<float> originScaleTime;
    int waveCount = 0;
    std::size_t currentSpawnerIndex = 0;
    std::vector<int> pool, spawnerList;
    const BurstsInfo::SpawnInfo* currentSpawnInfo = nullptr;
    std::vector<Vector2> velocities;
    PlannedEffects<Placing> mappingVfxPositions;
    std::map<const EventFrame*, float> mappingProjectileDelay;
};

// A hit brings its frame's first effect to a target in the air, the second to one on the ground. A target who is
// shackled or stunned is dragged. A chain stops at a wall, where the effects marked Break are shown.
class Monster2000001Skill1_2 : public Monster2000001Skill1_1 {
public:
    class DragTrajectory : public CustomTrajectory {
    public:
        static constexpr float DEFAULT_DURATION = 0.15f;  // until its catch has slid onto it

        DragTrajectory(float standbyTime, Ref<EntityWorld> entityWorld)
            : CustomTrajectory(standbyTime), entityWorld(std::move(entityWorld)) {}
        void AddTarget(const Ref<Character>& target, Vector3 fromChain);
        void RemoveTarget(const Ref<Character>& target) { std::erase(targets, target); }
        void Stop(Vector3 position) { stopPos = position; }
        bool IsStopped() const { return stopPos.has_value(); }
        void Update(float dt, const Ref<Projectile>& projectile, Vector3 currentPosition) override;

    private:
        void Drag(const Ref<Character>& target, Vector3 head) const;

        Ref<EntityWorld> entityWorld;
        Characters targets;
        Vector3 offset;
        float offsetLength = 0, dragDuration = 0;
        std::optional<Vector3> stopPos;
    };

    using Monster2000001Skill1_1::Monster2000001Skill1_1;
    void AddEventFrame(const Ref<EventFrame>& frame) override;
    void OnProjectileHitTargetsForFirstTime(const Ref<Projectile>& projectile, const Characters& hitTargets) override;
    void OnProjectileHitObstacles(const Ref<Projectile>& projectile, const Obstacles& hitObstacles) override;

protected:
    void SetTrajectory(const Ref<Projectile>& projectile, float delay) override;
    void PostModifierInfoAddition(const Ref<EventFrame>& ef, const Ref<DamageInfo>& damageInfo) override;
    bool ShouldDestroyProjectileOnObstacleHit() override { return false; }

private:
    std::vector<Ref<EventFrame>> vfxBreakEventFrames;
    std::map<const Projectile*, Ref<DragTrajectory>> trajectories;
    std::map<const Character*, Ref<DragTrajectory>> shackledTargets;
};

}
