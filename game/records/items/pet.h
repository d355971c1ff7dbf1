/*
 * Models the pets of a hero: a rolled definition, the owned pet that adds levels and worn gear to
 * it, and the note of which pet is out. Worn gear and the pet that is out are referred to by
 * collect id, with -1 for none, not by pointer. The common item interface is answered from two
 * places: rarity and tier come from the definition, enhance level and awaken experience from the
 * pet itself.
 */
#pragma once
#include "game/records/items/item.h"

namespace items {

struct PetStat {
    RECORD(PetStat)
    FIELD(float, value) = 0;
    FIELD(StatType, type) = StatType::BONUS_ATK;
};

// A part of the pet's own stat that its hero receives.
struct PetShareStat {
    RECORD(PetShareStat)
    FIELD(float, value) = 0;
    FIELD(ShareStatType, type) = ShareStatType::SHARE_ATK;
};

// One rolled pet.
class PetConfigId : public Object {
    RECORD(PetConfigId)
    FIELD(int, visualId) = 0;  // gives species, model, icon and name
    FIELD(items::Rarity, Rarity) = items::Rarity::MAGIC;
    FIELD(EquipmentTier, Tier) = EquipmentTier::ONE;
    FIELD(std::vector<PetStat>, mainStat);
    FIELD(std::vector<PetShareStat>, shareStats);
    FIELD(std::vector<PetStat>, bonusStats);
};

// What a pet wears; keyed like the slots of a hero.
struct PetEquippedEquipmentData {
    RECORD(PetEquippedEquipmentData)
    FIELD(OrderedMap<int>, equippedEquipmentData);
    FIELD(OrderedMap<bool>, visualEnableData);

    // Also the filter of EquipEquipment: cosmetic and ancient types are not among them, so asking
    // a pet to wear one changes nothing.
    static constexpr EquipmentType slots[] = {EquipmentType::WEAPON, EquipmentType::HELMET, EquipmentType::CHEST_ARMOR,
                                              EquipmentType::PANT,   EquipmentType::AMULET, EquipmentType::RING};

    // Stores the bare id and checks neither key nor id. Freed ids are given out again, so gear
    // that leaves the bag has to be taken off, or the slot would come to name another piece.
    void Equip(std::string_view key, int collectId) { equippedEquipmentData[key] = collectId; }
    void EquipEquipment(EquipmentType type, int collectId);  // nothing for a type that pets can't wear
    void UnEquipEquipment(EquipmentType type);
    void UnequipAll();

    int GetEquipped(std::string_view key);  // -1: empty; asking for a slot enters it
    int GetEquippedEquipmentCollectId(EquipmentType type);
    bool IsEquippedEquipment(int collectId) const;
};

class PetCollectData : public IItem {
    RECORD(PetCollectData)
    PetCollectData() = default;
    PetCollectData(Ref<items::PetConfigId> definition, int collectId)
        : collectID(collectId), PetConfigId(std::move(definition)) {}

    FIELD(PetEquippedEquipmentData, petEquippedEquipmentData);
    FIELD(int, collectID) = 0;
    FIELD(Ref<items::PetConfigId>, PetConfigId);
    FIELD(int, enhanceLevelObscuredInt) = 0;
    FIELD(int, awakenExpObscured) = 0;

    int GetCollectID() const override { return collectID; }
    CollectType collectType() const override { return CollectType::PET; }
    items::EnhanceItemType EnhanceItemType() const override { return items::EnhanceItemType::PET; }
    // Reads through the definition, so a pet made by the default constructor needs one before its
    // rarity or tier is asked.
    items::Rarity Rarity() const override { return PetConfigId->Rarity; }
    EquipmentTier Tier() const override { return PetConfigId->Tier; }
    int enhanceLevel() const override { return enhanceLevelObscuredInt; }
    void SetEnhanceLevel(int level) override { enhanceLevelObscuredInt = level; }
    int awakenExp() const override { return awakenExpObscured; }
    void SetAwakenExp(int exp) override { awakenExpObscured = exp; }
};

// The pet that is out with the hero.
class PetEquippedData : public Object {
    RECORD(PetEquippedData)
    FIELD(int, petCollectId) = -1;
    void EquipPet(int collectId) { petCollectId = collectId; }
    void UnEquipPet() { petCollectId = -1; }
    int GetPetCollectId() const { return petCollectId; }
    // The first test matters while no pet is out: petCollectId is -1 then, and asking with -1
    // would otherwise answer true.
    bool IsEquipped(int collectId) const { return collectId != -1 && collectId == petCollectId; }
};

}
