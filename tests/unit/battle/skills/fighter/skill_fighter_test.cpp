/*
 * Drives a fighter and its entity environment through a small world and reads what they leave
 * behind: characters found, requests in a movement or camera queue, the time scale. The fixture
 * registers a camera entity, builds the environment over the same world, and lets Fighter add
 * entities. Its movement and input fields belong to the fighter made last, so a test that looks at
 * requests works with that one. The closing tests check slow motion, equipped skills and animation
 * times by themselves. Time scale and dungeon entries are global, so a change there has to be put
 * back.
 */
#include "engine/scene/physics.h"
#include "game/app/coroutiner.h"
#include "game/app/signals.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/camera/camera_controls.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/movement/character_controller.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/movement/requests.h"
#include "game/battle/skills/fighter/entity_environment.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/fighter/skill_timers.h"
#include "game/battle/world/entity_world.h"
#include "game/config/stat_block.h"
#include "game/ui_services/scene_loader.h"
#include "tests/unit/battle/skills/puppet_stage.h"

namespace battle {
namespace {

using enum FindingFilter;

struct SkillFighters : Stage {
    SkillFighters() {
        auto cameraEntity = world->CreateEntity();
        cameraComponent = cameraEntity->MakeComponent<CameraComponent>();
        cameraComponent->SetCamera(GameObject::New("Camera")->Add<Camera>());
        DungeonService::SetEntry(DungeonBlackBoardName::ENTITY_CAMERA, cameraEntity);
        environment = Make<EntityEnvironment>(world, nullptr, nullptr);
    }
    // Dungeon entries are static, so the camera entity would otherwise still be registered when
    // the next test runs.
    ~SkillFighters() override { DungeonService::Clear(); }

    // The character carries its entity's id, which is how Health finds the way back. Calling this
    // again replaces movement and input with those of the new fighter.
    Ref<DefaultSkillCharacter> Fighter(const char* group, Vector3 at) {
        auto entity = world->CreateEntity();
        entity->SetGroup(group);
        auto model = GameObject::New("Fighter");
        model->Add<BoxCollider>();
        model->Add<ColliderConfigData>();
        movement = Make<MovementComponent>(model->Add<MovementConfigData>(), 0, Direction::Right, true, true, 10);
        input = Make<CharacterInput>();
        auto mediator = Make<CharacterMediatorComponent>(at, model, Layer::NormalEntity);
        mediator->SetPosition(at);
        auto character =
            Make<DefaultSkillCharacter>(nullptr, DefaultSkillCharacter::Body{.movementComponent = movement,
                                                                             .characterMediatorComponent = mediator,
                                                                             .group = group,
                                                                             .id = entity->Id,
                                                                             .characterInput = input});
        entity->MakeComponent<HealthComponent>(true, Make<config::EntityAbilities>())->SetCurHealth(1);
        entity->MakeComponent<SkillComponent>(entity, character, nullptr, nullptr, nullptr);
        return character;
    }
    Ref<HealthComponent> Health(const Ref<Character>& of) {
        return world->GetEntity(of->Id())->GetComponent<HealthComponent>();
    }
    template <class Request>
    Ref<Request> LastRequest() {
        // Something must have been queued before, because back() has no answer for an empty queue.
        return Cast<Request>(movement->movingRequestQueue.back());
    }

