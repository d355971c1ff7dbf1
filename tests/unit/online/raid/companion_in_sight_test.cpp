#include "game/online/raid/companion_in_sight.h"
#include "engine/render/smooth_motion.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "tests/unit/battle/arena.h"

namespace online {
namespace {

using battle::BattleUtils, battle::Direction, battle::ModelOf;

struct RaidField : battle::Arena {};

TEST_F(RaidField, ACompanionIsSeenBesideTheHeroAndHisWings) {
    const auto hero = Dummy({.group = BattleUtils::ALLIANCE_GROUP, .tag = BattleUtils::MAIN_CHARACTER_TAG});
    const auto companion = Dummy({.group = BattleUtils::ALLIANCE_GROUP});
    ModelOf(companion)->Add<engine::SmoothMotion>();
    CompanionInSight::Watch(companion);
    for (auto looks : {Direction::Right, Direction::Left})
        for (float ahead : {0.0f, 0.3f, -0.3f, -1.0f, 3.0f, -3.0f}) {
            const float forward = looks == Direction::Left ? -1 : 1;
            hero->GetComponent<battle::CharacterMediatorComponent>()->UpdateDirection(looks);
            ModelOf(companion)->SetPosition({ahead * forward, 0, 0});
            Run(3);
            const float seen = ahead + battle::SeenAside(ModelOf(companion)).x * forward;
            EXPECT_TRUE(seen > 0.8f || seen < -1.3f) << ahead << " is seen at " << seen;
            if (std::abs(ahead) > 2) EXPECT_NEAR(seen, ahead, 0.01f);
        }
    Dummy({.tag = BattleUtils::BOSS_TAG, .position = {5, 0}});
    ModelOf(companion)->SetPosition({0, 0, 0});
    for (auto looks : {Direction::Right, Direction::Left}) {
        hero->GetComponent<battle::CharacterMediatorComponent>()->UpdateDirection(looks);
        Run(3);
        EXPECT_GT(battle::SeenAside(ModelOf(companion)).x, 0.8f) << "he stays on his side while the hero turns";
    }
}

}
}
