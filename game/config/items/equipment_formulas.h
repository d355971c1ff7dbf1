#pragma once
#include "game/config/stat_block.h"
#include "game/records/items/equipment.h"

// The numbers of an item, from what was rolled and what its owner has made of it.
namespace items {

// The sum of an item's stats, as a row that can be added to a stat block.
class EquipmentStatData : public config::AbsStats {
public:
    double HP = 0, Def = 0, Atk = 0, HpPercent = 0, DefPercent = 0, AtkPercent = 0;
    double CritChance = 0, CritDamage = 0, skillCritChance = 0, skillCritDamage = 0;
    double MagicResist = 0, DamageReduction = 0, DamageBlockPerAttack = 0, MagicDamageBarrier = 0;
    double DamageAmplification = 0, BonusDamageAgainstBoss = 0, BossDamageReduction = 0, bonusDamagePvp = 0;
    double DodgeChance = 0, BlockChance = 0, MissChance = 0;
    double BonusHpPerHit = 0, HpRecoveryPerSecond = 0, LifeSteal = 0;
    double BonusAttackSpeed = 0, BonusMovSpd = 0;
    double BonusItemDropRate = 0, BonusExpGain = 0, BonusSoulGain = 0;
    void Properties2Map() override;
};

namespace EquipmentTools {

// ---- Enhancing: the highest level doubles the main stat. Prices are soul.
int GetEquipmentEnhanceMaxLevel(EquipmentType type, EquipmentTier tier, Rarity rarity);
bool IsMaxEnhanceLevel(int currentLevel, EquipmentType type, EquipmentTier tier, Rarity rarity);
EquipmentStat GetEquipmentMainStatWithEnhance(const EquipmentConfigId& item, int enhanceLevel);
int GetEnhanceEquipmentPrice(const EquipmentConfigId& item, int targetLevel);  // of that one step
int GetEnhanceEquipmentPriceFromLv1ToLevel(const EquipmentConfigId& item, int targetLevel);
double GetEquipmentEnhanceStatConstantB(const EquipmentConfigId& item);

// ---- Awakening
int GetAwakenMaxLevel();
float GetAwakenLvProgress(int exp, Rarity rarity, EquipmentTier tier);
int GetAwakenLv(int exp, Rarity rarity, EquipmentTier tier);
int GetAwakenLv(const IItem& item);
float GetAwakenMainStatBonus(int awakenLv);  // a fraction of what was rolled
float GetAwakenSubStatBonus(int awakenLv);   // a fraction of what was rolled
int GetEquipmentAwakenExpLevelRequire(Rarity rarity, EquipmentTier tier);
int GetEquipmentAwakenMaterialExp(int expAwaken, Rarity rarity, EquipmentTier tier);
int GetEquipmentAwakenSoulPricePerSlot(EquipmentType type, Rarity rarity, EquipmentTier tier);

// ---- Stats
EquipmentStat GetEquipmentMainStatFinal(const EquipmentConfigId& item, int enhanceLevel, int awakenExp);
EquipmentStat GetEquipmentMainStatFinal(const EquipmentCollectData& item);
EquipmentStat GetEquipmentMainStatFullyEnhanced(const EquipmentCollectData& item);
std::vector<EquipmentStat> GetEquipmentSubStatsRaw(const EquipmentConfigId& item);
std::vector<EquipmentStat> GetEquipmentSubStatsAwaken(const EquipmentCollectData& item);
Ref<EquipmentStatData> GetStats(const EquipmentConfigId& item, int enhanceLevel, int awakenExp);
Ref<EquipmentStatData> GenerateEquipmentStatData(const std::vector<EquipmentStat>& stats);

// ---- Selling
int GetEquipmentSellPrice(const EquipmentConfigId& item, int enhanceLevel, int awakenLevel);
int GetEquipmentSellPriceBeforeDivide(const EquipmentConfigId& item, int enhanceLevel, int awakenLevel);  // its worth
int GetEquipmentAwakenSellPrice(const EquipmentConfigId& item, int awakenLevel);  // the awakening's share of that

}
}
