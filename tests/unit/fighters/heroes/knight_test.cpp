/*
 * Casts the same skill twice, first with a foe and then with the caster as main character, and
 * checks whom the camera follows once it has finished.
 */
#include "engine/render/battle_camera.h"
#include "tests/unit/fighters/heroes/hero_skills.h"

namespace battle {
namespace {

struct KnightSkills : HeroSkills {
    KnightSkills() : HeroSkills(4, "Knight") {}
};

// An opponent's or companion's Judgement once left the player with a camera that followed the other.
TEST_F(KnightSkills, JudgementLeadsOnlyTheCameraOfThePlayersHero) {
    using Name = DungeonBlackBoardName;
    auto camera = CameraComponent::OfBattle();
    camera->SetCamera(GameObject::New("Camera")->Add<Camera>());
    auto player = GameObject::New("Player");
    for (bool isPlayers : {false, true}) {
        // The first pass has no fighter yet and must create one; the second reuses it.
        auto skill = fighter ? Cast("1_1_1001") : CastWith(1008, {});
        DungeonService::SetEntry(Name::MAIN_CHARACTER, isPlayers ? fighter : Foe(3));
        // Renewed in each pass, so both start with the camera on the player object.
        camera->Controller()->Follow(player);
        Drill(300);
        ASSERT_TRUE(skill->IsFinish());
        ASSERT_EQ(camera->Controller()->targets.size(), 1u);
        EXPECT_EQ(camera->Controller()->targets[0].object == player, !isPlayers);
    }
}

}
}
