#include "game/dungeon/popups/popup_helpers.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/mastery_signals.h"
#include "game/doors/skill_signals.h"
#include "game/ui_services/scene_loader.h"

namespace dungeon {
using app::Service;
using app::SignalManager;

void PlaySfx(UISfx sfx, float speed) { Service::Get<ui_services::SoundManager>()->PlaySfx(sfx, {.speed = speed}); }

void LeaveForMainScene(Callback<> then) {
    SignalManager::Get<lobby::CheckAndLoadMainSceneSignal>()->Dispatch(true, then, 1);
}

void ShowMainScreen() { SignalManager::Get<lobby::ShowMainScenePopupSignal>()->Dispatch(); }

void LiftLoadingScreen() { ui_services::SceneLoader::Get()->ForceDestroyLoadingScreen(); }

template <class ShowSignal>
static void LeaveForScreen() {
    LeaveForMainScene([] {
        SignalManager::Get<ShowSignal>()->Dispatch();
        LiftLoadingScreen();
    });
}

void LeaveForInventory() { LeaveForScreen<items::ShowEquipmentPopupSignal>(); }
void LeaveForSkills() { LeaveForScreen<lobby::ShowSkillTreePopupSignal>(); }
void LeaveForMasteries() { LeaveForScreen<lobby::ShowMasteryPopupSignal>(); }

}
