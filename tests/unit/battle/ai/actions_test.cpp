/*
 * Drives the minds of monsters and heroes step by step and checks what they do. A test places the
 * figures, hands the mind its actions with Give or GiveShipped, advances it with Tick and then
 * looks at place, state or casts. The first tests use single actions with settings made for one
 * rule, and the later ones run the shipped temperaments. Marker takes the part of a shot that the
 * test moves by hand.
 */
#include "game/battle/ai/actions/flight_path.h"
#include "engine/render/model.h"
#include "engine/scene/physics.h"
#include "game/battle/ai/ai_log.h"
#include "game/battle/skills/core/projectile.h"
#include "game/battle/skills/core/skill.h"
#include "tests/unit/battle/ai/minds.h"
#include <set>

namespace battle {
namespace {

using enum ActionName;

TEST_F(Minds, MovesEndWhenTheirTargetIsGone) {
    MonsterAndFoe();
    for (ActionName kind : {FORWARD, MOVE_BACKWARD, MOVE_BACKWARD2, RUN_AROUND, BEE_FORWARD, BEE_BACKWARD}) {
        auto action = Eager(kind, 1, kind == MOVE_BACKWARD ? R"({"range": [50, 50]})" : "{}");
        // A condition that does not come true here, so only the loss of the target can end the
        // move.
        action->AddExitCondition(Condition(ConditionType::TARGET_ON_AIR));
        senses->viewRange = 100;
        Give({action});
        Tick(6);
        EXPECT_FALSE(mind->currentAction->HasExited()) << ToText(kind);
        EXPECT_TRUE(std::isfinite(Place().y)) << ToText(kind);  // without an interval
        // Sight goes as well as the target, or the mind could pick the same foe again in the next
        // step.
        senses->viewRange = 0;
        mind->currentTarget = nullptr;
        Tick();
        EXPECT_TRUE(mind->currentAction->HasExited()) << ToText(kind);
    }
}

TEST_F(Minds, AFlierTakesOnlyASoundFlightThatSuitsItsHeight) {
    MonsterAndFoe();
    TakeWing(3);
    auto action = Eager(FLIER_BACKWARD, 1, R"({"originalLocalCooldown": 9})");
    // None of these can be flown: the first has two control points instead of four, the second has
    // no speed, and the third leads downwards.
    action->movement = {{.controlPoint = {{0, 0}, {1, 1}}},
                        {.overrideSpeed = true, .speed = 0},
                        {.controlPoint = {{0, 0}, {1, 0}, {0, 0}, {1, -1}}}};
    Give({action});
    Tick(5);
    // Without a usable flight the action must not even begin.
    EXPECT_TRUE(begun.empty());
    // This one is complete and leads upwards, so it is the one chosen. It carries the flier 2
    // aside and from height 3 to 4.
    action->movement.push_back(
        {.distanceX = {2, 2}, .overrideSpeed = true, .controlPoint = {{0, 0}, {1, 0}, {0, 1}, {1, 1}}});
    Tick(100);
    EXPECT_NEAR(Place().x, 12, 0.01);
    EXPECT_NEAR(Place().y, 4, 0.01);
}

TEST(FlightPath, IsFlownByItsLength) {
    // Four points make a curve, so this is one from 0 to 1 followed by one from 1 to 4, with a
    // total length of 4.
    FlightPath path({{0, 0}, {0, 0}, {0, 0}, {1, 0}, {1, 0}, {4, 0}, {1, 0}, {4, 0}}, 2);
    EXPECT_FALSE(path.Advance(0.5f));
    // After a quarter of the time only an eighth of the length is flown, and after half the time
    // exactly half, x = 2. The pace starts gently and follows the length of the whole path, not
    // the share of each curve.
    EXPECT_NEAR(path.Position().x, 0.5, 0.01);
    EXPECT_FALSE(path.Advance(0.5f));
    EXPECT_NEAR(path.Position().x, 2, 0.01);
    // The step goes slightly beyond the end, and the position must still stop on the last point.
    EXPECT_TRUE(path.Advance(1.01f));
    EXPECT_EQ(path.Position().x, 4);
}

TEST_F(Minds, AHeroCastsOnlyWhatHeCarriesAndSpacesHisCasts) {
    // The hero does not carry 1005, so the first action is passed over and must not block the
    // others.
    HeroAndFoe({5, 0});
    Give({Eager(MCCASTSKILL_1, 1, R"({"skillId": 1005})"),
          Eager(MCCASTSKILL_2, 2, R"({"skillId": 1002, "cooldownAllSkill": 3})"),
          Eager(MCCASTSKILL_3, 3, R"({"skillId": 1001})")});
    // The 3 seconds of cooldownAllSkill hold back 1001 as well, although it has a cooldown of its
    // own. It follows within the next 40 steps.
    Tick(140);
    EXPECT_EQ(casts, std::vector<std::string>({"1_1_1002"}));
    Tick(40);
    EXPECT_EQ(casts, std::vector<std::string>({"1_1_1002", "1_1_1001"}));
}

TEST_F(Minds, AHeroDodgesOnlyASkillThatCoversHim) {
    HeroAndFoe({-4.1f, 0});
    // Equal ends of the duration range leave nothing to chance.
    auto evade = Action(EVADE_SKILL, 1, R"({"disableApproachTarget": true, "originalDuration": [0.2, 0.2]})");
    evade->AddTrigger(Trigger(ActionTriggerType::IN_TARGET_SKILL_RANGE, R"({"pointDeduct": 100})"));
    Give({evade});
    Put(fighter, {0, 0});
    FoeCasts("1_1_1001");
    // At 4.1 the foe stands just outside the reach of this skill, and at 3.9 just inside, so only
    // the second cast is a reason to dodge.
    Tick(10);
    EXPECT_TRUE(begun.empty());
    Put(foe, {-3.9f, 0});
    FoeCasts("1_1_1001");
    Tick(8);
    EXPECT_EQ(State(), "Dash");
    // The foe is on the left, so the dash leads away from him to the right.
    EXPECT_GT(Place().x, 0);
}

// Stays where it is put.
struct Marker : Projectile {
    explicit Marker(Vector3 at) : Projectile({}, {}, {}, {}, 0, 0), at(at) {}
    Vector3 Position() const override { return at; }
    void SetPosition(Vector3 to) override { at = to; }
    // A shot never ends by itself here. It goes only when its skill removes it or the skill is
    // gone.
    bool IsFinish() const override { return false; }
    Ref<Collider> GetCollider() const override { return {}; }
    Vector3 Velocity() const override { return {}; }
    void SetVelocity(Vector3) override {}
    Quaternion Rotation() const override { return {}; }
    Ref<Trajectory> GetTrajectory() const override { return {}; }
    void SetTrajectory(const Ref<Trajectory>&) override {}
    void UpdateTrajectory(float) override {}
    Characters PickInterestedOnesFrom(const Characters&) override { return {}; }
    void OnDestroy() override {}
    Vector3 at;
};

TEST_F(Minds, AShotIsFearedAlongItsPathUntilItOrItsSkillIsGone) {
    HeroAndFoe({9, 0});
    auto wary = Action(IMMUNITY, 1);
    wary->AddTrigger(Trigger(ActionTriggerType::IN_TARGET_SKILL_PROJECTILE_RANGE,
                             R"({"pointDeduct": 1, "hitBoxSize": {"x": 1, "y": 8}})"));
    Give({wary});
    auto skill = Character()->CastSkill("1_1_1001");
    auto launch = [&](Vector3 from) {
        auto shot = Make<Marker>(from);
        skill->AnnounceProjectile(shot);
        // Moved after it was announced, so that the trigger can read a direction from the two
        // places.
        shot->at.x -= 1;
        return shot;
    };
    // Each call advances the mind by one step, so the checks below form a timeline and cannot be
    // reordered.
    auto lossOfAStep = [&] {
        float before = Point(1);
        Tick();
        return before - Point(1);
    };
    auto first = launch({4, 0.3f});
    launch({3, 0.3f});
    // Flies at a height of 6, above the hit box, and must not count.
    launch({3, 6});
    // In its first step the trigger takes no points yet. From the second on, each of the two low
    // shots costs one.
    EXPECT_EQ(lossOfAStep(), 0);
    EXPECT_EQ(lossOfAStep(), 2);
    skill->RemoveProjectile(first);
    // A removed shot still counts for one more step, and only then does the loss fall to 1.
    EXPECT_EQ(lossOfAStep(), 2);
    EXPECT_EQ(lossOfAStep(), 1);
    // Long enough for the skill to end, after which its remaining shots no longer matter.
    Tick(50);
    EXPECT_EQ(lossOfAStep(), 0);
}

// Without the shots he would dash away from his foe, to the left.
TEST_F(Minds, AHeroDashesToTheSideOnWhichFewerShotsComeDown) {
    HeroAndFoe({9, 0});
    auto dodge = Action(DASH_LEFT_TARGET, 1, R"({"originalDuration": [0.2, 0.2]})");
    dodge->AddTrigger(Trigger(ActionTriggerType::IN_TARGET_SKILL_PROJECTILE_RANGE,
                              R"({"pointDeduct": 100, "hitBoxSize": {"x": 6, "y": 8}})"));
    Give({dodge});
    auto skill = Character()->CastSkill("1_1_1001");
    // Two shots come down on the left and one on the right. They fall straight, so each lands at
    // the x where it started.
    for (float x : {-2.0f, -1.5f, 1.5f}) {
        auto shot = Make<Marker>(Vector3(x, 4));
        skill->AnnounceProjectile(shot);
        shot->at.y -= 1;
    }
    Tick(10);
    EXPECT_EQ(State(), "Dash");
    EXPECT_GT(Place().x, 0);
}

TEST_F(Minds, AWarningAndARimLightLastAsLongAsTheirAction) {
    MonsterAndFoe();
    // The warning is loaded by its path, so a template must exist under that name.
    Assets::Put("Test/Warning", ".template.json", R"({"name": "Warning"})");
    // The cooldown keeps the action from starting again while the test watches its end.
    auto action = Eager(IMMUNITY, 1, R"({"originalLocalCooldown": 9})");
    action->warningEffect = {.delaySpawn = 0.2f, .effectPath = "Test/Warning"};
    action->materialColorEffect = {.to = {1, 0, 0, 1}, .useEffect = true};
    action->materialFloatEffect = {.to = 2, .duration = 1, .useEffect = true};
    auto skin = AIBody(fighter).Mediator().GetGameObject()->GetBelow<Surface>();
    // Known values to return to: scale 1 and blue. The effects go towards 2 and red.
    skin->OwnMaterial()->SetFloat("_rimlightscale", 1);
    skin->OwnMaterial()->SetColor("_rimlightcolor", {0, 0, 1, 1});
    std::size_t objects = Scenes::Roots().size();
    Give({action});

    Tick(5);
    // The delay of 0.2 is not over yet, so no warning object may exist.
    EXPECT_EQ(Scenes::Roots().size(), objects);
    Tick(22);
    ASSERT_EQ(Scenes::Roots().size(), objects + 1);
    // About half of the duration has passed, and the scale is halfway from 1 to 2. The colour has
    // no duration and is red at once.
    EXPECT_NEAR(skin->SharedMaterial()->GetFloat("_rimlightscale"), 1.5, 0.1);
    EXPECT_EQ(skin->SharedMaterial()->GetColor("_rimlightcolor").r, 1);
    Tick(40);
    EXPECT_EQ(Scenes::Roots().size(), objects);
    // The end of the action must restore the old values exactly and remove the warning.
    EXPECT_EQ(skin->SharedMaterial()->GetFloat("_rimlightscale"), 1);
    EXPECT_EQ(skin->SharedMaterial()->GetColor("_rimlightcolor").r, 0);
}

TEST_F(Minds, TheTraceTellsOfEachChangeWhileItIsOn) {
    MonsterAndFoe();
    Give({Eager(ROTATE, 7, R"({"originalLocalCooldown": 1.5})")});
    std::vector<std::string> lines;
    Callback<LogLine> listen = [&](const LogLine& line) {
        // Keeps what follows the first closing bracket, because the part in front varies between
        // runs.
        if (line.message.starts_with("( ")) lines.push_back(line.message.substr(line.message.find(')') + 1));
    };
    LogStream::Lines().Add(listen);
    GameAILogTools& tools = GameAILog::Tools();
    tools.enable = tools.AI_enableLog = tools.AI_logChangeState = true;
    Tick(3);
    // This one switch must silence the trace. The action can begin again in the 100 steps that
    // follow, yet no line may be added to the seven.
    tools.enable = false;
    Tick(100);
    tools.AI_enableLog = tools.AI_logChangeState = false;
    // The listener writes to a local vector and must not outlive it. The switches above are shared
    // too and would affect later tests.
    LogStream::Lines().Remove(listen);

    ASSERT_EQ(lines.size(), 7u);
    EXPECT_EQ(lines[0], "---------AWAKE action ( test ) (7)VORN.BattleSystem.AI.RotateAction to Awake----------");
    EXPECT_EQ(lines[5], "-------SET RECOVERY TIME: ( test ) VORN.BattleSystem.AI.RotateAction 1.5--------");
}

TEST_F(Minds, AWalkAlongTheFloorEndsOnlyAtAWall) {
    MonsterAndFoe();
    // Begins near the wall, so that the walk ends within the steps given, and the long cooldown
    // prevents a second one.
    Put(fighter, {95, 0});
    auto roll = Eager(MOVE, 1, R"({"originalLocalCooldown": 9})");
    roll->AddExitCondition(Condition(ConditionType::NEAR_EDGE, R"({"threshold": 2})"));
    Give({roll});
    Tick(150);
    EXPECT_NEAR(Place().x, 98.2, 0.3);
}

TEST_F(Minds, WhoSeesNobodyTurnsBackAtAClosedGate) {
    HeroAndFoe({90, 0});
    // The foe at 90 is far out of sight, so the hero only seeks.
    senses->viewRange = 1;
    auto gate = GameObject::New("Gate");
    gate->SetLayer(Layer::Gate);
    // The gate spans x from 4.5 to 5.5 and reaches from the floor up to 4.
    gate->SetPosition({5, 2});
    gate->Add<BoxCollider>()->SetSize({1, 4, 1});
    Give({Eager(SEEK, 1)});
    float farthest = 0;
    for (int step = 0; step < 150; ++step) {
        Tick();
        farthest = std::max(farthest, Place().x);
    }
    // He must first have walked towards the gate and later be well on the other side of his start,
    // which rules out standing still.
    EXPECT_GT(farthest, 2);
    EXPECT_LT(Place().x, -2);
}

// ---- The shipped temperaments

TEST_F(Minds, EveryShippedMonsterMindComesToACastInSightAndFacingItsFoe) {
    MonsterAndFoe();
    for (const auto& shipped : AIEditorTools::Get()->AdvanceConfigs) {
        std::string key = shipped->mobType;
        // Monster keys begin with a small letter, which leaves out the heroes' temperaments such
        // as MAIN_CHARACTER_1. The test for an empty key has to come first.
        if (key.empty() || !std::islower(key[0])) continue;
        // A mind that has FLY_IDLE among its actions is treated as a flier and lifted off the
        // floor below.
        bool flies =
            std::ranges::count(AITools::GetActionConfigs(key), FLY_IDLE, [](auto& a) { return a->actionName; });
        for (float side : {-1.0f, 1.0f}) {
            Monster();
            if (flies) TakeWing(4);
            // The foe stands once on each side, at -1 and 21, or at 5 and 15 for a turret, so a
            // mind that can strike only one way is found out.
            Put(foe, {10 + side * (key.starts_with("turret") ? 5 : 11), 0});
            GiveShipped(key.c_str());
            const float sight = key.find("boss") == key.npos ? 5.85f : 8.5f;  // a narrow picture shows 5.8 to each side
            bool strikes = false;
            mind->On_ExecuteAction.Add([&](const Ref<AbsAction>& action) {
                if (!ToText(action->GetConfigName()).starts_with("CASTSKILL")) return;
                bool isInHim = action->body.IsWithinX(foe, 0.5f);  // then it strikes him either way
                strikes |= action->body.IsWithinX(foe, sight) && (isInHim || action->body.HasInFront(foe));
            });
            // Ends at the first proper strike. The 750 steps are the limit for a mind that never
            // comes to one.
            for (int step = 0; step < 750 && !strikes; ++step) Tick();
            EXPECT_TRUE(strikes) << key << " stays at " << Place().x << ", " << Place().y;
            Dismiss();
        }
    }
}

TEST_F(Minds, NoUnhurtBossStrikesWhoIsTooFarOffToBeInOnePictureWithIt) {
    constexpr float apart = 8;
    MonsterAndFoe();
    for (const auto& shipped : AIEditorTools::Get()->AdvanceConfigs) {
        const std::string key = shipped->mobType;
        if (!key.starts_with("boss_") && !key.starts_with("empress_")) continue;
        Monster();
        GiveShipped(key.c_str());
        mind->On_ExecuteAction.Add([&](const Ref<AbsAction>& action) {
            // Only actions that are bound to a range count as strikes, so walking and idling are
            // allowed.
            if (action->config->hasTargetInRangeX > 0) ADD_FAILURE() << key << " casts from afar";
        });
        for (int step = 0; step < 600; ++step) {
            // The foe is moved along in each step, so the boss cannot close the distance by
            // walking.
            Put(foe, {Place().x + apart, 0});
            Tick();
        }
        Dismiss();
    }
}

TEST_F(Minds, ABossPassesThroughItsPhases) {
    MonsterAndFoe();
    GiveShipped("boss_1100");
    // The mind gets some steps unhurt first, and ten more after each wound to notice it and set
    // the flag.
    Tick(40);
    Wound(0.45f);
    Tick(10);
    EXPECT_TRUE(mind->HasFlag(AIFlag::RAGE));
    Wound(0.35f);
    Tick(10);
    EXPECT_TRUE(mind->HasFlag(AIFlag::BESERK));
}

struct AutoPlay : Minds, testing::WithParamInterface<const char*> {};
// Runs the test below once for each of these two temperaments.
INSTANTIATE_TEST_SUITE_P(Minds, AutoPlay, testing::Values("MAIN_CHARACTER_1", "MAIN_CHARACTER_ARENA_CHAMPION_1"));

TEST_P(AutoPlay, ClosesInAndUsesAllHeHas) {
    HeroAndFoe({15, 0});
    GiveShipped(GetParam());
    std::set<std::string> states;
    // The state is noted after each step, because a dash or a jump may be over long before the
    // test looks.
    auto play = [&](int steps) {
        for (; steps > 0; --steps) {
            Tick();
            states.insert(State());
        }
    };
    play(600);
    // The foe began at 15, so the hero must have walked up to him.
    EXPECT_TRUE(AIBody(fighter).IsWithinX(foe, 4)) << Place().x;
    for (const char* id : {"1_1_1001", "1_1_1002"}) EXPECT_GT(std::ranges::count(casts, id), 0) << id;
    // Out of reach from the floor now, which gives the hero a reason to jump.
    Put(foe, {Place().x + 1, 3.5f});
    play(150);
    // States from both rounds count, so the dash and the combo may have come before the foe was
    // lifted.
    for (const char* state : {"Dash", "ComboAttack2", "JumpAttack1"}) EXPECT_TRUE(states.contains(state)) << state;
}

}
}
