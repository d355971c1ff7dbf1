/*
 * Sets up a dungeon run without running stages, either on a test field or on a Bloody Tower floor,
 * for trying out monsters. A signal starts the command, which has the user data validated and then
 * loads a TestAIBattleModeLogic. That mode picks the dungeon record, scenery and monster tables,
 * and binds the set-up steps. Since stage updates are off, TestAISystem advances the run's clock,
 * and a death listener gets the hero back on his feet.
 */
#include "game/devtools/ai_test/ai_test.h"
#include "game/app/coroutiner.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/battle/battle_field.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/effects/gizmos.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/status/character_events.h"
#include "game/config/stat_builders.h"
#include "game/devtools/ai_test/ai_test_panel.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/results/run_end.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/dungeon/setup/finish_setup.h"
#include "game/dungeon/setup/spawn_commands.h"
#include "game/dungeon/stages/dungeon_systems.h"
#include "game/dungeon/stages/stage_commands.h"
#include "game/lobby/tower/tower_mode.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/validation.h"
#include "game/records/user_data.h"
#include "game/ui_services/scene_loader.h"

namespace devtools {
namespace {

using app::Service;
using config::ScenarioDifficulty;

constexpr int testDungeonId = 5001, testFloor = 1;

// The record is only the test's, and takes the difficulty that was chosen last.
Ref<config::Dungeon> TestDungeon(ScenarioDifficulty difficulty) {
    // The difficulty is written into the record that the config hands out, not into a copy made
    // here, so a later call with another difficulty replaces it.
    auto dungeon = config::Dungeons()->GetDungeonInfo(testDungeonId);
    dungeon->difficulty = ToText(difficulty);
    return dungeon;
}

Callback<> BackTo(const std::string& scene) {
    // The name is captured by value because the callback runs long after the constructor argument
    // that it came from is gone.
    return [scene] {
        ui_services::SceneLoader::Get()->LoadScene({.SceneLogic = Make<ui_services::NormalScene>(scene),
                                                    .loadingSceneType = ui_services::LoadingSceneType::NoneDisplay});
    };
}

class LoadTestAISceneCmd : public Command {
    Inject<TestAIInMode> mode;
    Inject<ScenarioDifficulty> difficulty;
    Inject<player_data::ValidateUserDataSignal> validate;
    Inject<dungeon::LoadDungeonSignal> load;

