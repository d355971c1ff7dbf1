#pragma once
#include "game/items/display/inventory_view.h"
#include "game/ui_services/popup.h"

namespace items {

// The way out of a screen. Its list keeps its place until then, and begins anew with the next visit.
template <class Popup>
Callback<> LeaveList(Callback<> way) {
    return [way = std::move(way)] {
        if (auto popup = app::Service::Get<ui_services::PopupManager>()->Cached<Popup>())
            popup->template GetBelow<AbstractInventoryView>(true)->BeginAnew();
        way();
    };
}

}
