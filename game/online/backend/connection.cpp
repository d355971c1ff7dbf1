#include "game/online/backend/connection.h"
#include "engine/io/backend.h"
#include "engine/scene/assets.h"
#include "game/app/build_config.h"

namespace online {

constexpr const char* seed = "Service/Seed";

void ConnectBackend(const std::string& address) {
    auto build = engine::Assets::Settings<app::BuildConfig>();
    engine::backend::Settings settings;
    settings.address = address.empty() ? build->backendAddress : address;
    settings.guestDomain = build->guestDomain;
    if (settings.address.empty() && engine::Assets::Exists(seed))
        settings.seed = engine::Assets::Load<engine::TextAsset>(seed)->text;
    engine::backend::Configure(settings);
}

}
