/*
 * Checks that crafting tables are read strictly and that crafting and salvaging keep to them. Read
 * and FormulaOf build small tables from JSON in the test itself, so the expected lists and rates
 * can be worked out by eye. The tests on ShippedRecipes go through the shipped configuration
 * instead, craft what the tabs list and compare each piece with its recipe. They rely on the user
 * data that the fixture registers before the test body runs.
 */
#include "game/bag/crafting/craft_rules.h"
#include "game/app/time_utils.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/utils.h"
#include "tests/unit/items/equipment/shipped_gear.h"

using namespace items;
using enum Rarity;
using player_data::ItemType;

namespace {

// Hands the same text to OnMapValue after mapping it, so a test sees an error from either step.
Ref<CraftConfig> Read(const std::string& text) {
    auto table = ui_services::Utils::MapData<CraftConfig>(text);
    table->OnMapValue(text);
    return table;
}

// The rates land inside a JSON list, so they must come as quoted strings with commas between them.
// The formula covers RARE equipment alone and yields 2 to 5 materials.
Ref<CraftConfig> FormulaOf(const std::string& rates) {
    return Read(R"({"extractFormulas": {"1": {"type": "Equipment", "rarity": "RARE", "materialQuantity": [2, 5],
        "materialRarity": [)" +
                rates + "]}}}");
}

TEST(CraftTable, RatesMustBeReadableAndMakeAHundred) {
    // The first rates add up to only 90, the second name an unknown rarity although they make 100,
    // and the third have no number.
    for (auto* rates : {R"("COMMON=50", "MAGIC=40")", R"("SHINY=100")", R"("MAGIC")"})
        EXPECT_THROW(FormulaOf(rates), Error) << rates;
}

TEST(CraftTable, EachTabListsItsRecipesInItsOrder) {
    auto table = Read(R"({"craftRecipes": {
        "a": {"id": 1, "type": "Equipment", "subType": "PANT", "rarity": "ULTIMATE"},
        "b": {"id": 2, "type": "Equipment", "subType": "WEAPON", "rarity": "MAGIC"},
        "c": {"id": 3, "type": "Equipment", "subType": "WEAPON", "rarity": "RARE"},
        "d": {"id": 4, "type": "Equipment", "subType": "ANCIENT", "rarity": "ULTIMATE"},
        "e": {"id": 5, "type": "Equipment", "subType": "ANCIENT", "rarity": "RARE"},
        "f": {"id": 6, "type": "Rune", "subType": "REFORGE_TIER", "rarity": "LEGENDARY"},
        "g": {"id": 7, "type": "Rune", "subType": "OFFENSE", "rarity": "MAGIC"},
        "h": {"id": 8, "type": "Equipment", "subType": "RING", "rarity": "RARE"},
        "i": {"id": 9, "type": "Equipment", "subType": "RING", "rarity": "COMMON"}}})");
    auto listed = [&](CraftingTabType tab, std::vector<Rarity> filter = CraftingDataManager::DEFAULT_FILTER_RARITIES) {
        std::string ids;
        // The ids are joined without a separator, which stays clear only while each has one digit.
        for (auto* recipe : table->GetCraftRecipeByRule(*CraftUtils::GetCraftRecipeRule(tab, filter)))
            ids += std::to_string(recipe->id);
        return ids;
    };
    using enum CraftingTabType;
    // Subtype counts before rarity: CraftEquipment lists weapons 3 and 2, the rarer first, and
    // only then the ULTIMATE pants 1. Recipes 4 and 9 appear in none of these tabs under the
    // default filter.
    const std::pair<CraftingTabType, std::string> tabs[] = {{CraftEquipment, "321"},  {CraftWeapon, "32"},
                                                            {CraftArmor, "1"},        {CraftAncient, "5"},
                                                            {CraftReforgeRune, "76"}, {CraftAccessory, "8"}};
    for (auto& [tab, ids] : tabs) EXPECT_EQ(listed(tab), ids) << ToText(tab);
    EXPECT_EQ(listed(CraftEquipment, {MAGIC}), "2");
    // Salvage is the tab here. It has no recipe list, and asking for one throws instead of giving
    // an empty result.
    EXPECT_THROW(listed(Salvage), Error);
}

using Salvage = GearTables;
TEST_F(Salvage, MeetsItsFormula) {
    auto table = FormulaOf(R"("MAGIC = 70", "RARE = 30")");
    // A rarity without a formula yields nothing and is not an error.
    EXPECT_TRUE(ItemExtractionLogic(table, ItemType::Equipment, MAGIC).Extract().empty());
    ui_services::Utils::InitRandomSeed(1);
    std::set<int> counts;
    Powders all;
    for (int i = 0; i < 5000; ++i) {
        // One salvage may return several powders, so their quantities are added up to get its
        // total.
        int count = 0;
        for (auto& powder : ItemExtractionLogic(table, ItemType::Equipment, RARE).Extract()) {
            count += powder->quantity;
            all.push_back(powder);
        }
        counts.insert(count);
    }
    // Both ends of the range 2 to 5 must turn up, and nothing outside it.
    EXPECT_EQ(counts, (std::set{2, 3, 4, 5}));
    // Merging leaves one entry per rarity, with RARE ahead of MAGIC.
    auto merged = ItemExtractionLogic::ValidateMaterials(all);
    ASSERT_EQ(merged.size(), 2u);
    EXPECT_EQ(merged[0]->rarity, RARE);
    // The 5000 salvages give at least 10,000 powders, enough for the share of RARE to settle near
    // its 30 percent.
    EXPECT_NEAR(merged[0]->quantity / double(merged[0]->quantity + merged[1]->quantity), 0.3, 0.015);
}

