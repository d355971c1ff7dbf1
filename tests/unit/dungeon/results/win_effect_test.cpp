/*
 * Checks the throw that moves a beaten hero's picture off the winner's spot. The loser is entered
 * as main character and the winner as the camera's foe, both before ThrowHeroClear, and the drawn
 * offset is then followed frame by frame.
 */
#include "game/dungeon/results/win_effect.h"
#include "engine/render/model.h"
#include "engine/render/smooth_motion.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/models/fighter_model.h"
#include "game/config/stat_builders.h"
#include "tests/unit/battle/movement/yard.h"

namespace dungeon {
namespace {

struct LastBlow : battle::Yard {
    LastBlow() {
        auto entity = world->CreateEntity();
        camera = entity->MakeComponent<battle::CameraComponent>();
        camera->SetBoundaries(camera->GetBoundaries().SetLeftPoint(true, -20).SetRightPoint(true, 20));
        battle::DungeonService::SetEntry(BoardName::ENTITY_CAMERA, entity);
    }
    Ref<battle::Entity> Duellist(float health) {
        auto entity = NewBody().entity;
        auto abilities = Make<config::EntityAbilities>();
        abilities->TransferData(config::EntityStats{.HP = 10});
        // Zero makes the loser dead and 10 leaves the winner at full health.
        entity->MakeComponent<battle::HealthComponent>(true, abilities)->SetCurHealth(health);
        auto& model = battle::ModelOf(entity);
        model->Add<SmoothMotion>();
        model->Add<Surface>()->mesh = Mesh::Quad("Body", 0.8f, 1);
        return entity;
    }
    Ref<battle::CameraComponent> camera;
};

TEST_F(LastBlow, WhoFallsOnTheWinnersSpotLiesOnTheSideWhereHeWasSeen) {
    const auto loser = Duellist(0), winner = Duellist(10);
    battle::DungeonService::SetEntry(BoardName::MAIN_CHARACTER, loser);
    camera->foe = battle::ModelOf(winner);
    const auto drawn = battle::ModelOf(loser)->Get<SmoothMotion>();
    for (const float side : {-1.0f, 1.0f}) {
        // Multiplying by side turns both directions into one check: on the left, -2.6 times -1 is
        // 2.6.
        drawn->aside.x = 0.3f * side;
        ThrowHeroClear();
        for (int picture = 0; picture < 30; ++picture) {
            Frame();
            // Holds in each frame, because a path that ended on the right side could still have
            // crossed the winner.
            EXPECT_GE(drawn->aside.x * side, 0.3f) << "through the winner";
        }
        EXPECT_GE(drawn->aside.x * side, 2.5f);
    }
}

}
}
