#pragma once
#include "game/records/items/equipment.h"

// Equipment for the current hero, rolled by the game's own tables and put into his bag without a popup.
namespace runner {

engine::Ref<items::EquipmentConfigId> RollGear(items::EquipmentType type, items::Rarity rarity,
                                               items::EquipmentTier tier);
engine::Ref<items::EquipmentCollectData> GiveGear(const engine::Ref<items::EquipmentConfigId>& rolled);
void Wear(const engine::Ref<items::EquipmentCollectData>& item);

}
