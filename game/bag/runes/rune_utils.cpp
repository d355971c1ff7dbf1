/*
 * Works out what a rune gives, costs and sells for from the table passed in, and draws random
 * runes. Pricing by amount multiplies in 64 bits and narrows through Saturated, so a large amount
 * does not wrap round. Where the table has no entry, the stat lookups yield 0 or empty text, while
 * an unknown random row or a type without a pricing slot raises. A random rune comes from
 * GenerateRandomRune, which finds the row and has RuneRandomLogic draw from its two rate lists.
 */
#include "game/bag/runes/rune_utils.h"
#include "engine/core/text.h"
#include "game/app/localization.h"
#include "game/doors/feature_unlock.h"
#include "game/items/display/item_texts.h"
#include "game/items/display/number_texts.h"
#include "game/player_data/news.h"
#include "game/records/saturated.h"
#include "game/ui_services/pick_by_rate.h"

namespace items {
using player_data::Saturated;

static constexpr int unaffordable = 99'999'999;

std::string GetRuneGate() {
    constexpr auto runes = app::FeatureName::Rune;
    return lobby::FeatureUtils::IsUnlockFeature(runes) ? "" : lobby::FeatureUtils::GetMapUnlockPlace(runes);
}

RuneUtils::Table RuneUtils::GetRuneConfig() { return config::GetConfig<config::RuneConfig>(); }

const config::RuneItemConfig* RuneUtils::FindHigherRuneRarityItemConfig(RuneType type, RuneRarity rarity,
                                                                        const Table& table) {
    // Position 0 counts as having no neighbours, and in the lookup below position 1 has no lower
    // one; both are turned away before Higher or Lower is asked.
    if (RuneRarityMethods::Position(rarity) == 0 || RuneRarityMethods::IsHighest(rarity)) return nullptr;
    return table->FindRuneItemConfig(type, RuneRarityMethods::Higher(rarity));
}

const config::RuneItemConfig* RuneUtils::FindLowerRuneRarityItemConfig(RuneType type, RuneRarity rarity,
                                                                       const Table& table) {
    if (RuneRarityMethods::Position(rarity) <= 1) return nullptr;
    return table->FindRuneItemConfig(type, RuneRarityMethods::Lower(rarity));
}

double RuneUtils::GetStat(RuneType type, RuneRarity rarity, EquipmentType equipmentType, const Table& table) {
    return table->FindStat(type, rarity, equipmentType).value_or(0);
}

std::string RuneUtils::GetRuneStatDesc(RuneType type, RuneRarity rarity, EquipmentType equipmentType,
                                       const Table& table, RuneDescOptions options) {
    auto value = table->FindStat(type, rarity, equipmentType);
    if (!value) return "";
    // Used without a null test because a value was found for the same type and slot.
    StatType stat = table->FindRuneStatsBySlot(type, equipmentType)->statsType;
    std::string category;
    if (options.showEquipmentType)
        category = Utils::GetEquipmentCategoryTitle(EquipmentTools::GetEquipmentCategory(equipmentType)) + ": ";
    // The category is passed even when empty, so that the other arguments keep their places in the
    // pattern.
    return app::LocalizationText::Format(
        options.useBBColor ? "RUNE_STAT_COLOR_FORMAT" : "RUNE_STAT_WITHOUT_COLOR_FORMAT", category,
        Utils::GetStatTypeLocalize(stat), StatValueText(stat, *value));
}

int RuneUtils::GetRuneSellPrice(RuneType type, RuneRarity rarity, int amount, const Table& table) {
    return Saturated(std::int64_t(amount) * table->FindSellPrice(type, rarity));
}

int RuneUtils::GetUnequipRunePrice(RuneType type, RuneRarity rarity, const Table& table) {
    // For one rune: a worth of 900 and a constant of 3 give 300 soul.
    return ToWhole(table->Worth(type, rarity) / table->GetRuneUnequipPriceConstant(type).unequipPriceConstant);
}

int RuneUtils::GetCombineRuneCost(RuneType type, RuneRarity rarity, int amount, const Table& table) {
    // From 22 runes on the product passes the int limit: 22 times 99,999,999 is 2,199,999,978.
    if (RuneRarityMethods::IsHighest(rarity)) return Saturated(std::int64_t(amount) * unaffordable);
    ConvertToEquipmentType(type);  // refuses ores
    // The worth is made whole first, so the cost of several runes is that of one times their
    // number, up to the limit.
    return Saturated(std::int64_t(amount) * ToWhole(table->Worth(type, rarity)));
}

EquipmentType RuneUtils::ConvertToEquipmentType(RuneType type) {
    auto slot = config::RuneConfig::PricingSlot(type);
    if (!slot) Raise(ErrorKind::InvalidOperation, "Not found rune: " + ToText(type));
    return *slot;
}

ReforgeType RuneUtils::ToReforgeType(RuneType type) {
    if (!RuneTypeExtends::IsReforgeRune(type)) return ReforgeType::Undefined;
    // Relies on both enums keeping the same order: REFORGE_SOCKET becomes 0 and the value after it
    // 1.
    return ReforgeType(int(type) - int(RuneType::REFORGE_SOCKET));
}

Ref<Rune> RuneUtils::GenerateRandomRune(int randomRuneId, const Ref<config::RandomRuneConfig>& table) {
    auto* row = table->FindRandomRune(randomRuneId);
    if (!row) Raise(ErrorKind::MissingKey, "Not found random rune " + ToText(randomRuneId));
    auto rolled = RuneRandomLogic(row->typeRates, row->rarityRates).Drop();
    return Make<Rune>(0, 1, rolled->type, rolled->rarity);
}

void MarkAsNew(RuneType type) {
    player_data::NewItems()->Add(type);
    if (RuneTypeExtends::IsReforgeRune(type)) player_data::NewItems()->Add(RuneType::FORGE);
}

template <class Rate>
static const Rate& Pick(const std::vector<Rate>& rates) {
    // The returned reference points into rates, which must outlive it.
    return ui_services::Utils::PickByRate(rates, [](auto& entry) { return entry.rate / 100; });
}

Ref<Rune> RuneRandomLogic::Drop() const {
    RuneType type = Pick(typeRates).runeType;
    RuneRarity rarity = Pick(rarityRates).runeRarity;
    return Make<Rune>(-1, 1, type, rarity);
}

}
