#pragma once
#include "game/config/items/drop_tables.h"
#include "game/config/items/generation_tables.h"

// The roll of one piece of equipment. It draws from the game's one generator, and the order of its draws is part of the
// rules: to get the same item again, seed the generator first.
namespace items {

// One choice of a roll. The rates of a list are fractions, together at most 1.
template <class Kind>
struct DropConfig {
    Kind value;
    float DropRate = 1;
};
using GradeDropConfig = DropConfig<EquipmentTier>;
using RarityDropConfig = DropConfig<Rarity>;
using TypeDropConfig = DropConfig<EquipmentType>;

template <class Kind>
std::vector<DropConfig<Kind>> Convert(const std::vector<config::DropPercentage<Kind>>& weights) {
    std::vector<DropConfig<Kind>> choices;
    for (auto& weight : weights) choices.push_back({weight.value, weight.DropRate()});
    return choices;
}

// What a dungeon drops.
struct DungeonDropConfig {
    int MaxDropCount = 0;
    float DropPercentage = 0;
    std::vector<GradeDropConfig> grades;
    std::vector<RarityDropConfig> rarities;
    std::vector<TypeDropConfig> types;
};
std::optional<DungeonDropConfig> FindDungeonDropConfig(int dungeonId);  // a miss is logged

// The range in which a stat is rolled.
struct StatsConfig {
    StatType Type;
    float least, most;
    EquipmentStat Roll() const;
};

// Answers the roll's questions from the hero's table, that of cosmetics or that of ancients. Misses are logged.
class EquipmentDropConfig {
public:
    EquipmentDropConfig(Ref<config::JsonEquipmentDropConfig> heroTable,
                        Ref<config::JsonCosmeticEquipmentDropConfig> cosmeticTable,
                        Ref<config::AncientEquipmentConfig> ancientTable);
    const config::JsonEquipmentDropConfig& TableOf(EquipmentType type) const;

    std::optional<StatsConfig> FindMainStatsConfigOf(EquipmentType type, EquipmentTier grade, Rarity rarity) const;
    struct Count {
        int least = 0, most = 0;
    };
    std::optional<Count> FindBonusStatsCount(EquipmentType type, Rarity rarity) const;
    std::vector<StatType> FindAvailableStatTypesForBonusStats(EquipmentType type) const;
    std::optional<StatsConfig> FindStatsConfigOfBonusStats(EquipmentType type, StatType statType, Rarity rarity) const;

    const config::WeaponActiveSkill* FindWeaponActiveSkill(int groupId, int subId, EquipmentType type,
                                                           EquipmentTier grade, Rarity rarity) const;
    bool IsPassiveSkillAvailableForWeaponOf(Rarity rarity) const;  // a draw
    const config::WeaponPassiveSkill* FindWeaponPassiveSkill(int groupId, int subId, EquipmentType type,
                                                             EquipmentTier grade, Rarity rarity) const;
    const config::AncientActiveSkill* FindAncientActiveSkill(EquipmentType type, EquipmentTier grade,
                                                             Rarity rarity) const;

    int GetRuneSlotCount(EquipmentType type, Rarity rarity) const;  // draws
    int GetMaxRuneSlotCount(EquipmentType type, Rarity rarity) const;

private:
    const config::MainStats* FindMainStats(EquipmentType type, int grade, Rarity rarity) const;
    Ref<config::JsonEquipmentDropConfig> heroTable;
    Ref<config::JsonCosmeticEquipmentDropConfig> cosmeticTable;
    Ref<config::AncientEquipmentConfig> ancientTable;
};
using DefaultEquipmentDropConfig = EquipmentDropConfig;

// Whose weapons are rolled.
struct HeroClass {
    int groupId = 1, subId = 1;
};

class EquipmentDropLogic {
public:
    explicit EquipmentDropLogic(EquipmentDropConfig tables) : tables(std::move(tables)) {}

    // The item has no look yet, and its bonus stats are in the order drawn: see ValidateEquipmentHasGenerated.
    Ref<EquipmentConfigId> Drop(HeroClass hero, const std::vector<GradeDropConfig>& grades,
                                const std::vector<RarityDropConfig>& rarities, const std::vector<TypeDropConfig>& types,
                                const std::string& visualCategory, const std::vector<int>& visualIdIgnore = {}) const;

    // Its steps, for an item that has its type, tier and rarity. A skill that can't be rolled is logged and left out.
    EquipmentStat RollMainStat(const EquipmentConfigId& item) const;
    std::vector<EquipmentStat> RollBonusStats(const EquipmentConfigId& item) const;
    void RollActiveSkills(HeroClass hero, EquipmentConfigId& item) const;
    void RollPassiveSkill(HeroClass hero, EquipmentConfigId& item) const;
    void RollAncientSkill(EquipmentConfigId& item, const std::vector<int>& visualIdIgnore) const;

protected:
    EquipmentDropConfig tables;
};
using DefaultEquipmentDropLogic = EquipmentDropLogic;

}
