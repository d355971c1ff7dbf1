#pragma once
#include "game/records/items/item_types.h"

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
};

class PetCollectData : public Object {
    RECORD(PetCollectData)
    PetCollectData() = default;
    PetCollectData(Ref<items::PetConfigId> definition, int collectId)
        : collectID(collectId), PetConfigId(std::move(definition)) {}

    FIELD(PetEquippedEquipmentData, petEquippedEquipmentData);
    FIELD(int, collectID) = 0;
    FIELD(Ref<items::PetConfigId>, PetConfigId);
    FIELD(int, enhanceLevelObscuredInt) = 0;
    FIELD(int, awakenExpObscured) = 0;
};

// The pet that is out with the hero.
class PetEquippedData : public Object {
    RECORD(PetEquippedData)
    FIELD(int, petCollectId) = -1;
    void EquipPet(int collectId) { petCollectId = collectId; }
    int GetPetCollectId() const { return petCollectId; }
};

}
