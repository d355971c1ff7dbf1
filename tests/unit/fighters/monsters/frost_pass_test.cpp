/*
 * These tests cast the frost pass monsters' exercises and look at the world after a counted number
 * of steps. A test learns one exercise, places its foes, casts, and then steps the world with
 * Drill or Step. Steps add up from one call to the next, so changing an early count moves the
 * later checks too. What is read back is the skill's live projectiles, the hits recorded on a foe,
 * or the caster's own place, facing and health.
 */
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/gravity_controls.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/core/projectile.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/fighters/generic/skill_parts.h"
#include "tests/unit/battle/skills/puppet_stage.h"
#include "tests/unit/fighters/drills.h"
#include <set>

namespace battle {
namespace {

enum Exercise { Salvo, FreezingShots, Vortex, SnowStep, Dive, Chase, WispBurst, PuffballBurst, Fuse, WavyChase };

struct FrostPassSkills : Drills {
    FrostPassSkills() : Drills("monsters/pass_drills.txt") {}
};

TEST_F(FrostPassSkills, AGateUsesEveryLaneBeforeAnyTwiceAndOneWithoutLanesIsSilent) {
    Learn(Salvo);
    auto skill = Cast(id);
    Drill(24);
    EXPECT_TRUE(skill->LiveProjectiles().empty());
    Drill(100);
    const Projectiles& shots = skill->LiveProjectiles();
    ASSERT_EQ(shots.size(), 5u);
    // Gives a shot's height above the caster as a whole number. It rounds rather than truncates,
    // so a height of 3.999 still counts as lane 4.
    auto lane = [&](int shot) { return int(std::lround(shots[shot]->Position().y - Character()->Position().y)); };
    // As a set the three lanes may come in any order, but a lane used twice would leave only two
    // members and fail. Shots 3 and 4 begin the second round and must differ from each other as
    // well.
    EXPECT_EQ((std::set{lane(0), lane(1), lane(2)}), (std::set{2, 4, 6}));
    EXPECT_NE(lane(3), lane(4));
    EXPECT_FLOAT_EQ(shots[0]->Velocity().x, -1);
}

TEST_F(FrostPassSkills, EachShotBringsItsOwnEffectAndOnlyLateOnesBreak) {
    Learn(FreezingShots);
    auto foe = Foe(3);
    auto skill = Cast(id);
    Drill(25);
    ASSERT_EQ(HitsOn(foe).size(), 1u);
    EXPECT_EQ(HitsOn(foe)[0]->All<FreezeBuff>().size(), 1u);
    EXPECT_TRUE(HitsOn(foe)[0]->All<DefaultStunInfo>().empty());
    EXPECT_EQ(skill->LiveProjectiles().size(), 1u);

    Drill(50);
    ASSERT_EQ(HitsOn(foe).size(), 2u);
    EXPECT_TRUE(HitsOn(foe)[1]->All<FreezeBuff>().empty());
    EXPECT_EQ(HitsOn(foe)[1]->All<DefaultStunInfo>().size(), 1u);
    // Two shots have hit by now and the count is still one: the early shot outlived its hit, while
    // the late one was used up by its own.
    EXPECT_EQ(skill->LiveProjectiles().size(), 1u);
}

TEST_F(FrostPassSkills, OnlyALateShotShattersTheIce) {
    Learn(FreezingShots);
    auto foe = Foe(3);
    auto frozen = foe->GetComponent<SkillComponent>()->character;
    // The freeze is put on by hand before the cast, so the test watches only which shot takes it
    // away: not the first, within 25 steps, but the one that hits by step 75.
    frozen->AddModifier(Make<puppets::Mark>(ModifierType::Freeze, false));
    Cast(id);
    Drill(25);
    ASSERT_EQ(HitsOn(foe).size(), 1u);
    EXPECT_TRUE(frozen->FindModifier(ModifierType::Freeze));
    Drill(50);
    EXPECT_FALSE(frozen->FindModifier(ModifierType::Freeze));
}

TEST_F(FrostPassSkills, TheVortexTurnsWithItsCasterAndStaysWhereHeStood) {
    Learn(Vortex);
    Character()->SetFacingDirectionToLeft();
    Vector3 stood = Character()->Position();
    auto skill = Cast(id);
    Step(5);
    Character()->SetPosition(stood + Vector3{4, 0});
    Step(46);
    // Makes sure that the caster really is well away from where he cast. Had he stayed, a vortex
    // that follows him would pass the checks below too.
    ASSERT_GT(Character()->Position().x, stood.x + 3);
    // The centre lies one ahead of the old place, which is to the left, and three up. At 120
    // degrees on a radius of 2 the projectile should be at about (-1, 1.73) from it.
    Vector3 fromCentre = skill->LiveProjectiles().at(0)->Position() - stood - Vector3{-1, 3};
    EXPECT_NEAR(fromCentre.x, 2 * std::cos(120 * toRadians), 0.1);
    EXPECT_NEAR(fromCentre.y, 2 * std::sin(120 * toRadians), 0.1);
}

TEST_F(FrostPassSkills, AfterHisStepTheKeeperFacesTheNearestFoeOrElseLeft) {
    Learn(SnowStep);
    Cast(id);
    Drill(10);
    EXPECT_TRUE(Character()->FacesLeft());
    // The first cast left him facing left, so only the nearer foe, 2 to the right against 5 to the
    // left, can turn him round.
    Foe(-5);
    Foe(2);
    Cast(id);
    Drill(10);
    EXPECT_FALSE(Character()->FacesLeft());
}

TEST_F(FrostPassSkills, ADiveNeverHeadsBackwardsAndItsHitboxEndsWithIt) {
    Learn(Dive);
    Foe(-3);
    fighter->GetComponent<CharacterMediatorComponent>()->MoveTo({0, 4});
    auto skill = Cast(id);
    Step(5);
    EXPECT_EQ(skill->LiveProjectiles().size(), 1u);
    Step(10);
    EXPECT_TRUE(skill->LiveProjectiles().empty());
    EXPECT_FLOAT_EQ(Character()->Position().x, 0);

    // With the foe behind him the first dive left x at 0. Now that he faces the foe, the same dive
    // has to carry him to the left.
    Character()->SetFacingDirectionToLeft();
    Cast(id);
    Step(15);
    EXPECT_LT(Character()->Position().x, -0.5);
}

TEST_F(FrostPassSkills, AChaseWithoutAPeriodIsStraightAndStopsWithItsTargetsLife) {
    Learn(Chase);
    auto foe = Foe(-8);
    Cast(id);
    Step(50);
    EXPECT_TRUE(Character()->FacesLeft());
    float reached = Character()->Position().x;
    EXPECT_NEAR(reached, -2, 0.1);
    foe->GetComponent<HealthComponent>()->SetCurHealth(0);
    // He covered 2 in 50 steps, or 0.04 a step. Ten more steps of chasing would add 0.4, far more
    // than the tolerance of 0.05.
    Step(10);
    EXPECT_NEAR(Character()->Position().x, reached, 0.05);
}

TEST_F(FrostPassSkills, AChaseSwingsAgainstItsHeadingAndBackWithinAPeriod) {
    Learn(WavyChase);
    Foe(0);
    // Without gravity the height changes through the chase alone. The counts add up, so the
    // heights are read at steps 11 and 31: one above the starting height of 6, then one below it.
    MovementOf(fighter)->SetGravityControl(Make<NoneGravityControl>());
    fighter->GetComponent<CharacterMediatorComponent>()->MoveTo({0, 6});
    auto heightAfter = [&](int steps) {
        Step(steps);
        return Character()->Position().y;
    };
    Cast(id);
    EXPECT_NEAR(heightAfter(11), 7, 0.15);
    EXPECT_NEAR(heightAfter(20), 5, 0.15);
}

struct FrostPassBombers : FrostPassSkills, testing::WithParamInterface<std::tuple<Exercise, bool>> {};

TEST_P(FrostPassBombers, DieWithTheirSkillHoweverItEnds) {
    auto [exercise, isCutShort] = GetParam();
    Learn(exercise);
    health->SetBeatable(true);
    Cast(id);
    Drill(10);
    EXPECT_TRUE(health->IsBeatable());
    Drill(10);
    // Of the three exercises only the fuse makes its bearer unbeatable, between steps 10 and 20.
    // None of them may have killed him yet.
    EXPECT_EQ(health->IsBeatable(), exercise != Fuse);
    EXPECT_EQ(health->deathReason, DeathReason::Undefined);
    // Whether the skill is interrupted at step 20 or left to run for ten steps more, the death
    // must be the same.
    if (isCutShort) Character()->InterruptSkill(id);
    else Drill(10);
    EXPECT_EQ(health->deathReason, DeathReason::InstantKill);
}

INSTANTIATE_TEST_SUITE_P(All, FrostPassBombers,
                         testing::Combine(testing::Values(WispBurst, PuffballBurst, Fuse), testing::Bool()));

}
}
