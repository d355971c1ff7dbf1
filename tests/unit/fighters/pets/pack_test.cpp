/*
 * These tests cover the pack of pets: skills that skip ahead in time when they hit, flames on
 * curved or straight paths, a ring of lamps and bolts. A skip shows as an elapsed time larger than
 * the steps taken could give. Flames and lamps are measured from the caster, so a test can repeat
 * a cast on his other side. Where a test casts twice, it first steps on long enough for the
 * earlier cast to run out.
 */
#include "game/fighters/generic/skill_parts.h"
#include "tests/unit/fighters/drills.h"

namespace battle {
namespace {

enum Exercise { FireDash, Pounce, CurvingFire, FireWithoutCurves, LampRing, Bolts };

struct Pack : Drills {
    Pack() : Drills("pets/pack_drills.txt") {}
    Vector2 PlaceOf(const Ref<Skill>& skill, std::size_t shot) {
        return skill->LiveProjectiles().at(shot)->Position() - Character()->Position();
    }
    float AngleOfLamp(const Ref<Skill>& skill, std::size_t lamp) {
        // Shifts by half a degree so that a lamp just below zero doesn't read as nearly 360. An
        // angle of -0.1 becomes 720.4, then 0.4, and comes out as -0.1 again. Results run from
        // -0.5 up to 359.5, around a centre five above the caster.
        return std::fmod(AngleOf(PlaceOf(skill, lamp) - Vector2(0, 5)) + 720.5f, 360.0f) - 0.5f;
    }
};

TEST_F(Pack, TheFoxSkipsAheadOnlyAtItsFirstHit) {
    Learn(FireDash);
    auto foe = Foe(2);
    auto skill = Cast(id);
    Drill(5);
    // Five steps are only 0.1 seconds, so the first hit has moved the skill forward by almost two.
    // The second hit must not: the next 20 steps add just their own 0.4.
    EXPECT_NEAR(skill->Elapsed(), 2.07f, 0.03f);
    EXPECT_EQ(Character()->CurrentAnimationName(), "Skill1");
    Drill(20);
    EXPECT_EQ(HitsOn(foe).size(), 2u);
    EXPECT_NEAR(skill->Elapsed(), 2.47f, 0.03f);
}

TEST_F(Pack, TheCatRakesInPlaceAfterAMissAndLandsOnWhomItHits) {
    Learn(Pounce);
    Cast(id);
    Drill(45);
    EXPECT_NE(Character()->CurrentAnimationName(), "Skill1");
    Drill(10);
    EXPECT_EQ(Character()->CurrentAnimationName(), "Skill1");
    Drill(100);

    Foe(2);
    auto skill = Cast(id);
    // Four steps can't reach a second by themselves. The hit skipped the rest of the leap and put
    // the cat where its foe stands.
    Step(4);
    EXPECT_GE(skill->Elapsed(), 1);
    EXPECT_NEAR(Character()->Position().x, 2, 0.01f);
}

TEST_F(Pack, AFlameRisesAndComesDownAheadOnEitherSide) {
    Learn(CurvingFire);
    for (float side : {1.0f, -1.0f}) {
        if (side < 0) Character()->SetFacingDirectionToLeft();
        auto skill = Cast(id);
        Drill(5);
        EXPECT_GT(PlaceOf(skill, 0).y, 3);
        Drill(45);
        EXPECT_LT(PlaceOf(skill, 0).y, 1.5f);
        EXPECT_NEAR(PlaceOf(skill, 0).x, 4.7f * side, 0.6f);
        Drill(160);
    }
}

TEST_F(Pack, WithoutTrajectoriesAFlameFliesStraight) {
    Learn(FireWithoutCurves);
    auto skill = Cast(id);
    Drill(50);
    // A flame without a curve covers 3 in 50 steps and keeps its starting height of 3.
    EXPECT_NEAR(PlaceOf(skill, 0).x, 3, 0.1f);
    EXPECT_NEAR(PlaceOf(skill, 0).y, 3, 0.001f);
}

TEST_F(Pack, LampsWaitForEachOtherAndOneThatIsOutReturnsToItsPlace) {
    Learn(LampRing);
    auto skill = Cast(id);
    Drill(33);
    ASSERT_EQ(skill->LiveProjectiles().size(), 7u);
    // The lamps stand 51 degrees apart, from 0 to 306, and none has begun to turn before the
    // seventh is there.
    for (std::size_t i = 0; i < 7; ++i) EXPECT_NEAR(AngleOfLamp(skill, i), 51.0f * float(i), 0.1f);

    // Puts out the second lamp by hand. The others turn on, and lamp 0 reaches 90 degrees with
    // only six alight.
    skill->OnProjectileFinish(skill->LiveProjectiles()[1]);
    Drill(52);
    EXPECT_EQ(skill->LiveProjectiles().size(), 6u);
    EXPECT_NEAR(AngleOfLamp(skill, 0), 90, 4);
    Drill(30);
    ASSERT_EQ(skill->LiveProjectiles().size(), 7u);
    // The relit lamp is now last in the list, but it stands 51 degrees ahead of lamp 0, in the gap
    // that was left and not where the ring has free room at its end.
    EXPECT_NEAR(AngleOfLamp(skill, 6) - AngleOfLamp(skill, 0), 51, 4);
}

TEST_F(Pack, BoltsStrikeEachFoeBeforeAnyTwice) {
    Learn(Bolts);
    const std::array foes{Foe(4), Foe(-6)};
    Cast(id);
    Drill(100);
    for (auto& foe : foes) EXPECT_EQ(HitsOn(foe).size(), 1u);
}

}
}