    void Execute() override {
        // Validation is dispatched before the mode logic is made, because the constructor of that
        // logic reads the current hero.
        validate->Dispatch(Service::Get<player_data::UserData>());
        load->Dispatch(Make<TestAIBattleModeLogic>(mode, difficulty));
    }
};

void BindAITest(Context& context) { context.commandBinder->Bind<LoadTestAISceneSignal>().To<LoadTestAISceneCmd>(); }
// Nothing calls BindAITest by name; it takes effect through this object, which is constructed with
// the program's other globals.
const app::Feature feature("ai test", BindAITest);

// ---- The set-up

class TestFieldAssetsPath : public dungeon::AdventureBattleEnvironmentAssetsPath {
public:
    using AdventureBattleEnvironmentAssetsPath::AdventureBattleEnvironmentAssetsPath;
    // Only the terrain is the test's own; the other asset paths remain those of the dungeon record
    // given to the constructor.
    std::string TerrainPath() const override { return "MapConfig/AI_Test/AI_Test"; }
};

// Keeps the run's clock going where no stages do.
class TestAISystem : public battle::EntitySystemWithTime {
    void Process(float deltaTime) override {
        // One DungeonSystem with its update enabled is enough to leave the clock to the stages;
        // otherwise the run's time would be advanced from two places. With no such system, or with
        // all of them disabled, the clock is advanced here.
        for (auto& stages : entityWorld->systemManager->GetSystems<dungeon::DungeonSystem>())
            if (stages->enableUpdate) return;
        dungeonDataManager->Update(deltaTime);
    }
    // Fetched once, when the system is made, so the run data has to exist by the time
    // InitTestAISystemCmd executes.
    const Ref<dungeon::DungeonDataManager> dungeonDataManager = dungeon::RunData();
};

class InitTestAISystemCmd : public Command {
    void Execute() override {
        auto systems = battle::DungeonService::World()->systemManager;
        systems->SetSystem(Make<TestAISystem>(), battle::GameLoopType::Update, battle::BattleLayer::movement);
    }
};

// No stage is lost by the hero's death, so he would lie there for ever.
Routine FallAndRise(Ref<battle::Entity> hero) {
    // The hero is taken as a Ref by value, so the coroutine holds on to him across the wait.
    constexpr float secondsOnTheGround = 2;
    // Input is released before the death is announced, so that nothing held down carries on while
    // he lies there.
    hero->GetComponent<battle::CharacterInputComponent>()->characterInput->ReleaseAllInput();
    hero->GetComponent<battle::CharacterEventComponent>()->NotifyDeath();
    co_yield Seconds{secondsOnTheGround};
    // Checked after the wait, not before, since the run may end during those two seconds, for
    // instance through the panel's win button.
    if (!dungeon::RunData()->IsDungeonEnd()) app::VORNCoroutiner::StartCoroutine(dungeon::RaiseMainCharacter());
}

// The listener hears of other deaths too, so it compares the dead entity with the main character;
// monsters stay dead.
void LetHeroRise(Ref<battle::Entity> dead) {
    if (dead == battle::DungeonService::MainCharacter()) app::VORNCoroutiner::StartCoroutine(FallAndRise(dead));
}

class TestAIFinishSetupDungeonCmd : public dungeon::BaseFinishSetupDungeonCmd {
    // Goes together with TestAISystem, which advances the clock only while no DungeonSystem has
    // its update enabled. Answer true here and that system steps back.
    bool EnableDungeonUpdate() override { return false; }
    void OnExecute() override { battle::DamageCalculationSystem::ListenToEntityDeath(&LetHeroRise); }
    void PlayBgm() override {}
};

// A floor has stars and rewards of its own, and no place on the map.
class TestFloorWinLogic : public dungeon::OnCharacterTestWinLogic {
public:
    explicit TestFloorWinLogic(Ref<config::BloodyTowerFloorInfo> floor) : floor(std::move(floor)) {}

private:
    Ref<dungeon::DungeonWinParameter> GenerateDungeonWinParameter() override {
        // The result is generated from the floor's record instead of the test dungeon's, and the
        // second argument is left empty.
        return dungeon::RunData()->GenerateBloodyWinParameter(*floor, {});
    }
    Ref<config::BloodyTowerFloorInfo> floor;
};

}

// ---- The mode

TestAIBattleModeLogic::TestAIBattleModeLogic(TestAIInMode mode, ScenarioDifficulty difficulty, const std::string& from)
    : TryModeLogic(TestDungeon(difficulty), player_data::CurrentHero(), BackTo(from)),
      mode(mode),
      dungeonInfo(TryModeLogic::CurrentlyEnterDungeonInfo()) {
    // Both modes start from the test dungeon's record. The initializer above names TryModeLogic
    // explicitly, because the override in this class would return dungeonInfo while it is still
    // being set.
    if (mode == TestAIInMode::BloodyTower) {
        const auto floor = config::GetConfig<config::BloodyTowerConfig>()->GetBloodyTowerFloorInfo(testFloor);
        // From here on the overrides that report the dungeon answer with the floor, though the
        // base was built with the test dungeon.
        dungeonInfo = floor;
        assetsPath = Make<dungeon::BloodyTowerEnvironmentAssetsPath>(floor);
        winLogic = Make<TestFloorWinLogic>(floor);
    } else {
        assetsPath = Make<TestFieldAssetsPath>(TestDungeon(difficulty));
    }
}

battle::BattleMode TestAIBattleModeLogic::BattleMode() const {
    return mode == TestAIInMode::Adventure ? battle::BattleMode::AI_Mode : battle::BattleMode::BloodyTower;
}

Ref<config::MonsterData> TestAIBattleModeLogic::GenerateMonsterData(int groupId, int subId, int level) {
    // On the field the base finds the monster's rows. In the tower the level row is looked up for
    // floor 1 whatever level is asked for, while the basic row depends on the group and sub id
    // alone.
    if (mode == TestAIInMode::Adventure) return TryModeLogic::GenerateMonsterData(groupId, subId, level);
    return Make<config::MonsterData>(
        groupId, subId, level, Make<dungeon::BloodyTowerModeFindMonsterLevelStats>(groupId, subId, level, testFloor),
        Make<dungeon::BloodyTowerModeFindMonsterBasicStats>(groupId, subId));
}

void TestAIBattleModeLogic::ProtectMapBindingContext(Context& context) {
    auto& steps = dungeon::BeginSetup(context);
    steps.To<dungeon::InitBattleEnvironmentCmd>();
    dungeon::AddWorldSteps(steps);
    // Has to come after the world steps, because its Execute takes the system manager from
    // DungeonService::World().
    steps.To<InitTestAISystemCmd>();
    dungeon::AddPoolAndInterfaceSteps(steps);
    // The panel goes in through a virtual method, so a derived mode can show another one without
    // repeating this list.
    AddPanelStep(steps);
    steps.To<dungeon::InitBattleCameraCmd>();
    steps.To<dungeon::SpawnMainCharacterCmd>();
    steps.To<dungeon::InitDungeonSystemCmd>();
    // Listed after both the camera and the hero's spawn, the two things that it brings together.
    steps.To<dungeon::SetMainCameraTargetCmd>();
    steps.To<TestAIFinishSetupDungeonCmd>();
    steps.To<battle::InitBattleGizmoDrawCmd>();
}

void TestAIBattleModeLogic::AddPanelStep(CommandBinding& steps) const { steps.To<InitTestAIInterfaceCmd>(); }

}
