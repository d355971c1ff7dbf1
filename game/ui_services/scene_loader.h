#pragma once
#include "engine/core/signal.h"
#include "game/ui_services/loading_screen.h"
#include "game/app/system.h"
#include "game/ui_services/assets_loader.h"

namespace ui_services {

// The scene to load, and what it does before: a battle seeds its draws here.
class AbsSceneLogic : public Object {
public:
    explicit AbsSceneLogic(std::string sceneName);
    virtual void OnExecute() {}
    const std::string& SceneName() const { return sceneName; }

private:
    std::string sceneName;
};

class NormalScene : public AbsSceneLogic {
public:
    using AbsSceneLogic::AbsSceneLogic;
};

// One way from scene to scene.
//     loader->LoadScene({.SceneLogic = Make<NormalScene>("Main"), .onFinish = [] { … }, .enableTip = true,
//     .autoDestroyLoadingScene = false});
struct LoadSceneRequest {
    Ref<AbsSceneLogic> SceneLogic;
    std::vector<Ref<LoadAssetRequest>> preloadSceneAssets;
    Callback<> onFinish;  // scene and assets are there
    bool enableTip = false;
    LoadingSceneType loadingSceneType = LoadingSceneType::Model;
    bool autoDestroyLoadingScene = true;  // else the caller ends it, once its own screen stands
    float minTime = 0;                    // seconds, at 30 frames each
    bool enableInterstitialAds = false;   // an advertisement may come first
};

// Leads from one scene through the loading screen to the next. While it is under way, further requests are refused.
class SceneLoader : public Object {
public:
    static constexpr float SCENE_PERCENTAGE = 0.4f, ASSETS_PERCENTAGE = 0.6f;  // of the bar
    static Ref<SceneLoader> Get();

    void LoadScene(LoadSceneRequest request);
    void ForceDestroyLoadingScreen();
    void GiveUp();  // for a caller that leads elsewhere itself, at any moment of a load

private:
    static void EndSoundAndPace();  // what the scene that is left played, and its speed of time
    Routine Run(LoadSceneRequest request);
    Routine ShowLoadingScreen(LoadSceneRequest request);
    Routine EnterScene(LoadSceneRequest request);
    Routine LoadAssets(std::vector<Ref<LoadAssetRequest>> wanted);
    void AddProgress(float progress);
    void Fail(const std::exception& error);
    float curProgress = 0;
    Ref<SceneLoad> load;
    Ref<LoadingScreen> loadingSceneView;
};

class SceneLoaderSubSystem : public app::SubSystem {
public:
    void StartUp() override { sceneLoader = Make<ui_services::SceneLoader>(); }
    const Ref<ui_services::SceneLoader>& SceneLoader() const { return sceneLoader; }

private:
    Ref<ui_services::SceneLoader> sceneLoader;
};

class ScaleGameTimeSignal : public Signal<float> {};

// What that signal does. It remembers the scale that a slow motion has put aside.
class GameTimeScale {
public:
    static void Set(float scale);
    static float WithoutSlowMotion() { return Time::scale == lastSet ? unslowed : Time::scale; }
    static int TimesSet() { return timesSet; }

private:
    static inline float lastSet = 1, unslowed = 1;
    static inline int timesSet = 0;
};

}
