/*
 * Checks how a monster's mind picks, starts and drops its actions, and what conditions, triggers
 * and buffs do on the way. A test sets out a fighter and a foe, hands action configs to Give,
 * moves time on with Tick, then reads begun, the points or the fighter's values. Readiness hangs
 * on the points: they start at 100, triggers take some off, and at 0 an action may begin if its
 * conditions, level and cooldowns allow it. Packs does the same with three monsters at once to see
 * how they take turns.
 */
#include "game/battle/ai/conditions/condition.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/modifiers/stat_modifiers.h"
#include "game/battle/skills/modifiers/status_icons.h"
#include "tests/unit/battle/ai/minds.h"

namespace battle {
namespace {

using enum ActionName;
using Ids = std::vector<int>;
using Type = ActionTriggerType;
using Gate = ConditionType;

TEST_F(Minds, EveryKindHasItsClassAndAnotherIsLeftOut) {
    HeroAndFoe({5, 0});
    ActionConfigs all;
    for (ActionName kind : EnumMembers<ActionName>()) all.push_back(Action(kind, int(kind)));
    // The first action carries a condition and a trigger of every type. Ids are enum values here,
    // and this one is found again below as action 1.
    for (Gate type : EnumMembers<Gate>()) all[0]->AddAwakeCondition(Condition(type));
    for (Type type : EnumMembers<Type>()) all[0]->AddTrigger(Trigger(type));
    Give(all);
    EXPECT_EQ(mind->GetActions().size(), 58u);
    // It was given like the others, but no action comes of it and nothing is logged: the one error
    // below is about a condition.
    EXPECT_FALSE(mind->GetAction(int(FOLLOW_TARGET)));
    EXPECT_EQ(mind->GetAction(1)->GetAwakeConditions().size(), 42u);
    EXPECT_EQ(mind->GetAction(1)->GetListTriggers().size(), 28u);
    EXPECT_EQ(mind->GetAction(45)->ToString(), "VORN.BattleSystem.AI.DouleJumpAction");
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_TRUE(errors[0].starts_with("generate awakeCondition error: "));
    errors.clear();
}

TEST_F(Minds, ThePhaseComesBeforeAllAndCooldownsSpaceTheActions) {
    MonsterAndFoe();
    // The scores run from -1 to -4, yet 2 goes first on account of its flagEnable 0, and 4, with
    // flagEnable 1, does not start at all. The local cooldown of 9 lets the others begin only once
    // in these 104 ticks, so begun shows the plain order of choice.
    Give({Eager(TURN, 1, R"({"originalLocalCooldown": 9})"),
          Eager(TURN, 2, R"({"flagEnable": 0, "originalLocalCooldown": 9, "globalCooldown": 1})"),
          Eager(TURN, 3, R"({"actionLevel": 2, "originalLocalCooldown": 9})"), Eager(TURN, 4, R"({"flagEnable": 1})")});
    Tick(2);
    EXPECT_EQ(begun, Ids({2}));
    Tick(2);  // the one that ignores the global cooldown, and overwrites it with its own
    EXPECT_EQ(begun, Ids({2, 3}));
    // Action 1 has the best score but had to sit out the global cooldown, which 3 passed by.
    Tick(100);
    EXPECT_EQ(begun, Ids({2, 3, 1}));
}

TEST_F(Minds, LevelsSayWhoCutsIn) {
    struct Case {
        AIExecuteLevel running, next;
        bool cuts;
    };
    using enum AIExecuteLevel;
    MonsterAndFoe();
    // An equal level does not cut in, not even SUPER on SUPER. BYPASS_GLOBAL_COOLDOWN may start
    // early but does not break off a DEFAULT action.
    for (Case c : {Case{SUB_ACTION, SUB_ACTION, false},
                   {SUB_ACTION, DEFAULT, true},
                   {DEFAULT, BYPASS_GLOBAL_COOLDOWN, false},
                   {DEFAULT, SUPER, true},
                   {SUPER, SUPER, false}}) {
        // Action 1 is running first because it is eager. Action 0 has no trigger, so it stays at
        // its 100 points until the test lowers them.
        ActionConfigs actions{Eager(IMMUNITY, 1), Action(TURN, 0)};
        actions[0]->actionLevel = c.running;
        actions[1]->actionLevel = c.next;
        Give(actions);
        Tick(3);
        // Zero points make action 0 ready, which leaves the decision to the levels.
        Point(0) = 0;
        Tick();
        EXPECT_EQ(mind->currentAction->id, c.cuts ? 0 : 1) << int(c.running) << int(c.next);
    }
}

TEST_F(Minds, AnInterruptedActionHasNoFollowUp) {
    MonsterAndFoe();
    auto next = Action(TURN, 2);
    // It takes off all 100 points at once, so action 2 is ready as soon as action 1 counts as
    // finished.
    next->AddTrigger(Trigger(Type::AFTER_ACTION, R"({"actionId": 1, "pointDeduct": 100})"));
    Give({Eager(IMMUNITY, 1, R"({"originalLocalCooldown": 1})"), next});
    Tick(5);
    Stun(0.2f);
    Tick(30);
    EXPECT_EQ(begun, Ids({1}));
    // This is long enough for action 1 to cool down, start anew and run to its end undisturbed;
    // only then does 2 follow.
    Tick(85);
    EXPECT_EQ(begun, Ids({1, 1, 2}));
}

TEST_F(Minds, TargetsGoByScoreThenDistanceWithinTheirRanges) {
    MonsterAndFoe();
    // Seen from the monster at 10, near is 2 away, the foe at 0 is 10 away and far is 20 away.
    auto near = Dummy({.group = "a", .position = {8, 0}}), far = Dummy({.group = "a", .position = {30, 0}});
    Give({});
    auto list = [&](TargetScores group, TargetScores tag) {
        std::vector<Ref<Entity>> all;
        for (auto entity : mind->GetTargetList(group, tag)) all.push_back(entity);
        return all;
    };
    using enum EntityGroupType;
    using enum EntityTagType;
    // All three score alike in the arena, so distance alone sorts them.
    EXPECT_EQ(list({{ARENA, NULL_TAG, 1}}, {{.value = 9}}), std::vector({near, foe, far}));
    // The score for PLAYER puts the foe before the nearer dummy, and the range of 15 drops the one
    // at 20.
    EXPECT_EQ(list({{ARENA, PLAYER, 1, 15}}, {}), std::vector({foe, near}));
    EXPECT_TRUE(list({{TEAM}}, {}).empty());
    // The foe at 10 is now out of sight. The dummy 2 away does not take his place as the default
    // target.
    senses->viewRange = 5;
    EXPECT_FALSE(mind->GetDefaultTarget(true));
}

TEST_F(Minds, RequiredConditionsComeFirstAndDecideWhatIsDrawn) {
    MonsterAndFoe();
    auto action = Action(TURN, 1);
    // The three optional conditions stand first in the list on purpose: the required TARGET_ON_AIR
    // must still be asked before them.
    action->awakeConditions = {Condition(Gate::RATE, R"({"require": false, "rate": -1, "resetPoint": true})"),
                               Condition(Gate::RATE, R"({"require": false})"),
                               Condition(Gate::RATE, R"({"require": false})"), Condition(Gate::TARGET_ON_AIR)};
    Give({action});
    // Lowered so that the 100 at the end can only come from resetPoint, not from the starting
    // value.
    Point(1) = 0;
    // With the foe on the ground the required condition fails, and no random number may be drawn
    // for the rest.
    int draws = BattleUtils::count;
    EXPECT_FALSE(mind->GetAction(1)->AwakeCondition());
    EXPECT_EQ(BattleUtils::count, draws);
    Put(foe, {0, 3});
    EXPECT_TRUE(mind->GetAction(1)->AwakeCondition());
    // All three optional ones draw, although one that holds would be enough. The reset of the
    // point does not turn the answer into a no.
    EXPECT_EQ(BattleUtils::count, draws + 3);
    EXPECT_EQ(Point(1), 100);
}

TEST_F(Minds, InstantConditions) {
    struct Case {
        Gate type;
        const char* fields;
        bool with, without;  // a target, who is 10 ahead
    };
    MonsterAndFoe();
    // Reversing does not settle what a missing target means: OPPONENT_IN_THE_BACK then fails even
    // when reversed, while TARGET_IS_IMMUNE reversed holds. The range from 9 to 10 takes in the
    // foe at exactly 10.
    for (Case c : {Case{Gate::OPPONENT_IN_THE_BACK, "{}", false, false},
                   {Gate::OPPONENT_IN_THE_BACK, R"({"reverse": true})", true, false},
                   {Gate::TARGET_IS_IMMUNE, R"({"reverse": true})", true, true},
                   {Gate::TARGET_ON_GROUND, R"({"reverse": true})", true, false},
                   {Gate::TARGET_HEAD_HIGHER_THAN, R"({"reverse": true, "offsetY": -50})", true, false},
                   {Gate::TARGET_NOT_INRANGE,
                    R"({"hitBoxSizeMin": {"x": 20, "y": 1}, "hitBoxSizeMax": {"x": 20, "y": 1}})", false, true},
                   {Gate::ANY_TARGET_IN_RANGEX, R"({"rangeX": {"x": 9, "y": 10}})", true, false},
                   {Gate::HAS_MODIFIER, R"({"isSelf": true, "reverse": true})", true, true},
                   {Gate::HP_THRESHOLD, "{}", true, true},
                   {Gate::CAN_CAST_SKILL, "{}", false, false}}) {
        auto action = Action(TURN, 1);
        action->AddAwakeCondition(Condition(c.type, c.fields));
        Give({action});
        auto condition = mind->GetAction(1)->GetAwakeConditions().at(0);
        EXPECT_EQ(condition->IsMeetCondition(), c.with) << ToText(c.type);
        // A foe who cannot be beaten is no target, which gives the case without one. He is shared
        // by all cases, so he must be made beatable again afterwards.
        AIBody(foe).Health().SetBeatable(false);
        EXPECT_EQ(condition->IsMeetCondition(), c.without) << ToText(c.type);
        AIBody(foe).Health().SetBeatable(true);
    }
}

TEST_F(Minds, RangesIncludeTheirEdgesAndBoxesTurnWithTheFighter) {
    MonsterAndFoe();
    const AIBody own(fighter);
    // The 9 in depth must not count: the distance stays 2, which is within 2 but not within 1.99.
    Put(foe, own.Position() + Vector3{2, 0, 9});
    EXPECT_TRUE(own.IsWithin(foe, 2));
    EXPECT_FALSE(own.IsWithin(foe, 1.99f));
    EXPECT_FALSE(own.IsWithin(Ref<Entity>(), 99));
    auto isInBox = [&](const char* fields) {
        auto action = Action(TURN, 1);
        action->AddAwakeCondition(Condition(Gate::TARGET_IN_RANGE, fields));
        Give({action});
        return mind->GetAction(1)->GetAwakeConditions().at(0)->IsMeetCondition();
    };
    for (Direction facing : {Direction::Right, Direction::Left}) {
        own.Mediator().UpdateDirection(facing);
        EXPECT_TRUE(isInBox(R"({"posOffset": {"x": 1}, "hitBoxSizeMin": {"x": 2, "y": 2},
                                "hitBoxSizeMax": {"x": 2, "y": 2}, "checkTargetInFrontOf": false})"));
        // The foe stays on the right throughout. With checkTargetInFrontOf he is found only when
        // the fighter faces that way, without it both ways.
        EXPECT_EQ(isInBox(R"({"posOffset": {"x": 1}, "hitBoxSizeMin": {"x": 2, "y": 2},
                              "hitBoxSizeMax": {"x": 2, "y": 2}, "checkTargetInFrontOf": true})"),
                  facing == Direction::Right);
    }
}

TEST_F(Minds, ABlowLandsAfterItsWindUpAndItsWay) {
    MonsterAndFoe();
    auto args = MonsterArgs();
    auto blow = Make<EventFrameConfig>(), charge = Make<EventFrameConfig>();
    // A reference into the skill that the monster will cast: what is changed after Give still
    // alters the answers of the same mind.
    auto& frames = SkillOn(args->instance, "1001_1_1")->eventFrameConfigs;
    frames = {blow};
    blow->frame = charge->frame = 15;
    Follow(templates->CreateNormalMob(args));
    WaitFor("Idle");
    Give({Action(CASTSKILL_1, 1)});
    // Frame 15 at 30 frames a second is 0.5 s.
    EXPECT_NEAR(mind->GetAction(1)->SecondsToBlow(), 0.5, 0.01);

    frames.push_back(charge);
    charge->eventType = EventType::Move;
    charge->moveDistance = 9;
    charge->moveEndFrame = 30;
    // The charge runs from frame 15 to 30, so the blow now lands at its end, 30 / 30 = 1 s.
    EXPECT_NEAR(mind->GetAction(1)->SecondsToBlow(), 1, 0.01);

    auto shot = Make<RangerProjectileConfig>();
    blow->actionFrameConfig->rangerProjectileConfig = shot;
    shot->rangerProjectileVelocity = {9, 0};
    // With a projectile the wind-up of 0.5 s counts again, plus 1 s of flight at speed 9.
    EXPECT_NEAR(mind->GetAction(1)->SecondsToBlow(), 1.5, 0.01);

    auto lob = Make<JumpTrajectoryConfig>();
    lob->jumpDurationReachMaxHeight = lob->jumpDurationLandGround = 0.7f;
    blow->actionFrameConfig->trajectoryConfigs = {{.config = lob}};
    // A lobbed shot goes by its own times, whatever its velocity: 0.5 + 0.7 + 0.7 = 1.9 s.
    EXPECT_NEAR(mind->GetAction(1)->SecondsToBlow(), 1.9, 0.01);
}

TEST_F(Minds, ABlowOnItsWayIsAwaitedWhenItsCasterIsFreeAgain) {
    MonsterAndFoe();
    auto args = MonsterArgs();
    auto skill = SkillOn(args->instance, "1001_1_1");
    auto blow = Make<EventFrameConfig>();
    blow->frame = 60;
    skill->eventFrameConfigs = {blow};
    skill->OnAfterDeserialize();
    // Set after OnAfterDeserialize, so these values stand whatever it works out. The caster is
    // free after 0.5 s, long before the blow at frame 60, which is 2 s.
    skill->duration = 3;
    skill->channelingDuration = 0.5f;
    Follow(templates->CreateNormalMob(args));
    WaitFor("Idle");
    auto strike = Eager(CASTSKILL_1, 1, R"({"originalLocalCooldown": 99})");
    strike->AddAwakeCondition(Condition(Gate::IN_TURN, R"({"shortTime": 0.5})"));
    Give({strike});
    WaitFor("Skill");
    WaitFor("Idle");
    // About 2 - 0.5 = 1.5 s remain until the blow, although the state is already Idle again.
    EXPECT_TRUE(mind->StrikesNear(1.5f, 0.5f));
}

// Three monsters with a mind each, whose only strike waits its turn through IN_TURN. The long
// cooldown allows each a single strike, so three blows mean three different strikers.
struct Packs : Minds {
    Packs() {
        MonsterAndFoe();
        // A braced list is evaluated from left to right, so the first fighter is copied before the
        // calls of Monster() can put another in his place.
        for (const Ref<Entity>& member : {fighter, Monster(), Monster()}) {
            auto strike = Eager(CASTSKILL_1, 1, R"({"originalLocalCooldown": 99})");
            strike->AddAwakeCondition(Condition(Gate::IN_TURN, R"({"shortTime": 0.5})"));
            // This local hides the fixture's own mind, which stays empty: Point and whatever else
            // reads it cannot be used in these tests.
            auto mind = member->MakeComponent<NewMonsterAIComponent>(member, ActionConfigs{strike}, senses, "test");
            mind->On_ExecuteAction.Add([this, member] { strikers.push_back(member); });
        }
    }
    // Counts the ticks until somebody strikes, from 1 to 99. The 100 for no blow at all lies above
    // every bound the tests set, so silence fails them.
    int StepsToNextBlow() {
        const std::size_t before = strikers.size();
        for (int step = 1; step < 100; ++step) {
            Tick();
            if (strikers.size() > before) return step;
        }
        return 100;
    }
    std::vector<Ref<Entity>> strikers;
};

TEST_F(Packs, OneStrikesAfterTheOther) {
    StepsToNextBlow();
    // The first blow has nobody to wait for and is not measured; the two others must keep their
    // distance from the one before.
    for (int other : {1, 2}) {
        const int steps = StepsToNextBlow();
        EXPECT_GE(steps, 25) << other;
        EXPECT_LE(steps, 30) << other;
    }
}

TEST_F(Packs, WhoIsKeptFromHisBlowHoldsNobodyUp) {
    StepsToNextBlow();
    Tick(3);
    // Stun and Wound act on the followed fighter, so the latest striker is followed before he is
    // hit.
    Follow(strikers.back());
    Stun(1);
    // Waiting out the full turn would take 25 ticks or more; a blow that will not come must free
    // the next one at once.
    EXPECT_LE(StepsToNextBlow(), 5);
    Tick(3);
    Follow(strikers.back());
    // His whole health: this striker dies with his blow still pending.
    Wound(1);
    EXPECT_LE(StepsToNextBlow(), 5);
}

TEST_F(Minds, DangerousAreasComeWithTheTargetsCastsAndRunOut) {
    MonsterAndFoe();
    auto action = Action(TURN, 1);
    action->awakeConditions = {Condition(Gate::IN_DANGEROUS_AREA), Condition(Gate::FINISH_ALL_DANGEROUS_AREA)};
    Give({action});
    auto holds = [&](int which) { return mind->GetAction(1)->GetAwakeConditions()[which]->IsMeetCondition(); };
    Put(foe, {6.5f, 0});
    FoeCasts("1_1_1005");
    Tick(70);
    EXPECT_TRUE(holds(0) && !holds(1));
    Tick(10);
    EXPECT_TRUE(!holds(0) && holds(1));
    // No tick passes between the casts, so the side facing away must come first: the area of the
    // other cast would still be lying there.
    for (auto facing : {Direction::Left, Direction::Right}) {
        AIBody(foe).Mediator().UpdateDirection(facing);
        FoeCasts("4_1_1006");
        EXPECT_EQ(holds(0), facing == AIBody(foe).Toward(fighter)) << "it covers the ground before its caster";
    }
}

TEST_F(Minds, WoundsLowerPoints) {
    MonsterAndFoe();
    ActionConfigs actions{Action(TURN, 1), Action(TURN, 2), Action(TURN, 3), Action(TURN, 4)};
    // One point goes for each full 10 percent lost in sum: 25 + 17 = 42 takes 4, and 57 takes 5.
    // With hpLost 0, as in the next action, nothing is ever taken.
    actions[0]->AddTrigger(Trigger(Type::HP_LOST, R"({"hpLost": 10, "pointDeduct": 1})"));
    actions[1]->AddTrigger(Trigger(Type::HP_LOST, R"({"hpLost": 0, "pointDeduct": 1})"));
    // Only losses close together add up: 25 and 17 lie 60 ticks apart and do not reach 30, while
    // 17 and 15 make 32.
    actions[2]->AddTrigger(Trigger(Type::HP_LOST_IN_TIME, R"({"hpLost": 30, "pointDeduct": 1})"));
    // The 60 is the health that is left, not lost. It is passed once, when 75 falls to 58, and the
    // drop to 43 takes nothing more.
    actions[3]->AddTrigger(Trigger(Type::HP_THRESHOLD, R"({"hpDrop": 60, "pointDeduct": 1})"));
    Give(actions);
    auto points = [&] { return std::vector{Point(1), Point(2), Point(3), Point(4)}; };
    Wound(0.25f);
    Tick(60);
    Wound(0.17f);
    Tick(20);
    EXPECT_EQ(points(), std::vector<float>({96, 100, 100, 99}));
    Wound(0.15f);
    Tick();
    EXPECT_EQ(points(), std::vector<float>({95, 100, 99, 99}));
}

TEST_F(Minds, BuffsEndByTimeOrWithTheirActionAlsoWhileTheMindIsOff) {
    MonsterAndFoe();
    auto attack = fighter->GetComponent<AttackComponent>();
    // Lifts the cap, which could otherwise cut off part of the higher speed.
    AIBody(fighter).Movement().maxRunSpeed = 99;
    float damage = attack->CurAttackDamage(), speed = AIBody(fighter).Movement().RunSpeed();
    // The first buff has a duration of its own, 1 s; the second has none and lasts as long as its
    // action, which the equal bounds fix at 9 s.
    Give({Eager(IMMUNITY, 1, R"({"originalDuration": [9, 9], "buff": [
        {"buffName": 0, "buffType": 0, "value": 50, "duration": 1}, {"buffName": 2, "value": 50}]})")});
    Tick(10);
    EXPECT_FLOAT_EQ(attack->CurAttackDamage(), damage * 1.5f);
    const auto icons = fighter->GetComponent<ModifierCacheComponent>();
    for (auto& modifier : AIBody(fighter).Character().GetListModifiers())
        EXPECT_TRUE(icons->GetModifierVisualInfo(modifier)->IsPassive()) << "an icon counts down " << modifier->Name();
    Tick(50);
    EXPECT_FLOAT_EQ(attack->CurAttackDamage(), damage);
    EXPECT_FLOAT_EQ(AIBody(fighter).Movement().RunSpeed(), speed * 1.5f);
    // Ends the action early, and the speed must fall back although the mind no longer runs.
    mind->Stop();
    Tick(3);
    EXPECT_FLOAT_EQ(AIBody(fighter).Movement().RunSpeed(), speed);
}

TEST_F(Minds, WhoFallsLosesHisBuffsAlsoWhileAllMindsRest) {
    MonsterAndFoe();
    auto attack = fighter->GetComponent<AttackComponent>();
    const float damage = attack->CurAttackDamage();
    Give(
        {Eager(IMMUNITY, 1, R"({"originalDuration": [9, 9], "buff": [{"buffName": 0, "buffType": 0, "value": 50}]})")});
    Tick(10);
    EXPECT_FLOAT_EQ(attack->CurAttackDamage(), damage * 1.5f);
    // With the system off no mind is updated, so the buff has to go by way of the death itself.
    DungeonService::World()->systemManager->GetSystem<NewMonsterAISystem>()->enable = false;
    Wound(1);
    Tick();
    EXPECT_FLOAT_EQ(attack->CurAttackDamage(), damage);
}

TEST_F(Minds, TheFireOfWhoBlowsHimselfUpGoesWithHim) {
    MonsterAndFoe();
    Assets::Put("Test/Fire", ".template.json", R"({"name": "Fire"})");
    auto rage = Eager(IMMUNITY, 1, R"({"originalDuration": [9, 9], "buff": [{"effectPath": "Test/Fire"}]})");
    auto fires = [] {
        // Compares only the first four letters, so a copy with something added to its name is
        // counted too.
        return std::ranges::count(Scenes::Roots(), "Fire", [](auto& root) { return root->name.substr(0, 4); });
    };
    Give({rage});
    Tick(10);
    EXPECT_EQ(fires(), 1);
    HealthComponent& health = AIBody(fighter).Health();
    // Leaves no time for dying, so the fighter is gone within the three ticks.
    health.deathDuration = 0;
    health.ChangeToDeath(DeathReason::InstantKill);
    Tick(3);
    EXPECT_FALSE(fighter->IsActive());
    EXPECT_EQ(fires(), 0);
}

TEST_F(Minds, ABuffForLifeComesBackAfterASlow) {
    MonsterAndFoe();
    AIBody body(fighter);
    body.Movement().maxRunSpeed = 99;
    const float usual = body.Movement().RunSpeed();
    Give(
        {Eager(IMMUNITY, 1, R"({"originalDuration": [9, 9], "buff": [{"buffName": 2, "buffType": 0, "value": 20}]})")});
    Tick(10);
    EXPECT_FLOAT_EQ(body.Movement().RunSpeed(), usual * 1.2f);
    body.Character().AddModifier(Make<MovementSpeedModifier>(MovementSpeedBuff{{0.2f}, -0.5f, false}, fighter));
    Tick();
    // While it lasts, the slow replaces the buff: half the usual speed, not 1.2 * 0.5 = 0.6 of it.
    EXPECT_FLOAT_EQ(body.Movement().RunSpeed(), usual * 0.5f);
    Tick(20);
    EXPECT_FLOAT_EQ(body.Movement().RunSpeed(), usual * 1.2f);
}

TEST_F(Minds, ABuffChangesThePointOfAnotherAction) {
    MonsterAndFoe();
    // Action 2 has no trigger, so only the buff can move its points: 100 - 40 = 60, and back to
    // 100 when the 0.3 s are over.
    Give({Eager(IMMUNITY, 1, R"({"originalDuration": [0.3, 0.3], "buff": [
              {"buffName": 1, "buffType": 0, "actionId": 2, "value": 40},
              {"buffName": 3, "buffType": 0, "actionId": 2, "excuteState": 2}]})"),
          Action(TURN, 2)});
    Tick(10);
    EXPECT_EQ(Point(2), 60);
    Tick(30);
    EXPECT_EQ(Point(2), 100);
}

