/*
 * Runs monster skills from a drill file and checks where their shots, markers and pools appear,
 * whom they hit and when they vanish. Each test picks an exercise with Learn, places its foes,
 * casts by id and then drills to the moments it examines. Effects are looked up by name through
 * Shown, which tells a standing marker from its breaking.
 */
#include "game/battle/skills/core/projectile.h"
#include "tests/unit/fighters/drills.h"

namespace battle {
namespace {

enum Exercise { FallingRow, Spouts, Arcs, Pools, Threads, Stamp, Beams, Flung };

struct CourtSkills : Drills {
    CourtSkills() : Drills("monsters/court_drills.txt", marked) {}
    // Takes the first effect shown and needs at least one, so tests first assert that it is there.
    Vector3 PlaceOf(std::string_view effect) const { return Shown(effect).at(0)->Position(); }
};

TEST_F(CourtSkills, ARowIsSweptPackByPackAndItsShotsWaitBeforeTheyFly) {
    Learn(FallingRow);
    auto skill = Cast(id);
    Drill(45);
    const Projectiles& shots = skill->LiveProjectiles();
    const std::vector<float> fromTheRight{4.5f, 0.5f, -0.5f, -2.5f};
    ASSERT_EQ(shots.size(), fromTheRight.size());
    for (std::size_t i = 0; i < shots.size(); ++i) {
        EXPECT_NEAR(shots[i]->Position().x - Character()->Position().x, fromTheRight[i], 0.01f);
        EXPECT_NEAR(shots[i]->Position().y - Character()->Position().y, 5, 0.05f);
    }
    Drill(30);
    // All four began at the same height, so the shot farthest left has already fallen further than
    // the one farthest right.
    EXPECT_GT(shots[0]->Position().y, shots[3]->Position().y + 0.3f);
}

TEST_F(CourtSkills, AHitboxOfARowStandsUnderItsMarkerWhichBreaksWithIt) {
    Learn(Spouts);
    // Two foes at equal distance on opposite sides show that the hitbox stands on the marker's
    // side only.
    auto under = Foe(3), mirrored = Foe(-3);
    Cast(id);
    Drill(8);
    EXPECT_EQ(HitsOn(under).size(), 1u);
    EXPECT_TRUE(HitsOn(mirrored).empty());
    ASSERT_EQ(Shown("normal").size(), 1u);
    EXPECT_NEAR(PlaceOf("normal").x, 3, 0.01f);
    Drill(28);  // the second element is no row
    EXPECT_TRUE(Shown("normal").empty());
    EXPECT_EQ(Shown("break").size(), 1u);
    Drill(22);
    EXPECT_EQ(Shown("normal").size(), 1u);
    // The interrupt comes while a marker stands, which must vanish with the skill.
    Character()->InterruptSkill(id);
    EXPECT_TRUE(Shown("normal").empty());
}

TEST_F(CourtSkills, ArcsAndDirectionsFollowTheOrderOfEachConfig) {
    Learn(Arcs);
    auto skill = Cast(id);
    Drill(80);
    const Projectiles& drops = skill->LiveProjectiles();
    std::vector<float> before;
    for (auto& drop : drops) before.push_back(drop->Position().x);
    Drill(10);
    std::vector<int> speeds, signs;
    for (std::size_t i = 0; i < before.size(); ++i) {
        // Distance over ten steps divided by their duration gives the speed, rounded to a whole
        // number: a drop at 2 units per second moves 20 * Time::step and yields 2.
        int speed = int(std::lround((drops[i]->Position().x - before[i]) / (10 * Time::step)));
        speeds.push_back(std::abs(speed));
        signs.push_back(speed > 0 ? 1 : -1);
    }
    ASSERT_EQ(speeds, (std::vector{1, 2, 3, 3, 2, 1, 3, 3, 1, 1, 3, 3}));
    // The first drop may go to either side, so the other signs are compared with its own. The
    // assertion on the speeds before this ensures that there is a first.
    const int d = signs[0];
    EXPECT_EQ(std::vector(signs.begin(), signs.begin() + 6), (std::vector{d, -d, -d, d, d, -d}));
}

TEST_F(CourtSkills, AMarkShowsWhereAFlungDropWillLandAndGoesWithIt) {
    Learn(Flung);
    Cast(id);
    Drill(5);
    ASSERT_EQ(Shown("break").size(), 1u);
    // The place must be stored now, since the mark is gone by the time the drop has landed.
    const float marked = PlaceOf("break").x;
    Drill(40);
    EXPECT_TRUE(Shown("break").empty());
    ASSERT_EQ(Shown("normal").size(), 1u);
    EXPECT_NEAR(PlaceOf("normal").x, marked, 0.2f);
}

TEST_F(CourtSkills, OnlyARedDropLeavesAPoolWhichDriesWhereItLay) {
    Learn(Pools);
    // Stands 1.7 from the middle of the pool at 4, and is still within its reach.
    auto wader = Foe(5.7f);
    Cast(id);
    Drill(25);
    ASSERT_EQ(Shown("normal").size(), 1u);
    EXPECT_NEAR(PlaceOf("normal").x, 4, 0.01f);
    EXPECT_FLOAT_EQ(PlaceOf("normal").y, 0.25f);
    EXPECT_EQ(HitsOn(wader).size(), 1u);
    Drill(55);
    EXPECT_TRUE(Shown("normal").empty());
    ASSERT_EQ(Shown("break").size(), 1u);
    EXPECT_NEAR(PlaceOf("break").x, 4, 0.01f);
}

TEST_F(CourtSkills, ThreadsLeaveOneByOneToTheSideOfTheirFrameAndCurveOntoTheirTarget) {
    Learn(Threads);
    auto foe = Foe(-7);
    auto skill = Cast(id);
    Drill(15);
    // Only two of the threads are out by now, which shows that they don't leave together.
    EXPECT_EQ(skill->LiveProjectiles().size(), 2u);
    Drill(120);
    EXPECT_EQ(HitsOn(foe).size(), 4u);
}

TEST_F(CourtSkills, TheStampFliesToWhereItsTargetStoodEvenBehindItsCaster) {
    Learn(Stamp);
    // The foe is placed on the left while the caster hasn't been turned, so a stamp that merely
    // flew ahead would miss.
    auto foe = Foe(-4);
    auto skill = Cast(id);
    Drill(8);
    ASSERT_EQ(skill->LiveProjectiles().size(), 1u);
    EXPECT_NEAR(skill->LiveProjectiles()[0]->Velocity().Length(), 8, 0.01f);
    Drill(50);
    EXPECT_EQ(HitsOn(foe).size(), 1u);
}

TEST_F(CourtSkills, ABeamFallsInEachColumnAndTheLastOnTheTarget) {
    Learn(Beams);
    Foe(6);
    auto skill = Cast(id);
    Drill(12);
    const Projectiles& beams = skill->LiveProjectiles();
    ASSERT_EQ(beams.size(), 5u);
    // Columns are 2 wide with centres at 3, 5, 7 and 9, and a beam may fall anywhere in its own:
    // the first between 2 and 4, the fourth between 8 and 10.
    for (int column = 0; column < 4; ++column) EXPECT_NEAR(beams[column]->Position().x, 3 + 2 * column, 1.001f);
    // The fifth beam belongs to no column and falls exactly on the foe at 6.
    EXPECT_FLOAT_EQ(beams[4]->Position().x, 6);
    EXPECT_FLOAT_EQ(beams[4]->GetCollider()->Dimension().x, 0.2f);
}

}
}
