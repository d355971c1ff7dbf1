// Try the parts of a dungeon's stages by themselves: no battle, no player, and keys for what would happen there.
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/input.h"
#include "engine/scene/scenes.h"
#include "game/app/system.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/effects/effect_pool.h"
#include "game/config/config_manager.h"
#include "game/devtools/stages/sample_layout.h"
#include "game/devtools/test_scenes.h"
#include "game/dungeon/layout/inspectors.h"
#include "game/dungeon/layout/mix_adapter.h"
#include "game/dungeon/layout/table_only.h"
#include "game/dungeon/stages/dungeon_factory.h"
#include "game/dungeon/stages/dungeon_systems.h"
#include "game/dungeon/stages/gates.h"
#include "game/dungeon/stages/goals.h"
#include "game/dungeon/stages/triggers.h"

namespace devtools {
namespace {

using namespace dungeon;

// A hero who is only an object, and the dungeon's clock.
class StageGround : public Component {
    // Derived classes call MakeGround first, since hero and environment are null until then. Those
    // that override OnDestroy must call this one last.
    RECORD(StageGround, Component)

protected:
    // Sets up what the stages share: the effect pool, the hero around the given object, and an
    // environment that knows hero, spawner and gates. Calling it again replaces the hero and the
    // environment, so parts made earlier would still hold the old ones.
    void MakeGround(const Ref<GameObject>& heroObject, std::vector<Ref<GameObject>> gates = {}) {
        DungeonService::SetEntry(DungeonBlackBoardName::VFX_POOL, Make<battle::EffectPool>());  // for the gates
        heroPlace = heroObject;
        hero = Make<GameObjectCharacter>(heroPlace);
        environment = Make<DefaultEnvironment>(hero, spawner, std::move(gates));
    }
    void KillTestMonster(MonsterType type = MonsterType::Normal) const {
        // Only the record of a death is added, stamped with the present time of the dungeon's
        // clock; no monster has to exist in the scene.
        environment->AddDeadMonster({.deadTime = environment->ElapsedTime(), .type = type}, false);
    }

    // The services are shared beyond this object, so the pool entered by MakeGround is taken out
    // here.
    void OnDestroy() override { DungeonService::Clear(); }

    const Ref<GameObjectSpawner> spawner = Make<GameObjectSpawner>();
    Ref<GameObject> heroPlace;
    Ref<GameObjectCharacter> hero;
    Ref<DefaultEnvironment> environment;
};

// ---- One stage

class StageTestLogic : public StageGround {
    // Frame of the single-stage tests: OnStart builds the ground and an empty stage, and the
    // derived class fills it in Furnish. After that the keys, the clock and the stage are stepped
    // in each frame.
    RECORD(StageTestLogic, StageGround)

protected:
    // Called once, when the environment exists and can be passed to goals and conditions.
    virtual void Furnish(DefaultStage& stage) = 0;
    virtual bool HasDeaths() const { return true; }

