/*
 * Checks where one hero's projectiles and effects appear, how far they travel and what an
 * interrupt leaves of them. Most places are taken relative to the caster, and each test reads them
 * after a fixed number of steps from the cast.
 */
#include "tests/unit/fighters/heroes/hero_skills.h"
#include <set>

namespace battle {
namespace {

struct StormcallerSkills : HeroSkills {
    StormcallerSkills() : HeroSkills(3, "Stormcaller") {}
};

TEST_F(StormcallerSkills, TheLatticeFillsColumnByColumnAndFromItsLastCellToTheLeft) {
    auto skill = CastWith(1005, {"Spark", "SparkEnd"});
    auto expectSpark = [&](std::size_t index, Vector2 cell) {
        const Vector2 place = skill->LiveProjectiles().at(index)->Position() - Character()->Position();
        EXPECT_LT((place - cell).Length(), 0.07f) << index;
    };
    Drill(50);
    ASSERT_EQ(skill->LiveProjectiles().size(), 15u);
    // Rows are 1.1 apart and columns 1.2. With three sparks to a column, index 14 is the top of
    // the fifth: 0.9 + 4 * 1.2 = 5.7.
    expectSpark(0, {0.9f, 0.65f});
    expectSpark(1, {0.9f, 1.75f});
    expectSpark(14, {5.7f, 2.85f});

    Character()->InterruptSkill("1_1_1001");
    Character()->SetFacingDirectionToLeft();
    skill = Cast("1_1_1001");
    Drill(50);
    // Facing left mirrors the columns and also reverses the rows, which now run from 2.85 down to
    // 0.65.
    expectSpark(0, {-0.9f, 2.85f});
    expectSpark(14, {-5.7f, 0.65f});
}

TEST_F(StormcallerSkills, SunsStopAtTheEdgeOfTheMapOrAfterTheirFlight) {
    auto skill = CastWith(1006, {"Sun", "SunEnd"});
    Drill(200);
    // The 6 is the right camera boundary set by HeroSkills; the sun stops 1.05 before it.
    EXPECT_FLOAT_EQ(skill->LiveProjectiles().at(0)->Position().x, 6 - 1.05f);
    EXPECT_NEAR(skill->LiveProjectiles().at(2)->Position().x - Character()->Position().x, 2.77f, 0.05f);
}

TEST_F(StormcallerSkills, TwelveStarsStayNearTheirTether) {
    auto skill = CastWith(1007, {"PaleStar", "GoldStar", "SparkEnd"});
    Drill(60);
    // The list may still hold destroyed shots, so only the others count.
    ASSERT_EQ(std::ranges::count_if(skill->LiveProjectiles(), [](auto& shot) { return !shot->IsDestroyed(); }), 12);
    for (int step = 0; step < 100; ++step) {
        Drill(1);
        for (auto& star : skill->LiveProjectiles()) {
            const Vector3 away = star->Position() - Character()->Position();
            ASSERT_LT(std::abs(away.x), 7);
            ASSERT_NEAR(away.y, 1.9f, 2.6f);
        }
    }
}

TEST_F(StormcallerSkills, TheGardenHasASphereInEveryColumnAndNoTwoInOneCell) {
    CastWith(1002, {"LowBloom", "Bloom", "HighBloom"});
    Drill(15);
    std::set<int> columns;
    std::set<std::pair<int, int>> cells;
    for (auto& sphere : ShownEffects()) {
        const Vector3 place = sphere->Child(0)->Position() - Character()->Position();
        // Columns are 1.5 wide and begin 2 behind the caster: an offset of 1.3 gives 3.3 / 1.5,
        // hence column 2.
        const int column = int(std::floor((place.x + 2) / 1.5f));
        columns.insert(column);
        cells.emplace(column, int(std::floor((place.y - 1.6f) / 0.8f)));
    }
    EXPECT_EQ(columns, (std::set{0, 1, 2, 3, 4, 5, 6}));
    // A set keeps equal cells once, so spheres sharing a cell would add nothing to the count.
    EXPECT_EQ(cells.size(), 10u);
}

TEST_F(StormcallerSkills, FromADashCutShortHeStepsOutOfLightning) {
    CastWith(10, {"Blink", "Flash"});
    Drill(4);
    ASSERT_EQ(ShownEffects().size(), 2u);
    Character()->InterruptSkill("1_1_1001");
    ASSERT_EQ(ShownEffects().size(), 1u);
    EXPECT_TRUE(ShownEffects()[0]->name.starts_with("Blink"));
}

TEST_F(StormcallerSkills, GatesCutShortLeaveNoSecondGate) {
    CastWith(1004, {"Gate"});
    Tick(6);
    ASSERT_EQ(ShownEffects().size(), 1u);  // the second waits hidden
    Character()->InterruptChannelingSkill();
    // Leaves time for the hidden gate to appear, had the interrupt not cancelled it.
    Tick(30);
    EXPECT_TRUE(ShownEffects().empty());
}

}
}
