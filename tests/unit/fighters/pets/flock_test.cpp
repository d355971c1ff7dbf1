/*
 * These tests cover the flock of pets: a drain that draws souls from its victim, a piercing
 * feather, streaks that cross a box, arms that rise about a foe and a maw. The fixture hands named
 * effect templates to the drills, and the tests ask for what is on show by those same names. A
 * drain also needs a mouth on its caster and a cached model on its foe, both prepared before the
 * cast. Hits and visible effects are then compared step by step, as some skills go on after their
 * last hit.
 */
#include "engine/render/trail.h"
#include "game/battle/models/caching_component.h"
#include "game/fighters/generic/skill_parts.h"
#include "tests/unit/fighters/drills.h"
#include <set>

namespace battle {
namespace {

enum Exercise { Drain, Feather, Streaks, Arms, Maw };

struct FlockSkills : Drills {
    FlockSkills()
        : Drills("pets/flock_drills.txt", {{"plain", R"("ParticleRotation": {})"},
                                           {"line", R"("Monster75002Skill1VfxTag": {}, "Polyline": {})"},
                                           {"soul", R"("Monster75002Skill1VfxSoulTag": {})"},
                                           {"streak", R"("Monster75005Skill2VfxTag": {})"},
                                           {"arm", R"("VfxNotAutoSpawn": {}, "ParticleRotation": {})"}}) {}

    // Learns the drain and sets up both of its ends: an object called "mouth" under the caster,
    // and the object cache on the foe's model. Call it before Cast.
    Ref<Entity> VictimOfADrain() {
        Learn(Drain);
        GameObject::New("mouth", Character()->SceneObject());
        auto foe = Foe(2);
        CharacterObjectCaching::Of(ModelOf(foe));
        return foe;
    }
};

TEST_F(FlockSkills, ADrainSlowsButNeverStunsAndEndsWhenItsLastSoulHasArrived) {
    auto foe = VictimOfADrain();
    auto skill = Cast(id);
    Drill(150);
    ASSERT_GT(HitsOn(foe).size(), 3u);
    EXPECT_EQ(HitsOn(foe)[0]->All<MovementSpeedBuff>().size(), 1u);
    EXPECT_TRUE(HitsOn(foe)[0]->All<DefaultStunInfo>().empty());
    EXPECT_EQ(Shown("line").at(0)->Get<Polyline>()->points.size(), 10u);

    // Takes the victim out of reach. One step lets the drain notice, and the hits up to then are
    // cleared so that any later one would show. The line is gone after 70 steps while the skill
    // still waits for souls on their way, and it ends within 35 more.
    ModelOf(foe)->SetPosition({9, 0.5f});
    Drill(1);
    HitsOn(foe).clear();
    Drill(70);
    EXPECT_TRUE(HitsOn(foe).empty());
    EXPECT_TRUE(Shown("line").empty());
    EXPECT_FALSE(skill->IsFinish());
    Drill(35);
    EXPECT_TRUE(skill->HasEnded());
}

TEST_F(FlockSkills, ADrainThatIsCutShortLeavesNoSoulBehind) {
    VictimOfADrain();
    Cast(id);
    Drill(50);
    // Souls must be in flight before the interruption, or finding none afterwards would prove
    // nothing.
    ASSERT_FALSE(Shown("soul").empty());
    Character()->InterruptChannelingSkill();
    EXPECT_TRUE(Shown("soul").empty());
    EXPECT_TRUE(Shown("line").empty());
}

TEST_F(FlockSkills, ADrainWithoutAVictimFreesItsCasterAtOnce) {
    Learn(Drain);
    auto skill = Cast(id);
    Drill(2);
    EXPECT_TRUE(skill->HasEnded());
    EXPECT_FALSE(Character()->IsChanneling());
}

TEST_F(FlockSkills, AFeatherPassesThroughALineOfFoes) {
    Learn(Feather);
    auto first = Foe(4), second = Foe(5);
    auto skill = Cast(id);
    Drill(50);
    EXPECT_EQ(HitsOn(first).size(), 1u);
    EXPECT_EQ(HitsOn(second).size(), 1u);
    EXPECT_EQ(skill->LiveProjectiles().size(), 1u);
}

TEST_F(FlockSkills, TheFirstStreakLeavesTheCasterAndTheOthersCrossTheBoxInTurns) {
    Learn(Streaks);
    auto foe = Foe(3);
    Cast(id);
    for (float start : {0.0f, 5.5f, 0.5f}) {
        // Waits for the next streak instead of counting on an exact step, but for 30 steps at
        // most. If none has come by then, at(0) throws and the test fails.
        for (int step = 0; step < 30 && Shown("streak").empty(); ++step) Drill(1);
        // A streak is seen about 0.5 along its way: the first at 0.5, the second, which starts on
        // the right and heads left, at 5, and the third at 1.
        EXPECT_NEAR(Shown("streak").at(0)->Position().x, start + (start > 3 ? -0.5f : 0.5f), 0.1f);
        Drill(12);
        EXPECT_TRUE(Shown("streak").empty());
    }
    // The streaks pass over the foe without hurting him. The one hit comes after the last of them.
    EXPECT_TRUE(HitsOn(foe).empty());
    Drill(50);
    EXPECT_EQ(HitsOn(foe).size(), 1u);
}

TEST_F(FlockSkills, ArmsRiseAboutTheNearestFoeAndStrikeHimOnceEvenBehindTheCaster) {
    Learn(Arms);
    auto nearest = Foe(-5), other = Foe(6);
    Cast(id);
    Drill(15);
    EXPECT_EQ(HitsOn(nearest).size(), 1u);
    EXPECT_TRUE(HitsOn(other).empty());
    // A multiset, since two arms stand at the same place, mirrored alike, and a plain set would
    // merge them. With the nearest foe at -5 the arms rise 2 to either side of him, at -7 and -3.
    std::multiset<std::pair<int, bool>> arms;
    for (auto& arm : Shown("arm")) {
        EXPECT_FLOAT_EQ(arm->Position().y, 1.5f);
        arms.emplace(std::lround(arm->Position().x), arm->LocalScale().x < 0);
    }
    EXPECT_EQ(arms, (std::multiset<std::pair<int, bool>>{{-7, true}, {-7, true}, {-3, false}}));
}

TEST_F(FlockSkills, WithoutAFoeTheMawOpensAtItsCaster) {
    Learn(Maw);
    Cast(id);
    Drill(2);
    EXPECT_EQ(Vector2(Shown("arm").at(0)->Position()), Vector2(Character()->Position().x, 1));
}

}
}