    void OnStart() override {
        MakeGround(GameObject::New("Character"));
        stage = Make<DefaultStage>(environment);
        Furnish(*stage);
    }
    void OnFrame() override {
        // A death is recorded before the clock moves on, so it bears the time reached at the end
        // of the last frame and the stage can see it in this frame's update.
        if (HasDeaths() && Input::Pressed("Delete")) {
            Log("death time {}", environment->ElapsedTime());
            KillTestMonster();
        }
        // The clock goes first, so goals and conditions that read it find the time of this frame.
        environment->Elapse(Time::Delta());
        stage->Update(Time::Delta());
        // Logged again in each frame for as long as there is a result, since nothing stops the
        // stage here.
        if (stage->EvaluationResult() != StageResult::Undefined)
            Log("stage result: {}", ToText(stage->EvaluationResult()));
    }
    Ref<DefaultStage> stage;
};

class KillAllEnemyGoalTestLogic : public StageTestLogic {
    RECORD(KillAllEnemyGoalTestLogic, StageTestLogic)
    void Furnish(DefaultStage& stage) override { stage.AddGoal(Make<KillAllEnemyGoal>(10, environment)); }
};

class KillSpecificTypeOfEnemyGoalTestLogic : public StageTestLogic {
    RECORD(KillSpecificTypeOfEnemyGoalTestLogic, StageTestLogic)
    void Furnish(DefaultStage& stage) override {
        stage.AddGoal(Make<KillSpecificTypeOfEnemyGoal>(MonsterType::Normal, 10, environment));
    }
    // Switches the Delete key off, so this test adds no deaths by hand.
    bool HasDeaths() const override { return false; }
};

class CountDownToZeroGoalTestLogic : public StageTestLogic {
    // Holds two goals at once, one on time and one on kills, to see how the stage joins them into
    // a single result.
    RECORD(CountDownToZeroGoalTestLogic, StageTestLogic)
    void Furnish(DefaultStage& stage) override {
        stage.AddGoal(Make<CountDownToZeroGoal>(10.0f, environment));
        stage.AddGoal(Make<KillAllEnemyGoal>(10, environment));
    }
};

class CountdownTimerLosingConditionTestLogic : public StageTestLogic {
    // Sets a goal on kills against a condition on time, so either can settle the result.
    RECORD(CountdownTimerLosingConditionTestLogic, StageTestLogic)
    void Furnish(DefaultStage& stage) override {
        stage.AddGoal(Make<KillAllEnemyGoal>(10, environment));
        stage.AddLosingCondition(Make<CountdownTimerLosingCondition>(5.0f, environment));
    }
};

// Wraps another trigger and logs its answer each time it is asked. Updates are passed on
// unchanged, so the wrapped trigger behaves as it would alone.
class DebugLogTrigger : public dungeon::Trigger {
public:
    explicit DebugLogTrigger(Ref<dungeon::Trigger> trigger) : trigger(std::move(trigger)) {}
    bool IsFinished() override {
        const bool finished = trigger->IsFinished();
        // Takes the type of the object itself, not of the reference to it, so the log names the
        // concrete trigger.
        const std::string name = TypeName(typeid(*trigger));
        // Cuts off the namespace: "dungeon::WaitForSecondsTrigger" becomes
        // "WaitForSecondsTrigger". With no colon, rfind gives npos, adding 1 wraps to 0 and the
        // whole name stays.
        Log("{} is finished: {}", name.substr(name.rfind(':') + 1), ToText(finished));
        return finished;
    }
    void Update(float dt, int waveOrder) override { trigger->Update(dt, waveOrder); }
    std::string UnfinishedReason() override { return ""; }

private:
    Ref<dungeon::Trigger> trigger;
};

// Its clock stands still.
class ChallengeTestLogic : public StageTestLogic {
    RECORD(ChallengeTestLogic, StageTestLogic)
    void Furnish(DefaultStage& stage) override {
        stage.AddChallenge(1, Make<DefaultChallenge>(Make<DebugLogTrigger>(Make<WaitForSecondsTrigger>(5.0f)),
                                                     Make<DebugLogTrigger>(Make<SpawnOverTimeTrigger>(spawner))));
    }
    // Leaves out the base class's key and its log of results too; time reaches the triggers only
    // as the step given to Update.
    void OnFrame() override { stage->Update(Time::Delta()); }
};

// ---- A whole dungeon

class DungeonHarness : public StageGround {
    // Frame of the tests with a whole dungeon. A derived class builds the dungeon in OnStart and
    // then calls Begin, because OnFrame uses it without a check.
    RECORD(DungeonHarness, StageGround)

protected:
    // To be called when the stages, gates and components have all been added.
    void Begin() {
        dungeon->StartUp();
        dungeon->Start();
    }
    void OnFrame() override {
        // Keys come before the update, so a death or a revival counts in the same frame. Unlike
        // StageTestLogic, this class doesn't move the environment's clock itself.
        HandleKeys();
        dungeon->Update(Time::Delta());
        // Acts only when the result changes, so each outcome is logged once and the dungeon is
        // stopped once.
        if (dungeon->Result() == lastResult) return;
        lastResult = dungeon->Result();
        Log("DUNGEON RESULT: {}", ToText(lastResult));
        dungeon->Stop();
    }
    void OnDestroy() override {
        // The dungeon is null if OnStart didn't get as far as making it. It shuts down before the
        // base class clears the services.
        if (dungeon) dungeon->ShutDown();
        StageGround::OnDestroy();
    }
    Ref<Dungeon> dungeon;
    DungeonResult lastResult = DungeonResult::Undefined;

private:
    void HandleKeys() {
        if (Input::Pressed("Delete")) {
            Log("Monster type '{}' die at '{}'", ToText(MonsterType::Normal), environment->ElapsedTime());
            KillTestMonster();
        }
        // The hero has no health here; taking his object out of play stands for his death.
        if (Input::Pressed("End")) heroPlace->SetActive(false);
        if (Input::Pressed("Space")) Revive();
    }
    // The hero is put back before the dungeon starts again, so that his absence can't count
    // against the new attempt.
    void Revive() {
        Log("Revive hero");
        heroPlace->SetActive(true);
        dungeon->ResetResult();
        dungeon->Start();
        // Must be reset along with the dungeon's own result. Otherwise a second defeat would equal
        // the remembered one, and OnFrame would neither log it nor stop the dungeon.
        lastResult = DungeonResult::Undefined;
    }
};

// Two stages with a gate between them, put together by hand.
class DungeonWithStagesTestLogic : public DungeonHarness {
    RECORD(DungeonWithStagesTestLogic, DungeonHarness)

protected:
    void OnStart() override {
        heroPlace = spawner->SpawnCharacter();
        heroPlace->name = "Character";
        // The gate's object is found by name, so it is named for the same id, 1, that the
        // DefaultGate below is given.
        MakeGround(heroPlace, {GameObject::New(DefaultEnvironment::GateObjectName(1))});
        dungeon = Make<Dungeon>();
        dungeon->AddComponent(Make<EnvironmentComponent>(environment));

        auto first = Make<DefaultStage>(environment);
        first->AddGoal(Make<KillAllEnemyGoal>(10, environment));
        first->AddLosingCondition(Make<CountdownTimerLosingCondition>(10.0f, environment));
        AddStage(first);
        auto second = Make<DefaultStage>(environment);
        second->AddGoal(Make<KillSpecificTypeOfEnemyGoal>(MonsterType::Champion, 2, environment));
        AddStage(second);
        dungeon->AddGate(Make<DefaultGate>(1, environment));
        dungeon->AddStageActivator(Make<HeroPositionStageActivator>(environment));
        // Comes last, when both stages, the gate and the activator are in place.
        Begin();
        Log("DUNGEON RESULT: {}", ToText(lastResult));
    }

private:
    // Adds what both stages have in common, a defeat when the hero dies and a first wave, then
    // hands the stage to the dungeon. It uses hero, so MakeGround must have run.
    void AddStage(const Ref<DefaultStage>& stage) {
        stage->AddLosingCondition(Make<HeroDeadLosingCondition>(hero));
        stage->AddChallenge(
            1, Make<DefaultChallenge>(Make<WaitForSecondsTrigger>(1.0f), Make<SpawnOverTimeTrigger>(spawner)));
        dungeon->AddStage(stage);
    }
};

// The layout that stands in the scene, as the factory builds it with tables of its own.
class DungeonLogic : public DungeonHarness {
    RECORD(DungeonLogic, DungeonHarness)

protected:
    // The scene must hold objects named "DungeonConfig" and "Character", and one for each gate id
    // in the layout, as they are looked up by name and used without a check.
    void OnStart() override {
        auto tables = Make<config::ConfigManager>();
        // The tables have to be initialized before a configuration is asked of them.
        tables->Init();
        auto layout = Scenes::Find("DungeonConfig")->Get<DungeonConfigInspector>();
        std::vector<Ref<GameObject>> gates;
        for (int id : layout->GateIdList()) gates.push_back(Scenes::Find(DefaultEnvironment::GateObjectName(id)));
        MakeGround(Scenes::Find("Character"), gates);
        auto raw = Make<DungeonConfigToRawDungeonConfigAdapter>(tables->GetConfig<config::DungeonConfig>());
        // Joins the raw configuration from the tables with the layout from the scene, and builds
        // the dungeon with id 0 from both.
        dungeon = DungeonFactory(Make<MixDungeonConfigAdapter>(raw, layout), environment).CreateDungeon(0);
        Log("{}", dungeon->ToString());
        Begin();
    }
};

// An empty dungeon that a game loop of its own steps.
class DungeonTestLogic : public StageGround {
    // Has no OnFrame: the dungeon is given to a loop and to a subsystem, and the system made here
    // runs both.
    RECORD(DungeonTestLogic, StageGround)

protected:
    void OnStart() override {
        MakeGround(GameObject::New(""));
        auto dungeon = Make<Dungeon>();
        dungeon->AddComponent(Make<EnvironmentComponent>(environment));
        dungeon->AddStage(Make<DefaultStage>(environment));

        auto loop = Make<app::GameLoopSubSystem>();
        loop->RegisterSimTimeObserver(Make<DungeonLoop>(dungeon));
        system->AddSubSystem(loop);
        system->AddSubSystem(Make<DungeonSubSystem>(dungeon));
        // Both subsystems are registered before the system starts up.
        system->StartUp();
        // Both waits begin now, so the report at 3 seconds comes about one second after the
        // dungeon's start at 2.
        StartTask(StartLater(dungeon));
        StartTask(Report(Ref(this)));
    }
    void OnDestroy() override {
        // The system goes down before the base class clears the services.
        system->ShutDown();
        StageGround::OnDestroy();
    }

private:
    // Static, with the dungeon taken by value: a coroutine keeps copies of its parameters, so this
    // reference holds the dungeon during the wait, when the local one in OnStart is gone.
    static Routine StartLater(Ref<Dungeon> dungeon) {
        co_yield Seconds{2};
        dungeon->Start();
    }
    // Takes a reference to the test for the same reason, so that hero and environment can still be
    // read after the wait.
    static Routine Report(Ref<DungeonTestLogic> test) {
        co_yield Seconds{3};
        const Vector3 position = test->hero->Position();
        Log("Character position: ({:.1f}, {:.1f}, {:.1f})", position.x, position.y, position.z);
        Log("Character is dead: {}", ToText(test->hero->IsDead()));
        Log("Elapsed time: {}", test->environment->ElapsedTime());
    }
    const Ref<app::DefaultSystem> system = Make<app::DefaultSystem>();
};

// What the factory makes of a configuration.
class FactoryTestLogic : public StageGround {
    // Builds dungeons only to log their descriptions. The one from the tables is tried at the
    // start, the sample from code at each press of Space.
    RECORD(FactoryTestLogic, StageGround)

protected:
    void OnStart() override { CreateFromTextConfig(); }
    void OnFrame() override {
        if (Input::Pressed("Space")) CreateFromTestConfig();
    }

private:
    // The tables alone never make a whole layout, so this one isn't told of any.
    void CreateFromTextConfig() {
        auto tables = Make<config::ConfigManager>();
        tables->Init();
        auto raw = Make<DungeonConfigToRawDungeonConfigAdapter>(tables->GetConfig<config::DungeonConfig>());
        // The callback builds from the member adapter, so it has to come after this assignment.
        adapter = Make<DungeonConfigAdapter>(raw, Callback<>(this, &FactoryTestLogic::OnCreateAdapterComplete));
    }
    void OnCreateAdapterComplete() { Create(adapter, 0); }
    void CreateFromTestConfig() { Create(Make<TestDungeonConfig>(), 1); }
    // Each build gets ground of its own, with a new hero and environment. The dungeon is a
    // temporary that is gone once its text is logged; it is never started.
    void Create(const Ref<Configs::DungeonConfig>& configuration, int dungeonId) {
        MakeGround(GameObject::New(""));
        Log("{}", DungeonFactory(configuration, environment).CreateDungeon(dungeonId)->ToString());
    }
    Ref<Configs::DungeonConfig> adapter;
};

// ---- Their buttons

const HarnessKey death{"Delete", "An enemy dies"};
// Uses death, so it must stay below it: constants of one file are initialized from top to bottom,
// and tools in turn needs both.
const std::vector<HarnessKey> dungeonKeys{death, {"End", "The hero dies"}, {"Space", "He rises"}};

// Each entry joins a button's text with a way to run one test and the keys to show for it. Only
// the layout test names a scene, "TestLayout", because it looks for objects that must already
// stand there.
const DevTool tools[] = {
    {"Stages: kill all", RunHarness<KillAllEnemyGoalTestLogic>({death})},
    {"Stages: kill a type", RunHarness<KillSpecificTypeOfEnemyGoalTestLogic>()},
    {"Stages: countdown goal", RunHarness<CountDownToZeroGoalTestLogic>({death})},
    {"Stages: time limit", RunHarness<CountdownTimerLosingConditionTestLogic>({death})},
    {"Stages: challenge", RunHarness<ChallengeTestLogic>()},
    {"Stages: two by hand", RunHarness<DungeonWithStagesTestLogic>(dungeonKeys)},
    {"Stages: a layout", RunHarness<DungeonLogic>(dungeonKeys, "TestLayout")},
    {"Stages: own game loop", RunHarness<DungeonTestLogic>()},
    {"Stages: factory", RunHarness<FactoryTestLogic>({{"Space", "Build the sample"}})},
};

}
}
