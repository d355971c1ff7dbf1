#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/app/system.h"

namespace app {

Ref<config::ConfigManager> GameStaticData::GetConfigManager() { return Service::Get<DefaultSystem>()->GetSubSystem<config::ConfigSubSystem>()->GetConfigManager(); }

}
