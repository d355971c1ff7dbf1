/*
 * Builds a reward item from a table's kind, value and quantity, keeping the two numbers even when
 * the kind is unknown.
 */
#include "game/config/reward_rows.h"
#include "engine/core/log.h"

namespace config {
using player_data::ItemInfo, player_data::ItemType;

Ref<ItemInfo> ParseItemInfo(std::string_view itemType, int value, int quantity) {
    auto type = FindEnum<ItemType>(itemType);
    if (!type) LogError("parse item type error: {}", itemType);
    return Make<ItemInfo>(type.value_or(ItemType::Invalid), value, quantity);
}

}
