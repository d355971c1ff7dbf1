#pragma once
#include "game/config/config_manager.h"
#include "game/records/item_info.h"

namespace config {

// A reward as table texts write it; a kind that doesn't exist is logged and becomes Invalid.
Ref<player_data::ItemInfo> ParseItemInfo(std::string_view itemType, int value, int quantity);

}
