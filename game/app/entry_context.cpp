/*
 * Brings the application up and takes it down. Init() copies the EntryContext object if there is
 * no root context yet; its view then begins a context that binds the features and starts the
 * subsystems. Launch() ends by dispatching FinishSetupSubSystemsSignal, and FinishInit() marks the
 * game as set up and calls what Init() was given. RemoveContext() clears that mark, so a later
 * Init() no longer returns at once.
 */
#include "game/app/entry_context.h"
#include "engine/assets.h"
#include "game/app/scene_loader.h"
#include "game/app/service.h"
#include "game/app/start_up.h"
#include "game/app/title_scene.h"
#include "game/app/user_data_validation.h"
#include "game/config/config_manager.h"
#include "game/lobby/main_scene_entry.h"
#include "game/lobby/main_scene_popup.h"
#include "game/lobby/setting_popup.h"
#include "game/player_data/resource_commands.h"
#include "game/ui_services/assets_loader.h"
#include "game/ui_services/change_language_popup.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/waiting_response.h"

namespace app {

static Registered<GameInitController, EntryContextView> components;

// Each feature binds its own signals, commands and mediators. The order is that of their first need.
static constexpr void (*bindingSets[])(Context&) = {
    BindStartUp,
    BindTitleScene,
    BindUserDataValidation,
    [](Context& context) { player_data::BindResourceCommands(*context.commandBinder); },
    [](Context& context) { ui_services::BindCommonPopups(*context.commandBinder); },
    [](Context& context) { ui_services::BindWaitingResponse(*context.commandBinder); },
    [](Context& context) { ui_services::BindChangeLanguage(*context.commandBinder); },
    lobby::BindMainSceneEntry,
    lobby::BindMainScreen,
    lobby::BindSettingPopup,
};

void GameInitController::OnCreate() { Scenes::Load(Assets::Settings<BuildConfig>()->isBuildDev ? "DevScene" : "TitleScene"); }
void GameInitController::Init(Callback<> finish) {
    if (hasInit) return finish();
    onInitFinish = std::move(finish);
    // If a root context is already there, no second one is made, and the callback just waits for
    // FinishInit().
    if (!Context::Root()) Copy(Assets::Load<GameObject>("GUIPrefabsLocal/EntryContext"));
}
void GameInitController::FinishInit() {
    hasInit = true;
    // The callback is taken out before it runs, so it is not kept afterwards. If it calls Init()
    // itself, `hasInit` already lets that call go straight on.
    std::exchange(onInitFinish, {})();
}

void EntryContextView::OnStart() {
    // The context has to outlive the scene in which it was made.
    gameObject->KeepThroughScenes();
    Begin(Make<EntryContext>());
}

void EntryContext::MapBindings() { for (auto bind : bindingSets) bind(*this); }

void EntryContext::Launch() {
    auto system = Make<DefaultSystem>();
    auto resources = Make<ui_services::ResourcesSubSystem>();
    auto gameLoop = Make<GameLoopSubSytem>();
    auto config = Make<config::ConfigSubSystem>();
    for (Ref<SubSystem> part : {Ref<SubSystem>(resources), Ref<SubSystem>(gameLoop), Ref<SubSystem>(config), Ref<SubSystem>(Make<SceneLoaderSubSystem>())}) system->AddSubSystem(part);
    // Set before StartUp(), so that a part can already find the system through Service while it
    // starts.
    Service::Set<DefaultSystem>(system);
    system->StartUp();

    // These bindings follow StartUp(), so the config manager is fetched from a subsystem that has
    // been through its start.
    injectionBinder->BindValue<DefaultSystem>(system).CrossContext();
    injectionBinder->BindValue<ui_services::ResourcesSubSystem>(resources).CrossContext();
    injectionBinder->BindValue<GameLoopSubSytem>(gameLoop).CrossContext();
    injectionBinder->BindValue<config::ConfigManager>(config->GetConfigManager()).CrossContext();
    // Comes last, because whoever listens may ask for the values bound above.
    injectionBinder->Get<FinishSetupSubSystemsSignal>()->Dispatch();
}

void EntryContext::RemoveContext() {
    // The system shuts down before the services are reset, so its parts can still reach them. It
    // is null if Launch() has not set it.
    if (auto system = Service::Get<DefaultSystem>()) system->ShutDown();
    Service::ResetAll();
    GameInitController::hasInit = false;
}

}
