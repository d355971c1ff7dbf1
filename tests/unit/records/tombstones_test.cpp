/*
 * Checks the order in which death locations crumble: souls 54321, 0, 20 and 0 go as ids 2, 4, 1
 * and 3, empty ones first, then the older.
 */
#include "game/records/feature_records.h"
#include <gtest/gtest.h>

using namespace player_data;

TEST(Tombstones, AnEmptyOneCrumblesBeforeAnyThatHoldsSoul) {
    HellModeData stones;
    for (int soul : {54321, 0, 20, 0}) stones.AddDeathLocation(1, 0, soul);
    for (auto [first, lostSoul] : {std::pair{2, 0}, {4, 0}, {1, 54321}, {3, 20}}) {
        EXPECT_EQ(stones.FirstToCrumble()->id, first);
        stones.Crumble();
        EXPECT_EQ(stones.lastestRemovedLocation ? stones.lastestRemovedLocation->soul : 0, lostSoul);
    }
    EXPECT_FALSE(stones.FirstToCrumble());
}
