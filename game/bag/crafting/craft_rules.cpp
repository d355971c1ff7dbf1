/*
 * Turns craft recipes into listed items, crafted results, costs and salvage yields for the current
 * hero. A tab and a set of rarities select a rule, the config returns the recipes that suit it,
 * and each becomes a CraftableItem with one random look. GetCraftingLogic() then picks the logic
 * that gives the item's cost and materials and makes the result. Salvage goes the other way, from
 * a rarity's formula to randomly drawn powders merged by rarity. Rolls and drop tables come from
 * the generator of the hero's group, so they can change with the current hero.
 */
#include "game/bag/crafting/craft_rules.h"
#include "engine/core/text.h"
#include "game/app/time_utils.h"
#include "game/bag/equipment/equipment_lists.h"
#include "game/config/items/equipment_visuals.h"
#include "game/config/reading/rows.h"
#include "game/items/display/item_texts.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/heroes/soul_link.h"
#include "game/records/saturated.h"
#include "game/ui_services/pick_by_rate.h"

namespace items {
using player_data::CurrentHero;
using player_data::ItemType;
using player_data::Saturated;

static Ref<AbsCharacterGenerateEquipmentLogic> Generator() {
    return EquipmentTools::GenerateEquipmentLogic(CurrentHero()->groupId);
}

template <class T>
static int Order(T a, T b) {
    // Gives -1, 0 or 1 by comparing and not subtracting, so it works for enums and can't overflow
    // for large ids.
    return (a > b) - (a < b);
}

// Sorts its own copy, so the caller's list keeps its order. Powders of equal rarity stay as they
// were among themselves.
static Powders RarestFirst(Powders powders) {
    std::ranges::stable_sort(powders, [](auto& x, auto& y) { return CraftingMaterialComparer(x, y) < 0; });
    return powders;
}

static const CraftRecipe& RecipeOf(const CraftConfig& table, const CraftableItem& item) {
    auto* recipe = table.GetCraftRecipe(item.RecipeID);
    // An unknown recipe id is raised as an error here, so callers needn't check for null.
    if (!recipe) RaiseNone(typeid(CraftRecipe));
    return *recipe;
}

// ---- Craftable items

CraftableItem::CraftableItem(const CraftRecipe& recipe, int visualID)
    : RecipeID(recipe.id),
      VisualID(visualID),
      ItemType(recipe.Type()),
      RawSubType(recipe.subType),
      Rarity(recipe.Rarity()) {
    if (ItemType == ItemType::Rune) InitRune(recipe.RuneType());
    else if (ItemType == ItemType::Equipment) InitEquipment(recipe.EquipmentType());
}

void CraftableItem::InitRune(items::RuneType type) {
    RuneType = type;
    // A rune has no equipment type of its own, but GetCraftCost() prices by this field, so runes
    // are priced as chest armour of their rarity.
    EquipmentType = EquipmentType::CHEST_ARMOR;
    CollectData = Make<Rune>(0, 1, type, Utils::ConvertToRuneRarity(Rarity));
}

void CraftableItem::InitEquipment(items::EquipmentType type) {
    EquipmentType = type;
    // The tier is fixed at TWO for the item that is listed, while the tier of a crafted piece is
    // rolled in Craft().
    auto definition = Make<EquipmentConfigId>()->FakeData(type, EquipmentTier::TWO, Rarity);
    definition->SetVisualId(VisualID);
    CollectData = Make<EquipmentCollectData>(definition, 0);
}

int ItemCraftingLogic::GetSoulCost() const { return CraftUtils::GetCraftCost(*craftableItem); }

Powders ItemCraftingLogic::GetRequiredMaterials() const {
    Powders required;
    for (auto& entry : RecipeOf(*config, *craftableItem).parsedRequiredMaterials)
        if (entry.quantity > 0) required.push_back(CraftUtils::Powder(entry.rarity, entry.quantity));
    return RarestFirst(required);
}

namespace {

class EquipmentCraftingLogic : public ItemCraftingLogic {
public:
    // Rows of the random-equipment table, which give the chances of the tiers
    static constexpr int CRAFTING_EQUIPMENT_RANDOM_ID = 7777772, CRAFTING_ANCIENT_RANDOM_ID = 7777773;
    using ItemCraftingLogic::ItemCraftingLogic;

