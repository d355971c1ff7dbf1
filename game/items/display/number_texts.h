#pragma once
#include "game/records/items/item_types.h"

// Numbers as the screens of items show them.
namespace items {

std::string StatValueText(StatType type, double value);  // 12.5%
std::string SlotCountText();                             // the current hero's equipment and his room for it: 57/80

}
