#pragma once
#include "game/battle/board/mob_spawn_info.h"
#include "engine/core/callback.h"
#include "engine/scene/scene.h"
#include <optional>

namespace battle {
class Entity;
}

namespace devtools {
using namespace engine;

// A monster for which a developer asks in the running battle. It comes once its model, the monsters that it summons and
// the effects of all their skills are loaded; if one of these is missing, it doesn't come at all.
class RequestedMonster : public RegionObject {
public:
    // Reads an id like 1002_2_1: group, sub id and level, which may be left out. None, with a word in the log, when
    // there is no such monster.
    static std::optional<battle::MobSpawnInfo> Find(const std::string& id, const Vector3& position);

    explicit RequestedMonster(const battle::MobSpawnInfo& mob, Callback<Ref<battle::Entity>> onSpawn = {})
        : mob(mob), onSpawn(std::move(onSpawn)) {}
    void Load();

private:
    void LoadCharacter(int groupId, int subId);
    void LoadNeedsOf(const Ref<GameObject>& character);
    void CountDown();
    void Spawn();

    const battle::MobSpawnInfo mob;
    const Callback<Ref<battle::Entity>> onSpawn;
    std::vector<std::string> asked, skillPrefabPaths;
    int pending = 0;
};

}
