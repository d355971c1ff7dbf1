#include "game/battle/board/game_object_spawner.h"

namespace dungeon {

Ref<GameObject> GameObjectSpawner::SpawnCharacter() { return GameObject::New("Character"); }

Ref<GameObject> GameObjectSpawner::SpawnMonster(const std::string& id) { return GameObject::New("Monster" + id); }

Ref<GameObject> GameObjectSpawner::SpawnMonster(const std::string& id, float spawnX, float spawnY, battle::SpawnSource,
                                                Callback<Ref<GameObject>, int>) {
    auto monster = SpawnMonster(id);
    monster->SetPosition({spawnX, spawnY, monster->Position().z});
    return monster;
}

}
