/*
 * Sets up the engine's backend from the build's settings, where a given address goes before the
 * built one.
 */
#include "game/online/backend/connection.h"
#include "engine/io/backend.h"
#include "engine/scene/assets.h"
#include "game/app/build_config.h"
#include "game/online/arena/arena_cache.h"

namespace online {

static std::string Seed() {
    auto seed = engine::Assets::Load<engine::TextAsset>("Service/Seed");
    return seed ? seed->text : "";
}

void ConnectBackend(const std::string& address) {
    auto build = engine::Assets::Settings<app::BuildConfig>();
    engine::backend::Settings settings;
    settings.address = address.empty() ? build->backendAddress : address;
    settings.onMove = ArenaLeaderBoardCacheData::BringFrom;
    settings.guestDomain = build->guestDomain;
    // Hands over the function itself, so the text isn't loaded here but when the backend calls it.
    if (engine::Assets::Exists("Service/Seed")) settings.seed = Seed;
    engine::backend::Configure(settings);
}

}