TEST(MindRecords, EditorsAreOfferedWhatFits) {
    auto settings = Make<AIEditorTools>();
    // Both keys get the same three kinds, so a difference in what is offered comes from the key
    // alone.
    for (const char* key : {"mob", "MAIN_CHARACTER_1"})
        for (ActionName kind : {DASH, FORWARD, RAGE}) settings->AddAction(key, kind, AIFlag::NORMAL);
    auto offers = [&](const char* key, const char* kind) {
        return std::ranges::count(settings->GetListActionCanAdd(key), kind);
    };
    EXPECT_TRUE(offers("mob", "FORWARD") && offers("MAIN_CHARACTER_1", "DASH"));
    EXPECT_FALSE(offers("mob", "DASH") || offers("MAIN_CHARACTER_1", "RAGE"));
    // The properties are offered by name; each name must be a real field of the config, or an
    // editor would show one that cannot be set.
    for (ActionName kind : EnumMembers<ActionName>())
        for (auto& name : Make<ActionConfig>("", kind)->GetListPropertyAvailable())
            EXPECT_TRUE(TypeOf<ActionConfig>()->Find(name)) << name;
    for (Gate type : EnumMembers<Gate>())
        for (auto& name : Make<ConditionConfig>(type)->GetListPropertyAvailable())
            EXPECT_TRUE(TypeOf<ConditionConfig>()->Find(name)) << name;
}

}
}
