#pragma once
#include "engine/scene/scene.h"

// What a skill needs of the battle around it.
namespace battle {
using namespace engine;

class Character;
class CinematicCameraControl;
class EventFrame;
class Modifier;

using Characters = std::vector<Ref<Character>>;

enum class FindingFilter { ExcludeMe, ExcludeAllies, ExcludeEnemies, ExcludeDead };

// Whom a search leaves out: {FindingFilter::ExcludeMe, FindingFilter::ExcludeDead}.
class FindingFilters {
public:
    FindingFilters(std::initializer_list<FindingFilter> filters = {}) {
        for (FindingFilter filter : filters) bits |= 1u << int(filter);
    }
    bool Has(FindingFilter filter) const { return bits & 1u << int(filter); }

private:
    unsigned bits = 0;
};

struct ViewPortBoundary {
    float minX = 0, maxX = 0, maxY = 0, minY = 0;
};

// The world as a skill sees it.
class Environment : public RegionObject {
public:
    // Searches include their edge. The relative position is not mirrored by the subject's facing.
    virtual Characters FindNearbyCharacters(const Ref<Character>& subject, Vector3 relativePosition, float distance,
                                            FindingFilters filter) = 0;
    virtual Characters FindCharactersWithIn(const Ref<Character>& subject, Vector3 center, Vector2 size,
                                            FindingFilters filter) = 0;

    virtual float MostLeftOfMap() = 0;
    virtual float MostRightOfMap() = 0;
    virtual float CeilOfMap() = 0;
    virtual float GroundOfMap(float positionOnXAxis) = 0;

    virtual void PlayCameraFx(const Ref<Character>& caster, const Ref<EventFrame>& ef) = 0;
    virtual void PlaySfx(const Ref<EventFrame>& ef) = 0;
    virtual void PlayLoop(const std::string& path) = 0;                          // until it fades out
    virtual void FadeoutSfx(const std::string& path, float seconds = 0.5f) = 0;  // his own alone

    // Effects from the pool.
    virtual Ref<GameObject> ObtainSceneObject(const Ref<GameObject>& asset) = 0;
    virtual Ref<GameObject> ObtainSceneObject(const std::string& path) = 0;
    virtual Ref<GameObject> ObtainSceneObject(const std::string& path, const Ref<GameObject>& asset) = 0;
    virtual void RecycleVfx(const Ref<GameObject>& vfx) = 0;

    virtual ViewPortBoundary ViewPortBoundaryInWorldPosition() = 0;
    virtual void StopCameraFromTrackingTargets() = 0;
    virtual void StartCameraToTrackPosition(Vector2 position) = 0;
    virtual void StartCameraToTrackEntity(int entityId) = 0;
    virtual void CinematicControl(const Ref<CinematicCameraControl>& control) = 0;
    virtual void StopCameraFromTrackingOnYAxis() = 0;
    virtual void StartCameraToTrackingOnYAxis() = 0;

    virtual bool IsHoldingAttack() = 0;
};

// Turns a Buff frame into the modifier for one target; none when its chance missed.
class BuffFactory : public RegionObject {
public:
    virtual Ref<Modifier> Create(const Ref<EventFrame>& ef, const Ref<Character>& caster,
                                 const Ref<Character>& target) = 0;
};

class MonsterSpawner : public RegionObject {
public:
    using OnSpawnSuccess = Callback<Ref<GameObject>, int>;
    virtual void Spawn(const std::string& id, float x, float y, OnSpawnSuccess onSpawnSuccess) = 0;
};

// For skills shown outside a dungeon.
class DoNothingMonsterSpawner : public MonsterSpawner {
public:
    void Spawn(const std::string& id, float x, float y, OnSpawnSuccess onSpawnSuccess) override;
};

}
