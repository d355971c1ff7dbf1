#pragma once
#include "engine/scene/physics.h"

namespace dungeon {
class DungeonConfigInspector;
}
namespace dungeon::Configs {
class DungeonConfig;
}

namespace battle {
using namespace engine;

class MovementInfluenceByEnvironmentConfig;

// On the root of a map's colliders: its four edges. The boxes below `bottom` are the ground.
class MapColliderBoundariesConfig : public Component {
    RECORD(MapColliderBoundariesConfig, Component)
    FIELD(Ref<GameObject>, left);
    FIELD(Ref<GameObject>, right);
    FIELD(Ref<GameObject>, top);
    FIELD(Ref<GameObject>, bottom);
    const std::vector<Ref<BoxCollider>>& GetColliders();     // of the ground, from left to right
    Vector3 ClampPositionToGround(const Vector3& position);  // unchanged beyond the ground's ends

private:
    std::vector<Ref<BoxCollider>> colliders;
};

// What loading the environment has made, for those who need it later.
class DungeonConfigCacheData : public RegionObject {
public:
    Ref<dungeon::Configs::DungeonConfig> dungeonConfig;
    Ref<dungeon::DungeonConfigInspector> dungeonConfigInspector;
    Ref<GameObject> dungeonVisual;
    Ref<GameObject> dungeonCameraConfig;
    Ref<GameObject> mainCamera;
    Ref<MapColliderBoundariesConfig> dungeonColliderConfig;
    Ref<MovementInfluenceByEnvironmentConfig> movementInfluenceByEnvironmentConfig;  // may be none

    const Ref<MapColliderBoundariesConfig>& GetDungeonTerrainCollider() const { return dungeonColliderConfig; }
    const Ref<MovementInfluenceByEnvironmentConfig>& GetMovementInfluenceByEnvironmentConfig() const {
        return movementInfluenceByEnvironmentConfig;
    }
};

}
