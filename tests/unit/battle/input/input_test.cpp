/*
 * Feeds button presses and stick moves to the input system and checks which requests come out on
 * the hero. CallBack hands over an action with an entity id and its effect is read after a Step,
 * so Send and Steer do both, and a test that needs the gap between them calls CallBack itself. Two
 * tests stand apart: one calls a prioritised input directly, the other drives the on-screen stick
 * by pointer and keys.
 */
#include "game/battle/input/input_log.h"
#include "game/battle/input/input_system.h"
#include "game/battle/input/joy_stick.h"
#include "game/battle/movement/requests.h"
#include "tests/unit/battle/movement/yard.h"

namespace battle {
namespace {

using enum ActionType;

// Member initialisers run before the constructor body, so UniversalInputSystem is added ahead of
// CharacterInputSystem.
struct Commanding : Yard {
    Commanding() { AddSystem<CharacterInputSystem>(12); }
    void Send(ActionType action, int buffer = 0) {
        system->CallBack(action, Make<EmptyParameter>(hero.entity->Id, buffer));
        Step();
    }
    void Steer(float x) {
        system->CallBack(JOYSTICK_MOVE, Make<JoyStickMoveParameter>(hero.entity->Id, Vector2{x, 0.25f}));
        Step();
    }
    void Stun() { hero.entity->GetComponent<CharacterStatusComponent>()->ChangeStatus(Make<StunStatus>()); }
    Ref<UniversalInputSystem> system = AddSystem<UniversalInputSystem>(11);
    Body hero = NewBody();
};

TEST_F(Commanding, RunsAndJumpsMindTheDash) {
    Send(JUMP);
    EXPECT_EQ(hero.input->jumpRequest->jumpData.jumpDistance, 0);

    // With both dash flags set, steering right gives no run, while steering left gives a run and a
    // turn, and a jump is marked as coming from the dash.
    hero.movement->isDash = hero.movement->canDashJump = true;
    Steer(1);
    EXPECT_FALSE(hero.input->IsInputRun());
    Steer(-1);
    EXPECT_TRUE(hero.input->IsInputRun() && hero.input->IsChangeDirection());
    Send(JUMP);
    EXPECT_TRUE(hero.input->jumpRequest->jumpFromDash);

    hero.movement->isDash = false;
    hero.movement->isDashJump = true;
    Steer(0);
    auto run = Cast<RunRequest>(hero.input->runRequest);
    EXPECT_EQ(run->dir, Direction::Right);
    EXPECT_NEAR(run->runData.runSpeed, 6 / 0.69f, 0.001f);
}

TEST_F(Commanding, ADashWaitsForAChargeAndIsDroppedWhenNobodyTakesIt) {
    BattleUtils::frame = 3;  // the battle before ran on while this one was loaded
    // Send spends one step, then wait more pass without a charge. With a buffer of 9 and a wait of
    // 8, the charge is there on the 9th step after the press step and the dash is taken; a wait of
    // 9 makes it the 10th, which is too late. With a buffer of 0 the dash is already gone on the
    // next step.
    for (auto [buffer, wait, latched] : {std::tuple{9, 8, true}, {9, 9, false}, {0, 0, false}}) {
        hero.movement->dashRemaining = 0;
        Send(DASH, buffer);
        Step(wait);
        hero.movement->dashRemaining = 1;
        Step(2);
        EXPECT_EQ(hero.input->IsInputDash(), latched) << buffer << " " << wait;
        Step();
        EXPECT_FALSE(hero.input->IsInputDash());
    }
}

TEST_F(Commanding, OneSkillIsInFlightAndTheLowestHeldOrderWins) {
    for (auto* id : {"first", "4_1_1007"}) hero.skills->equippedSkills->AddActive(EquippedSkill{id});
    for (auto* id : {"old", "older"}) hero.skills->equippedSkills->AddAncient(EquippedSkill{id});
    Send(CAST_SKILL7);
    EXPECT_THROW(hero.input->SkillId(), Error);
    Send(CAST_SKILL_ANCIENT_2);
    Send(CAST_SKILL1);
    EXPECT_EQ(hero.input->SkillId(), "older");
    // Consuming clears the request although both buttons are still held, and the next press can
    // then start a new one.
    hero.input->OnSkillCastingRequestConsumed();
    EXPECT_FALSE(hero.input->IsInputSkill());
    Send(CAST_SKILL1);
    EXPECT_EQ(hero.input->SkillId(), "first");
    Send(CAST_SKILL1_RELEASE);
    Send(CAST_SKILL_ANCIENT_2_RELEASE);
    EXPECT_FALSE(hero.input->IsHoldingAttack());

    // The first skill pressed during a stun leaves no request that blocks the second, whose id
    // goes through.
    Stun();
    Send(CAST_SKILL1);
    Send(CAST_SKILL2);
    EXPECT_EQ(hero.input->SkillId(), "4_1_1007");
}

TEST_F(Commanding, APetsHigherSkillTakesThePlaceOfALesser) {
    auto input = Make<PrioritizedCharacterInput>();
    input->AddPriority("low", 1);
    input->AddPriority("high", 2);
    EXPECT_TRUE(input->CastSkill(1, "low"));
    EXPECT_TRUE(input->CastSkill(2, "high"));
    // While high (2) is pending, low (1) and plain, which was given no priority, are refused.
    // Letting go of the button does not withdraw high; consuming it frees the place.
    EXPECT_FALSE(input->CastSkill(1, "low"));
    EXPECT_FALSE(input->CastSkill(3, "plain"));
    input->ReleaseCastSkill(2);
    EXPECT_EQ(input->SkillId(), "high");
    input->OnSkillCastingRequestConsumed();
    EXPECT_TRUE(input->CastSkill(3, "plain"));

    EXPECT_TRUE(input->CastSkill(2, "high"));
    input->ReleaseAllInput();
    EXPECT_TRUE(input->CastSkill(1, "low"));
}

TEST_F(Commanding, RequestsWaitWhileTheSystemRestsAndStrangersAreDropped) {
    system->enableUpdate = false;
    for (int id : {-1, 5, 1 << 30}) system->CallBack(ATTACK, Make<EmptyParameter>(id));
    Send(ATTACK);
    EXPECT_FALSE(hero.input->IsInputAttack());
    system->enableUpdate = true;
    Step();
    EXPECT_TRUE(hero.input->IsInputAttack());
    // Two steps have run, but the one taken at rest did not advance the frame.
    EXPECT_EQ(BattleUtils::frame, 1);

    system->CallBack(ATTACK, Make<EmptyParameter>(hero.entity->Id));
    system->enable = false;
    hero.input->ReleaseAllInput();
    Step();
    EXPECT_FALSE(hero.input->IsInputAttack()) << "pressed just before all were told to stand still";
}

TEST_F(Commanding, ALogIsReplayedAtItsFramesAndBadRecordsAreSkipped) {
    auto log = hero.entity->MakeComponent<InputLogDataComponent>();
    log->enable = true;
    Steer(-1);
    Send(ATTACK);
    auto stored = json::To<InputLog>(json::From(log->GetInputLog()));
    EXPECT_EQ(json::From(stored["frame_2"]), R"([{"frame":2,"ActionType":7,"parameter":"{\"entityId\":0}"}])");

