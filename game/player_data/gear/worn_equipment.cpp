/*
 * Answers what a hero or a pet wears, which items are stored and how full the bag is, without
 * changing any record. What is worn is kept as collect ids, which are looked up in the hero's
 * inventory, so a worn item is still among equipmentCollectDatas. That is why the bag count has to
 * leave worn items out. Questions about the hero's own slots go through
 * GetEquipmentEquippedInSlot.
 */
#include "game/player_data/gear/worn_equipment.h"
#include "game/config/hero_config.h"
#include "game/config/items/equipment_config.h"
#include "game/config/items/generation_tables.h"
#include "game/player_data/current_hero.h"
#include "game/records/bought_data.h"

namespace items::EquipmentTools {

static config::InventoryExpandInfo BagRules() { return config::GetConfig<config::InventoryExpandConfig>()->constant; }

// Gives null both for a hero without equipped data and for an empty slot, whose id is -1. An
// ancient asked for without a numbered slot is looked up in SLOT_1, while other types keep the
// slot they were given.
Ref<EquipmentCollectData> GetEquipmentEquippedInSlot(const MainCharacterData& hero, EquipmentType type,
                                                     SlotType slotType) {
    if (!hero._characterEquippedEquipmentData) return {};
    if (type == EquipmentType::ANCIENT && slotType == SlotType::DEFAULT) slotType = SlotType::SLOT_1;
    const int id = hero._characterEquippedEquipmentData->GetEquippedEquipmentCollectId(type, slotType);
    return id == -1 ? nullptr : hero.inventoryData->GetEquipmentCollectData(id);
}

// The order is that of GetListEquipmentTypes. An ancient type is asked for twice, as DEFAULT,
// which becomes SLOT_1, and as SLOT_2, so it can add two items.
Equipments GetWornEquipments(const MainCharacterData& hero) {
    Equipments worn;
    auto add = [&](EquipmentType type, SlotType slot) {
        if (auto item = GetEquipmentEquippedInSlot(hero, type, slot)) worn.push_back(item);
    };
    for (auto type : GetListEquipmentTypes()) {
        add(type, SlotType::DEFAULT);
        if (EquipmentTypeMethods::IsAncient(type)) add(type, SlotType::SLOT_2);
    }
    return worn;
}

// A pet holds only ids, so its items come from the hero's inventory. An id that finds no item adds
// nothing.
Equipments GetWornEquipments(const MainCharacterData& hero, PetCollectData& pet) {
    Equipments worn;
    for (auto slot : PetEquippedEquipmentData::slots)
        if (auto item = hero.inventoryData->GetEquipmentCollectData(
                pet.petEquippedEquipmentData.GetEquippedEquipmentCollectId(slot)))
            worn.push_back(item);
    return worn;
}

// Unlike GetEquipmentEquippedInSlot, this needs the hero's equipped data to be present.
bool IsEquippedEquipment(const MainCharacterData& hero, int equipmentCollectId) {
    return hero._characterEquippedEquipmentData->IsEquippedEquipment(equipmentCollectId) ||
           hero.inventoryData->FindPetWearing(equipmentCollectId);
}

// Goes beyond the bag: a reforged item still waiting for the player's choice and the vendor's
// offers are included, and so are worn items.
std::vector<Ref<EquipmentConfigId>> GetStoredEquipments(const MainCharacterData& hero) {
    std::vector<Ref<EquipmentConfigId>> stored;
    if (hero.inventoryData) {
        for (auto& [key, item] : hero.inventoryData->equipmentCollectDatas) stored.push_back(item->configId);
        if (auto& choice = hero.inventoryData->reforgeChoice) stored.push_back(choice->reforged);
    }
    if (hero.shopVendorData)
        for (auto& offer : hero.shopVendorData->ItemDatas)
            if (offer && offer->ItemInfo) stored.push_back(offer->ItemInfo->EquipmentConfigId);
    // Removes the nulls of all three sources at once, so callers can use each entry without a
    // check.
    std::erase_if(stored, [](auto& item) { return !item; });
    return stored;
}

// The last field tells whether there is anything to show. With checkEnableVisual, an item whose
// look is switched off is reported just like an empty slot.
CharacterVisualInfo GetEquipmentVisualInfo(const MainCharacterData& hero, EquipmentType type, bool checkEnableVisual) {
    auto item = GetEquipmentEquippedInSlot(hero, type);
    if (!item || (checkEnableVisual && !hero._characterEquippedEquipmentData->IsEnableVisual(type)))
        return {0, Rarity::COMMON, false};
    return {item->configId->visualId, item->Rarity(), true};
}

CharacterVisualInfo GetCosmeticWingVisualId(const MainCharacterData& hero) {
    return GetEquipmentVisualInfo(hero, EquipmentType::COSMETIC_WING, false);
}

std::vector<EquipmentSkillInfo> GetWeaponEquipmentActiveSkillInfo(const MainCharacterData& hero) {
    auto weapon = GetEquipmentEquippedInSlot(hero, EquipmentType::WEAPON);
    return weapon ? weapon->configId->GetAllActiveSkillsInfo() : std::vector<EquipmentSkillInfo>();
}

// A weapon skill matches when its id leads to the same stat row as the one asked for and the
// hero's table has stats for it. Checking row first keeps an unknown id from matching a null
// skill.
std::optional<EquipmentSkillInfo> GetEquipmentSkillInfoWithSkill(const MainCharacterData& hero,
                                                                 const Ref<config::CharacterActiveSkillStat>& skill) {
    auto heroes = config::GetConfig<config::HeroConfig>();
    auto table = GetJsonEquipmentDropConfig(hero.groupId);
    for (auto& raised : GetWeaponEquipmentActiveSkillInfo(hero)) {
        auto row = heroes->GetCharacterActiveSkillStat(SkillConfigId(raised.skillId));
        if (row && row == skill && table->FindWeaponActiveSkillStats(raised)) return raised;
    }
    return {};
}

bool IsEnhancedSkill(const Ref<config::CharacterActiveSkillStat>& skill, const MainCharacterData& hero) {
    return GetEquipmentSkillInfoWithSkill(hero, skill).has_value();
}

// The stored level is held between 0 and the highest level before it counts. With 50 slots at
// first, 5 more per level and at most 10 levels, a stored 12 counts as 10 and gives 100 slots.
int GetCurrentInventorySlot(const MainCharacterData& hero) {
    const auto rules = BagRules();
    const int level = std::min(std::max(hero.inventoryData->expandLevel, 0), rules.maxExpandLevel);
    return rules.defaultNumOfSlot + level * rules.slotIncreasePerLevel;
}

int GetMaxInventoryExpandLevel() { return BagRules().maxExpandLevel; }

// Counts for the current hero only, leaving out what the hero or a pet wears. Taking an item off
// therefore raises the count, though nothing is added to the inventory.
int GetNumOfEquipmentInInventory() {
    auto hero = player_data::CurrentHero();
    int count = 0;
    for (auto& [key, item] : hero->inventoryData->equipmentCollectDatas)
        count += !IsEquippedEquipment(*hero, item->collectID);
    return count;
}

// The count can pass the limit, for instance when worn items are taken off, so this compares with
// >= and not ==.
bool IsBagFull() { return GetNumOfEquipmentInInventory() >= GetCurrentInventorySlot(*player_data::CurrentHero()); }

}
