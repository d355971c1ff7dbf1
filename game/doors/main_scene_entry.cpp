/*
 * Brings the game to the main scene and lets a screen appear there. ShowInMainScene sends a signal
 * whose command loads the scene if needed and then calls back; the callback starts a routine that
 * shows the screen a frame later and only then removes the loading screen.
 */
#include "game/doors/main_scene_entry.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/ui_services/scene_loader.h"
#include "game/ui_services/sound_manager.h"

namespace lobby {
namespace {

class CheckAndLoadMainSceneCmd : public Command {
    Inject<bool> showModel;
    Inject<Callback<>> onFinish;
    void Execute() override {
        // Here the callback runs inside the dispatch, and the music is left as it is.
        if (app::Session()->GetCurrentScene() == "Main") return onFinish.Get()();
        // The loading screen is told not to go by itself, since ShowInNextFrame lifts it once the
        // new screen is up.
        ui_services::SceneLoader::Get()->LoadScene({
            .SceneLogic = Make<ui_services::NormalScene>("Main"),
            .onFinish = {this, &CheckAndLoadMainSceneCmd::Arrive},
            .enableTip = true,
            .loadingSceneType =
                showModel ? ui_services::LoadingSceneType::Model : ui_services::LoadingSceneType::Static,
            .autoDestroyLoadingScene = false,
            .minTime = 1,
        });
    }

    // Many of the screens that may come first have no music of their own.
    void Arrive() {
        app::Service::Get<ui_services::SoundManager>()->playMusic(ui_services::MusicScene::MAIN);
        onFinish.Get()();
    }
};

// The callback is taken by value because the routine outlives the call that starts it; a reference
// could dangle after the yield.
Routine ShowInNextFrame(Callback<> show) {
    co_yield NextFrame{};
    show();
    ui_services::SceneLoader::Get()->ForceDestroyLoadingScreen();
}

}

void ShowInMainScene(Callback<> show, bool enableInterstitialAds) {
    auto onMainScene = [show] { app::VORNCoroutiner::StartCoroutine(ShowInNextFrame(show)); };
    app::SignalManager::Get<CheckAndLoadMainSceneSignal>()->Dispatch(true, onMainScene, enableInterstitialAds);
}

static void BindMainSceneEntry(Context& context) {
    context.commandBinder->Bind<CheckAndLoadMainSceneSignal>().To<CheckAndLoadMainSceneCmd>();
}
static const app::Feature feature("main scene entry", BindMainSceneEntry);

}
