/*
 * Makes bare objects, named after what they stand for.
 */
#include "game/battle/board/game_object_spawner.h"

namespace battle {

Ref<GameObject> GameObjectSpawner::SpawnCharacter() { return GameObject::New("Character"); }

Ref<GameObject> GameObjectSpawner::SpawnMonster(const std::string& id) { return GameObject::New("Monster" + id); }

Ref<GameObject> GameObjectSpawner::SpawnMonster(const std::string& id, float spawnX, float spawnY, SpawnSource,
                                                Callback<Ref<GameObject>, int>) {
    // Calls the virtual overload, so a subclass that overrides just that one changes what is
    // placed here too.
    auto monster = SpawnMonster(id);
    monster->SetPosition({spawnX, spawnY, monster->Position().z});
    return monster;
}

}
