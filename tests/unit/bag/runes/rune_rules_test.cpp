/*
 * Checks the rune rules on small tables written in the test, so that each expected number can be
 * derived from the rows. Read maps the JSON and completes the table, and SmallTable supplies the
 * rows for the lookup and price tests. The other tests cover random runes, the sorted lists of a
 * bag and the comparison of skills after a reforge.
 */
#include "game/bag/runes/reforge.h"
#include "game/bag/runes/rune_lists.h"
#include "game/bag/runes/rune_utils.h"
#include "game/devtools/rune_aids.h"
#include "game/ui_services/utils.h"
#include <gtest/gtest.h>

using namespace items;
using enum RuneRarity;
using enum RuneType;

namespace {

template <class Table>
Ref<Table> Read(std::string_view text) {
    auto table = ui_services::Utils::MapData<Table>(text);
    table->OnMapValue(text);
    return table;
}

// Rows 2 and 3 describe the same rune with different requirements on purpose, to pin down which
// one each lookup takes. Only OFFENSE and FORGE have prices, and BONUS_ATK has a value for MAGIC
// alone.
Ref<config::RuneConfig> SmallTable() {
    return Read<config::RuneConfig>(R"({
        "runes": {
            "1": {"runeType": "OFFENSE", "runeRarity": "MAGIC"},
            "2": {"runeType": "OFFENSE", "runeRarity": "RARE", "lowerRuneCombinationRequirement": 3},
            "3": {"runeType": "OFFENSE", "runeRarity": "RARE", "lowerRuneCombinationRequirement": 5}},
        "runeStatsBySlots": {
            "1": {"runeType": "OFFENSE", "equipmentType": "WEAPON", "statsType": "BONUS_ATK"},
            "2": {"runeType": "TACTIC", "equipmentType": "RING", "statsType": "BONUS_ATK"}},
        "statsValues": {"1": {"statsType": "BONUS_ATK", "rarity": "MAGIC", "statsValue": 14.5}},
        "priceConstants": {"OFFENSE": {"sellPriceConstant": 10}, "FORGE": {"sellPriceConstant": 4}},
        "priceBases": {"OFFENSE_3": {"priceBase": 100}, "FORGE_5": {"priceBase": 30}},
        "mainStatToSoulConstants": {"OFFENSE": {"perStatToSoulConstant": 2}, "FORGE": {"perStatToSoulConstant": 9}},
        "unequipRunePriceConstants": {"OFFENSE": {"unequipPriceConstant": 2}}})");
}

TEST(RuneTable, FindsRowsAndSharesTheValuesOfAStat) {
    auto table = SmallTable();
    // This lookup finds row 3, which asks for 5 runes, while the requirement below uses row 2: 3
    // runes for each of 2 combinations make 6.
    EXPECT_EQ(RuneUtils::FindHigherRuneRarityItemConfig(OFFENSE, MAGIC, table)->lowerRuneCombinationRequirement, 5);
    EXPECT_EQ(table->FindLowerRuneRequirementForCombination(OFFENSE, RARE, 2), 6);
    // Where there is no neighbouring rarity the lookups return null and do not throw.
    EXPECT_FALSE(RuneUtils::FindHigherRuneRarityItemConfig(OFFENSE, LEGENDARY, table));
    EXPECT_FALSE(RuneUtils::FindLowerRuneRarityItemConfig(OFFENSE, MAGIC, table));
    EXPECT_FALSE(RuneUtils::FindLowerRuneRarityItemConfig(OFFENSE, DAMAGED, table));
    // The TACTIC ring gets its 14.5 through BONUS_ATK, the stat it shares with the OFFENSE weapon.
    // A rarity without a value counts as 0, but a price without a base throws.
    EXPECT_EQ(RuneUtils::GetStat(TACTIC, MAGIC, EquipmentType::RING, table), 14.5);
    EXPECT_EQ(RuneUtils::GetStat(TACTIC, RARE, EquipmentType::RING, table), 0);
    EXPECT_THROW(table->GetRuneSellPriceBase(TACTIC, LEGENDARY), Error);
}

TEST(RuneTable, PricesDropTheFractionOfOneRuneAndNeverWrap) {
    auto table = SmallTable();
    // An OFFENSE MAGIC rune is worth 100 + 14.5 * 2 = 129. Divided by 10 that is 12.9, cut to 12,
    // and three of them bring 36. Cutting after the multiplication would give 38.
    EXPECT_EQ(RuneUtils::GetRuneSellPrice(OFFENSE, MAGIC, 3, table), 36);
    // FORGE has no stat row, so its worth is the base alone: 30 / 4 = 7.5, cut to 7.
    EXPECT_EQ(RuneUtils::GetRuneSellPrice(FORGE, LEGENDARY, 1, table), 7);
    // The same worth of 129 over 2 is 64.5, cut to 64.
    EXPECT_EQ(RuneUtils::GetUnequipRunePrice(OFFENSE, MAGIC, table), 64);
    // Combining costs the full worth each time, 2 * 129.
    EXPECT_EQ(RuneUtils::GetCombineRuneCost(OFFENSE, MAGIC, 2, table), 258);
    // LEGENDARY has no higher rarity in this table and costs this fixed sum instead of throwing
    // for want of a price base.
    EXPECT_EQ(RuneUtils::GetCombineRuneCost(OFFENSE, LEGENDARY, 1, table), 99'999'999);
    // 22 times 99,999,999 is about 2.2 billion, above the int maximum of 2,147,483,647, so the
    // cost stops there.
    EXPECT_EQ(RuneUtils::GetCombineRuneCost(OFFENSE, LEGENDARY, 22, table), INT32_MAX);
    EXPECT_EQ(RuneUtils::GetRuneSellPrice(OFFENSE, MAGIC, INT32_MAX, table), INT32_MAX);
    EXPECT_THROW(RuneUtils::GetCombineRuneCost(FORGE, MAGIC, 1, table), Error);
}

