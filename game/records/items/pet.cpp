/*
 * Fills, empties and looks up the slots of a pet, with the text of the equipment type as key and
 * -1 for an empty slot.
 */
#include "game/records/items/pet.h"

namespace items {

void PetEquippedEquipmentData::EquipEquipment(EquipmentType type, int collectId) {
    for (auto slot : slots)
        if (slot == type) Equip(ToText(type), collectId);
}

// Writes -1 instead of erasing the key, so the slot stays in the map as an empty one.
void PetEquippedEquipmentData::UnEquipEquipment(EquipmentType type) { Equip(ToText(type), -1); }

void PetEquippedEquipmentData::UnequipAll() {
    for (auto slot : slots) UnEquipEquipment(slot);
}

int PetEquippedEquipmentData::GetEquipped(std::string_view key) {
    if (!equippedEquipmentData.Contains(key)) Equip(key, -1);
    return equippedEquipmentData.At(key);
}

int PetEquippedEquipmentData::GetEquippedEquipmentCollectId(EquipmentType type) { return GetEquipped(ToText(type)); }

bool PetEquippedEquipmentData::IsEquippedEquipment(int collectId) const {
    for (auto& [key, worn] : equippedEquipmentData)
        if (worn == collectId) return true;
    return false;
}

}
