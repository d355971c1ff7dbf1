#pragma once
#include "game/config/items/equipment_formulas.h"
#include "game/records/items/pet.h"

namespace config {
struct PetVisualAvailableInfo;
}

// The numbers of a pet, from what was rolled and what its owner has made of it. Prices are soul.
namespace items::PetUtilities {

const config::PetVisualAvailableInfo& GetVisual(const PetConfigId& pet);  // its kind, name, icon and figure

// ---- Enhancing: the highest level doubles the main stats.

int GetEquipmentEnhanceMaxLevel(EquipmentTier tier, Rarity rarity);
std::vector<EquipmentStat> GetEquipmentMainStatWithEnhance(const PetConfigId& pet, int enhanceLevel);
int GetEnhanceEquipmentPrice(const PetConfigId& pet, int targetLevel);  // of that one step
int GetEnhanceEquipmentPriceFromLv1ToLevel(const PetConfigId& pet, int targetLevel);

// ---- Awakening

int GetAwakenMaxLevel();  // that of equipment
float GetAwakenLvProgress(int exp, Rarity rarity, EquipmentTier tier);
int GetAwakenLevel(const PetCollectData& pet);
float GetAwakenMainStatBonus(int awakenLv);  // a fraction of what was rolled
float GetAwakenSubStatBonus(int awakenLv);   // a fraction of what was rolled
int GetEquipmentAwakenExpLevelRequire(Rarity rarity, EquipmentTier tier);
int GetEquipmentAwakenMaterialExp(int expAwaken, Rarity rarity, EquipmentTier tier);
int GetEquipmentAwakenSoulPricePerSlot(Rarity rarity, EquipmentTier tier);

// ---- Stats

std::vector<EquipmentStat> GetEquipmentMainStatFinal(const PetConfigId& pet, int enhanceLevel, int awakenExp);
std::vector<EquipmentStat> GetEquipmentMainStatFinal(const PetCollectData& pet);
std::vector<EquipmentStat> GetEquipmentSubStatsRaw(const PetConfigId& pet);
std::vector<EquipmentStat> GetEquipmentSubStatsAwaken(const PetCollectData& pet);
Ref<config::EntityAbilities> GeneratePetAbilities(const PetCollectData& pet);       // without what it wears
double GetStatValue(ShareStatType type, const config::EntityAbilities& abilities);  // of which the hero gets a share

// ---- Selling

int GetEquipmentSellPrice(const PetConfigId& pet, int enhanceLevel, int awakenLevel);
int GetEquipmentSellPriceBeforeDivide(const PetConfigId& pet, int enhanceLevel, int awakenLevel);  // its worth
int GetEquipmentAwakenSellPrice(const PetConfigId& pet, int awakenLevel);  // the awakening's share of that

}
