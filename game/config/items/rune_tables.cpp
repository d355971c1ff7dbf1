/*
 * Indexes the rune tables for lookup and derives stats, combination counts and prices from them.
 * OnMapValue has to run before the lookups: it copies the stat rows onto each socket that gives
 * their stat, then fills two pointer maps under joined text keys. The Find methods pass a missing
 * row on as none, so callers can tell it from zero. Prices build on Worth, which adds a base to
 * the converted stat. Random runes take a separate path, their rate texts being parsed and checked
 * as the table loads.
 */
#include "game/config/items/rune_tables.h"
#include "engine/core/text.h"
#include "game/config/reading/rows.h"
#include "game/records/items/rune_kinds.h"
#include "game/records/saturated.h"

namespace config {
using items::EquipmentType;
using player_data::Saturated;

static const Tables<RuneConfig, RandomRuneConfig> tables;

// Both the filling of the item map and the lookup in it use this, so the two can't drift apart.
static std::string KindKey(items::RuneType type, items::RuneRarity rarity) {
    return ToText(type) + "_" + ToText(rarity);
}

std::optional<double> RuneStatsBySlot::FindStatsValueOfRuneRarity(items::RuneRarity rarity) const {
    for (auto& entry : parsedStatsValues)
        if (entry.runeRarity == rarity) return entry.value;
    return {};
}

// The two maps hold addresses of rows inside runeStatsBySlots and runes, so they stay valid only
// while those rows stay where they are.
void RuneConfig::OnMapValue(std::string_view) {
    for (auto& [slotId, slot] : runeStatsBySlots) {
        // Without this, a second call would append the same values again.
        slot.parsedStatsValues.clear();
        for (auto& [valueId, row] : statsValues)
            if (row.statsType == slot.statsType) slot.parsedStatsValues.push_back({row.rarity, row.statsValue});
        runeStatsByRuneTypeAndEquipmentType[Key(slot.runeType, slot.equipmentType)] = &slot;
    }
    // If two rows share a type and rarity, the later one takes over the key.
    for (auto& [id, row] : runes) runeItemConfigsByRuneTypeAndRarity[KindKey(row.runeType, row.runeRarity)] = &row;
}

std::string RuneConfig::Key(RuneType type, EquipmentType equipmentType) {
    return ToText(type) + "_" + ToText(equipmentType);
}

const RuneStatsBySlot* RuneConfig::FindRuneStatsBySlot(RuneType type, EquipmentType equipmentType) const {
    return RowOf(runeStatsByRuneTypeAndEquipmentType, Key(type, equipmentType));
}

// None means either that the type has no row for this equipment or that its stat has no value for
// this rarity.
std::optional<double> RuneConfig::FindStat(RuneType type, RuneRarity rarity, EquipmentType equipmentType) const {
    auto* row = FindRuneStatsBySlot(type, equipmentType);
    return row ? row->FindStatsValueOfRuneRarity(rarity) : std::nullopt;
}

const RuneItemConfig* RuneConfig::FindRuneItemConfig(RuneType type, RuneRarity rarity) const {
    return RowOf(runeItemConfigsByRuneTypeAndRarity, KindKey(type, rarity));
}

const RuneItemConfig* RuneConfig::FirstRow(RuneType type, RuneRarity rarity) const {
    return FindWhere(runes, [&](auto& row) { return row.runeType == type && row.runeRarity == rarity; });
}

// The rarity is that of the runes to be made and amount is how many: 4 runes at a requirement of 3
// need 12. Multiplying in 64 bits keeps the product from overflowing before it is narrowed.
std::optional<int> RuneConfig::FindLowerRuneRequirementForCombination(RuneType type, RuneRarity rarity,
                                                                      int amount) const {
    auto* row = FirstRow(type, rarity);
    if (!row) return {};
    return Saturated(std::int64_t(amount) * row->lowerRuneCombinationRequirement);
}

std::optional<int> RuneConfig::FindDisassemblingResult(RuneType type, RuneRarity rarity, int amount) const {
    auto* row = FirstRow(type, rarity);
    if (!row) return {};
    return Saturated(std::int64_t(amount) * row->lowerRuneDisassemblingRate);
}

// A rune's stat differs by socket, so pricing settles on one socket per type. For the remaining
// types Worth counts the stat as 0.
std::optional<EquipmentType> RuneConfig::PricingSlot(RuneType type) {
    if (type == RuneType::OFFENSE || type == RuneType::TACTIC) return EquipmentType::WEAPON;
    if (type == RuneType::DEFENSE || type == RuneType::SURVIVAL) return EquipmentType::CHEST_ARMOR;
    return {};
}

// A base of 100, a stat of 20 and a constant of 1.5 give 130. A missing stat leaves just the base,
// but the constant's row is needed even then, as it is fetched regardless.
double RuneConfig::Worth(RuneType type, RuneRarity rarity) const {
    auto slot = PricingSlot(type);
    double stat = slot ? FindStat(type, rarity, *slot).value_or(0) : 0;
    return GetRuneSellPriceBase(type, rarity).priceBase + stat * GetRuneStatToSoulConstant(type).perStatToSoulConstant;
}

// The constant divides, so raising it lowers the price: a worth of 130 at 4 gives 32.5 before
// ToWhole.
int RuneConfig::FindSellPrice(RuneType type, RuneRarity rarity) const {
    return ToWhole(Worth(type, rarity) / GetRunePriceConstant(type).sellPriceConstant);
}

const RunePriceConstant& RuneConfig::GetRunePriceConstant(RuneType type) const {
    return RowAt(priceConstants, ToText(type));
}
const RuneUnequipPriceConstant& RuneConfig::GetRuneUnequipPriceConstant(RuneType type) const {
    return RowAt(unequipRunePriceConstants, ToText(type));
}
const RuneEnhanceStatToSoulConstant& RuneConfig::GetRuneStatToSoulConstant(RuneType type) const {
    return RowAt(mainStatToSoulConstants, ToText(type));
}
const RuneSellPriceBase& RuneConfig::GetRuneSellPriceBase(RuneType type, RuneRarity rarity) const {
    // This key ends in the rarity's position, where KindKey uses its name, so the two aren't
    // interchangeable.
    return RowAt(priceBases, ToText(type) + "_" + ToText(items::RuneRarityMethods::Position(rarity)));
}

// Reads texts such as "OFFENSE = 25" and answers their sum.
template <class Kind, class Rate>
static double ReadRates(const std::vector<std::string>& texts, std::vector<Rate>& rates) {
    double total = 0;
    rates.clear();
    for (auto& text : texts) {
        auto parts = Split(Replace(text, " ", ""), "=");
        auto kind = FindEnum<Kind>(parts[0]);
        // Has to come before parts[1] is read, since a text without "=" has no second part.
        if (!kind || parts.size() < 2) Raise(ErrorKind::BadData, "RandomRuneConfig: '" + text + "' is no rate");
        rates.push_back({*kind, ToNumber<double>(parts[1])});
        total += rates.back().rate;
    }
    return total;
}

void RandomRune::Parse() {
    // The sum is compared without tolerance: 50 and 50 pass, 50 and 49.5 raise. An empty list sums
    // to 0 and raises too.
    if (ReadRates<items::RuneType>(types, typeRates) != 100)
        Raise(ErrorKind::BadData, Format("RandomRuneConfig: total rate of rune type of id '{0}' is not 100", id));
    if (ReadRates<items::RuneRarity>(rarities, rarityRates) != 100)
        Raise(ErrorKind::BadData, Format("RandomRuneConfig: total rate of rune rarity of id '{0}' is not 100", id));
}

void RandomRuneConfig::OnMapValue(std::string_view) {
    for (auto& [id, entry] : runes) entry.Parse();
}

}
