#pragma once
#include "game/records/items/pet.h"

namespace runner {

// A pet for the current hero, rolled by the game's own tables and stored without a popup.
// `kind` is a category of looks: "pet" for any, or a name such as "mudling".
engine::Ref<items::PetCollectData> GivePet(const std::string& kind, items::Rarity rarity, items::EquipmentTier tier);

}
