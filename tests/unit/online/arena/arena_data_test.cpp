/*
 * Checks the arena's arithmetic without a game around it: stars into ranks, ranks into ids, and
 * the record that seasons, entries and days leave behind. Seasons are built from a star count
 * alone, and a separate placement matters only to champions' ids and to comparison.
 */
#include "game/online/arena/arena_state.h"
#include "game/online/arena/hero_slots.h"
#include <gtest/gtest.h>

namespace online {
namespace {

using enum ArenaTier;
using enum ArenaDivision;

Ref<UserSeasonProgress> Season(int stars) {
    auto progress = Make<UserSeasonProgress>();
    progress->s = stars;
    return progress;
}
Ref<RankData> Rank(int stars, int mmrRank = 0) { return RankData::ParseToRankData(*Season(stars), mmrRank); }

TEST(ArenaRanks, StarsFillDivisionsAndTiers) {
    // Five stars fill a division and five divisions a tier, counting down from FIVE to ONE. 26 is
    // one past the 25 of Bronze, so it starts Silver; 125 ends Diamond.
    const std::pair<int, StarRank> cases[] = {
        {0, {UNDIFINED, ONE, 5}}, {1, {BRONZE, FIVE, 1}},  {5, {BRONZE, FIVE, 5}},   {6, {BRONZE, FOUR, 1}},
        {25, {BRONZE, ONE, 5}},   {26, {SILVER, FIVE, 1}}, {125, {DIAMOND, ONE, 5}}, {150, {CHAMPION, ONE, 5}}};
    for (auto& [stars, rank] : cases) EXPECT_EQ(StarRank::ParseFromRawStars(stars), rank) << stars;
}

TEST(ArenaRanks, OnlyTheThreeBestChampionsHaveIdsOfTheirOwn) {
    // Placements 1 and 3 give 48 and 46, which is 49 less the placement. A champion placed fourth,
    // or not placed (0), shares id 45 with the top of Diamond.
    for (auto [stars, mmrRank, id] :
         {std::array{1, 0, 1}, {26, 1, 11}, {125, 0, 45}, {126, 0, 45}, {126, 1, 48}, {126, 3, 46}, {150, 4, 45}})
        EXPECT_EQ(Rank(stars, mmrRank)->ConvertToRankID(), id) << stars << " " << mmrRank;
    EXPECT_EQ(Rank(66)->CompareTo(*Rank(66, 7)), 1);
    EXPECT_EQ(Rank(66)->CompareTo(*Rank(71)), -1);
    // 66 to 70 are one division, so they compare as equal; 71 begins the next.
    EXPECT_EQ(Rank(66)->CompareTo(*Rank(70)), 0);
}

TEST(ArenaRecord, ASeasonRaisesTheBestRankAndNeverLowersIt) {
    DuelArenaData data;
    data.canClaimedPromotionReward = false;
    data.LoadSeasonProgress(Season(26), 0);
    // Reads the flag and lowers it in one step, so the later check sees only what the weaker
    // season does.
    EXPECT_TRUE(std::exchange(data.canClaimedPromotionReward, false));
    data.LoadSeasonProgress(Season(6), 0);
    EXPECT_FALSE(data.canClaimedPromotionReward);
    EXPECT_EQ(data.newSeasonProgress->s, 6);
    EXPECT_EQ(data.highestRankID, 11);
    EXPECT_EQ(data.highestRankData->ArenaTier, SILVER);
}

TEST(ArenaRecord, EachEntryTakesOneKeyAndOnlyADuelCounts) {
    DuelArenaData data;
    data.SetEntryConfig(2, 7200);
    data.entryData.SetKeyToMax();
    data.OnEnterTower();
    EXPECT_EQ(data.EntryRemaining(), 1);
    EXPECT_EQ(data.totalBattle, 0);
    data.OnEnterArena();
    // No key is left by now, and the remainder must stay at 0. The raid doesn't add to the battles
    // either.
    data.OnEnterRaid();
    EXPECT_EQ(data.EntryRemaining(), 0);
    EXPECT_EQ(data.totalBattle, 1);
}

TEST(ArenaRecord, WhatDuelsHaveEarnedWaitsBehindMidnightAsItWasEarned) {
    constexpr int rewardsPerDay = 4;
    DuelArenaData arena;
    arena.todayData.participate = 3;
    arena.ClaimedDailyReward(1);
    arena.ThroughNewDay(rewardsPerDay);
    EXPECT_EQ(arena.todayData.participate, 0);
    // Three duels earned rewards 1 to 3 and the first was claimed, so 2 and 3 wait.
    EXPECT_EQ(arena.unclaimedOfEarlierDays, (std::vector{2, 3}));
    arena.todayData.participate = 9;
    // This settles the 2 left from the day before, not today's. The 3 stays in front, and today's
    // nine duels add 1 to 4, as four is the daily limit.
    arena.ClaimedDailyReward(2);
    arena.ThroughNewDay(rewardsPerDay);
    EXPECT_EQ(arena.unclaimedOfEarlierDays, (std::vector{3, 1, 2, 3, 4}));
}

TEST(ArenaSlots, AreNamedLikeTheTypesThatFitThem) {
    using items::EquipmentType;
    // Each type must survive the way to its slot and back. The reverse isn't one to one: ANCIENT_2
    // is a further slot for the same type, and PET fits none.
    for (auto type : EnumMembers<EquipmentType>())
        if (type != EquipmentType::UNDIFINED)
            EXPECT_EQ(EquipmentTypeExtension::ToEquipmentType(EquipmentTypeExtension::ToSlotSelect(type)), type);
    EXPECT_EQ(EquipmentTypeExtension::ToEquipmentType(SlotSelect::PET), EquipmentType::UNDIFINED);
    EXPECT_EQ(EquipmentTypeExtension::ToEquipmentType(SlotSelect::ANCIENT_2), EquipmentType::ANCIENT);
}

TEST(ArenaSeasons, AreCountedInRomanNumerals) {
    // Numerals exist from 1 to 3999; outside that range the text is empty.
    for (auto& [number, numeral] : {std::pair{0, ""}, {4, "IV"}, {44, "XLIV"}, {3999, "MMMCMXCIX"}, {4000, ""}})
        EXPECT_EQ(ArenaUtilities::ToRoman(number), numeral);
}

}
}
