#pragma once
#include "game/config/config_manager.h"
#include "game/records/items/item_types.h"

namespace config {

// One type of rune in one rarity.
struct RuneItemConfig {
    RECORD(RuneItemConfig)
    FIELD(items::RuneType, runeType) = items::RuneType::OFFENSE;
    FIELD(items::RuneRarity, runeRarity) = items::RuneRarity::DAMAGED;
    FIELD(int, stackCount) = 0;
    FIELD(int, lowerRuneCombinationRequirement) = 0;  // runes of the rarity below that make one of these
    FIELD(int, soulCostForCombination) = 0;           // unused: the cost follows from the prices
    FIELD(int, lowerRuneDisassemblingRate) = 0;       // runes of the rarity below that one of these breaks into

    int MadeFrom(int lowerRunes) const {
        return lowerRuneCombinationRequirement > 0 ? std::max(lowerRunes, 0) / lowerRuneCombinationRequirement : 0;
    }
};

struct StatsValue {
    items::RuneRarity runeRarity;
    double value;
};

// The stat that a type of rune gives in the socket of one type of equipment.
struct RuneStatsBySlot {
    RECORD(RuneStatsBySlot)
    FIELD(int, id) = 0;
    FIELD(items::RuneType, runeType) = items::RuneType::OFFENSE;
    FIELD(items::EquipmentType, equipmentType) = items::EquipmentType::WEAPON;
    FIELD(items::StatType, statsType) = items::StatType::BONUS_ATK;
    FIELD(std::vector<std::string>, statsValues);  // unused: all sockets of one stat share its values
    std::vector<StatsValue> parsedStatsValues;

    std::optional<double> FindStatsValueOfRuneRarity(items::RuneRarity rarity) const;
};

// How much of a stat a rune of one rarity gives.
struct StatsValue2 {
    RECORD(StatsValue2)
    FIELD(int, id) = 0;
    FIELD(items::StatType, statsType) = items::StatType::BONUS_ATK;
    FIELD(items::RuneRarity, rarity) = items::RuneRarity::DAMAGED;
    FIELD(double, statsValue) = 0;
};

struct RunePriceConstant {
    RECORD(RunePriceConstant)
    FIELD(double, sellPriceConstant) = 0;
    FIELD(double, reforgePriceConstant) = 0;  // 0: reforging is free
};
struct RuneSellPriceBase {
    RECORD(RuneSellPriceBase)
    FIELD(double, priceBase) = 0;
};
struct RuneEnhanceStatToSoulConstant {
    RECORD(RuneEnhanceStatToSoulConstant)
    FIELD(double, perStatToSoulConstant) = 0;
};
struct RuneUnequipPriceConstant {
    RECORD(RuneUnequipPriceConstant)
    FIELD(double, unequipPriceConstant) = 0;
};

// What runes give, how they combine and what they are worth. Find… answers none for a missing row, Get… raises.
class RuneConfig : public IConfig {
    RECORD(RuneConfig)
    FIELD(OrderedMap<RuneItemConfig>, runes);
    FIELD(OrderedMap<RuneStatsBySlot>, runeStatsBySlots);
    FIELD(OrderedMap<StatsValue2>, statsValues);
    FIELD(OrderedMap<RunePriceConstant>, priceConstants);  // by type
    FIELD(OrderedMap<RuneSellPriceBase>, priceBases);      // by type and place of the rarity: OFFENSE_3
    FIELD(OrderedMap<RuneEnhanceStatToSoulConstant>, mainStatToSoulConstants);  // by type
    FIELD(OrderedMap<RuneUnequipPriceConstant>, unequipRunePriceConstants);     // by type
    using RuneType = items::RuneType;
    using RuneRarity = items::RuneRarity;

    void OnMapValue(std::string_view) override;

    static std::string Key(RuneType type, items::EquipmentType equipmentType);
    const RuneStatsBySlot* FindRuneStatsBySlot(RuneType type, items::EquipmentType equipmentType) const;
    std::optional<double> FindStat(RuneType type, RuneRarity rarity, items::EquipmentType equipmentType) const;

    const RuneItemConfig* FindRuneItemConfig(RuneType type, RuneRarity rarity) const;
    std::optional<int> FindLowerRuneRequirementForCombination(RuneType type, RuneRarity rarity, int amount) const;
    std::optional<int> FindDisassemblingResult(RuneType type, RuneRarity rarity, int amount) const;

    static std::optional<items::EquipmentType> PricingSlot(RuneType type);  // whose stat counts; ores have none
    double Worth(RuneType type, RuneRarity rarity) const;                   // in soul; every price is a part of it
    int FindSellPrice(RuneType type, RuneRarity rarity) const;
    const RunePriceConstant& GetRunePriceConstant(RuneType type) const;
    const RuneUnequipPriceConstant& GetRuneUnequipPriceConstant(RuneType type) const;
    const RuneEnhanceStatToSoulConstant& GetRuneStatToSoulConstant(RuneType type) const;
    const RuneSellPriceBase& GetRuneSellPriceBase(RuneType type, RuneRarity rarity) const;

private:
    const RuneItemConfig* FirstRow(RuneType type, RuneRarity rarity) const;
    OrderedMap<const RuneStatsBySlot*> runeStatsByRuneTypeAndEquipmentType;
    OrderedMap<const RuneItemConfig*> runeItemConfigsByRuneTypeAndRarity;
};

struct TypeRate {
    items::RuneType runeType;
    double rate;  // percent
};
struct RarityRate {
    items::RuneRarity runeRarity;
    double rate;
};

// A reward of one unknown rune.
struct RandomRune {
    RECORD(RandomRune)
    FIELD(int, id) = 0;
    FIELD(std::vector<std::string>, types);  // "OFFENSE=25"
    FIELD(std::vector<std::string>, rarities);
    std::vector<TypeRate> typeRates;
    std::vector<RarityRate> rarityRates;

    void Parse();  // raises unless each list adds up to exactly 100
};

class RandomRuneConfig : public IConfig {
    RECORD(RandomRuneConfig)
    FIELD(OrderedMap<RandomRune>, runes);

    void OnMapValue(std::string_view) override;
    const RandomRune* FindRandomRune(int id) const { return runes.Find(std::to_string(id)); }
};

}