    hero.input->ReleaseAllInput();
    // Records are played at the frame of their key, not of their own frame field: the last two
    // were taken at frames 1 and 2 yet act at 4. The first three fail on broken JSON, no stick
    // position and an unknown action, which makes the three errors counted below.
    log->SetInput({{"frame_4",
                    {{4, ATTACK, "{"},
                     {4, JOYSTICK_MOVE, R"({"entityId":0})"},
                     {4, ActionType(99), R"({"entityId":0})"},
                     stored["frame_1"][0],
                     stored["frame_2"][0]}}});
    DungeonService::Signals()->Get<OnDungeonStartSignal>()->Dispatch();
    ErrorLines errors;
    Step();
    EXPECT_FALSE(hero.input->IsInputAttack());
    Step();
    EXPECT_TRUE(hero.input->IsInputAttack() && hero.input->IsChangeDirection());
    EXPECT_EQ(errors.all.size(), 3u);
    EXPECT_EQ(log->GetInputLog().size(), 1u);
}

TEST_F(Commanding, TheStickTellsOfFingersAndKeysButNotOfTheMiddle) {
    auto pad = Box(panel, {}, 300, 300)->gameObject;
    auto stick = pad->Add<JoyStick>();
    stick->base = GameObject::New("Base", pad);
    stick->knob = GameObject::New("Knob", pad);
    stick->keys = true;
    std::vector<Vector2> told;
    stick->onDragDelegate.Add([&](Vector2 position) {
        if (told.empty() || told.back() != position) told.push_back(position);
    });
    Press({0, 0});
    EXPECT_TRUE(stick->Pressed() && told.empty());
    Drag({50, 0});
    Release();
    Input::KeyDown("Left");
    Frame();
    Input::KeyUp("Left");
    Run(2);
    ASSERT_EQ(told.size(), 2u);
    // A drag of 50 comes out as 0.5 and a held Left key as -1; letting go of either is not
    // reported, though Value returns to zero.
    EXPECT_EQ(told[0], (Vector2{0.5f, 0}));
    EXPECT_EQ(told[1], (Vector2{-1, 0}));
    EXPECT_EQ(stick->Value(), Vector2());

    int ends = 0;
    stick->onFinish.Add([&] { ++ends; });
    Input::KeyDown("Right");
    Frame();
    Press({0, 0});
    EXPECT_EQ(ends, 1) << "a thumb that takes over in the middle stops what the key began";
    Input::KeyUp("Right");
    Release();
}

}
}
