/*
 * Casts the skills of several pets from one form file and checks their timing, paths and hits.
 * Each test first calls Learn with one exercise, then casts it as "1_1_1" and drills on to the
 * moments it measures. Places are taken relative to the hero, so they hold wherever he stands.
 */
#include "game/skills/generic/skill_parts.h"
#include "tests/unit/skills/drill_ground.h"
#include "tests/unit/skills/form.h"

namespace skills {
namespace {

struct Pack : DrillGround {
    // The order is that of the skills in the form file, since Learn uses the value as an index.
    enum Exercise { FireDash, Pounce, CurvingFire, FireWithoutCurves, LampRing, Bolts };

    ~Pack() override { Assets::Forget(); }

    void Learn(Exercise exercise) {
        Assets::Put("Fx/a", ".template.json", R"({"name": "a",
            "components": {"EffectGameObjectItem": {}, "ParticleAutoReturnToPool": {"timeToLive": 99}}})");
        auto drills = PutSkills("Pack", "tests/unit/skills/pets/pack_drills.txt");
        auto config = drills->Get<ActiveSkillEventFrameConfig>()->skillConfigs[exercise]->Clone();
        config->skillStatsId = "1_1_1";
        config->animationName = "Attack1";
        Preload({"Fx/a"});
        HeroWith({config});
    }
    Vector2 PlaceOf(const Ref<Skill>& skill, std::size_t shot) {
        return skill->LiveProjectiles().at(shot)->Position() - Character()->Position();
    }
    // The angle round a centre five above the hero, brought into -0.5 to 359.5. A lamp at -0.01
    // thus reads -0.01 and not 359.99, and can be compared with 0.
    float AngleOfLamp(const Ref<Skill>& skill, std::size_t lamp) {
        return std::fmod(AngleOf(PlaceOf(skill, lamp) - Vector2(0, 5)) + 720.5f, 360.0f) - 0.5f;
    }
};

TEST_F(Pack, TheFoxSkipsAheadOnlyAtItsFirstHit) {
    Learn(FireDash);
    auto foe = Foe(2);
    auto skill = Cast("1_1_1");
    Drill(5);
    // Five drills alone would give about 0.1, so the first hit has moved the skill's clock on by
    // some two seconds.
    EXPECT_NEAR(skill->Elapsed(), 2.07f, 0.03f);
    EXPECT_EQ(Character()->CurrentAnimationName(), "Skill1");
    Drill(20);
    EXPECT_EQ(HitsOn(foe).size(), 2u);
    // Twenty drills at 0.02 add just 0.4, though a second hit fell among them: that one skips
    // nothing.
    EXPECT_NEAR(skill->Elapsed(), 2.47f, 0.03f);
}

TEST_F(Pack, TheCatRakesInPlaceAfterAMissAndLandsOnWhomItHits) {
    Learn(Pounce);
    Cast("1_1_1");
    Drill(45);
    EXPECT_NE(Character()->CurrentAnimationName(), "Skill1");
    Drill(10);
    EXPECT_EQ(Character()->CurrentAnimationName(), "Skill1");
    // Leaves the missed cast time to end before the next one, which has a foe to hit.
    Drill(100);

    Foe(2);
    auto skill = Cast("1_1_1");
    Step(4);
    EXPECT_GE(skill->Elapsed(), 1);
    // The foe stands at 2, and the hero has come to the same place.
    EXPECT_NEAR(Character()->Position().x, 2, 0.01f);
}

TEST_F(Pack, AFlameRisesAndComesDownAheadOnEitherSide) {
    Learn(CurvingFire);
    for (float side : {1.0f, -1.0f}) {
        if (side < 0) Character()->SetFacingDirectionToLeft();
        auto skill = Cast("1_1_1");
        Drill(5);
        EXPECT_GT(PlaceOf(skill, 0).y, 3);
        Drill(45);
        EXPECT_LT(PlaceOf(skill, 0).y, 1.5f);
        EXPECT_NEAR(PlaceOf(skill, 0).x, 4.7f * side, 0.6f);
        // Leaves time for this flame to be gone before the hero turns and casts again.
        Drill(160);
    }
}

TEST_F(Pack, WithoutTrajectoriesAFlameFliesStraight) {
    Learn(FireWithoutCurves);
    auto skill = Cast("1_1_1");
    Drill(50);
    EXPECT_NEAR(PlaceOf(skill, 0).x, 3, 0.1f);
    EXPECT_NEAR(PlaceOf(skill, 0).y, 3, 0.001f);
}

TEST_F(Pack, LampsWaitForEachOtherAndOneThatIsOutReturnsToItsPlace) {
    Learn(LampRing);
    auto skill = Cast("1_1_1");
    Drill(33);
    ASSERT_EQ(skill->LiveProjectiles().size(), 7u);
    // Seven lamps stand 51 degrees apart, from 0 to 306. The first still being at 0 shows that
    // none set off before the last was out.
    for (std::size_t i = 0; i < 7; ++i) EXPECT_NEAR(AngleOfLamp(skill, i), 51.0f * float(i), 0.1f);

    // Puts out the second lamp by hand, the one 51 degrees after the first.
    skill->OnProjectileFinish(skill->LiveProjectiles()[1]);
    Drill(52);
    EXPECT_EQ(skill->LiveProjectiles().size(), 6u);
    EXPECT_NEAR(AngleOfLamp(skill, 0), 90, 4);
    Drill(30);
    ASSERT_EQ(skill->LiveProjectiles().size(), 7u);
    // The new lamp is last in the list, but it stands 51 degrees after the first, where the lost
    // one would be by now.
    EXPECT_NEAR(AngleOfLamp(skill, 6) - AngleOfLamp(skill, 0), 51, 4);
}

TEST_F(Pack, BoltsStrikeEachFoeBeforeAnyTwice) {
    Learn(Bolts);
    // One foe on each side at unequal distances; if the nearer were struck again first, the counts
    // would differ.
    const std::array foes{Foe(4), Foe(-6)};
    Cast("1_1_1");
    Drill(100);
    for (auto& foe : foes) EXPECT_EQ(HitsOn(foe).size(), 1u);
}

}
}
