/*
 * Checks the tower's record of floors and the rewards a victory pays from it. ClearFloor stores
 * the stars and opens the next floor, while GenerateReward reads the same record to leave out
 * stars already paid.
 */
#include "game/lobby/tower/tower_mode.h"
#include "game/records/character_data.h"
#include "game/records/progress_data.h"
#include "tests/unit/items/equipment/shipped_gear.h"

namespace dungeon {
namespace {

using lobby::FloorStatus;

struct Tower : items::GearTables {
    FloorStatus StatusOf(int floor) const { return progress->GetBloodyTowerFloorData(floor)->floorStatus; }

    Ref<player_data::MainCharacterData> hero = Make<player_data::MainCharacterData>();
    // Shared with the hero and not a copy, so win logic that is given the hero sees what a test
    // does here. It must be declared after the hero.
    Ref<lobby::BloodyTowerProgressData> progress = hero->bloodyTowerProgressData;
};

TEST_F(Tower, AnyVictoryOpensTheNextFloorOnceAndStarsNeverFall) {
    progress->ValidateWithConfig(2);
    EXPECT_EQ(progress->GetHighestFloorUnlocked(), 1);
    // A victory without stars opens floor 2 yet doesn't count as cleared. The returned floor is
    // the one newly opened; later calls return null because floor 2 is open already, is the last,
    // or floor 9 doesn't exist.
    EXPECT_EQ(progress->ClearFloor(1, 0)->floor, 2);
    EXPECT_EQ(progress->GetHighestClearedFloor(), 0);
    EXPECT_FALSE(progress->ClearFloor(1, 3));
    progress->ClearFloor(1, 1);
    EXPECT_EQ(StatusOf(1), FloorStatus::Cleared3Star);
    EXPECT_FALSE(progress->ClearFloor(2, 2));
    EXPECT_FALSE(progress->ClearFloor(9, 2));

    // Two more floors appear. Floor 3 opens at once because floor 2 is cleared, and a smaller
    // table later removes none.
    progress->ValidateWithConfig(4);
    EXPECT_EQ(StatusOf(3), FloorStatus::Unlocked);
    EXPECT_EQ(StatusOf(4), FloorStatus::Locked);
    progress->ValidateWithConfig(1);
    EXPECT_EQ(progress->bloodyTowerFloorDatas.size(), 4u);
}

TEST_F(Tower, EachStarPaysOnce) {
    auto floor = Make<config::BloodyTowerFloorInfo>();
    floor->floor = 1;
    floor->rewardType = "Crystal";
    // Amounts 1, 2 and 4 make each sum tell which stars were paid: 7 is all three, 4 is the third
    // alone.
    floor->reward1Star = 1;
    floor->reward2Star = 2;
    floor->reward3Star = 4;
    OnBloodyTowerWinLogic win(floor, hero);
    auto paidFor = [&](int stars) {
        int crystals = 0;
        for (auto& reward : win.GenerateReward(stars)) crystals += reward->value;
        return crystals;
    };
    EXPECT_EQ(paidFor(3), 0);
    progress->ValidateWithConfig(1);
    EXPECT_EQ(paidFor(0), 0);
    EXPECT_EQ(paidFor(3), 7);
    // Generating a reward records nothing; this call marks two stars as earned.
    progress->ClearFloor(1, 2);
    EXPECT_EQ(paidFor(1), 0);
    EXPECT_EQ(paidFor(3), 4);
}

}
}
