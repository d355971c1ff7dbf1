#pragma once
#include "engine/scene/scene.h"

namespace ui_services {

// Each view shows the item of its place. Views without one are hidden, items beyond the last view left out.
//     ShowEach(rows, chests, mapName);  // rows[i]->Show(chests[i], mapName)
template <class Views, class Items, class... More>
void ShowEach(const Views& views, const Items& items, const More&... more) {
    for (std::size_t i = 0; i < views.size(); ++i) {
        views[i]->gameObject->SetActive(i < items.size());
        if (i < items.size()) views[i]->Show(items[i], more...);
    }
}

}
