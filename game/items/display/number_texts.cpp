/*
 * Writes numbers for the item screens. Stats are scaled before they are rounded, so 0.125 with
 * multiplier 100 and one decimal or more reads 12.5 before its unit is added.
 */
#include "game/items/display/number_texts.h"
#include "engine/core/text.h"
#include "game/items/display/item_texts.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/player_data/current_hero.h"

namespace items {

std::string StatValueText(StatType type, double value) {
    auto visual = EquipmentTools::GetStatOnVisual(type);
    return Utils::SubstatValueFormat(type, value * visual.multiplier) + visual.ext;
}

std::string SlotCountText() {
    const int places = EquipmentTools::GetCurrentInventorySlot(*player_data::CurrentHero());
    return Format("{0}/{1}", EquipmentTools::GetNumOfEquipmentInInventory(), places);
}

}
