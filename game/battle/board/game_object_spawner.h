#pragma once
#include "engine/scene/scene.h"

namespace battle {
using namespace engine;

enum class SpawnSource : int;

// Brings monsters into the running battle, and tells of each, with its ticket, when it stands there.
// This one makes bare objects and tells nobody, for test scenes.
class GameObjectSpawner : public RegionObject {
public:
    virtual Ref<GameObject> SpawnCharacter();
    virtual Ref<GameObject> SpawnMonster(const std::string& id);
    virtual Ref<GameObject> SpawnMonster(const std::string& id, float spawnX, float spawnY, SpawnSource spawnSource,
                                         Callback<Ref<GameObject>, int> onSpawnSuccess);
};

}
