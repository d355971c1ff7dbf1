/*
 * Films a hero at x = 10 and checks where the picture's centre comes to rest. Tests put controls,
 * a foe, an ally or a crowd into the camera component, step the world so that CameraSystem acts on
 * them, and read the position of the eye. Long runs of 300 steps let the smoothed motion settle
 * before a position is compared. Controls compete by access level, and the story string records in
 * order which of them began and ended.
 */
#include "engine/render/smooth_motion.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/camera/camera_controls.h"
#include "game/battle/camera/camera_system.h"
#include "game/battle/damage/health_component.h"
#include "game/config/stat_builders.h"
#include "tests/unit/battle/movement/yard.h"

namespace battle {
namespace {

using enum CameraAccessLevel;

// The picture is 16 units wide.
struct Filming : Yard {
    // The hero and the eye are member initialisers, so they exist before this body uses them. The
    // final step lets the system place the camera on its target before a test begins.
    Filming() {
        AddSystem<CameraSystem>(20);
        auto entity = world->CreateEntity();
        view = entity->MakeComponent<CameraComponent>();
        entity->Refresh();
        DungeonService::SetEntry(BoardName::ENTITY_CAMERA, entity);
        DungeonService::SetEntry(BoardName::MAIN_CHARACTER, hero.entity);
        eye->SetPosition({0, 0, -10});
        // Half the height of the picture. Half of its width is 8, and that is the number behind
        // the positions expected below.
        eye->Add<Camera>()->size = 4.5f;
        view->SetCamera(eye->Get<Camera>());
        view->SetTarget(hero.mediator->GetGameObject(), Manual);
        Step();
    }
    // A control adds its name to the story when it gets the camera and a dot when it ends, so one
    // that is refused leaves no trace.
    void Zoom(CameraAccessLevel level, char name) {
        view->AddControl(Make<ZoomCameraControlData>(
            level, 0, 0.1f, CameraEase::Linear, [this, name] { story += name; }, [this] { story += '.'; }));
    }
    Body hero = NewBody({10, 0});
    Ref<GameObject> eye = GameObject::New("Eye");
    Ref<CameraComponent> view;
    std::string story;
};

TEST_F(Filming, TheLastControlThatMayHaveTheCameraGetsIt) {
    Zoom(AI, 'a');
    Step();
    Zoom(Skill, 'b');
    Zoom(Skill, 'c');
    Step();
    Zoom(Skill, 'd');
    Step();
    Zoom(God, 'e');
    Step(10);
    // The idle camera is at level AI, so a is not high enough to take it. Of b and c, asked for
    // within one step, the later wins, and d is no higher than the running c. Then e takes over,
    // and c's dot stands before its name: the old control is closed before the new one begins.
    EXPECT_EQ(story, "c.e.");
    EXPECT_EQ(view->remote->accessLevel, AI);
}

TEST_F(Filming, AShakeGivesWayOnlyToAHigherOneAndLeavesTheCameraInPlace) {
    // Asserted rather than expected, since a missing configuration must stop the test before the
    // next line dereferences one.
    for (auto id : EnumMembers<ShakeCameraConfigId>()) ASSERT_TRUE(ShakeCameraConfig::Get()->GetConfig(id));
    auto& data = *ShakeCameraConfig::Get()->GetConfig(ShakeCameraConfigId::Critical);
    view->AddControl(Make<ShakeCameraControl>(Manual, data));
    Step(2);
    EXPECT_NE(eye->Position().x, 10);
    view->AddControl(Make<ShakeCameraControl>(Manual, data));
    view->AddControl(Make<ShakeCameraControl>(Skill, data));
    // The second Manual shake is turned away when it is added, and only the Skill one waits in the
    // queue.
    EXPECT_EQ(view->queue.size(), 1u);
    Step(50);
    EXPECT_FALSE(view->isShaking);
    EXPECT_NEAR(eye->Position().x, 10, 0.001f);
}

TEST_F(Filming, ABossIsKeptInSightWhileTheHeroStands) {
    const auto master = NewBody({18.5f, 0});
    const auto& boss = master.mediator->GetGameObject();
    auto abilities = Make<config::EntityAbilities>();
    abilities->TransferData(config::EntityStats{.HP = 10});
    auto health = hero.entity->MakeComponent<HealthComponent>(true, abilities);
    auto healthOfBoss = master.entity->MakeComponent<HealthComponent>(true, abilities);
    view->foe = boss;
    Step(300);
    // The right edge is then at 12 + 8 = 20, which leaves 1.5 units beyond the boss at 18.5.
    EXPECT_NEAR(eye->Position().x, 12, 0.05f);
    health->SetCurHealth(0);
    Step(300);
    EXPECT_NEAR(eye->Position().x, 10, 0.05f);

    // A right boundary at 16 allows a centre of at most 16 - 8 = 8. While the hero is dead the
    // camera stays on him at 10 all the same, and the first step after he has health again brings
    // it back to 8.
    view->SetBoundaries(view->GetBoundaries().SetRightPoint(true, 16));
    Step(300);
    EXPECT_NEAR(eye->Position().x, 10, 0.1f) << "also where a stage ends";
    health->SetCurHealth(5);
    Step();
    EXPECT_NEAR(eye->Position().x, 8, 0.1f);

    // The left boundary at 4 now asks for a centre of at least 4 + 8 = 12, so the dead hero at 10
    // again overrides it, this time from the other side.
    view->SetBoundaries(view->GetBoundaries().SetLeftPoint(true, 4).SetRightPoint(true, 40));
    Step(300);
    EXPECT_GT(eye->Position().x, 11);
    health->SetCurHealth(0);
    Step(300);
    EXPECT_NEAR(eye->Position().x, 10, 0.1f) << "and where it begins";

    health->SetCurHealth(5);
    view->AddToCrowd(boss);
    boss->SetPosition({19.5f, 0});
    Step(300);
    // The right edge is at 21.1, 1.6 units beyond the boss, where it was 1.5 before he joined the
    // crowd.
    EXPECT_NEAR(eye->Position().x, 13.1f, 0.05f) << "farther for the whole of him";

    healthOfBoss->SetCurHealth(0);
    EXPECT_TRUE(view->foe) << "he is framed when he falls";
    view->AddToCrowd(NewBody({11, 0}).mediator->GetGameObject());
    EXPECT_FALSE(view->foe) << "and forgotten once others come";
}

// Without the ally the centre rests at 11, halfway between the hero and the foe, and the picture
// reaches from 3 to 19. An ally at 21 pulls it until he is 0.8 inside the right edge: 21.8 - 8 =
// 13.8, with the hero still in sight. One at 40 would need 32.8 and lose both fighters, so he is
// given up and the centre returns to 11.
TEST_F(Filming, AnAllyBehindTheFoeIsKeptInSightAsFarAsThereIsRoom) {
    view->foe = NewBody({12, 0}).mediator->GetGameObject();
    const auto ally = NewBody({14, 0});
    view->ally = ally.entity;
    const auto pictureWithAllyAt = [&](float x) {
        ally.mediator->SetPosition({x, 0});
        Step(300);
        return eye->Position().x;
    };
    EXPECT_NEAR(pictureWithAllyAt(14), 11, 0.05f) << "he is seen anyway";
    EXPECT_NEAR(pictureWithAllyAt(21), 21 + 0.8f - 8, 0.05f);
    EXPECT_NEAR(pictureWithAllyAt(40), 11, 0.05f);
    EXPECT_NEAR(pictureWithAllyAt(-1), 11, 0.05f) << "the foe matters more";
}

TEST_F(Filming, WhoFallsInADuelIsSeenBesideHisRival) {
    auto abilities = Make<config::EntityAbilities>();
    abilities->TransferData(config::EntityStats{.HP = 10});
    hero.entity->MakeComponent<HealthComponent>(true, abilities)->SetCurHealth(0);
    view->foe = NewBody({11, 0}).mediator->GetGameObject();
    view->holdsBoth = true;
    view->target->Add<SmoothMotion>()->aside.x = -3;
    Step(300);
    // The middle is taken from where the hero is seen, not from where he stands: 10 - 3 = 7, and
    // halfway from there to the foe at 11 is 9.
    EXPECT_NEAR(eye->Position().x, (11 + 10 - 3) / 2.0f, 0.05f);
}

TEST_F(Filming, InACrowdThePictureMovesOnlyForThoseWhomItWouldCutOff) {
    auto monsterAt = [&](float x) {
        auto monster = GameObject::New("Monster");
        monster->SetPosition({x, 0});
        view->AddToCrowd(monster);
        Step(300);
        return monster;
    };
    // The centre may be off its ideal place by this much before it moves, so it stops at the near
    // edge of that range. Coming from 12 towards the middle of 2 and 18 it halts at 10.75; with
    // the archer gone, the middle of 2 and 13 is 7.5 and it halts at 8.25.
    constexpr float free = 0.75f;  // to either side
    monsterAt(13);
    hero.mediator->SetPosition({10.6f, 0});
    Step(300);
    EXPECT_NEAR(eye->Position().x, 10, 0.05f) << "a small step";
    hero.mediator->SetPosition({10, 0});
    auto archer = monsterAt(18);
    EXPECT_NEAR(eye->Position().x, 12, 0.05f) << "he stands two units inside it";
    monsterAt(2);
    EXPECT_NEAR(eye->Position().x, 10 + free, 0.05f) << "between two";
    archer->SetActive(false);
    Step(300);
    EXPECT_NEAR(eye->Position().x, (2 + 13) / 2.0f + free, 0.05f);
    // Leaving the fight gives the free range up at once: a single step puts the picture back on
    // the hero.
    view->LeaveFight();
    Step();
    EXPECT_NEAR(eye->Position().x, 10, 0.05f);
}

TEST_F(Filming, AGateOpensAlsoWhenAnotherControlHasTheCamera) {
    auto validator = hero.entity->MakeComponent<InputValidatorComponent>();
    validator->enableInput = false;
    hero.mediator->SetPosition({31, 0});
    view->AddControl(Make<OpenGateCameraControl>(God));
    // Both controls ask at God level and the later one gets the camera, so the gate has to do its
    // work without it. Its boundary must still reach the end, because input is given back only
    // then and the hero would otherwise stay unable to move.
    Zoom(God, 'a');
    Step(10);
    EXPECT_EQ(story, "a.");
    EXPECT_GT(view->boundariesData.right.position, 32);
    EXPECT_FALSE(validator->enableInput);
    Step(30);
    EXPECT_EQ(view->boundariesData.right.position, 77);
    EXPECT_TRUE(validator->enableInput);
}

TEST_F(Filming, ANewLeftBoundaryFollowsThePictureWithoutPushingIt) {
    view->SetBoundaries(view->GetBoundaries().SetLeftPoint(true, 8), true);
    Step(3);
    EXPECT_NEAR(eye->Position().x, 10, 0.001f);
    // A boundary at 8 would push the centre to 16. It waits at the picture's left edge instead, 10
    // - 8 = 2, and goes no farther than 8 once the hero at 20 has drawn that edge to 12. Then the
    // pending target is dropped.
    EXPECT_NEAR(view->boundariesData.left.position, 2, 0.001f);
    hero.mediator->SetPosition({20, 0});
    Step(2);
    EXPECT_EQ(view->boundariesData.left.position, 8);
    EXPECT_FALSE(view->hasTargetLeftBoundary);
}

TEST_F(Filming, ACinematicVisitsItsStopComesBackAndTakesItsMarkerAway) {
    CinematicTargetData stop({20, 0});
    stop.onReached = [&] { story += "seen"; };
    view->AddControl(
        Make<CinematicCameraControl>(God, std::vector{stop}, 0.5f, CameraEase::Linear, [&] { story += '.'; }));
    Step(75);
    EXPECT_NEAR(eye->Position().x, 20, 0.001f);
    Step(45);
    // The stop is reported on arrival, but the control's own end is reported only when the picture
    // has returned to the hero, between the 120th step and the 130th.
    EXPECT_EQ(story, "seen");
    Step(10);
    EXPECT_EQ(story, "seen.");
    EXPECT_NEAR(eye->Position().x, 10, 0.001f);
    EXPECT_FALSE(stop.o);
}

}
}
