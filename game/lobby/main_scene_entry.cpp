#include "game/lobby/main_scene_entry.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/ui_services/scene_loader.h"

namespace lobby {
namespace {

class CheckAndLoadMainSceneCmd : public Command {
    Inject<bool> showModel;
    Inject<Callback<>> onFinish;
    void Execute() override {
        if (app::Service::Get<app::GameStaticData>()->GetCurrentScene() == "Main") return onFinish.Get()();
        ui_services::SceneLoader::Get()->LoadScene({
            .SceneLogic = Make<ui_services::NormalScene>("Main"),
            .onFinish = onFinish,
            .enableTip = true,
            .loadingSceneType =
                showModel ? ui_services::LoadingSceneType::Model : ui_services::LoadingSceneType::Static,
            .autoDestroyLoadingScene = false,
            .minTime = 1,
        });
    }
};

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
