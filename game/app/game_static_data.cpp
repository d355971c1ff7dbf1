#include "game/app/game_static_data.h"
#include <algorithm>

namespace app {

void GameStaticData::Reset() {
    enableNotiAskForRate = false;
    enableNotiAskForSave = false;
    petSelected = nullptr;
    hasLoseInDungeon = false;
    isInTutorialArena = false;
}

void GameStaticData::CacheCamera(const Ref<Camera>& camera) {
    if (std::find(cacheCameras.begin(), cacheCameras.end(), camera) == cacheCameras.end())
        cacheCameras.push_back(camera);
}

void GameStaticData::RemoveCacheCamera(const Ref<Camera>& camera) { std::erase(cacheCameras, camera); }

}
