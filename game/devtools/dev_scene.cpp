/*
 * The developers' start scene and the scene where an AI test is chosen. Their buttons mostly
 * dispatch a signal and leave the loading of the scene to whoever listens to it. The start scene
 * also lists the registered DevTools, one cell for each, and a click on a cell opens its tool.
 * When it starts it makes sure that one WayBack object exists, which outlives scene changes and
 * leads back here.
 */
#include "engine/scene/assets.h"
#include "engine/scene/scenes.h"
#include "engine/ui/lists.h"
#include "game/app/coroutiner.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/devtools/test_scenes.h"
#include "game/ui_services/scene_loader.h"

namespace devtools {
namespace {

using app::SignalManager;
using config::ScenarioDifficulty;

class ToolCell : public Component {
    RECORD(ToolCell, Component)
    FIELD(Ref<Label>, label);
    // Keeps a pointer to the tool and no copy, so the tool must live at least as long as the cell.
    void Show(const DevTool& toShow) {
        tool = &toShow;
        gameObject->name = label->text = tool->title;
    }

protected:
    void OnCreate() override {
        // The tool is looked up at the click and not when the handler is added. Show must have run
        // by then, and if it runs again the cell opens the newer tool.
        OnClick(gameObject).Add([this] { tool->Open(); });
    }

private:
    const DevTool* tool = nullptr;
};

// Once the developers' scene has been open, F1 leads back to it from anywhere.
class WayBack : public Component {
    RECORD(WayBack, Component)

protected:
    void OnFrame() override {
        if (!Input::Pressed("F1")) return;
        // The scene loader gives up first, so that a change of scene it may have in hand doesn't
        // compete with the load below.
        ui_services::SceneLoader::Get()->GiveUp();
        Scenes::Load("DevScene");
    }
};

class DevSceneView : public Component {
    RECORD(DevSceneView, Component)
    FIELD(Ref<Button>, btn_main);
    FIELD(Ref<Button>, btn_dungeon);
    FIELD(Ref<Button>, btn_AI);
    FIELD(Ref<Button>, btn_pvp);
    FIELD(Ref<Button>, btn_raid);
    FIELD(Ref<Button>, btn_daily);
    FIELD(Ref<ListView>, tools);

protected:
    void OnStart() override {
        // No scene name is given here, so this button isn't checked and stays as the scene has it.
        Wire<app::LoadTitleSceneSignal>(btn_main);
        Wire<LoadTestDungeonSceneSignal>(btn_dungeon, "TestDungeonScene");
        Wire<LoadTestPvpSceneSignal>(btn_pvp, "TestPvP");
        Wire<LoadTestRaidSceneSignal>(btn_raid, "TestRaid");
        Wire<LoadTestDailyChallengeSceneSignal>(btn_daily, "TestDailyChallenge");
        btn_AI->OnClick().Add([] {
            // The AI test needs a hero to play, so one is chosen before the signal goes out.
            PlayAs(1, 1);
            SignalManager::Get<LoadTestAIPrepareSceneSignal>()->Dispatch();
        });
        ShowTools();
        // This runs on each visit to the scene. As the object is kept through scene changes,
        // adding it unchecked would leave one more after each return.
        if (Scenes::All<WayBack>().empty()) GameObject::New("WayBack")->Add<WayBack>()->gameObject->KeepThroughScenes();
    }

private:
    // A scene that doesn't exist keeps its button closed.
    template <class S>
    static void Wire(const Ref<Button>& button, const std::string& scene = {}) {
        // The signal is fixed by the template argument, so the handler needs no captures.
        button->OnClick().Add([] { SignalManager::Get<S>()->Dispatch(); });
        if (!scene.empty()) button->SetUsable(Assets::Exists("Scenes/" + scene));
    }
    void ShowTools() const {
        auto& all = DevTool::All();
        // The list asks for cells by index, and cell number n shows the n-th registered tool.
        tools->Show<ToolCell>(int(all.size()), [&](ToolCell& cell, int index) { cell.Show(*all[std::size_t(index)]); });
    }
};

class TestAIPrepareScene : public Component {
    RECORD(TestAIPrepareScene, Component)
    FIELD(Ref<GameObject>, btn_back);
    FIELD(Ref<GameObject>, btn_adventure);
    FIELD(Ref<GameObject>, btn_bloody);
    FIELD(Ref<GameObject>, btn_Normal);
    FIELD(Ref<GameObject>, btn_Hard);
    FIELD(Ref<GameObject>, btn_Hell);
    FIELD(Ref<GameObject>, btn_Insane);
    FIELD(Ref<GameObject>, btnLevel);

protected:
    void OnCreate() override {
        Begin(btn_Normal, TestAIInMode::Adventure, ScenarioDifficulty::NORMAL);
        Begin(btn_Hard, TestAIInMode::Adventure, ScenarioDifficulty::HARD);
        Begin(btn_Hell, TestAIInMode::Adventure, ScenarioDifficulty::HELL);
        Begin(btn_Insane, TestAIInMode::Adventure, ScenarioDifficulty::INSANE);
        // The bloody tower has one button only and is entered at normal difficulty.
        Begin(btn_bloody, TestAIInMode::BloodyTower, ScenarioDifficulty::NORMAL);
        OnClick(btnLevel).Add([] { SignalManager::Get<LoadTestLevelDesignSceneSignal>()->Dispatch(); });
    }

private:
    static void Begin(const Ref<GameObject>& button, TestAIInMode mode, ScenarioDifficulty difficulty) {
        // The mode and difficulty are captured by value, because the click comes long after Begin
        // has returned.
        OnClick(button).Add([=] { SignalManager::Get<LoadTestAISceneSignal>()->Dispatch(mode, difficulty); });
    }
};

const Registered<ToolCell, DevSceneView, TestAIPrepareScene> registered;

}
}
