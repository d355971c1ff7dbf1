/*
 * Checks that a raid companion standing where the hero stands is drawn to one side, so that both
 * can be seen. The tests place the companion's model, let the field run and read the sideways
 * shift through Aside(), which is kept apart from the position itself. The hero's direction, his
 * speed and the place of a boss decide what shift is expected.
 */
#include "game/online/raid/companion_in_sight.h"
#include "engine/render/smooth_motion.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "tests/unit/battle/arena.h"

namespace online {
namespace {

using battle::BattleUtils, battle::Direction, battle::ModelOf;

struct RaidField : battle::Arena {
    RaidField() {
        ModelOf(companion)->Add<engine::SmoothMotion>();
        CompanionInSight::Watch(companion);
    }
    float Aside() { return battle::SeenAside(ModelOf(companion)).x; }

    const engine::Ref<battle::Entity> hero =
        Dummy({.group = BattleUtils::ALLIANCE_GROUP, .tag = BattleUtils::MAIN_CHARACTER_TAG});
    const engine::Ref<battle::Entity> companion = Dummy({.group = BattleUtils::ALLIANCE_GROUP});
    const engine::Ref<battle::MovementComponent> movement = hero->MakeComponent<battle::MovementComponent>(
        engine::Make<battle::SimpleMovementConfigData>(), 0.0f, Direction::Right, true, true, 10.0f);
};

TEST_F(RaidField, ACompanionIsSeenBesideTheHeroAndHisWings) {
    for (auto looks : {Direction::Right, Direction::Left})
        for (float ahead : {0.0f, 0.3f, -0.3f, -1.0f, 3.0f, -3.0f}) {
            // Distances are measured along the hero's gaze. Looking left, 0.3 ahead means x =
            // -0.3, and the same sign turns the shift back below.
            const float forward = looks == Direction::Left ? -1 : 1;
            hero->GetComponent<battle::CharacterMediatorComponent>()->UpdateDirection(looks);
            ModelOf(companion)->SetPosition({ahead * forward, 0, 0});
            Run(3);
            const float seen = ahead + Aside() * forward;
            // More room is needed behind, 1.3 against 0.8 in front, because the wings are there.
            // At three units nothing overlaps, so the shift must be about zero.
            EXPECT_TRUE(seen > 0.8f || seen < -1.3f) << ahead << " is seen at " << seen;
            if (std::abs(ahead) > 2) EXPECT_NEAR(seen, ahead, 0.01f);
        }
    Dummy({.tag = BattleUtils::BOSS_TAG, .position = {5, 0}});
    ModelOf(companion)->SetPosition({0, 0, 0});
    for (auto looks : {Direction::Right, Direction::Left}) {
        hero->GetComponent<battle::CharacterMediatorComponent>()->UpdateDirection(looks);
        Run(3);
        // Here the shift is read without the sign of the gaze: it has to stay positive, towards
        // the boss at x = 5, whichever way the hero looks.
        EXPECT_GT(Aside(), 0.8f) << "he stays on his side while the hero turns";
    }
}

TEST_F(RaidField, ACompanionIsNotPushedAlongByAHeroWhoRunsPast) {
    // While the hero moves at speed 5 the shift stays at exactly zero, although both start at one
    // place. It sets in after he has stopped.
    movement->velocity.x = 5;
    Run(1);
    EXPECT_EQ(Aside(), 0);
    movement->velocity.x = 0;
    Run(3);
    EXPECT_GT(Aside(), 0.8f);
}

}
}
