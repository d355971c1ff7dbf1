#pragma once
#include "engine/core/math.h"
#include "engine/core/ref.h"

namespace config {
class MonsterData;
}

namespace battle {
using namespace engine;

enum class SpawnSource : int;

// The request for one monster.
struct MobSpawnInfo {
    static constexpr const char* SPAWNER = "spawner";

    Vector3 position;
    int groupId = 0, subId = 0, level = 0;
    int ticketId = 0;
    SpawnSource spawnSource{};             // the dungeon's triggers
    Ref<config::MonsterData> monsterData;  // none: the battle mode makes it from the ids
};

}
