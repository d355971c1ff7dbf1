#include "game/lobby/main_scene_entry.h"
#include "game/app/game_static_data.h"
#include "game/app/scene_loader.h"
#include "game/app/service.h"

namespace lobby {
namespace {

class CheckAndLoadMainSceneCmd : public Command {
    Inject<bool> showModel;
    Inject<Callback<>> onFinish;
    void Execute() override {
        if (app::Service::Get<app::GameStaticData>()->GetCurrentScene() == "Main") return onFinish.Get()();
        app::SceneLoader::Get()->LoadScene({
            .SceneLogic = Make<app::NormalScene>("Main"),
            .onFinish = onFinish,
            .enableTip = true,
            .loadingSceneType = showModel ? app::LoadingSceneType::Model : app::LoadingSceneType::Static,
            .autoDestroyLoadingScene = false,
            .minTime = 1,
        });
    }
};

}

void BindMainSceneEntry(Context& context) { context.commandBinder->Bind<CheckAndLoadMainSceneSignal>().To<CheckAndLoadMainSceneCmd>(); }

}
