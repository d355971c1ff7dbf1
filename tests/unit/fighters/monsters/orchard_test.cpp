/*
 * These tests drive the orchard monsters' skills: a bouncing plum, a boar's toss, roots at
 * intervals and a beetle's run. The fixture first registers a camera entity with boundaries, then
 * a test casts and steps the world. Contacts with the ground are reported to the skill by hand, so
 * the plum's bounces come exactly when the test wants them.
 */
#include "game/battle/camera/camera_component.h"
#include "game/battle/skills/core/projectile.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/modifiers/protections.h"
#include "tests/unit/fighters/drills.h"

namespace battle {
namespace {

enum Exercise { Plum, Gore, Roots, Ram };

// Stands in for the floor by its name alone, so a bounce needs no real level geometry.
struct Ground : Obstacle {
    std::string Name() const override { return "bottom"; }
};

struct OrchardSkills : Drills {
    OrchardSkills() : Drills("monsters/orchard_drills.txt", marked) {
        auto eye = world->CreateEntity();
        CameraBoundariesData edges;
        edges.left.position = -20;
        edges.right.position = 20;
        eye->MakeComponent<CameraComponent>()->SetBoundaries(edges);
        DungeonService::SetEntry(DungeonBlackBoardName::ENTITY_CAMERA, eye);
    }
};

TEST_F(OrchardSkills, APlumBouncesRestsAndBurstsWhereItLiesThoughItsThrowerHasTurned) {
    Learn(Plum);
    auto foe = Foe(3);
    auto skill = Cast(id);
    Drill(3);
    ASSERT_EQ(skill->LiveProjectiles().size(), 1u);
    auto plum = skill->LiveProjectiles()[0];
    const Obstacles ground{Make<Ground>()};
    skill->OnProjectileHitObstacles(plum, ground);
    skill->OnProjectileHitObstacles(plum, ground);  // too soon to count
    Drill(40);
    EXPECT_FALSE(plum->IsDestroyed());

    // Forty steps after the last contact this one counts. The thrower then turns his back on the
    // foe, which must not move the burst: it comes between 20 and 30 steps later and still hits.
    skill->OnProjectileHitObstacles(plum, ground);
    Character()->SetFacingDirectionToLeft();
    Drill(20);
    EXPECT_FALSE(plum->IsDestroyed());
    EXPECT_TRUE(HitsOn(foe).empty());
    Drill(10);
    EXPECT_TRUE(plum->IsDestroyed());
    EXPECT_EQ(HitsOn(foe).size(), 2u);  // burst and pool
}

TEST_F(OrchardSkills, TheBoarFeelsForItsFoeWithoutHurtingAndThenTossesHim) {
    Learn(Gore);
    auto foe = Foe(1);
    Cast(id);
    Drill(30);
    EXPECT_TRUE(HitsOn(foe).empty());
    Drill(20);
    EXPECT_EQ(HitsOn(foe).size(), 1u);
}

TEST_F(OrchardSkills, RootsComeAtTheirIntervalsOnTheSideOfTheFoeAndWithinRange) {
    Learn(Roots);
    Foe(-10);
    auto skill = Cast(id);
    // The step counts add up to 22, 30, 72, 82, 172, 184 and 284. So the first root comes between
    // steps 22 and 30, the second between 72 and 82 and the third between 172 and 184, with no
    // fourth by 284.
    for (auto [steps, roots] : {std::pair{22, 0u}, {8, 1u}, {42, 1u}, {10, 2u}, {90, 2u}, {12, 3u}, {100, 3u}}) {
        Drill(steps);
        ASSERT_EQ(skill->LiveProjectiles().size(), roots) << skill->Elapsed();
    }
    // The foe stands 10 to the left, but the root comes up only 6 away, at the end of its range.
    EXPECT_NEAR(skill->LiveProjectiles()[0]->Position().x, Character()->Position().x - 6, 0.01);
    EXPECT_FALSE(skill->IsChannelingFinish());
}

TEST_F(OrchardSkills, ARootDoesntHoldWhomAnotherHolds) {
    Learn(Roots);
    auto foe = Foe(3);
    struct Hold : BuffOf<ModifierType::Vanish, ModifierType::Shackle> {};
    // The foe is already held when the root comes. The root still hits and shows its startup
    // effect, but the effect of a hold that took, "normal", must not appear.
    foe->GetComponent<SkillComponent>()->character->AddModifier(Make<MarkModifier<Hold>>(Hold{{9}}));
    Cast(id);
    Drill(30);
    EXPECT_EQ(HitsOn(foe).size(), 1u);
    EXPECT_EQ(Shown("startup").size(), 1u);
    EXPECT_TRUE(Shown("normal").empty());
}

TEST_F(OrchardSkills, TheBeetleSkipsToTheEndOfItsRunAtTheFirstContact) {
    Learn(Ram);
    auto foe = Foe(1);
    auto skill = Cast(id);
    Drill(13);
    EXPECT_EQ(HitsOn(foe).size(), 1u);
    // Thirteen steps of 0.02 seconds make only 0.26, so 0.65 shows that the contact moved the
    // skill forward. The hitbox has to be gone by then.
    EXPECT_NEAR(skill->Elapsed(), 0.65, 0.03);
    EXPECT_TRUE(skill->LiveProjectiles().empty());
}

}
}
