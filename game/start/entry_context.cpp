#include "game/start/entry_context.h"
#include "engine/scene/assets.h"
#include "game/ui_services/scene_loader.h"
#include "game/app/service.h"
#include "game/start/start_up.h"
#include "game/config/config_manager.h"
#include "game/ui_services/assets_loader.h"
#include "game/app/feature.h"

namespace start {

static Registered<GameInitController, EntryContextView> components;

void GameInitController::OnCreate() {
    Scenes::Load(Assets::Settings<BuildConfig>()->isBuildDev ? "DevScene" : "TitleScene");
}
void GameInitController::Init(Callback<> finish) {
    if (hasInit) return finish();
    onInitFinish = std::move(finish);
    if (!Context::Root()) Copy(Assets::Load<GameObject>("GUIPrefabsLocal/EntryContext"));
}
void GameInitController::FinishInit() {
    hasInit = true;
    std::exchange(onInitFinish, {})();
}

void EntryContextView::OnStart() {
    gameObject->KeepThroughScenes();
    Begin(Make<EntryContext>());
}

void EntryContext::MapBindings() { Feature::BindAll(*this); }

void EntryContext::Launch() {
    auto system = Make<DefaultSystem>();
    auto resources = Make<ui_services::ResourcesSubSystem>();
    auto gameLoop = Make<GameLoopSubSytem>();
    auto config = Make<config::ConfigSubSystem>();
    for (Ref<SubSystem> part : {Ref<SubSystem>(resources), Ref<SubSystem>(gameLoop), Ref<SubSystem>(config),
                                Ref<SubSystem>(Make<ui_services::SceneLoaderSubSystem>())})
        system->AddSubSystem(part);
    Service::Set<DefaultSystem>(system);
    system->StartUp();

    injectionBinder->BindValue<DefaultSystem>(system).CrossContext();
    injectionBinder->BindValue<ui_services::ResourcesSubSystem>(resources).CrossContext();
    injectionBinder->BindValue<GameLoopSubSytem>(gameLoop).CrossContext();
    injectionBinder->BindValue<config::ConfigManager>(config->GetConfigManager()).CrossContext();
    injectionBinder->Get<FinishSetupSubSystemsSignal>()->Dispatch();
}

void EntryContext::RemoveContext() {
    if (auto system = Service::Get<DefaultSystem>()) system->ShutDown();
    Service::ResetAll();
    GameInitController::hasInit = false;
}

}
