#include "game/online/backend/connection.h"
#include "engine/io/backend.h"
#include "engine/scene/assets.h"
#include "game/app/build_config.h"

namespace online {

constexpr const char* seed = "Service/Seed";
constexpr const char* guestDomain = "guest.lanternroad.example";

void ConnectBackend(const std::string& address) {
    engine::backend::Settings settings;
    settings.address = address.empty() ? engine::Assets::Settings<app::BuildConfig>()->backendAddress : address;
    settings.guestDomain = guestDomain;
    if (settings.address.empty() && engine::Assets::Exists(seed))
        settings.seed = engine::Assets::Load<engine::TextAsset>(seed)->text;
    engine::backend::Configure(settings);
}

}
