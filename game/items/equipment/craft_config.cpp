/*
 * Turns the text of the crafting sheets into numbers and answers look-ups in them. OnMapValue must
 * have run before rarityRates or parsedRequiredMaterials are read, as it fills them from their
 * text columns. The look-ups hand out pointers into the config's own maps, so the config must
 * outlive them.
 */
#include "game/items/equipment/craft_config.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/config/reading/rows.h"

namespace items {
using player_data::ItemType;

static const config::Tables<CraftConfig> tables;

// Spaces are dropped first, so "RARE = 35" gives RARE and 35. Text without "=" raises.
template <class Number>
static std::pair<Rarity, Number> ReadAmount(const std::string& text) {
    auto parts = Split(Replace(text, " ", ""), "=");
    if (parts.size() < 2) Raise(ErrorKind::BadData, "CraftConfig: '" + text + "' has no number");
    return {ToEnum<Rarity>(parts[0]), ToNumber<Number>(parts[1])};
}

template <class Row, class Test>
static std::vector<const Row*> AllRows(const OrderedMap<Row>& sheet, Test fits) {
    std::vector<const Row*> rows;
    for (auto& [id, row] : sheet)
        if (fits(row)) rows.push_back(&row);
    return rows;
}

void ExtractFormula::Parse() {
    double total = 0;
    // Cleared first, so that parsing again does not double the rates.
    rarityRates.clear();
    for (auto& text : materialRarity) {
        auto [powder, rate] = ReadAmount<double>(text);
        rarityRates.push_back({powder, rate});
        total += rate;
    }
    // Compared exactly: 35 + 65 passes, 35 + 64 raises, and so does a formula that lists no
    // materials.
    if (total != 100)
        Raise(ErrorKind::BadData,
              Format("CraftConfig: total rate of material rarity of id '{0}_{1}' is not 100", type, rarity));
}

void CraftRecipe::Parse() {
    parsedRequiredMaterials.clear();
    for (auto& text : requiredMaterials) {
        auto [powder, quantity] = ReadAmount<int>(text);
        parsedRequiredMaterials.push_back({powder, quantity});
    }
}

// Uses FindEnum because GetItemType would raise on an unknown name. The id and quantity are kept
// even when the type becomes Invalid.
Ref<player_data::ItemInfo> CraftInitReward::ParseToItemInfo() const {
    auto type = FindEnum<ItemType>(rewardType);
    if (!type) LogError("parse item type error: {}", rewardType);
    return Make<player_data::ItemInfo>(type.value_or(ItemType::Invalid), configId, quantity);
}

// Changes the rows in place. The first bad row raises, which leaves those after it unparsed.
void CraftConfig::OnMapValue(std::string_view) {
    for (auto& [id, formula] : extractFormulas) formula.Parse();
    for (auto& [id, recipe] : craftRecipes) recipe.Parse();
}

// Goes by the key of the sheet, which is the id as text, and not by the row's id field.
const CraftingMaterialInfo* CraftConfig::GetMaterialInfo(int configId) const {
    return materials.Find(ToText(configId));
}

const CraftingMaterialInfo* CraftConfig::GetMaterialInfo(CraftingMaterialType type, Rarity rarity) const {
    return config::FindWhere(materials, [&](auto& row) { return row.Type() == type && row.Rarity() == rarity; });
}

// The rarity's text is read only in rows whose type fits, so a wrong name there goes unnoticed
// until such a row is reached.
const ExtractFormula* CraftConfig::GetExtractFormula(ItemType itemType, Rarity rarity) const {
    return config::FindWhere(extractFormulas,
                             [&](auto& row) { return row.Type() == itemType && row.Rarity() == rarity; });
}

std::vector<const ExtractFormula*> CraftConfig::GetAllExtractFormulas() const {
    return AllRows(extractFormulas, [](auto&) { return true; });
}

const CraftRecipe* CraftConfig::GetCraftRecipe(int recipeId) const {
    return config::FindWhere(craftRecipes, [&](auto& row) { return row.id == recipeId; });
}

std::vector<const CraftRecipe*> CraftConfig::GetAllCraftRecipes() const {
    return AllRows(craftRecipes, [](auto&) { return true; });
}

// The rule first filters, then orders: a negative Compare puts a before b. Recipes that compare
// equal keep their order in the sheet, and Compare must be consistent for the sort to work.
std::vector<const CraftRecipe*> CraftConfig::GetCraftRecipeByRule(const IGetCraftRecipeRule& rule) const {
    auto recipes = AllRows(craftRecipes, [&](auto& row) { return rule.IsSuitable(row); });
    std::ranges::stable_sort(recipes, [&](auto* a, auto* b) { return rule.Compare(*a, *b) < 0; });
    return recipes;
}

std::vector<const CraftInitReward*> CraftConfig::GetInitRewards(Feature feature) const {
    return AllRows(initRewards, [&](auto& row) { return row.GetFeature() == feature; });
}

}
