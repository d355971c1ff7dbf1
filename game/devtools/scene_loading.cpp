/*
 * Offers two small tools for loading. One goes to another scene through the loading screen when a
 * key is pressed, and lives on through the change until the loader calls it back; then it removes
 * itself. The other opens a downloaded bundle and logs whether a resource is listed in it.
 */
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/io/input.h"
#include "engine/scene/scenes.h"
#include "game/devtools/test_scenes.h"
#include "game/outside/asset_bundles.h"
#include "game/ui_services/scene_loader.h"

namespace devtools {
namespace {

using namespace ui_services;

// The key P leads through the loading screen to the scene "TestMovement", with an asset to load on the way.
class TestSceneLoader : public Component {
    RECORD(TestSceneLoader, Component)

protected:
    // The loader calls Finish on this component after the scene has changed, so its object must
    // outlive the scene it was made in.
    void OnCreate() override { gameObject->KeepThroughScenes(); }
    void OnFrame() override {
        // Leaving by way of DevScene ends the tool too, and the return skips the key check on an
        // object that is going away.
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

// Whether a downloaded bundle holds a resource.
class Test : public Component {
    RECORD(Test, Component)
    FIELD(std::string, bundle) = "characters";
    FIELD(std::string, asset) = "Characters/Group_1/1/1_1_Prefab";
    void Load() {
        const std::string file = services::AssetBundleManager::GetDirectory() + "/" + bundle;
        if (!files::Exists(file)) return LogRoutineError("There is no bundle {}", file);
        const auto paths = AssetBundle::Open(file)->paths;
        // Both sides are put in lower case, so case doesn't matter, but the whole path must match,
        // not a part of it.
        const bool isMissing = std::ranges::find(paths, ToLower(asset), ToLower) == paths.end();
        Log("{} is missing: {}", asset, ToText(isMissing));
    }
};

const DevTool tools[] = {
    {"Scenes: loading", RunHarness<TestSceneLoader>({{"P", "Load a scene"}})},
    {"Scenes: a bundle", RunTool<Test>({{"Look into it", &Test::Load}})},
};

}
}
