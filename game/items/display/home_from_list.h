#pragma once
#include "game/items/display/inventory_view.h"
#include "game/lobby/main_scene_popup.h"
#include "game/ui_services/screens.h"

namespace items {

// The way from a screen to the main one. Its list keeps its place until then, and begins anew with the next visit.
template <class Popup>
Callback<> HomeFromList() {
    return [] {
        if (auto popup = app::Service::Get<ui_services::PopupManager>()->Cached<Popup>())
            popup->template GetBelow<AbstractInventoryView>(true)->BeginAnew();
        ui_services::Screens::By<lobby::ShowMainScenePopupSignal>()();
    };
}

}
