/*
 * Swings melee hitboxes at puppets and reads from the stage's diary who was hit, when and by which
 * box. Swing hands each box to a running skill, and stepping the stage moves that skill and its
 * boxes on by 0.02 s a step. Boxes find their targets through Touch, which asks the backdrop, and
 * place themselves through Sweep, which merely records where it was put. Reading the diary with
 * Written also empties it, so each check sees just what is new. Puppets are numbered in order of
 * entry, with the hero as 0.
 */
#include "game/battle/skills/core/melee_projectile.h"
#include "tests/unit/battle/skills/puppet_stage.h"

namespace battle::puppets {
namespace {

// Reaches from the caster's feet to ten units ahead.
struct Sweep : Collider {
    ColliderShape Shape() const override { return ColliderShape::Rect; }
    Vector2 Dimension() const override { return {10, 2}; }
    float Radius() const override { return 0; }
    // Offset and angle are written for a caster who faces left, so both change sign when he faces
    // right: x of -5 becomes +5 and 30 degrees become -30.
    Vector3 RelativePositionToCharacter() const override { return {-5, 1}; }
    float RelativeEulerAngle() const override { return 30; }
    Vector3 WorldPosition() const override { return position; }
    void SetWorldPosition(Vector3 to) override { position = to; }
    Quaternion WorldRotation() const override { return {}; }
    void SetWorldRotation(float to) override { angle = to; }
    Vector3 position;
    float angle = 0;
};

// Looks up characters by the position and size of the box. The angle is not passed on, so a turned
// sweep finds the same puppets as a level one.
struct Touch : Collision {
    explicit Touch(Ref<Backdrop> backdrop) : backdrop(std::move(backdrop)) {}
    Characters FindCharactersCollideWith(const Ref<Collider>& shape) override {
        return backdrop->FindCharactersWithIn(backdrop->puppets[0], shape->WorldPosition(), shape->Dimension(), {});
    }
    Obstacles FindObstaclesCollideWith(const Ref<Collider>&) override { return {}; }
    Ref<Backdrop> backdrop;
};

struct Hitboxes : PuppetStage {
    Ref<MeleeProjectile> Swing(ProjectileTargetFilterParams filter, float timeToLive = 5, float delay = 0) {
        MeleeDamage damage;
        damage.timeToLive = timeToLive;
        damage.delayHandleObjectCollision = delay;
        auto box =
            Make<MeleeProjectile>(HitboxSetup{hero, skill, Make<Touch>(backdrop), Make<Sweep>(), filter}, damage);
        // The skill has to hold the box, since its steps are what move the box, let it hit and
        // finally remove it.
        skill->AddProjectile(box);
        return box;
    }
    // A skill without frames, so whatever the diary shows comes from the boxes. It is started
    // after the base class has set up the hero.
    Ref<ScriptedSkill> skill = Play({});
};

TEST_F(Hitboxes, FollowTheCasterAndMirrorWithHim) {
    auto sweep = Cast<Sweep>(Swing({})->GetCollider());
    hero->position = {1, 2};
    Step();
    // Facing right from (1, 2), the box is centred at 1 + 5 and 2 + 1. Facing left, x is 1 - 5.
    EXPECT_EQ((std::array{sweep->position.x, sweep->position.y, sweep->angle}), (std::array{6.0f, 3.0f, -30.0f}));
    hero->facing = -1;
    Step();
    EXPECT_EQ((std::array{sweep->position.x, sweep->angle}), (std::array{-4.0f, 30.0f}));
}

TEST_F(Hitboxes, WavesHitTheNearestEnemies) {
    // These are puppets 1 to 4. Numbers 3 and 2 are nearest, a mere 0.0002 apart, so the order of
    // hits shows that distances are not rounded. The vanished foe and the ally stand nearer still,
    // but are passed over.
    for (float x : {4.0f, 2.0004f, 2.0002f, 3.0f}) Enter("foes", x);
    Enter("foes", 1)->AddModifier(Make<Mark>(ModifierType::Vanish, false));
    Enter("heroes", 1);
    Swing({.maxEnemyHitCount = 2, .numberOfHit = 2, .intervalBetweenHit = 0.29f}, 5, 0.05f);
    Step(100);
    // The delay of 0.05 s ends within the third step, at 0.06. The second wave is due at 0.06 +
    // 0.29 = 0.35 and falls to the step at 0.36.
    EXPECT_EQ(Written(),
              (Diary{"0.06: box 0 hits 3", "0.06: box 0 hits 2", "0.36: box 0 hits 3", "0.36: box 0 hits 2"}));
    EXPECT_EQ(skill->firstHits, 2);
}

TEST_F(Hitboxes, OneThatHitsAlliesSparesItsCaster) {
    Enter("heroes", 1);
    Enter("foes", 1);
    Swing({.maxEnemyHitCount = 9, .numberOfHit = 1, .hitEnemy = false, .hitAlly = true});
    Step();
    EXPECT_EQ(Written(), Diary{"0.02: box 0 hits 1"});
}

TEST_F(Hitboxes, APartHitsEachEnemyOnceWithItsLowestBox) {
    Enter("foes", 1);
    Enter("foes", 2);  // beyond the cap, and spends its hit all the same
    // The box with the higher id is added first, so box 1 wins by its id and not by its place in
    // the list.
    Swing({.hitboxId = 2, .partId = 0, .maxEnemyHitCount = 5}, 0.1f);
    Swing({.hitboxId = 1, .partId = 0, .maxEnemyHitCount = 1}, 0.1f);
    Step(7);
    EXPECT_EQ(Written(), Diary{"0.02: box 1 hits 1"});
    EXPECT_TRUE(skill->LiveProjectiles().empty());

    // The record of hits belongs to the part and outlives its boxes. Foe 1 was hit at 0.02, and 7
    // frames at 30 a second are about 0.233 s, so the new box has to wait until 0.253, which is
    // the step at 0.26.
    Swing({.hitboxId = 3, .partId = 0, .rehitRate = 7, .maxEnemyHitCount = 1});
    Step(12);
    EXPECT_EQ(Written(), Diary{"0.26: box 3 hits 1"});
}

TEST_F(Hitboxes, OutliveTheirTimeWhileTheyKeepHitting) {
    Enter("foes", 1);
    auto box = Swing({.maxEnemyHitCount = 1, .numberOfHit = 5}, 0.01f);
    int removals = 0;
    skill->ListenOnRemoveProjectile([&] { ++removals; });
    // The lifetime of 0.01 s is over within the first step, but hits still to come keep the box
    // alive. Its removal is reported once, however many steps follow.
    Step(5);
    EXPECT_FALSE(box->IsDestroyed());
    Step(3);
    EXPECT_TRUE(box->IsDestroyed());
    EXPECT_EQ(removals, 1);
}

TEST_F(Hitboxes, AHitThatEndsTheSkillIsItsLast) {
    Enter("foes", 1);
    Swing({.hitboxId = 1, .partId = 0, .maxEnemyHitCount = 1});
    // The boxes are in different parts, so the rule of one hit per part cannot be what stops box
    // 2. The interrupt during the first hit does.
    Swing({.hitboxId = 2, .partId = 1, .maxEnemyHitCount = 1});
    skill->onHit = [this] { hero->InterruptSkill("skill"); };
    Step(2);
    EXPECT_EQ(Written(), Diary{"0.02: box 1 hits 1"});
}

TEST_F(Hitboxes, TheFilterByCharacterCountsEachApart) {
    Characters both{Enter("foes", 1), Enter("foes", 2)};
    // Two hits per character, at least 1 s apart, with times counted from a common start. The
    // first foe is hit at 0 and 1 and is then spent, the second at 0.5 and 9. At 1 the second is
    // left out, as only 0.5 s have passed since its hit.
    MeleeProjectile::HitIntervalAndHitCountFilter filter(2, 1);
    EXPECT_EQ(filter.TakeAction(0, {both[0]}), Characters{both[0]});
    EXPECT_EQ(filter.TakeAction(0.5f, both), Characters{both[1]});
    EXPECT_EQ(filter.TakeAction(1, both), Characters{both[0]});
    EXPECT_EQ(filter.TakeAction(9, both), Characters{both[1]});
}

}
}
