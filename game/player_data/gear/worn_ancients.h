#pragma once
#include "game/config/items/ancient_formulas.h"
#include "game/player_data/gear/worn_equipment.h"

// Which ancients a hero wears: two at most, and never two with the same skill. Lists go by slot.
namespace items::AncientUtils {

inline std::vector<SlotType> AncientSlotTypes() { return {SlotType::SLOT_1, SlotType::SLOT_2}; }
Equipments GetEquippedAncients(const player_data::MainCharacterData& hero);
std::vector<ChargedAncientSkill> GetListAncientSkillEquipped(const player_data::MainCharacterData& hero);

}