TEST(CraftingData, EachLookOfARecipeRunsOnceAndByItself) {
    const int now = app::TimeUtils::CurrentTimeInSecond();
    CraftingData crafts;
    crafts.CraftItem(1, 10, now - 500);
    // A second start of the same look must not restart the clock. If it did, about 120 seconds
    // would remain below instead of 0.
    crafts.CraftItem(1, 10, now);
    crafts.CraftItem(1, 11, now - 20);
    CraftRecipe recipe;
    recipe.craftTime = 120;
    EXPECT_EQ(CraftUtils::GetRemainingTime(*crafts.GetCraftItemProgress(1, 10), recipe), 0);
    // Started 20 seconds ago with 120 to run, so 100 remain; the tolerance allows for the clock
    // moving on during the test.
    EXPECT_NEAR(CraftUtils::GetRemainingTime(*crafts.GetCraftItemProgress(1, 11), recipe), 100, 2);
    crafts.ReceiveItem(1, 10);
    // Look 11 belongs to recipe 1, so receiving it under recipe 2 must leave that craft running.
    crafts.ReceiveItem(2, 11);
    EXPECT_FALSE(crafts.IsCrafting(1, 10));
    EXPECT_TRUE(crafts.IsCrafting(1, 11));
}

struct ShippedRecipes : GearTables {
    ShippedRecipes() { app::Service::Set<player_data::UserData>(player_data::UserDataUtils::InitDataTest(1, 1)); }
};

TEST_F(ShippedRecipes, MakeWhatTheyPromiseAndCostMoreThanItSellsFor) {
    using enum CraftingTabType;
    std::size_t listed = 0;
    // CraftWeapon and CraftArmor are left out because CraftEquipment already lists their recipes,
    // and the count at the end would take them twice.
    for (auto tab : {CraftEquipment, CraftAccessory, CraftAncient, CraftReforgeRune})
        for (auto& item : CraftUtils::GetCraftableItems(tab, CraftingDataManager::DEFAULT_FILTER_RARITIES)) {
            SCOPED_TRACE(item->RecipeID);
            ++listed;
            auto logic = CraftUtils::GetCraftingLogic(item);
            EXPECT_LE(logic->GetRequiredMaterials().size(), 3u);
            auto made = Cast<EquipmentCollectData>(logic->Craft());
            // A craft that gives no equipment, such as a rune, is held only to the limit of three
            // materials.
            if (!made) continue;
            auto& piece = *made->configId;
            EXPECT_EQ(std::tuple(piece.EquipmentType, piece.Rarity, piece.visualId),
                      std::tuple(item->EquipmentType, item->Rarity, item->VisualID));
            EXPECT_EQ(piece.AncientSkillId(), tab == CraftAncient ? item->VisualID : -1);
            EXPECT_LE(piece.runeSlotCount, CraftUtils::GetMaxSocket(piece.EquipmentType, piece.Rarity));
            // The soul cost alone must exceed the sell price, or crafting and selling in turn
            // would make soul from nothing.
            EXPECT_GT(logic->GetSoulCost(), EquipmentTools::GetEquipmentSellPrice(piece, 0, 0));
            if (piece.EquipmentType != EquipmentType::WEAPON) continue;
            const int skills = int(piece.GetAllActiveSkillsInfo().size() + piece.passiveSkills.size());
            const std::vector<int> promised = CraftUtils::GetSkillCountRange(*made);
            EXPECT_TRUE(promised.front() <= skills && skills <= promised.back()) << skills;
        }
    // Equal counts mean that these four tabs leave no shipped recipe out of the player's reach.
    EXPECT_EQ(listed, CraftUtils::GetConfig()->GetAllCraftRecipes().size());
    EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(ShippedRecipes, PricesAreCutBeforeTheyAreMultiplied) {
    const int worth = CraftUtils::GetPrice(EquipmentType::CHEST_ARMOR, RARE, 1);
    const float divisor =
        CraftUtils::GetConfig()->GetMaterialInfo(CraftingMaterialType::POWDER, RARE)->SellPriceConstant();
    // The price of one powder loses its fraction before the quantity is applied. A worth of 25
    // over a divisor of 10, say, would give 2 each and 2000 for a thousand, not 2500.
    EXPECT_EQ(CraftUtils::GetMaterialSellPrice(RARE, 1000), 1000 * int(float(worth) / divisor));
    // A product too large for an int stops at the maximum and does not wrap to a negative price.
    EXPECT_EQ(CraftUtils::GetMaterialSellPrice(RARE, INT32_MAX), INT32_MAX);
    EXPECT_EQ(CraftUtils::GetPrice(EquipmentType::WEAPON, RARE, 0), 0);
}

}
