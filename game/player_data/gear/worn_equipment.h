#pragma once
#include "game/records/character_data.h"
#include "game/records/items/inventory.h"

namespace config {
class CharacterActiveSkillStat;
}

// What a hero wears and keeps, and how much room is left in his bag.
namespace items::EquipmentTools {
using player_data::MainCharacterData;

// ---- Slots. An ancient's DEFAULT slot is its first.
Ref<EquipmentCollectData> GetEquipmentEquippedInSlot(const MainCharacterData& hero, EquipmentType type,
                                                     SlotType slotType = SlotType::DEFAULT);  // or none
Equipments GetWornEquipments(const MainCharacterData& hero);  // in the order of the types
Equipments GetWornEquipments(const MainCharacterData& hero, PetCollectData& pet);
bool IsEquippedEquipment(const MainCharacterData& hero, int equipmentCollectId);  // by him or one of his pets

// Each piece that his save holds: in the bag, in a reforge that he hasn't decided on, and offered by the vendor.
std::vector<Ref<EquipmentConfigId>> GetStoredEquipments(const MainCharacterData& hero);

// ---- Looks. Where nothing shows, they are visual 0, COMMON and not available.
CharacterVisualInfo GetEquipmentVisualInfo(const MainCharacterData& hero, EquipmentType type, bool checkEnableVisual);
CharacterVisualInfo GetCosmeticWingVisualId(const MainCharacterData& hero);

// ---- The skills that his weapon raises
std::vector<EquipmentSkillInfo> GetWeaponEquipmentActiveSkillInfo(const MainCharacterData& hero);
std::optional<EquipmentSkillInfo> GetEquipmentSkillInfoWithSkill(const MainCharacterData& hero,
                                                                 const Ref<config::CharacterActiveSkillStat>& skill);
bool IsEnhancedSkill(const Ref<config::CharacterActiveSkillStat>& skill, const MainCharacterData& hero);

// ---- The bag. Only equipment that nobody wears takes a place.
int GetCurrentInventorySlot(const MainCharacterData& hero);
int GetMaxInventoryExpandLevel();
int GetNumOfEquipmentInInventory();  // of the current hero
bool IsBagFull();                    // the same hero's

}