    Ref<ICollectData> Craft() const override {
        auto& item = *craftableItem;
        const bool isAncient = item.EquipmentType == EquipmentType::ANCIENT;
        const int row = isAncient ? CRAFTING_ANCIENT_RANDOM_ID : CRAFTING_EQUIPMENT_RANDOM_ID;
        // Ancients have their own row and a category for their look: VisualID 12 gives
        // "ancient_12".
        const std::string category = isAncient ? Format("ancient_{0}", item.VisualID) : "";
        // One entry with weight 100 leaves no choice, so type and rarity are those of the recipe
        // and the roll decides the rest.
        auto rolled = Generator()->CraftingRegenerate(row, {{item.EquipmentType, 100}}, {{item.Rarity, 100}},
                                                      item.VisualID, category);
        return Make<EquipmentCollectData>(rolled, 0);
    }
};

class RuneCraftingLogic : public ItemCraftingLogic {
public:
    using ItemCraftingLogic::ItemCraftingLogic;
    Ref<ICollectData> Craft() const override {
        // Nothing is rolled for runes: these are the same arguments as in InitRune(), so the
        // result matches the listed item.
        return Make<Rune>(0, 1, craftableItem->RuneType, Utils::ConvertToRuneRarity(craftableItem->Rarity));
    }
};

// The filter starts empty and then lets no recipe through, so SetRarityFilter() has to be called
// before the rule is used.
class FilteredRecipeRule : public IGetCraftRecipeRule {
public:
    void SetRarityFilter(std::vector<Rarity> filter) override { rarities = std::move(filter); }

protected:
    bool Passes(const CraftRecipe& recipe, ItemType type) const {
        return recipe.Type() == type && std::ranges::count(rarities, recipe.Rarity()) > 0;
    }

private:
    std::vector<Rarity> rarities;
};

// Recipes of some types of equipment: by type, then the rarest first.
class GetEquipmentCraftRecipeRule : public FilteredRecipeRule {
public:
    explicit GetEquipmentCraftRecipeRule(std::vector<EquipmentType> types) : types(std::move(types)) {}
    bool IsSuitable(const CraftRecipe& recipe) const override {
        if (!Passes(recipe, ItemType::Equipment) || !std::ranges::count(types, recipe.EquipmentType())) return false;
        // Ancient recipes of ULTIMATE rarity are kept out of the list.
        return recipe.EquipmentType() != EquipmentType::ANCIENT || recipe.Rarity() != Rarity::ULTIMATE;
    }
    int Compare(const CraftRecipe& a, const CraftRecipe& b) const override {
        // The factor 10 lets the type outweigh the rarity. If a has the later type but is rarer,
        // the result is 10 - 1 = 9, and a still comes after b.
        return 10 * Order(a.EquipmentType(), b.EquipmentType()) + Order(b.Rarity(), a.Rarity());
    }

private:
    std::vector<EquipmentType> types;
};

class GetRuneCraftRecipeRule : public FilteredRecipeRule {
public:
    bool IsSuitable(const CraftRecipe& recipe) const override { return Passes(recipe, ItemType::Rune); }
    // The higher id comes first: ids 7 and 5 give -1.
    int Compare(const CraftRecipe& a, const CraftRecipe& b) const override { return Order(b.id, a.id); }
};

// The CraftEquipment tab joins the types of the weapon and armour tabs. A tab without a case
// raises an error, so a new tab needs one here.
Ref<IGetCraftRecipeRule> RuleOf(CraftingTabType tab) {
    using enum EquipmentType;
    auto gear = [](std::vector<EquipmentType> types) { return Make<GetEquipmentCraftRecipeRule>(std::move(types)); };
    switch (tab) {
        case CraftingTabType::CraftWeapon: return gear({WEAPON});
        case CraftingTabType::CraftArmor: return gear({CHEST_ARMOR, HELMET, PANT});
        case CraftingTabType::CraftEquipment: return gear({WEAPON, CHEST_ARMOR, HELMET, PANT});
        case CraftingTabType::CraftAccessory: return gear({RING, AMULET});
        case CraftingTabType::CraftAncient: return gear({ANCIENT});
        case CraftingTabType::CraftReforgeRune: return Make<GetRuneCraftRecipeRule>();
        default: Raise(ErrorKind::InvalidOperation, "unsupport craft type: " + ToText(tab));
    }
}

std::vector<int> LooksOf(const CraftRecipe& recipe) {
    // Recipes other than equipment get the single look 0, so that they are still listed once.
    if (recipe.Type() != ItemType::Equipment) return {0};
    auto visuals = config::GetConfig<config::EquipmentVisualConfig>();
    return visuals->GetListEquipmentVisualAvailable(recipe.EquipmentType(), recipe.Rarity());
}

}

// ---- Salvage

Powders ItemExtractionLogic::Extract() const {
    auto* formula = config->GetExtractFormula(itemType, rarity);
    // A type and rarity without a formula yields nothing.
    if (!formula) return {};
    const int most = GetMaxMaterialQuantity(formula->materialQuantity.at(1));
    // The upper end of RandomRange() is exclusive, hence the + 1. The soul link raises only the
    // most, not the least: quantities {2, 4} with a bonus of 0.5 give 2 to 6.
    const int count = Utils::RandomRange(formula->materialQuantity.at(0), most + 1);
    Powders units;
    for (int i = 0; i < count; ++i) {
        // Each unit is drawn on its own, so one salvage can yield several rarities.
        auto& drawn = Utils::PickByRate(formula->rarityRates, [](auto& entry) { return float(entry.rate) / 100; });
        units.push_back(CraftUtils::Powder(drawn.rarity, 1));
    }
    return ValidateMaterials(units);
}

// Merges powders into one stack per rarity: three single units of the same rarity become one
// powder of 3. Quantities of 0 are kept, which GetPossibleMaterials() relies on.
Powders ItemExtractionLogic::ValidateMaterials(const Powders& materials) {
    std::map<Rarity, int> sums;
    for (auto& material : materials) sums[material->rarity] += material->quantity;
    Powders merged;
    for (auto [powder, sum] : sums) merged.push_back(CraftUtils::Powder(powder, sum));
    return RarestFirst(merged);
}

int ItemExtractionLogic::GetMaxMaterialQuantity(int base) {
    return base + ToWhole(lobby::SoulLinkUtils::GetEssenceBonus() * float(base));
}

// ---- Recipes

Ref<CraftConfig> CraftUtils::GetConfig() { return config::GetConfig<CraftConfig>(); }

Ref<CraftingMaterial> CraftUtils::Powder(Rarity rarity, int quantity) {
    return Make<CraftingMaterial>(0, quantity, CraftingMaterialType::POWDER, rarity);
}

// Makes a new rule on every call, so setting the filter can't affect a rule that is in use
// elsewhere.
Ref<IGetCraftRecipeRule> CraftUtils::GetCraftRecipeRule(CraftingTabType tab, std::vector<Rarity> rarities) {
    auto rule = RuleOf(tab);
    rule->SetRarityFilter(std::move(rarities));
    return rule;
}

CraftableItems CraftUtils::GetCraftableItems(CraftingTabType tab, std::vector<Rarity> rarities) {
    CraftableItems listed;
    for (auto* recipe : GetConfig()->GetCraftRecipeByRule(*GetCraftRecipeRule(tab, std::move(rarities)))) {
        const auto looks = LooksOf(*recipe);
        // Without an available look there is nothing to show or pick from, so the recipe is
        // skipped.
        if (looks.empty()) continue;
        // The look is drawn anew on every call, so listing twice can give the same recipe
        // different VisualIDs, and the VisualID is part of what FindProgress() searches by.
        listed.push_back(Make<CraftableItem>(*recipe, looks[std::size_t(Utils::RandomRange(0, int(looks.size())))]));
    }
    return listed;
}

Ref<ItemCraftingLogic> CraftUtils::GetCraftingLogic(const Ref<CraftableItem>& item) {
    if (item->ItemType == ItemType::Rune) return Make<RuneCraftingLogic>(GetConfig(), item);
    if (item->ItemType == ItemType::Equipment) return Make<EquipmentCraftingLogic>(GetConfig(), item);
    Raise(ErrorKind::InvalidOperation, "unsupport: " + ToText(item->ItemType));
}

bool CraftUtils::IsEnoughMaterials(const Ref<CraftableItem>& item) {
    auto inventory = CurrentHero()->inventoryData;
    // A recipe that needs no materials counts as having enough.
    return std::ranges::all_of(GetCraftingLogic(item)->GetRequiredMaterials(), [&](auto& required) {
        return inventory->GetMaterialCount(required->rarity) >= required->quantity;
    });
}

std::optional<CraftItemProgress> CraftUtils::FindProgress(const CraftableItem& item) {
    // Recipe and look together identify a craft, so the same recipe with another look is a
    // separate one.
    return CurrentHero()->craftingData->GetCraftItemProgress(item.RecipeID, item.VisualID);
}

// Started at 1000 with a craft time of 600, the craft has 150 seconds left at 1450. From 1600 on
// the result stays 0, which is what HasFinishedCraft() tests for.
int CraftUtils::GetRemainingTime(const CraftItemProgress& progress, const CraftRecipe& recipe) {
    const auto end = std::int64_t(recipe.craftTime) + progress.startTime;
    return std::max(0, Saturated(end - app::TimeUtils::CurrentTimeInSecond()));
}

bool CraftUtils::HasFinishedCraft() {
    return std::ranges::any_of(CurrentHero()->craftingData->items, [](auto& progress) {
        auto* recipe = GetConfig()->GetCraftRecipe(progress.recipeId);
        // Progress whose recipe is no longer in the config is passed over and doesn't count as
        // finished.
        return recipe && GetRemainingTime(progress, *recipe) == 0;
    });
}

// Tells which rarities may come out, not how many: the powders have quantity 0, and rarities
// shared by several items merge into one entry. All items are looked up as equipment.
Powders CraftUtils::GetPossibleMaterials(const std::vector<Ref<IItem>>& salvaged) {
    Powders possible;
    for (auto& item : salvaged) {
        auto* formula = GetConfig()->GetExtractFormula(ItemType::Equipment, item->Rarity());
        if (!formula) continue;
        for (auto& entry : formula->rarityRates)
            if (entry.rate > 0) possible.push_back(Powder(entry.rarity, 0));
    }
    return ItemExtractionLogic::ValidateMaterials(possible);
}

// ---- Prices

int CraftUtils::GetPrice(EquipmentType type, Rarity rarity, float costConstant) {
    // A constant of zero or less means a price of 0, and this also keeps the division below from
    // dividing by zero.
    if (costConstant <= 0) return 0;
    const auto range = GetMainStat(type, rarity, baseCraftTier);
    if (!range) RaiseNone(typeid(StatsConfig));
    EquipmentStat middle;
    // The price is that of a typical piece, with its main stat in the middle of the range: 10 to
    // 30 gives 20.
    middle.value = (range->least + range->most) * 0.5f;
    auto typical = Make<EquipmentConfigId>()->FakeData(type, baseCraftTier, rarity, middle);
    // The constant is a divisor, so a larger one makes things cheaper: a sell price of 500 with a
    // constant of 2.5 gives 200.
    return ToWhole(float(EquipmentTools::GetEquipmentSellPriceBeforeDivide(*typical, 0, 0)) / costConstant);
}

int CraftUtils::GetCraftCost(const CraftableItem& item) {
    // SoulCost() is the divisor for GetPrice() and not itself the cost.
    return GetPrice(item.EquipmentType, item.Rarity, RecipeOf(*GetConfig(), item).SoulCost());
}

int CraftUtils::GetMaterialSellPrice(Rarity rarity, int amount) {
    auto* row = GetConfig()->GetMaterialInfo(CraftingMaterialType::POWDER, rarity);
    if (!row) RaiseNone(typeid(CraftingMaterialInfo));
    // Powder is priced through chest armour of its rarity. The price of one is made whole before
    // it is multiplied, so 3 powders at 12 bring 36.
    return Saturated(std::int64_t(amount) * GetPrice(EquipmentType::CHEST_ARMOR, rarity, row->SellPriceConstant()));
}

// ---- What may come of a recipe

EquipmentDropConfig CraftUtils::GetEquipmentDropConfig() { return Generator()->GetEquipmentDropConfig(); }

std::optional<StatsConfig> CraftUtils::GetMainStat(EquipmentType type, Rarity rarity, EquipmentTier tier) {
    return GetEquipmentDropConfig().FindMainStatsConfigOf(type, tier, rarity);
}

int CraftUtils::GetMaxSocket(EquipmentType type, Rarity rarity) {
    return GetEquipmentDropConfig().GetMaxRuneSlotCount(type, rarity);
}

std::vector<int> CraftUtils::GetSubStatCountRange(EquipmentType type, Rarity rarity) {
    const auto count =
        GetEquipmentDropConfig().FindBonusStatsCount(type, rarity).value_or(EquipmentDropConfig::Count{});
    // A range that is a single number becomes one element: 2 to 2 gives {2}, and 1 to 3 gives {1,
    // 3}.
    if (count.least >= count.most) return {count.least};
    return {count.least, count.most};
}

static double PassiveSkillRate(Rarity rarity) {  // of weapons, in per cent
    auto& table = CraftUtils::GetEquipmentDropConfig().TableOf(EquipmentType::WEAPON);
    auto* row = config::FindWhere(table.weaponPassivSkillAvailability,
                                  [&](auto& availability) { return availability.RarityValue() == rarity; });
    // A rarity without a row has no chance of a passive skill.
    return row ? row->rate : 0;
}

std::vector<int> CraftUtils::GetSkillCountRange(const EquipmentCollectData& item) {
    // The minimum starts high so that the first active count can lower it. If there are no active
    // counts it stays at or above the maximum, and the maximum alone is returned.
    int min = 10, max = 0;
    GetActiveSkillCountRange(item, min, max);
    const int passive = GetPassiveSkillCount(item);
    max += passive;
    // A passive skill raises the minimum only when it is certain. With 1 to 2 active skills, a
    // rate of 50 gives {1, 3} and a rate of 100 gives {2, 3}.
    if (PassiveSkillRate(item.Rarity()) >= 100) min += passive;
    if (min >= max) return {max};
    return {min, max};
}

// Widens the range it is given and leaves it untouched if the weapon has no active skill config,
// so the caller has to set the starting values.
void CraftUtils::GetActiveSkillCountRange(const EquipmentCollectData& item, int& min, int& max) {
    auto* skills = Generator()->GetWeaponActiveSkillConfig(item);
    if (!skills) return;
    for (auto& entry : skills->skillCountValues) {
        min = std::min(min, entry.count);
        max = std::max(max, entry.count);
    }
}

int CraftUtils::GetPassiveSkillCount(const EquipmentCollectData& item) {
    // At most one passive skill, which needs both a rate above 0 and a config for this item.
    return PassiveSkillRate(item.Rarity()) > 0 && Generator()->GetWeaponPassiveSkillConfig(item) ? 1 : 0;
}

// ---- Lists

bool GetCraftingMaterialRule(const Ref<ICollectData>& material) {
    // The cast isn't checked, so this rule is for lists that hold nothing but crafting materials.
    return Cast<CraftingMaterial>(material)->quantity > 0;
}

// Picks what may be salvaged on a tab: MAGIC or better, neither worn nor locked, and nothing at
// all on the cosmetic tab. The current hero is looked up at each test, not when the rule is made.
IGetCollectDataRule GetCraftingEquipmentWithTypeRule(InventoryType tab, Ref<ItemLockData> locks) {
    return [=](const Ref<ICollectData>& entry) {
        auto item = Cast<EquipmentCollectData>(entry);
        if (!item || item->Rarity() < Rarity::MAGIC) return false;
        if (tab == InventoryType::COSMETIC || InventoryTypeOf(item->configId->EquipmentType) != tab) return false;
        if (EquipmentTools::IsEquippedEquipment(*CurrentHero(), item->collectID)) return false;
        return !locks->IsLocked(item->collectID);
    };
}

int CraftingMaterialComparer(const Ref<ICollectData>& x, const Ref<ICollectData>& y) {
    // The arguments are swapped, so a rarer x gives a negative result and comes first.
    return Order(Cast<CraftingMaterial>(y)->rarity, Cast<CraftingMaterial>(x)->rarity);
}

int CraftableItemComparer(const Ref<CraftableItem>& x, const Ref<CraftableItem>& y) {
    return Order(y->Rarity, x->Rarity);
}

// ---- What is chosen

void CraftingDataManager::SelectCraftableItem(Ref<CraftableItem> item) {
    // Stored before the callback runs, so that listeners find the new item.
    craftableItem = std::move(item);
    onChangeCraftable();
}

void CraftingDataManager::AddSalvageItem(const Ref<IItem>& item) {
    if (!IsSelectedSalvage(item)) salvageItems.push_back(item);
}

bool CraftingDataManager::IsSelectedSalvage(const Ref<IItem>& item) const {
    return std::ranges::find(salvageItems, item) != salvageItems.end();
}

}
