/*
 * Keeps the session's list of cameras, in which each camera stands at most once.
 */
#include "game/app/game_static_data.h"
#include "engine/core/lists.h"

namespace app {

void GameStaticData::CacheCamera(const Ref<Camera>& camera) { AddOnce(cacheCameras, camera); }
void GameStaticData::RemoveCacheCamera(const Ref<Camera>& camera) { std::erase(cacheCameras, camera); }

}
