/*
 * Takes the game from one scene to the next by way of the loading screen, and sets the speed of
 * game time. LoadScene checks the request, stops what the old scene had running and starts Run,
 * which shows the loading screen, enters the scene, loads the assets and calls onFinish, in that
 * order. The session's loading flag keeps a second load out meanwhile. Errors caught in Run end in
 * Fail, which offers a retry, while GiveUp abandons a load from outside.
 */
#include "game/ui_services/scene_loader.h"
#include "engine/core/log.h"
#include "engine/scene/scenes.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/ui_services/common_popups.h"

namespace ui_services {

using namespace app;

AbsSceneLogic::AbsSceneLogic(std::string sceneName) : sceneName(std::move(sceneName)) {}

Ref<SceneLoader> SceneLoader::Get() {
    return Service::Get<DefaultSystem>()->GetSubSystem<SceneLoaderSubSystem>()->SceneLoader();
}

void SceneLoader::LoadScene(LoadSceneRequest request) {
    auto session = app::Session();
    if (session->IsInLoadingScene()) return LogError("Is in loading scene");
    // Checked before anything is stopped, so a wrong name leaves the current scene's coroutines
    // and sound running.
    if (!Assets::Exists("Scenes/" + request.SceneLogic->SceneName()))
        return Fail(Error(ErrorKind::MissingKey, "there is no scene " + request.SceneLogic->SceneName()));
    session->SetInLoadingScene(true);
    session->isInTutorial = false;
    // Has to come before OnExecute and Run, or it would also stop the coroutines that they start.
    VORNCoroutiner::StopAllCoroutine();
    request.SceneLogic->OnExecute();
    curProgress = 0;
    EndSoundAndPace();
    VORNCoroutiner::StartCoroutine(Run(std::move(request)));
}

void SceneLoader::EndSoundAndPace() {
    auto sound = Service::Get<SoundManager>();
    sound->stopMusic();
    sound->StopAmbience();
    sound->StopUnfinished();
    sound->ClearCacheBgmAndAmbience();
    SignalManager::Get<ScaleGameTimeSignal>()->Dispatch(1);
}

void SceneLoader::AddProgress(float progress) {
    curProgress = std::clamp(curProgress + progress, 0.0f, 1.0f);
    if (loadingSceneView) loadingSceneView->UpdateProgressBar(curProgress);
}

// An asset that is missing tells its own request and is passed over.
static Ref<LoadAssetRequest> Watched(const Ref<LoadAssetRequest>& wanted, const std::shared_ptr<bool>& answered) {
    // Wraps the request so that success and failure both end the wait in LoadAssets. The flag is
    // shared because an answer may still arrive after that routine has been stopped.
    return Make<LoadAssetRequest>(
               wanted->resourcePath,
               [=](const Ref<Object>& asset) {
                   *answered = true;
                   wanted->assetSuccessDelegate(asset);
               },
               [=](const std::string& path) {
                   *answered = true;
                   wanted->assetFailureDelegate(path);
               })
        ->AddAssetProgressDelegate(wanted->assetProgressDelegate);
}

Routine SceneLoader::Run(LoadSceneRequest request) {
    try {
        co_yield ShowLoadingScreen(request);
        co_yield EnterScene(request);
        co_yield LoadAssets(request.preloadSceneAssets);
        // The clamp in AddProgress makes this fill the bar, whatever the steps before added up to.
        AddProgress(1);
        co_yield Seconds{0.02f};
        request.onFinish();
        if (request.autoDestroyLoadingScene) ForceDestroyLoadingScreen();
    } catch (const std::exception& error) {
        Fail(error);
    }
}

Routine SceneLoader::ShowLoadingScreen(LoadSceneRequest request) {
    Scenes::Load("LoadingScene");
    co_yield NextFrame{};
    loadingSceneView = Scenes::First<LoadingScreen>(true);
    if (request.enableInterstitialAds) loadingSceneView->EnableInterstitialAds();
    loadingSceneView->Active(request.loadingSceneType);
    if (request.enableTip) loadingSceneView->EnableTip();
    while (!loadingSceneView->IsFinishAds()) co_yield NextFrame{};
}

Routine SceneLoader::EnterScene(LoadSceneRequest request) {
    const std::string scene = request.SceneLogic->SceneName();
    load = Scenes::LoadInBackground(scene);
    // Held back so that the new scene can't replace the loading screen before the bar has run its
    // share.
    load->allowActivation = false;
    // The bar never runs ahead of the load, and takes its least time.
    const float share = request.preloadSceneAssets.empty() ? 1 : SCENE_PERCENTAGE;
    for (float shown = 0; shown < 1;) {
        const float loaded = load->progress >= 0.9f ? 1 : load->progress, before = shown;
        // With a minTime of 2 a frame adds at most 1/60, so this takes about 60 frames; with 0 the
        // bar simply follows the load.
        shown = std::min(loaded, request.minTime > 0 ? shown + 1 / (request.minTime * 30) : loaded);
        AddProgress((shown - before) * share);
        co_yield NextFrame{};
    }
    if (!Assets::Load<GameObject>("Scenes/" + scene))
        Raise(ErrorKind::BadData, "the scene " + scene + " can't be read");
    // Set before activation, so that the session already names the new scene when its objects
    // start.
    app::Session()->SetCurrentScene(scene);
    load->allowActivation = true;
    co_yield Until([&] { return load->done; });
    co_yield NextFrame{};
}

Routine SceneLoader::LoadAssets(std::vector<Ref<LoadAssetRequest>> wanted) {
    auto resources = Service::Get<DefaultSystem>()->GetSubSystem<ResourcesSubSystem>();
    for (auto& asset : wanted) {
        auto answered = std::make_shared<bool>(false);
        resources->Load(Watched(asset, answered));
        co_yield Until([&] { return *answered; });
        // The assets load one after another and share 0.6 of the bar evenly: three of them add 0.2
        // each.
        AddProgress(ASSETS_PERCENTAGE / float(wanted.size()));
    }
}

void SceneLoader::Fail(const std::exception& error) {
    LogException(error, "entering a scene");
    ForceDestroyLoadingScreen();
    // Cleared before the error is shown, as LoadScene refuses every request while it is set.
    app::Session()->SetInLoadingScene(false);
    SignalManager::Get<ShowErrorPopupSignal>()->Dispatch(
        {LocalizationText::GetString("ERROR_WHEN_LOAD_SCENE"), LocalizationText::BTN_RETRY,
         [] { SignalManager::Get<LoadTitleSceneSignal>()->Dispatch(); }});
}

void SceneLoader::ForceDestroyLoadingScreen() {
    if (loadingSceneView) loadingSceneView->ForceDestroy();
}

void SceneLoader::GiveUp() {
    VORNCoroutiner::StopAllCoroutine();
    if (load) load->allowActivation = false;  // or it would still replace the next scene
    EndSoundAndPace();
    // Searched for in the scenes, since loadingSceneView is set only a frame after the loading
    // scene is asked for.
    for (auto& screen : Scenes::All<LoadingScreen>(true)) screen->ForceDestroy();
    app::Session()->SetInLoadingScene(false);  // its screen may still have been to come
}

void GameTimeScale::Set(float scale) {
    // Worked out before Time::scale and lastSet change, because WithoutSlowMotion compares the
    // two. At speed 2, Set(0.3f) keeps 2 as the unslowed scale; a later Set(1) makes it 1.
    unslowed = scale >= 1 ? scale : std::max(scale, WithoutSlowMotion());
    Time::scale = lastSet = scale;
    ++timesSet;
}

namespace {
class ScaleGameTimeCmd : public Command {
    Inject<float> scale;
    void Execute() override { GameTimeScale::Set(scale); }
};
const Feature feature("pace", [](Context& context) {
    context.commandBinder->Bind<ScaleGameTimeSignal>().To<ScaleGameTimeCmd>();
});
}

}
