/*
 * Plays whole dungeons step by step without a scene: stages with goals and losing conditions,
 * gates between them, and waves of spawned monsters. The fixture connects one hero, a spawner
 * under the test's control and an environment to a Dungeon, and its listeners write the stage,
 * gate and wave events into one list of texts. A test adds stages and gates, calls Begin, then
 * alternates between changing the world (Kill, moving or hiding the hero) and Pass, which lets the
 * dungeon notice it. Triggers and goals are also tried on their own, built from text cookies.
 */
#include "engine/core/log.h"
#include "game/dungeon/stages/gates.h"
#include "game/dungeon/stages/goals.h"
#include "game/dungeon/stages/spawned_monsters.h"
#include "game/dungeon/stages/triggers.h"
#include "tests/unit/battle/arena.h"
#include <set>

namespace dungeon {
namespace {

using Texts = std::vector<std::string>;

// Its monsters arrive when the test lets them.
struct SlowSpawner : GameObjectSpawner {
    // Only notes the request: the returned reference is empty, and the monster counts as arrived
    // once its callback runs in LetAllArrive.
    Ref<GameObject> SpawnMonster(const std::string& id, float x, float, battle::SpawnSource,
                                 Callback<Ref<GameObject>, int> arrived) override {
        ids.push_back(id);
        places.insert(x);
        waiting.push_back(arrived);
        return {};
    }
    void LetAllArrive() {
        // The list is emptied before the callbacks run, so a spawn requested by one of them waits
        // for the next call. Tickets count up from 1 in the order of the requests.
        for (auto& arrived : std::exchange(waiting, {})) arrived(nullptr, ++tickets);
    }
    Texts ids;
    std::set<float> places;
    std::vector<Callback<Ref<GameObject>, int>> waiting;
    int tickets = 0;
};

struct Stages : battle::Arena {
    // Stage texts carry the cycle, as in "Start1" or "Clear1". Gate and wave texts carry numbers
    // only, so "Gate1" does not say which cycle it was.
    Stages() {
        dungeon->AddComponent(Make<EnvironmentComponent>(env));
        dungeon->ListenToStageCycle(
            [this](int stage, StageCycle cycle) { told.push_back(ToText(cycle) + ToText(stage)); });
        dungeon->ListenToGateCycle([this](int gate, GateCycle) { told.push_back("Gate" + ToText(gate)); });
        dungeon->ListenToStageWaveCycle(
            [this](int stage, int wave, WaveCycle) { told.push_back(fmt::format("Wave{}.{}", stage, wave)); });
    }

    template <class Part, class... A>
    Ref<Part> With(const Cookies& cookies, A... arguments) {
        auto part = Make<Part>(arguments...);
        // Parts derived from Trigger get the environment through a setter; the goals, conditions
        // and activators made here are handed it as a constructor argument.
        if constexpr (std::derived_from<Part, Trigger>) part->SetEnv(env);
        part->SetCookies(cookies);
        return part;
    }

    // One monster, spawned one time at x 0; ASpawnerKeepsItsPaceAndItsBand shows what the cookies
    // do.
    Ref<Challenge> Spawning(const std::string& id) {
        return Make<DefaultChallenge>(Make<WaitForSecondsTrigger>(),
                                      With<SpawnOverTimeTrigger>({id, "1", "0", "1", "0", "0", "0", "1"}));
    }

    Ref<DefaultStage> AddStage(const Ref<Goal>& goal) {
        auto stage = Make<DefaultStage>(env);
        stage->AddGoal(goal);
        stage->AddLosingCondition(Make<HeroDeadLosingCondition>(env));
        dungeon->AddStage(stage);
        return stage;
    }
    Ref<DefaultStage> AddStage(int kills) { return AddStage(Make<KillAllEnemyGoal>(kills, env)); }

    // A gate and its activator are added as a pair, because StartUp throws when a gate has no
    // activator.
    void AddGate(int id, float x) {
        dungeon->AddGate(Make<DefaultGate>(id, env));
        dungeon->AddStageActivator(With<HeroPositionStageActivator>({ToText(x)}, env));
    }

    void Begin() {
        dungeon->StartUp();
        dungeon->Start();
        Pass();
    }
    void Pass(int steps = 1) {
        // An eighth of a second is exact in binary, so eight steps make one second without
        // rounding.
        for (int i = 0; i < steps; ++i) dungeon->Update(0.125f);
    }
    // Goes straight into the environment's list of the dead, stamped with the present time;
    // nothing needs to have been spawned. The dungeon sees it at the next Pass.
    void Kill(int ticket = 0, const std::string& id = "", bool summoned = false) {
        env->AddDeadMonster({env->ElapsedTime(), MonsterType::Normal, id, ticket}, summoned);
    }
    // Hands over the texts and empties the list, so each expectation covers just what happened
    // since the last one.
    Texts Told() { return std::exchange(told, {}); }