    Ref<EntityWorld> world = Make<EntityWorld>();
    Ref<CameraComponent> cameraComponent;
    Ref<Environment> environment;
    Ref<MovementComponent> movement;  // of the last fighter
    Ref<CharacterInput> input;
};

TEST_F(SkillFighters, FindThoseWhoCanBeHitUpToTheEdge) {
    auto me = Fighter("heroes", {0, 0});
    auto friendly = Fighter("heroes", {1, 0});
    auto dead = Fighter("monsters", {2, 0});
    auto deep = Fighter("monsters", {2, 0, 5});
    Health(dead)->SetCurHealth(0);
    Health(Fighter("monsters", {1, 0}))->SetBeatable(false);

    // A distance equal to the radius still counts, so dead at exactly 2 is in. Depth counts too:
    // deep is about 5.4 away, the root of 4 + 25. The one who is not beatable stands at 1 and must
    // turn up in no result.
    EXPECT_EQ(environment->FindNearbyCharacters(me, {}, 2, {}), (Characters{me, friendly, dead}));
    EXPECT_EQ(environment->FindNearbyCharacters(me, {3, 0}, 1, {}), Characters{dead});
    // Radius 9 reaches deep. ExcludeAllies drops the searcher along with his friend, so ExcludeMe
    // is not needed.
    EXPECT_EQ(environment->FindNearbyCharacters(me, {}, 9, {ExcludeAllies, ExcludeDead}), Characters{deep});
    EXPECT_EQ(environment->FindNearbyCharacters(me, {}, 9, {ExcludeEnemies, ExcludeMe}), Characters{friendly});
    // The box spans x from 2 to 4 and y from 0 to 2. Both finds stand on its corner (2, 0), and
    // depth is ignored, unlike in the circles.
    EXPECT_EQ(environment->FindCharactersWithIn(me, {3, 1}, {2, 2}, {}), (Characters{dead, deep}));
}

TEST_F(SkillFighters, AskForDashesAndJumpsWithTheRightAccess) {
    auto fighter = Fighter("heroes", {});
    fighter->Dash({3, 1}, {.isInvokedFromEventFrame = true, .ignoreMinSpeedOnAir = true});
    EXPECT_EQ(LastRequest<DashRequest>()->accessLevel, AccessLevel::UserAccess);
    EXPECT_EQ(LastRequest<DashRequest>()->minSpeedOnAir, 0);
    // Without isInvokedFromEventFrame the other flag has no effect: the minimum speed stays 4, and
    // the request gets the higher access.
    fighter->Dash({3, 1}, {.ignoreMinSpeedOnAir = true});
    EXPECT_EQ(LastRequest<DashRequest>()->accessLevel, AccessLevel::HighAccess);
    EXPECT_EQ(LastRequest<DashRequest>()->minSpeedOnAir, 4);

    fighter->Jump({2, 0.3f, 5, 0.4f}, {});
    EXPECT_EQ(LastRequest<JumpRequest>()->jumpData.jumpDistance, 5);
    // A jump already asked for by the input shapes that of a signature skill: its distance of 0
    // replaces the authored 5.
    input->jumpRequest = Make<JumpRequest>(AccessLevel::UserAccess, JumpData{.jumpDistance = 0});
    fighter->Jump({2, 0.3f, 5, 0.4f}, {.isFromSignatureSkill = true});
    EXPECT_EQ(LastRequest<JumpRequest>()->jumpData.jumpDistance, 0);
    EXPECT_EQ(LastRequest<JumpRequest>()->accessLevel, AccessLevel::UserAccess);
    // A pending jump out of a dash is queued itself, instead of a request built from the skill's
    // numbers.
    input->jumpRequest->jumpFromDash = true;
    fighter->Jump({2, 0.3f, 5, 0.4f}, {.isFromSignatureSkill = true});
    EXPECT_EQ(LastRequest<JumpRequest>(), input->jumpRequest);
}

TEST_F(SkillFighters, GiveVerticalTrackingBackAfterTwoStops) {
    environment->StopCameraFromTrackingTargets();
    environment->StartCameraToTrackPosition({1, 2});
    Vector2& influence = cameraComponent->Controller()->targets.at(0).influence;
    influence.y = 0.6f;
    environment->StopCameraFromTrackingOnYAxis();
    // The second stop finds an influence of 0. If it saved that as well, the start below would
    // give back 0 instead of 0.6.
    environment->StopCameraFromTrackingOnYAxis();
    EXPECT_EQ(influence.y, 0);
    environment->StartCameraToTrackingOnYAxis();
    EXPECT_EQ(influence.y, 0.6f);
}

// The fighter stands at x 3 and faces right. The zoom's offset is turned behind him, 3 - 2 = 1 at
// height 1, while the move adds its 4 to give 7.
TEST_F(SkillFighters, TakeTheCameraForARide) {
    auto fighter = Fighter("heroes", {3, 0});
    auto zoom = Make<CameraZoomToTarget>();
    zoom->offset = {2, 1};  // behind one who faces right
    zoom->followTargetFacingDirection = true;
    auto move = Make<CameraCinematicMoveToRelativePosition>();
    move->relativePos = {4, 0};
    std::vector<Vector3> stops;
    for (auto& ride : {EventFrame::OfCameraFx(0, zoom), EventFrame::OfCameraFx(0, move)}) {
        environment->PlayCameraFx(fighter, ride);
        EXPECT_EQ(cameraComponent->queue.back()->accessLevel, CameraAccessLevel::Skill);
        auto stop = Scenes::Find("CameraTargetData");
        stops.push_back(stop->Position());
        // Renamed so that the search by name in the next round finds the new stop and not this
        // one.
        stop->name = "seen";
    }
    EXPECT_EQ(stops, (std::vector<Vector3>{{1, 1}, {7, 0}}));
}

TEST_F(SkillFighters, HoldThePictureForAMomentButNoPauseAndNoGreaterMoment) {
    BeginContext();
    app::SignalManager::Get<ui_services::ScaleGameTimeSignal>()->Add(&ui_services::GameTimeScale::Set);
    auto moment = Make<CameraSlowMotion>();
    moment->timeScale = 0.05f;
    moment->duration = 0.04f;
    // Returns the scale at once, before a frame has run. It looks up environment when called, so
    // replacing the field later changes who strikes.
    auto blow = [&] {
        environment->PlayCameraFx({}, EventFrame::OfCameraFx(0, moment));
        return Time::scale;
    };
    EXPECT_EQ(blow(), 0.05f);
    app::VORNCoroutiner::PauseAllCoroutine();
    // Longer than the 0.04 seconds of the moment, whose end must come although the coroutines are
    // paused.
    Run(0.1);
    EXPECT_EQ(Time::scale, 1);
    app::VORNCoroutiner::ResumeAllCoroutine();

    blow();
    // Setting the same scale again counts as a newer slow motion, so the end of the first blow
    // must not return the scale to 1 under it.
    ui_services::GameTimeScale::Set(0.05f);  // the last blow's, by the same hit
    Run(0.1);
    EXPECT_EQ(Time::scale, 0.05f);
    ui_services::GameTimeScale::Set(0.3f);
    EXPECT_EQ(blow(), 0.3f);
    Run(0.1);
    EXPECT_EQ(Time::scale, 0.3f);
    // Back to normal speed, or the slow motion still running would be enough to hold off the next
    // blow.
    ui_services::GameTimeScale::Set(1);

    environment = Make<EntityEnvironment>(world, nullptr, nullptr, true);
    EXPECT_EQ(blow(), 1) << "a companion's";
}

TEST(SlowMotions, KeepTheScaleFromBeforeThem) {
    using ui_services::GameTimeScale;
    Time::scale = 2;
    // Saves the 2 in force. The next call comes while time is already slowed and must not save 0.5
    // over it.
    GameTimeScale::Set(0.5f);
    GameTimeScale::Set(0.2f);
    EXPECT_EQ(GameTimeScale::WithoutSlowMotion(), 2);
    GameTimeScale::Set(1);
    EXPECT_EQ(GameTimeScale::WithoutSlowMotion(), 1);
}

TEST_F(SkillFighters, AreAddressedByOrder) {
    auto equipped = Make<EquippedSkills>();
    equipped->AddActive(EquippedSkill{"1_1_1001"});
    equipped->AddAncient(EquippedSkill{"0_0_7001"});
    EXPECT_EQ(equipped->FindByOrder(1)->skillId, "1_1_1001");
    // Active skills count from 1 and ancient ones from 100. The numbers beside the two filled
    // places give null.
    EXPECT_EQ(equipped->FindByOrder(100)->skillId, "0_0_7001");
    for (int order : {0, 2, 99, 101}) EXPECT_FALSE(equipped->FindByOrder(order)) << order;
    EXPECT_THROW(equipped->GetCombo(1), Error);
    EXPECT_THROW(equipped->GetJump(), Error);
    EXPECT_THROW(equipped->AddDash({}), Error);
}

TEST_F(SkillFighters, LoopWhenItsTimeIsReachedAndRecoverWhenItsTimeIsPassed) {
    puppets::Diary diary;
    // Both clip times are 1 and a step is 0.5. Step 2 reaches exactly 1, which is enough for Loop,
    // while End waits for step 3 at 1.5. The wait is due in that same step, after End because
    // clips is updated first.
    SkillAnimationController clips({1, 1, "Loop", "End"}, Make<puppets::Puppet>(nullptr, diary, 1, "", 0));
    VornWaitForSeconds wait(1.5f, [&] { diary.push_back("due"); });
    for (int step = 1; step <= 4; ++step) {
        diary.push_back(std::to_string(step));
        clips.Update(0.5f);
        wait.Update(0.5f);
    }
    EXPECT_EQ(diary, (puppets::Diary{"1", "2", "Loop", "3", "End", "due", "4"}));
}

}
}
