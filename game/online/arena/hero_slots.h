/*
 * Translates between a duellist's slots and the types of equipment by the spelling of their names,
 * so a name that is changed in one enum must be changed in the other.
 */
#pragma once
#include "game/records/items/item_types.h"

namespace online {
using items::EquipmentType;

// The places where a duellist wears something.
ENUM(SlotSelect, WEAPON, HELMET, CHEST_ARMOR, PANT, RING, AMULET, COSMETIC_WEAPON, COSMETIC_HELMET,
     COSMETIC_CHEST_ARMOR, COSMETIC_WING, PET, ANCIENT_1, ANCIENT_2, UNDEFINED)

struct EquipmentTypeExtension {
    static EquipmentType ToEquipmentType(SlotSelect slot) {  // UNDIFINED for the pet's
        // The two ancient slots share one type, whose name matches neither.
        if (slot == SlotSelect::ANCIENT_1 || slot == SlotSelect::ANCIENT_2) return EquipmentType::ANCIENT;
        return FindEnum<EquipmentType>(ToText(slot)).value_or(EquipmentType::UNDIFINED);
    }
    static SlotSelect ToSlotSelect(EquipmentType type) {
        // The way back always gives the first slot, so ANCIENT_2 doesn't survive a round trip.
        if (type == EquipmentType::ANCIENT) return SlotSelect::ANCIENT_1;
        return FindEnum<SlotSelect>(ToText(type)).value_or(SlotSelect::UNDEFINED);
    }
};

}
