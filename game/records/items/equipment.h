#pragma once
#include "game/records/items/item_types.h"

// What an item of equipment is, and what its owner has made of it. All of it is saved.
namespace items {

struct EquipmentStat {
    RECORD(EquipmentStat)
    FIELD(float, value) = 0;  // fractions for percent stats
    FIELD(StatType, type) = StatType::BONUS_ATK;
    FIELD(float, cacheValueBeforeRebalance144) = 0;
};

struct ActiveSkill {
    RECORD(ActiveSkill)
    FIELD(std::string, id);
    FIELD(int, level) = 0;
    MIRROR(Id, id)
    MIRROR(Level, level)
};

struct PassiveSkill {
    RECORD(PassiveSkill)
    FIELD(std::string, name);
    FIELD(int, level) = 0;
    MIRROR(Name, name)
    MIRROR(Level, level)
};

struct AncientSkill {
    RECORD(AncientSkill)
    FIELD(int, id) = 0;
    FIELD(int, level) = 0;
};

// One rolled item, as rewards, drops and the inventory hand it around.
class EquipmentConfigId : public Object {
    RECORD(EquipmentConfigId)
    FIELD(std::string, skillId);  // the first active skill; empty: its place is free
    FIELD(int, skillLevel) = 0;
    FIELD(int, runeSlotCount) = 0;
    FIELD(std::vector<PassiveSkill>, passiveSkills);
    FIELD(std::vector<ActiveSkill>, activeSkills);  // those after the first
    FIELD(std::vector<AncientSkill>, ancientSkills);
    FIELD(int, collectId) = -1;                // of the owned item that holds it
    FIELD(std::vector<EquipmentStat>, Stats);  // the bonus stats
    FIELD(items::EquipmentType, EquipmentType) = items::EquipmentType::WEAPON;
    FIELD(EquipmentTier, Tier) = EquipmentTier(0);
    FIELD(items::Rarity, Rarity) = items::Rarity::DAMAGED;
    FIELD(EquipmentStat, MainStat);  // neither enhanced nor awakened
    FIELD(int, visualId) = 0;
    FIELD(std::optional<std::string>, visualCategory);
};

struct RuneSlot {
    RECORD(RuneSlot)
    FIELD(bool, isEmpty) = true;
    FIELD(RuneType, runeType) = RuneType(0);
    FIELD(RuneRarity, runeRarity) = RuneRarity(0);
};

class EquipmentCollectData : public Object {
    RECORD(EquipmentCollectData)
    EquipmentCollectData() = default;
    EquipmentCollectData(Ref<EquipmentConfigId> definition, int collectId)
        : runeSlots(std::size_t(std::max(definition->runeSlotCount, 0))),
          collectID(collectId),
          configId(std::move(definition)) {}

    FIELD(std::vector<RuneSlot>, runeSlots);
    FIELD(int, collectID) = 0;
    FIELD(Ref<EquipmentConfigId>, configId);
    FIELD(int, reforgeCount) = 0;
    FIELD(std::optional<std::string>, ownerName);  // who crafted it
    FIELD(int, usedCharge) = 0;                    // of its ancient skills
    FIELD(int, enhanceLevelSaved) = 0;
    FIELD(int, awakenExpSaved) = 0;
    FIELD(int, ancientExpSaved) = 0;
};

// Looks that a roll should prefer for one type.
struct VisualId {
    RECORD(VisualId)
    FIELD(items::EquipmentType, EquipmentType) = items::EquipmentType::WEAPON;
    FIELD(std::vector<int>, visualIds);
};

// What must not be sold.
class ItemLockData : public Object {
    RECORD(ItemLockData)
    FIELD(std::vector<int>, listCollectId);  // equipment
    FIELD(std::vector<int>, petCollectId);
};

// Which item sits in which slot of a hero. A slot's key is its type's name; ancients have ANCIENT-0 and ANCIENT-1.
class CharacterEquippedEquipmentData : public Object {
    RECORD(CharacterEquippedEquipmentData)
    FIELD(OrderedMap<int>, equippedEquipmentData);  // collect ids, -1: empty
    FIELD(OrderedMap<bool>, visualEnableData);
    bool IsEnableVisual(EquipmentType type) const {
        if (type == EquipmentType::CHEST_ARMOR || type == EquipmentType::HELMET) return false;
        const bool* shown = visualEnableData.Find(ToText(type));
        return !shown || *shown;
    }
};

}
