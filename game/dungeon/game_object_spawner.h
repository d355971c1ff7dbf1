#pragma once
#include "engine/scene/scene.h"

namespace battle {
enum class SpawnSource : int;
}

namespace dungeon {
using namespace engine;

// Brings monsters into the running battle, and tells of each when it stands there.
// TODO(dungeon): the spawner of a run, with its other kinds of objects
class GameObjectSpawner : public RegionObject {
public:
    virtual void SpawnMonster(const std::string& id, float spawnX, float spawnY, battle::SpawnSource spawnSource,
                              Callback<Ref<GameObject>, int> onSpawnSuccess) = 0;
};

}
