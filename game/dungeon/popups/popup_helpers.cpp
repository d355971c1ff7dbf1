#include "game/dungeon/popups/popup_helpers.h"
#include "game/app/game_static_data.h"
#include "game/lobby/main_scene_entry.h"
#include "game/lobby/main_scene_popup.h"
#include "game/ui_services/scene_loader.h"

namespace dungeon {
using app::Service;
using app::SignalManager;

Ref<IBattleModeLogic> RunningMode() { return Service::Get<app::GameStaticData>()->GetBattleModeLogic(); }

void PlaySfx(UISfx sfx) { Service::Get<ui_services::SoundManager>()->PlaySfx(sfx); }

void LeaveForMainScene(Callback<> then) {
    SignalManager::Get<lobby::CheckAndLoadMainSceneSignal>()->Dispatch(true, then, 1);
}

void ShowMainScreen() { SignalManager::Get<lobby::ShowMainScenePopupSignal>()->Dispatch(); }

void LiftLoadingScreen() { ui_services::SceneLoader::Get()->ForceDestroyLoadingScreen(); }

}
