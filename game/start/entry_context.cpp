/*
 * Brings the game up from the first scene and takes it down again with the context. A development
 * build calls Init with a way on to its own scene; other builds go to the title scene. Init keeps
 * the callback and loads the entry prefab if there is no root context yet. The context's launch
 * starts the subsystems, binds them and sends the signal whose commands load the account and call
 * FinishInit, which runs the kept callback.
 */
#include "game/start/entry_context.h"
#include "engine/scene/assets.h"
#include "engine/io/device.h"
#include "game/ui_services/scene_loader.h"
#include "game/app/service.h"
#include "game/start/start_up.h"
#include "game/start/title_scene.h"
#include "game/ui_services/common_popups.h"
#include "game/config/config_manager.h"
#include "game/ui_services/assets_loader.h"
#include "game/app/feature.h"
#include "engine/core/log.h"
#include "engine/scene/scenes.h"
#include "engine/ui/key_focus.h"

namespace start {

static Registered<GameInitController, EntryContextView> components;

// What the title does once the game is set up, and no more: the saved settings count, and errors stay in the log.
static void GoToDevScene() {
    SignalManager::Get<FinishLoadTitleSceneSignal>()->Dispatch();
    Scenes::Load("DevScene");
}

void GameInitController::OnCreate() {
    KeyFocus::frame = "Theme/Focus";
    if (BuildConfig::IsDevelopment()) Init(GoToDevScene);
    else Scenes::Load("TitleScene");
}
void GameInitController::Init(Callback<> finish) {
    if (hasInit) return finish();
    onInitFinish = std::move(finish);
    if (!Context::Root()) Copy(Assets::Load<GameObject>("GUIPrefabsLocal/EntryContext"));
}
void GameInitController::FinishInit() {
    hasInit = true;
    // The slot is emptied before the callback runs, so a second FinishInit, such as the one after
    // a load from the cloud, doesn't run the same callback again.
    std::exchange(onInitFinish, {})();
}

void EntryContextView::OnStart() {
    gameObject->KeepThroughScenes();
    Begin(Make<EntryContext>());
}

void EntryContext::MapBindings() {
    Log("mapBindings");
    Feature::BindAll(*this);
}

// Without a table nothing goes on. The popup is all that is there yet.
static void TellThatFilesAreMissing() {
    Service::Set<ui_services::PopupManager>(Make<ui_services::PopupManager>());
    SignalManager::Get<ui_services::ShowErrorPopupSignal>()->Dispatch(
        {.content = LocalizationText::GetString("GAME_FILES_MISSING"),
         .btnText = LocalizationText::BTN_QUIT,
         .onClick = &device::Quit,
         .hidePopupAfterClick = false});
}

void EntryContext::Launch() {
    Log("StartCommand::Execute");
    auto system = Make<DefaultSystem>();
    auto routineRunner = Make<RoutineRunnerSubSystem>();
    auto resources = Make<ui_services::ResourcesSubSystem>();
    auto gameLoop = Make<GameLoopSubSystem>(routineRunner);
    auto config = Make<config::ConfigSubSystem>();
    system->AddSubSystem(routineRunner);
    system->AddSubSystem(resources);
    system->AddSubSystem(gameLoop);
    system->AddSubSystem(config);
    system->AddSubSystem(Make<ui_services::SceneLoaderSubSystem>());
    // Set before StartUp, so that RemoveContext can find and shut down even a system whose start
    // failed halfway.
    Service::Set<DefaultSystem>(system);
    try {
        system->StartUp();
    } catch (const std::exception&) {
        TellThatFilesAreMissing();
        throw;
    }

    injectionBinder->BindValue<DefaultSystem>(system).CrossContext();
    injectionBinder->BindValue<RoutineRunner>(routineRunner).CrossContext();
    injectionBinder->BindValue<ui_services::ResourcesSubSystem>(resources).CrossContext();
    injectionBinder->BindValue<GameLoopSubSystem>(gameLoop).CrossContext();
    injectionBinder->BindValue<config::ConfigManager>(config->GetConfigManager()).CrossContext();
    // Goes last, because the commands it starts inject what was bound just above:
    // InitDataManagerCmd takes the GameLoopSubSystem.
    injectionBinder->Get<FinishSetupSubSystemsSignal>()->Dispatch();
}

void EntryContext::RemoveContext() {
    // The system is found through Service, so it must be shut down before ResetAll drops it.
    if (auto system = Service::Get<DefaultSystem>()) system->ShutDown();
    Service::ResetAll();
    // Without this, the next Init would finish at once although the services are gone.
    GameInitController::hasInit = false;
}

}