    Ref<GameObject> hero = GameObject::New("Hero"), gate12 = GameObject::New("Gate12"),
                    gate1 = GameObject::New("Gate1");
    Ref<SlowSpawner> spawner = Make<SlowSpawner>();
    Ref<DefaultEnvironment> env =
        Make<DefaultEnvironment>(Make<GameObjectCharacter>(hero), spawner, std::vector{gate12, gate1});
    Ref<Dungeon> dungeon = Make<Dungeon>();
    Texts told;
};

TEST_F(Stages, AGateOpensWithItsStageAndClosesBehindTheHero) {
    AddStage(1);
    // The challenge has order 4 but is told as "Wave2.1": the number is the wave's place in the
    // stage, not its order.
    AddStage(2)->AddChallenge(4, Spawning("a"));
    AddStage(0);
    AddGate(1, 10);
    AddGate(12, 20);
    Begin();
    Kill();
    Pass(2);
    EXPECT_EQ(Told(), (Texts{"Start1", "Clear1", "Gate1"}));
    // gate12 stands before gate1 in the environment's list, so a search that took the first name
    // beginning with "Gate1" would open the wrong one.
    EXPECT_FALSE(gate1->Active());
    EXPECT_TRUE(gate12->Active());

    Kill();  // on the way: it counts for no stage
    // Exactly 10 is not yet past the activator; 10.1 is.
    hero->SetPosition({10, 0, 0});
    Pass(3);
    EXPECT_EQ(Told(), Texts{});
    hero->SetPosition({10.1f, 0, 0});
    Pass(2);
    EXPECT_EQ(Told(), (Texts{"End1", "Start2", "Wave2.1"}));
    EXPECT_TRUE(gate1->Active());

    Kill();
    // The stage needs two kills, and KillAllEnemyGoal does not count a summoned monster, so one is
    // still lacking.
    Kill(0, "", true);
    Pass();
    EXPECT_EQ(Told(), Texts{});
    Kill();
    hero->SetPosition({21, 0, 0});
    Pass(10);
    // "Gate2" is the gate with id 12: the dungeon tells its place, not its id. The third stage
    // needs no kills and clears as soon as it starts.
    EXPECT_EQ(Told(), (Texts{"Clear2", "Gate2", "End2", "Start3", "Clear3"}));
    EXPECT_EQ(dungeon->Result(), DungeonResult::Completed);
}

TEST_F(Stages, AnActivatorThatHasAlreadyFiredPassesTheGateInOneStep) {
    AddStage(0);
    AddStage(1);
    auto gate = Make<DefaultGate>(1, env);
    // Has fired before its gate could open. The gate is then passed without being opened, so no
    // "Gate1" stands between "Clear1" and "End1".
    struct FiredActivator : StageActivator {
        FiredActivator() { actived = true; }
    };
    dungeon->AddGate(gate);
    EXPECT_THROW(dungeon->StartUp(), Error);
    dungeon->AddStageActivator(Make<FiredActivator>());
    Begin();
    EXPECT_EQ(Told(), (Texts{"Start1", "Clear1", "End1", "Start2"}));
    EXPECT_THROW(gate->Open(), Error);
}

TEST_F(Stages, LosingOutweighsWinningUntilTheHeroRisesAgain) {
    AddStage(1);
    Begin();
    Kill();
    // The kill and the fall meet in the same step, and the fall wins. Reviving the hero does not
    // change the result by itself; after ResetResult and Restart the earlier kill still counts and
    // completes the stage.
    hero->SetActive(false);
    Pass();
    hero->SetActive(true);
    Pass();
    EXPECT_EQ(dungeon->Result(), DungeonResult::Failed);
    dungeon->ResetResult();
    dungeon->Restart();
    Pass();
    EXPECT_EQ(dungeon->Result(), DungeonResult::Completed);
}

TEST_F(Stages, AHeroWhoFallsOnTheWayToTheGateLosesAndMayGoOnWithoutTheClock) {
    AddStage(0)->AddLosingCondition(Make<CountdownTimerLosingCondition>(1, env));
    AddStage(1);
    AddGate(1, 10);
    Begin();
    // Twenty steps are 2.5 seconds, well beyond the countdown of 1, but the stage is already
    // cleared and its clock no longer loses. The hero's death still does.
    Pass(20);
    EXPECT_EQ(dungeon->Result(), DungeonResult::Undefined);
    hero->SetActive(false);
    Pass();
    EXPECT_EQ(dungeon->Result(), DungeonResult::Failed);
    hero->SetActive(true);
    hero->SetPosition({11, 0, 0});
    dungeon->ResetResult();
    dungeon->Restart();
    Pass();
    EXPECT_EQ(Told(), (Texts{"Start1", "Clear1", "Gate1", "End1", "Start2"}));
}

TEST_F(Stages, TheCountdownBeginsWithItsStage) {
    // A countdown measured from the environment's start instead of the stage's would be used up
    // before the first step.
    env->Elapse(100);
    AddStage(1)->AddLosingCondition(With<CountdownTimerLosingCondition>({"1"}, env));
    Begin();
    Pass(8);
    EXPECT_EQ(dungeon->Result(), DungeonResult::Undefined);
    Pass();
    EXPECT_EQ(dungeon->Result(), DungeonResult::Failed);
}

TEST_F(Stages, WhoeverFellsTheLastFoeJustInTimeHasWon) {
    auto tickets = Make<SpawnedMonsterList>(dungeon);
    env->SetSpawnMonsterList(tickets);
    auto endOf = [&](const Ref<Goal>& goal, int stepsOfTime, int stepOfLastBlow) {
        auto stage = AddStage(goal);
        // For six steps the limit is 5 * 0.125 - 0.05 = 0.575 seconds. The blow is stamped before
        // its step's time elapses, so a blow in step 5 falls 0.5 seconds into the run and one in
        // step 6 at 0.625, on either side of the limit.
        stage->AddLosingCondition(Make<CountdownTimerLosingCondition>(float(stepsOfTime - 1) * 0.125f - 0.05f, env));
        const int foe = tickets->ObtainTicket();
        tickets->MarkMonsterBeatable(foe, true);
        for (int step = 1; step <= stepsOfTime; ++step) {
            if (step == stepOfLastBlow) Kill(foe);
            env->Elapse(0.125f);
            stage->Update(0.125f);
        }
        EXPECT_EQ(stage->IsAnyLosingConditionMet(), stage->EvaluationResult() == StageResult::Failed);
        return stage->EvaluationResult();
    };
    EXPECT_EQ(endOf(Make<KillAllEnemyGoal2>(env), 6, 5), StageResult::Completed);
    EXPECT_EQ(endOf(Make<KillAllEnemyGoal2>(env), 6, 6), StageResult::Failed);
    EXPECT_EQ(endOf(Make<KillAllEnemyGoal>(1, env), 6, 6), StageResult::Failed);
}

TEST_F(Stages, WavesRunFromTheSmallestInTheOrderOfTheirNaming) {
    auto stage = AddStage(99);
    // A wave's number is its place among the orders as first named (2, 1, 3, -1), so order 1 is
    // wave 2 and order 3 is wave 3. The run begins at 1 and goes on in that sequence; 2 stands
    // before it and does not come up. The challenge of -1 spawns at the start too, but is told as
    // no wave.
    for (int order : {2, 1, 3, 1, -1}) stage->AddChallenge(order, Spawning(ToText(order)));
    Begin();
    Pass(5);
    EXPECT_EQ(spawner->ids, (Texts{"-1", "1", "1"}));
    spawner->LetAllArrive();
    // Ticket 1 belongs to the monster of -1, tickets 2 and 3 to the pair of order 1. The next wave
    // waits for both of the pair, but not for ticket 1.
    Kill(2);
    Pass(5);
    EXPECT_EQ(Told(), (Texts{"Start1", "Wave1.2"}));
    Kill(3);
    Pass(5);
    spawner->LetAllArrive();
    Kill(4);
    Pass(5);
    EXPECT_EQ(Told(), Texts{"Wave1.3"});
    EXPECT_EQ(spawner->ids, (Texts{"-1", "1", "1", "3"}));
}

TEST_F(Stages, ASpawnerKeepsItsPaceAndItsBand) {
    // Twenty monsters every 5 seconds, three times, around x 10 in a band 4 wide with 4 places: 10
    // - 4 / 2 = 8, then 9, 10 and 11. Updates of 2.5 seconds therefore add a batch at every second
    // call until 60 are requested.
    auto trigger = With<SpawnOverTimeTrigger>({"a", "20", "5", "3", "10", "0", "4", "4"});
    std::vector<std::size_t> counts;
    for (int i = 0; i < 7; ++i) {
        trigger->Update(2.5f, 0);
        counts.push_back(spawner->ids.size());
    }
    EXPECT_EQ(counts, (std::vector<std::size_t>{20, 20, 40, 40, 60, 60, 60}));
    EXPECT_EQ(spawner->places, (std::set<float>{8, 9, 10, 11}));
    // The callbacks have not run, so 60 monsters are requested and none has an id yet.
    EXPECT_EQ(trigger->UnfinishedReason(), "monsterCountSoFar 60 != monsterSpawnIds.Count 0, monster id a");

    spawner->places.clear();
    With<SpawnOverTimeTrigger>({"a", "1", "5", "1", "10", "0", "4", "0"})->Update(0, 0);
    EXPECT_EQ(spawner->places, std::set<float>{10});
    EXPECT_THROW(With<SpawnOverTimeTrigger>({"a", "1", "5"}), Error);
    EXPECT_THROW(With<WaitForSecondsTrigger>({"soon", "0", "0"}), Error);
}

TEST_F(Stages, WaitsAreDrawnFromTheirSpread) {
    // The cookies are the wait, its spread and the number of choices. The lowest wait lies half
    // the spread below the middle: 3 - 0.5 / 2 = 2.75. With 0 or 1 choices the wait stays at 3.
    const std::pair<Cookies, std::set<std::string>> cases[] = {
        {{"3", "0.5", "5"}, {"2.75", "2.875", "3", "3.125", "3.25"}},
        {{"3", "1", "5"}, {"2.5", "3", "3.5", "4", "4.5"}},
        {{"3", "0", "0"}, {"3"}},
        {{"3", "1", "1"}, {"3"}},
        {{"3", "2", "1"}, {"3"}},
        {{"3", "2", "0"}, {"3"}},
    };
    for (auto& [cookies, waits] : cases) {
        std::set<std::string> drawn;
        // If the five waits are equally likely, a hundred draws miss one of them about once in a
        // billion runs.
        for (int i = 0; i < 100; ++i)
            drawn.insert(Split(With<WaitForSecondsTrigger>(cookies)->UnfinishedReason(), " ")[2]);
        EXPECT_EQ(drawn, waits) << Join(cookies, " ");
    }
}

TEST_F(Stages, ADistanceOnceReachedStaysReached) {
    auto trigger = With<WaitForDistanceTrigger>({"10", "50", "99", "0"});
    // The limit is 50 - 10 = 40. Going back to 0 afterwards does not undo it.
    for (auto [x, finished] : {std::pair{39.9f, false}, {40, true}, {0, true}}) {
        hero->SetPosition({x, 0, 0});
        EXPECT_EQ(trigger->IsFinished(), finished) << x;
    }
}

TEST_F(Stages, GoalsCountTheirOwnKills) {
    auto hunt = With<KillEnemyOfSpecificIdGoal>({"a", "2"}, env);
    auto ofType = With<KillSpecificTypeOfEnemyGoal>({"Normal", "2"}, env);
    auto inTime = Make<CountDownToZeroGoal>(0.2f, env);
    auto stage = AddStage(hunt);
    stage->AddGoal(ofType);
    stage->AddGoal(inTime);
    Begin();
    EXPECT_TRUE(inTime->IsAchieved());
    Kill(1, "a");
    // The id must match whole: "ab" does not count for the hunt for "a".
    Kill(2, "ab");
    Pass(2);
    EXPECT_EQ(hunt->Reason(), "Kill count of monster of id a is 1/2");
    EXPECT_EQ(ofType->Reason(), "Killed count of monster of type Normal is 1/2");
    Kill(3, "a");
    Pass();
    EXPECT_TRUE(hunt->IsAchieved() && ofType->IsAchieved());
    // Both kill goals are met, but a stage needs all its goals at once, and by now 0.5 seconds
    // have gone by against the 0.2 of inTime.
    EXPECT_EQ(dungeon->Result(), DungeonResult::Undefined);
    EXPECT_THROW(With<KillSpecificTypeOfEnemyGoal>({"boss", "1"}, env), Error);
}

TEST_F(Stages, ClearingWaitsForSummonedMonstersThatCanBeBeaten) {
    auto tickets = Make<SpawnedMonsterList>(dungeon);
    env->SetSpawnMonsterList(tickets);
    env->OnStageStart(1);
    AddStage(Make<KillAllEnemyGoal2>(env));
    dungeon->StartUp();
    dungeon->Start();
    tickets->MarkMonsterBeatable(tickets->ObtainTicket(), true);
    // A monster that cannot be beaten does not hold up the clearing. Ticket 1 does, and here its
    // death counts although it was summoned.
    tickets->MarkMonsterBeatable(tickets->ObtainTicket(), false);
    Pass(7);
    EXPECT_EQ(dungeon->Result(), DungeonResult::Undefined);
    Kill(1, "", true);
    Pass();
    EXPECT_EQ(dungeon->Result(), DungeonResult::Completed);
    EXPECT_LT(tickets->RandomUnusedTicketId(1), 0);
    EXPECT_THROW(tickets->ListAllSpawnedMonsterOfStage(2), Error);
}

}
}
