#include "engine/core/log.h"
#include "engine/io/input.h"
#include "game/devtools/test_scenes.h"
#include "game/ui_services/scene_loader.h"

namespace devtools {
namespace {

using namespace ui_services;

// The key P leads through the loading screen to the scene "TestMovement", with an asset to load on the way.
class TestSceneLoader : public Component {
    RECORD(TestSceneLoader, Component)

protected:
    void OnCreate() override { gameObject->KeepThroughScenes(); }
    void OnFrame() override {
        if (Scenes::Active() == "DevScene") return gameObject->Destroy();
        if (Input::Pressed("P")) Load();
    }

private:
    void Load() {
        auto loaded = [](const Ref<Object>&) { Log("The asset is loaded"); };
        sceneLoader->LoadScene({.SceneLogic = Make<NormalScene>("TestMovement"),
                                .preloadSceneAssets = {Make<LoadAssetRequest>("GUIPrefabs/DevTools/Log", loaded)},
                                .onFinish = {this, &TestSceneLoader::Finish}});
    }
    void Finish() {
        Log("Finish load scene and preload assets, do something");
        gameObject->Destroy();  // P is a button of the game too
    }
    const Ref<SceneLoader> sceneLoader = Make<SceneLoader>();
};

const DevTool tool("Scenes: loading", RunHarness<TestSceneLoader>({{"P", "Load a scene"}}));

}
}
