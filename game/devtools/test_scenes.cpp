/*
 * Runs the developers' tools and opens the test scenes. Tools enter a shared list as they are
 * constructed; opening one remembers it and runs its callback. For a harness, that callback stores
 * a setup function and loads a scene, whose OnStart then runs the function. The hero functions
 * swap the account that Service holds, and InitTest builds a small system when there is no
 * session. The load signals are bound to commands that each open one scene.
 */
#include "game/devtools/test_scenes.h"
#include "engine/scene/scenes.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/app/system.h"
#include "game/config/config_manager.h"
#include "game/devtools/scene_pieces.h"
#include "game/player_data/user_data_utils.h"
#include "game/player_data/validation.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/assets_loader.h"
#include "game/ui_services/scene_loader.h"
#include "game/ui_services/sound_manager.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace devtools {

using namespace app;
using player_data::CurrentHero;
using player_data::UserData;
using player_data::UserDataUtils;
namespace Utils = ui_services::Utils;

static const Registered<HarnessScene> registered;

// ---- The tools

static std::vector<const DevTool*>& Tools() {
    // A function-local static is made on first use, so tools that are statics in other source
    // files can register whatever the order of initialisation.
    static std::vector<const DevTool*> tools;
    return tools;
}

DevTool::DevTool(std::string title, Callback<> open) : title(std::move(title)), open(std::move(open)) {
    auto& tools = Tools();
    // Reads the member, since the parameter has been moved from. A tool goes after those of equal
    // title: a second B added to A, B, C lands before C. The list keeps the bare address, so a
    // tool must live as long as the list is used.
    tools.insert(std::ranges::upper_bound(tools, this->title, {}, &DevTool::title), this);
}
const std::vector<const DevTool*>& DevTool::All() { return Tools(); }

void DevTool::Open() const {
    // Set before the callback runs, because the harness scene takes its heading from here.
    opened = this;
    open();
}

void HarnessScene::Open(Begin begin, const std::string& scene) {
    // Held in a static, since the scene object that will run it comes only with the load.
    chosen = std::move(begin);
    Scenes::Load(scene);
}

void HarnessScene::OnStart() {
    if (DevTool::opened) title->text = DevTool::opened->title;
    // Empty until the first Open, and then no harness object is made. It isn't cleared after use,
    // so loading the scene again repeats the last setup.
    if (chosen) chosen(*this, GameObject::New("Harness"));
}

void HarnessScene::AddKey(const HarnessKey& key) {
    Utils::InstantiatePrefab<KeyButton>("GUIPrefabs/DevTools/KeyButton", keys)->Show(key.key, key.effect);
}
void HarnessScene::AddFields(const Ref<Component>& edited, const Type* type) { ShowFields(edited, type, keys); }
void HarnessScene::AddAction(const std::string& name, Callback<> run) {
    auto button = Utils::AddChild("GUIPrefabs/DevTools/ActionButton", keys);
    button->name = button->GetBelow<Label>()->text = name;
    OnClick(button).Add([run = std::move(run)] { run(); });
}

// ---- The hero

Ref<player_data::MainCharacterData> PlayAs(int groupId, int subId) {
    auto account = UserDataUtils::InitDataTest(groupId, subId);  // an unknown hero leaves the one in play
    Service::Unset<UserData>();
    Service::Set<UserData>(account);
    return CurrentHero();
}

Ref<player_data::MainCharacterData> PlayAsTestHero() {
    auto hero = PlayAs(1, 1);
    // Must come after PlayAs, as the account is fetched from Service and has to be the new one.
    SignalManager::Get<player_data::ValidateUserDataSignal>()->Dispatch(Service::Get<UserData>());
    Service::Get<tutorial::TutorialManager>()->Enable = false;
    return hero;
}

void InitTest() {
    if (app::Session()) return;
    auto system = Make<DefaultSystem>();
    system->AddSubSystem(Make<ui_services::ResourcesSubSystem>());
    system->AddSubSystem(Make<RoutineRunnerSubSystem>());
    system->AddSubSystem(Make<config::ConfigSubSystem>());
    Service::CheckAndSetNewService<DefaultSystem>(system);
    // The subsystems are added before this, so that they are in place when the system starts.
    system->StartUp();
    Service::Set<GameStaticData>(Make<GameStaticData>());
    Service::Set<ui_services::SoundManager>(GameObject::New("SoundManager")->Add<ui_services::SoundManager>());
}

// ---- The ways to the test scenes

namespace {

// The binding names a command type and passes no arguments, so each scene has a subclass whose
// default constructor supplies its name.
class LoadTestSceneCmd : public Command {
protected:
    explicit LoadTestSceneCmd(std::string scene) : scene(std::move(scene)) {}
    void Execute() override {
        ui_services::SceneLoader::Get()->LoadScene({.SceneLogic = Make<ui_services::NormalScene>(scene),
                                                    .loadingSceneType = ui_services::LoadingSceneType::NoneDisplay});
    }

private:
    std::string scene;
};
struct LoadTestDungeonSceneCmd : LoadTestSceneCmd {
    LoadTestDungeonSceneCmd() : LoadTestSceneCmd("TestDungeonScene") {}
};
struct LoadTestLevelDesignSceneCmd : LoadTestSceneCmd {
    LoadTestLevelDesignSceneCmd() : LoadTestSceneCmd("TestLevelDesign") {}
};
struct LoadTestPvpSceneCmd : LoadTestSceneCmd {
    LoadTestPvpSceneCmd() : LoadTestSceneCmd("TestPvP") {}
};
struct LoadTestRaidSceneCmd : LoadTestSceneCmd {
    LoadTestRaidSceneCmd() : LoadTestSceneCmd("TestRaid") {}
};
struct LoadTestDailyChallengeSceneCmd : LoadTestSceneCmd {
    LoadTestDailyChallengeSceneCmd() : LoadTestSceneCmd("TestDailyChallenge") {}
};
// Loads directly, without the SceneLoader that the other commands go through.
struct LoadTestAIPrepareSceneCmd : Command {
    void Execute() override { Scenes::Load("AIPrepareScene"); }
};

void BindTestScenes(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<LoadTestDungeonSceneSignal>().To<LoadTestDungeonSceneCmd>();
    commands.Bind<LoadTestAIPrepareSceneSignal>().To<LoadTestAIPrepareSceneCmd>();
    commands.Bind<LoadTestLevelDesignSceneSignal>().To<LoadTestLevelDesignSceneCmd>();
    commands.Bind<LoadTestPvpSceneSignal>().To<LoadTestPvpSceneCmd>();
    commands.Bind<LoadTestRaidSceneSignal>().To<LoadTestRaidSceneCmd>();
    commands.Bind<LoadTestDailyChallengeSceneSignal>().To<LoadTestDailyChallengeSceneCmd>();
}
// A static object carries the binder out of this unnamed namespace, where no other file could call
// it by name.
const Feature feature("test scenes", BindTestScenes);

}

}
