/*
 * Checks the raid boss table on JSON written in place: which difficulty's rows answer when one has
 * none, and which bracket pays a given rank. Table() parses the text and then completes the table,
 * and the tests query the result. Falling back to an easier difficulty holds for monsters and
 * battle rewards, not for the seasonal item list.
 */
#include "game/config/dungeons/raid_config.h"
#include "engine/core/document.h"
#include <gtest/gtest.h>

using namespace config;
using player_data::ItemType;

namespace {

// The table is built without a ConfigManager, so OnMapValue is called by hand, after parsing and
// with the same text.
Ref<RaidBossConfig> Table(const std::string& text) {
    auto table = json::To<Ref<RaidBossConfig>>(text);
    table->OnMapValue(text);
    return table;
}

}

TEST(RaidTable, ADifficultyWithoutMonstersOrRewardsHasThoseOfTheNextEasierOne) {
    auto table = Table(R"({
        "monsters_NORMAL": {"7_1_15": {"level": 15, "scale": 1, "aiTag": "melee_fast"}},
        "monsters_HARD": {"7_1_15": {"level": 15, "scale": 2, "aiTag": "boss"}, "8_1_15": {"aiTag": "melee_slow"}},
        "rewards_NORMAL": {"a": {"rank": 1, "id": 7}, "b": {"rank": 2, "id": 1}, "c": {"rank": 1, "id": 2},
                           "d": {"rank": 1, "id": 9}, "e": {"rank": 1, "id": 4}}})");
    EXPECT_EQ(table->FindMonsterStats(7, 1, 15, ScenarioDifficulty::NORMAL)->scale, 1);
    EXPECT_EQ(table->FindMonsterStats(7, 1, 15, ScenarioDifficulty::INSANE)->scale, 2);
    // Tags are listed once each, in the order they first appear across the difficulties. A
    // category is the part before the underscore, or the whole tag if there is none.
    EXPECT_EQ(table->GetListBehaviour(), (std::vector<std::string>{"melee_fast", "boss", "melee_slow"}));
    EXPECT_EQ(table->GetCategoriesBehaviour(), (std::vector<std::string>{"melee", "boss"}));

    std::vector<int> ids;
    // The first three rows of rank 1 are taken (7, 2, 9) and then sorted by id. Sorting before the
    // cut would give 2, 4, 7 instead.
    for (auto& reward : table->FindBattleRewards(ScenarioDifficulty::HELL, 1, 3)) ids.push_back(reward.id);
    EXPECT_EQ(ids, (std::vector<int>{2, 7, 9}));
    // A table's suffix may be a difficulty's name or its number.
    EXPECT_ANY_THROW(Table(R"({"monsters_HARD": {}, "monsters_1": {}})")) << "both name the same difficulty";
}

TEST(RaidTable, ARankIsPaidByTheFirstBracketThatReachesIt) {
    auto table = Table(R"({
        "seasonalRewardsValue_1": {
            "1": {"difficulty": "HELL", "lowestRank": -1, "soul": 1}, "2": {"difficulty": "HELL", "lowestRank": 10, "soul": 10},
            "3": {"difficulty": "HELL", "lowestRank": 1, "runeCard": 2, "soul": 5, "crystal": 100}},
        "seasonalRewardsId_1": {
            "1": {"difficulty": "HELL", "lowestRank": -1}, "2": {"difficulty": "HELL", "lowestRank": 10},
            "3": {"difficulty": "HELL", "lowestRank": 1, "runeCard": 4}}})");
    // Brackets are tried by ascending lowestRank, whatever their order in the JSON, with -1 as the
    // open end: rank 2 passes bracket 1 and lands in 10, rank 11 in -1.
    const std::pair<int, int> souls[] = {{0, 5}, {1, 5}, {2, 10}, {10, 10}, {11, 1}, {99999, 1}};
    // Season 3 has no table here, so that of season 1 answers.
    for (auto [rank, soul] : souls)
        EXPECT_EQ(table->GetSeasonalRankRewardValue(ScenarioDifficulty::HELL, 3, rank)->soul, soul) << rank;
    EXPECT_TRUE(table->GetSeasonalRankRewardValue(ScenarioDifficulty::HELL, 1, 500)->IsLastRank());

    auto items = table->GetSeasonalRewardItemInfos(ScenarioDifficulty::HELL, 1, 1);
    ASSERT_EQ(items.size(), 3u);
    // The two tables are joined by bracket: the rune's id 4 comes from the id table, its quantity
    // 2 from the value table. For souls the amount is the value and the quantity is 1.
    EXPECT_EQ(std::tuple(items[0]->type, items[0]->value, items[0]->quantity), std::tuple(ItemType::RandomRune, 4, 2));
    EXPECT_EQ(std::tuple(items[1]->type, items[1]->value, items[1]->quantity), std::tuple(ItemType::Soul, 5, 1));
    EXPECT_EQ(items[2]->type, ItemType::Crystal);
    // -1 marks the open bracket in the table, but as a player's rank it pays nothing.
    EXPECT_TRUE(table->GetSeasonalRewardItemInfos(ScenarioDifficulty::HELL, 1, -1).empty());
    EXPECT_TRUE(table->GetSeasonalRewardItemInfos(ScenarioDifficulty::HARD, 1, 1).empty());
    EXPECT_ANY_THROW(table->GetLeagueRewards(ScenarioDifficulty::HELL, 0));
}
