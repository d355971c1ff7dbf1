/*
 * Checks the arena's reward tables, first on a small handwritten sheet and then on the shipped
 * one. The handwritten table shows how a season falls back to an earlier sheet and how a row is
 * chosen, and the shipped one is walked through star by star to find ranks without a reward.
 */
#include "game/config/dungeons/arena_config.h"
#include "tests/unit/new_hero.h"

namespace config {
namespace {

using enum ArenaTier;

// The table is returned by reference count and so outlives the local manager that parsed it.
Ref<ArenaConfig> Table(const std::string& text) {
    ConfigManager manager;
    manager.MapConfig<ArenaConfig>(text);
    return manager.GetConfig<ArenaConfig>();
}

TEST(ArenaConfig, ASeasonWithoutSheetsKeepsThoseBeforeIt) {
    auto table = Table(R"({
        "seasonalRewardsId_3": {"1": {"tier": "GOLD", "rank": 3, "equipmentCard": 103, "cosmeticCard": 340}},
        "seasonalRewardsValue_3": {"1": {"tier": "GOLD", "rank": 3, "equipmentCard": 2, "cosmeticCard": 1, "crystal": 40}},
        "seasonalRewardsId_6": {"1": {"tier": "GOLD", "rank": 3, "equipmentCard": 104}},
        "seasonalRewardsValue_6": {"1": {"tier": "GOLD", "rank": 0, "crystal": 1}, "2": {"tier": "GOLD", "rank": 3, "crystal": 90}}
    })");
    EXPECT_THROW(table->GetSeasonalRankRewardValues(2), Error);
    // Sheets exist for seasons 3 and 6. Season 5 therefore uses the 40 crystals of season 3, and 7
    // the 90 of season 6; season 2 has nothing before it and throws.
    for (auto [season, crystals] : {std::pair{3, 40}, {5, 40}, {6, 90}, {7, 90}})
        EXPECT_EQ(table->GetSeasonalRankRewardValues(season).front().crystal, crystals) << season;

    // For GOLD the rank of 900 does not matter: the row is found by the division, 3, which the
    // sheet keeps under "rank". Division 2 has no row and gives an empty list.
    const auto rewards = table->GetSeasonalRewardItemInfos(GOLD, 900, 3, 4);
    ASSERT_EQ(rewards.size(), 3u);
    EXPECT_EQ(rewards[0]->value, 103);
    EXPECT_EQ(rewards[1]->value, 340);
    EXPECT_EQ(rewards[2]->value, 40);
    EXPECT_TRUE(table->GetSeasonalRewardItemInfos(GOLD, 0, 2, 4).empty());
    EXPECT_THROW(table->CheckError(), Error);
}

struct ShippedArenaConfig : NewHero {};

TEST_F(ShippedArenaConfig, RewardsEveryRank) {
    auto table = GetConfig<ArenaConfig>();
    table->CheckError();
    // Steps of five run from 1 to 146 stars and pass through the tiers.
    for (int stars = 1; stars <= 150; stars += 5) {
        const auto place = online::StarRank::ParseFromRawStars(stars);
        EXPECT_EQ(table->GetArenaScalePowerByTierInfo(place.tier).GetArenaTier(), place.tier);
        // Champions are rewarded by their place, so several ranks are tried, 900 among them. The
        // other tiers go by division and get rank 0.
        for (int rank : place.tier == CHAMPION ? std::vector{1, 2, 3, 4, 11, 51, 900} : std::vector{0})
            EXPECT_FALSE(table->GetSeasonalRewardItemInfos(place.tier, rank, int(place.division), 1).empty()) << stars;
        auto progress = Make<online::UserSeasonProgress>();
        progress->s = stars;
        const int id = online::RankData::ParseToRankData(*progress, 1)->ConvertToRankID();
        EXPECT_FALSE(table->GetItemInfos(table->GetArenaPromotionReward(id)).empty()) << id;
    }
    EXPECT_GE(table->GetArenaRuneInfos().size(), 3u);
}

}
}
