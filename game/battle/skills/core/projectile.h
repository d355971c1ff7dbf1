#pragma once
#include "engine/core/math.h"
#include "game/battle/skills/core/skill_terms.h"
#include "game/battle/terms/movement_terms.h"

namespace battle {

class Character;
class Skill;

using Characters = std::vector<Ref<Character>>;

// The shape of a projectile. What is relative is authored for a caster facing left; angles are degrees.
class Collider : public RegionObject {
public:
    virtual ColliderShape Shape() const = 0;
    virtual Vector2 Dimension() const = 0;
    virtual float Radius() const = 0;
    virtual Vector3 RelativePositionToCharacter() const = 0;
    virtual float RelativeEulerAngle() const = 0;
    virtual Vector3 WorldPosition() const = 0;
    virtual void SetWorldPosition(Vector3 position) = 0;
    virtual Quaternion WorldRotation() const = 0;
    virtual void SetWorldRotation(float angle) = 0;
};

class Obstacle : public RegionObject {
public:
    virtual std::string Name() const = 0;
};

// Tells what a shape touches.
class Collision : public RegionObject {
public:
    virtual Characters FindCharactersCollideWith(const Ref<Collider>& collider) = 0;
    virtual std::vector<Ref<Obstacle>> FindObstaclesCollideWith(const Ref<Collider>& collider) = 0;
};

// Whom a projectile may hit, and how often.
struct ProjectileTargetFilterParams {
    int hitboxId = 0;
    int partId = -1;    // negative: a free projectile, which filters for itself
    int rehitRate = 0;  // authored frames, within a part
    int maxEnemyHitCount = 0;
    int numberOfHit = 0;
    float intervalBetweenHit = 0;
    bool hitEnemy = true;
    bool hitAlly = false;
};

// A volume that hits: a blade's sweep, an arrow, a falling rock. It reports its hits and its end to its skill.
class Projectile : public RegionObject {
public:
    // A motion of its own, on top of what its kind does.
    class Trajectory : public RegionObject {
    public:
        virtual Direction AdjustCharacterFacingDirectionParam(
            Direction currentDirection, Direction /*directionAtTheTimeOfFirstProjectileCreation*/) {
            return currentDirection;
        }
        virtual Vector3 AdjustCharacterPositionParam(Vector3 currentCharacterPosition,
                                                     Vector3 /*characterPositionAtTheTimeOfFirstProjectileCreation*/) {
            return currentCharacterPosition;
        }
        virtual void Update(float dt, const Ref<Projectile>& projectile, Vector3 currentPosition) = 0;
    };

    Projectile(Ref<Skill> skill, Ref<Collision> collision, Ref<Collider> collider,
               ProjectileTargetFilterParams targetFilterParams, float delayHandleObstacleCollision,
               float delayHandleObjectCollision);

    // ---- One step: it moves and finds whom it touches, they are filtered by itself or by its part, the rest are hit
    virtual void UpdateCollidedTargets(float dt);
    void FilterEnemies();
    const Characters& GetFilteredEnemies() const { return filteredEnemies; }  // nearest to the caster first
    void SetFilteredEnemies(Characters enemies) { filteredEnemies = std::move(enemies); }
    void UpdateHit();  // obstacles and its end count only in a step in which it hits nobody
    virtual bool IsFinish() const = 0;
    void Destroy();
    bool IsDestroyed() const { return isDestroyed; }

    virtual Ref<Collider> GetCollider() const = 0;
    virtual Vector3 Position() const = 0;
    virtual void SetPosition(Vector3 position) = 0;
    virtual Vector3 Velocity() const = 0;
    virtual void SetVelocity(Vector3 velocity) = 0;
    virtual Quaternion Rotation() const = 0;
    virtual Ref<Trajectory> GetTrajectory() const = 0;
    virtual void SetTrajectory(const Ref<Trajectory>& trajectory) = 0;

    float AgeInSeconds() const { return elapsed; }
    bool IsEnabledCollision() const { return enabledCollision; }
    void SetEnabledCollision(bool on) { enabledCollision = on; }  // with characters; obstacles still count
    void PutExtras(std::string_view key, const Ref<Object>& value) { extras[key] = value; }
    Ref<Object> GetExtras(std::string_view key) const;   // raises for an unknown key
    Ref<Object> FindExtras(std::string_view key) const;  // none for one

    int MaxEnemyPerHit() const { return targetFilterParams.maxEnemyHitCount; }
    int GetRehitRate() const { return targetFilterParams.rehitRate; }
    int GetHitboxId() const { return targetFilterParams.hitboxId; }
    int GetPartId() const { return targetFilterParams.partId; }
    bool IsFreePart() const { return targetFilterParams.partId < 0; }
    bool CanHitEnemy() const { return targetFilterParams.hitEnemy; }
    bool CanHitAlly() const { return targetFilterParams.hitAlly; }

protected:
    virtual void UpdateTrajectory(float dt) = 0;
    virtual Characters FindAdditionalCollidedCharacters() { return {}; }  // those caught in the splash of a hit
    virtual Characters PickInterestedOnesFrom(const Characters& touched) = 0;
    virtual bool ShouldFilterMaxEnemyHitCount() const { return true; }  // over its whole life
    virtual void OnDestroy() = 0;

    const Ref<Skill> skill;
    const Ref<Collision> collision;
    Ref<Collider> collider;
    const ProjectileTargetFilterParams targetFilterParams;

private:
    bool MayHit(const Character& character) const;
    void SortByDistanceToCaster();
    void ReportObstaclesAndEnd();

    float delayHandleObstacleCollision;
    float delayHandleObjectCollision;
    float elapsed = 0;
    bool isDestroyed = false;
    bool enabledCollision = true;
    Characters filteredEnemies;
    Characters hitEnemiesSoFar;
    OrderedMap<Ref<Object>> extras;
};

// The hitboxes of one attack. They share the memory of whom they have hit, and the lowest hitbox id has the first pick.
class ProjectilePart : public RegionObject {
public:
    explicit ProjectilePart(int id) : id(id) {}

    const int id;
    void Add(const Ref<Projectile>& projectile);
    void Update(float dt);
    void Remove(const Ref<Projectile>& projectile);
    bool IsEmpty() const { return projectiles.empty(); }
    void Destroy() { projectiles.clear(); }

private:
    struct HitLog {
        Ref<Character> character;
        int hitCount = 0;
        float lastHitTime = 0;
    };
    bool LogHit(const Ref<Character>& character, int rehitRate);

    float elapsed = 0;
    std::vector<Ref<Projectile>> projectiles;
    std::vector<HitLog> charactersAndHitLogs;
};

}
