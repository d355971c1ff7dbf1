/*
 * These tests cover the unlit city monsters: a rage built from hits, drops onto marked places,
 * paired waves, a fan of shots, strikes spread over foes and a flight. The fixture registers a
 * camera entity before any skill is cast. Most tests cast once and compare places, widths or hits
 * at chosen steps. The rage test instead reports hits to the caster itself, so what it counts on
 * the foe are only the extra hits that the skill adds.
 */
#include "game/battle/camera/camera_component.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/core/projectile.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/fighters/generic/skill_parts.h"
#include "tests/unit/fighters/drills.h"

namespace battle {
namespace {

enum Exercise { Rage, Drops, Waves, Fan, Strikes, Flight };

struct UnlitCitySkills : Drills {
    UnlitCitySkills() : Drills("monsters/city_drills.txt") {
        auto camera = world->CreateEntity();
        camera->MakeComponent<CameraComponent>()->SetCamera(GameObject::New("Camera")->Add<Camera>());
        DungeonService::SetEntry(DungeonBlackBoardName::ENTITY_CAMERA, camera);
    }
};

TEST_F(UnlitCitySkills, HitsPileUpSlowlyThenComeTwiceThenCountForNothing) {
    Learn(Rage);
    auto foe = Foe(3);
    Cast(id);
    struct Hit {
        // A gap since the previous hit, not a time since the cast: the first five hits fall at
        // steps 0, 10, 20, 55 and 110.
        int stepsBefore;
        std::size_t extraHitsSoFar;
    };
    // Five hits make only three stacks, because those that follow after 10 steps come too soon to
    // add one. The hit at step 111 is the first in the rage and brings an extra one. The last row
    // starts afresh: three spaced hits stack up, and the one right after them is doubled again.
    const Hit hits[] = {{0, 0},  {10, 0}, {10, 0}, {35, 0}, {55, 0},  // three stacks, the last without an extra hit
                        {1, 1},  {90, 2},                             // the rage
                        {20, 2}, {55, 2},                             // the recovery
                        {50, 2}, {55, 2}, {55, 2}, {1, 3}};
    for (const Hit& hit : hits) {
        Drill(hit.stepsBefore);
        Character()->OnHitTarget(foe->GetComponent<SkillComponent>()->character, DamageSource::Skill);
        // The index comes from the address of the entry, so the loop has to go by reference and
        // not over copies.
        ASSERT_EQ(HitsOn(foe).size(), hit.extraHitsSoFar) << "hit " << &hit - hits;
    }
    EXPECT_EQ(HitsOn(foe)[0]->modifiers.size(), 1u);
    EXPECT_TRUE(HitsOn(foe)[0]->First<BurnBuff>());
    EXPECT_FALSE(HitsOn(foe)[0]->playBeHitVfx);
}

TEST_F(UnlitCitySkills, EachDropLandsWhereItsTargetStoodWhenItWasMarked) {
    Learn(Drops);
    auto foe = Foe(3)->GetComponent<CharacterMediatorComponent>();
    Cast(id);
    Step(30);
    // The foe leaves after the first mark was set. The caster still comes down at 3 by step 50,
    // and only the next drop, by step 120, finds the new place at -4.
    foe->MoveTo({-4, 0.5f});
    Step(20);
    EXPECT_NEAR(Character()->Position().x, 3, 0.05);
    Step(70);
    EXPECT_NEAR(Character()->Position().x, -4, 0.05);
}

TEST_F(UnlitCitySkills, WavesLeaveInPairsAndPulseFromTheirOwnForm) {
    Learn(Waves);
    auto skill = Cast(id);
    Drill(30);
    const Projectiles& waves = skill->LiveProjectiles();
    ASSERT_EQ(waves.size(), 4u);
    auto width = [&](int wave) { return waves[wave]->GetCollider()->Dimension().x; };
    EXPECT_NEAR(width(0), 2, 0.1);
    EXPECT_FLOAT_EQ(width(1), width(0));
    // The second pair has a width of its own at the same moment, 2.2 against 2, so the waves don't
    // share one pulse. By step 60 the first has shrunk to 1.2.
    EXPECT_NEAR(width(2), 2.2, 0.1);
    EXPECT_NEAR(waves[0]->Position().y - Character()->Position().y, 3, 0.1);
    // A negative product means that the two waves of a pair go opposite ways, such as 2 and -2.
    EXPECT_FLOAT_EQ(waves[0]->Velocity().x * waves[1]->Velocity().x, -4);
    Drill(30);
    EXPECT_NEAR(width(0), 1.2, 0.1);
}

TEST_F(UnlitCitySkills, AFanIsLaidOutClockwiseAndLeavesTogether) {
    Learn(Fan);
    auto skill = Cast(id);
    const Vector3 centre = Character()->Position() + Vector3{0, 3};
    Drill(28);
    const Projectiles& shots = skill->LiveProjectiles();
    ASSERT_EQ(shots.size(), 3u);
    // Left, top and right of a circle of radius 1 around a point three above the caster, which is
    // clockwise.
    EXPECT_NEAR(shots[0]->Position().x - centre.x, -1, 0.1);
    EXPECT_NEAR(shots[1]->Position().y - centre.y, 1, 0.1);
    EXPECT_NEAR(shots[2]->Position().x - centre.x, 1, 0.1);
    Drill(28);
    // The shots were laid out one after another. Had each left as soon as it was placed, their
    // distances from the centre would differ now.
    for (const Ref<Projectile>& shot : shots) EXPECT_NEAR(Distance(shot->Position(), centre), 2, 0.1);
}

TEST_F(UnlitCitySkills, EveryFoeIsStruckOnceBeforeAnyTwiceWithTheFirstEffectOnly) {
    Learn(Strikes);
    auto foes = {Foe(-3), Foe(5)};
    Cast(id);
    Drill(100);
    for (const auto& foe : foes) {
        // One hit on each: striking the nearest foe twice would give two and none.
        ASSERT_EQ(HitsOn(foe).size(), 1u);
        EXPECT_EQ(HitsOn(foe)[0]->All<DefaultStunInfo>().size(), 1u);
        EXPECT_TRUE(HitsOn(foe)[0]->All<FreezeBuff>().empty());
    }
}

TEST_F(UnlitCitySkills, WithoutAFoeTheStrikesWalkAhead) {
    Learn(Strikes);
    auto skill = Cast(id);
    Drill(60);
    ASSERT_EQ(skill->LiveProjectiles().size(), 2u);
    EXPECT_NEAR(skill->LiveProjectiles()[0]->Position().x, 2, 0.01);
    EXPECT_NEAR(skill->LiveProjectiles()[1]->Position().x, 4, 0.01);
}

TEST_F(UnlitCitySkills, TheMimicFleesWithoutAShieldAndIsHiddenOnlyIfItGetsAway) {
    Learn(Flight);
    Cast(id);
    Drill(10);
    // Cut short at step 10 the mimic keeps its visible model. Only the second cast, which runs for
    // 30 steps, hides it.
    Character()->InterruptSkill(id);
    EXPECT_TRUE(ModelOf(fighter)->ActiveSelf());
    Cast(id);
    Drill(30);
    EXPECT_FALSE(ModelOf(fighter)->ActiveSelf());
}

}
}
