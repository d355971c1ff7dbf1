#include "game/app/game_static_data.h"
#include "engine/core/lists.h"

namespace app {

void GameStaticData::Reset() {
    enableNotiAskForRate = false;
    enableNotiAskForSave = false;
    hasLoseInDungeon = false;
    isInTutorialArena = false;
    lastAdventureDungeonId = lastBloodyDungeonId = -1;  // each goes on along his own road
    newFloorUnlock = 0;
    isAcceptPlayHellMode = false;
}

void GameStaticData::CacheCamera(const Ref<Camera>& camera) { AddOnce(cacheCameras, camera); }
void GameStaticData::RemoveCacheCamera(const Ref<Camera>& camera) { std::erase(cacheCameras, camera); }

}