TEST(RandomRunes, MeetTheirRatesWhichMustMakeAHundred) {
    auto table = Read<config::RandomRuneConfig>(R"({"runes": {"7": {"id": 7,
        "types": ["OFFENSE = 33.3", "DEFENSE=33.3", "TACTIC=33.4"], "rarities": ["COMMON=90", "RARE=10"]}}})");
    auto& row = *table->FindRandomRune(7);
    // A fixed seed makes the 10,000 draws the same in each run, so the tolerances below cannot
    // fail by chance.
    gameRandom.Seed(1);
    devtools::RuneRandomLogicTest sample({row.typeRates, row.rarityRates}, 10'000);
    sample.Sample();
    // 33.3 percent of 10,000 draws is 3330, and 10 percent is 1000.
    EXPECT_NEAR(sample.types["DEFENSE"], 3330, 200);
    EXPECT_NEAR(sample.rarities["RARE"], 1000, 120);
    EXPECT_THROW(RuneUtils::GenerateRandomRune(8, table), Error);

    config::RandomRune faulty = row;
    faulty.types = {"OFFENSE=50", "DEFENSE=40"};
    // Emptied so that the last check can tell whether Parse filled it. The types add up to 90, and
    // this must be found before the valid rarities are stored.
    faulty.rarityRates.clear();
    EXPECT_THROW(faulty.Parse(), Error);
    EXPECT_TRUE(faulty.rarityRates.empty());
}

TEST(RuneLists, LeaveOutEmptyStacksAndSortByTypeThenRarity) {
    InventoryData bag;
    // The ids asked for below follow the order of adding: DEFENSE is 1, the OFFENSE runes are 2
    // and 4, and the ore is 6. The empty TACTIC stack takes up 5.
    bag.AddRune(DEFENSE, LEGENDARY, 1);
    bag.AddRune(OFFENSE, DAMAGED, 1);
    bag.AddRune(FORGE, LEGENDARY, 1);
    bag.AddRune(OFFENSE, RARE, 1);
    bag.AddRune(TACTIC, RARE, 0);
    bag.AddRune(REFORGE_TIER, LEGENDARY, 1);
    auto ids = [&](RuneInventoryTabType tab, const CollectDataComparer& order) {
        std::vector<int> all;
        for (auto& rune : bag.GetRuneList(GetRuneWithTypeRule(tab), order)) all.push_back(rune->GetCollectID());
        return all;
    };
    // By type first: both OFFENSE runes, the rarer ahead, and then DEFENSE. FORGE, with id 3,
    // belongs to neither tab tested here.
    EXPECT_EQ(ids(RuneInventoryTabType::RUNE, MixedRuneComparer), (std::vector{4, 2, 1}));
    // By rarity first, from LEGENDARY through RARE to DAMAGED.
    EXPECT_EQ(ids(RuneInventoryTabType::RUNE, RuneComparer), (std::vector{1, 4, 2}));
    EXPECT_EQ(ids(RuneInventoryTabType::ORE, MixedRuneComparer), std::vector{6});
}

TEST(ReforgedSkills, AreMeasuredByThoseWhosePlaceTheyTook) {
    using Skills = std::vector<std::pair<const char*, int>>;
    auto pieceWith = [](const Skills& skills) {
        auto piece = Make<EquipmentCollectData>(Make<EquipmentConfigId>(), 1);
        for (auto& [id, level] : skills) piece->configId->AddActiveSkill(id, level);
        return piece;
    };
    auto gains = [&](const Skills& before, const Skills& after) {
        std::vector<float> all;
        for (auto& line : ReforgeUtils::CompareReforgedSkill(pieceWith(before), pieceWith(after)).skillRight)
            all.push_back(line.comparerDiff);
        return all;
    };
    // The first line carries no difference. The kept skill rose from 2 to 3, and the added one
    // replaced nothing, so its full level 4 counts as gain.
    EXPECT_EQ(gains({{"1_1_1", 2}}, {{"1_1_1", 3}, {"1_1_2", 4}}), (std::vector<float>{0, 1, 4}));
    // 1_1_2 stayed at 2. 1_1_3 took the place of 1_1_1, which had level 4, so it is measured
    // against that: 2 - 4 = -2.
    EXPECT_EQ(gains({{"1_1_1", 4}, {"1_1_2", 2}}, {{"1_1_2", 2}, {"1_1_3", 2}}), (std::vector<float>{0, 0, -2}));
}

}
