#include "game/tutorial/anchors.h"
#include "game/config/tutorial_config.h"
#include "game/items/bag/equipment_popup.h"
#include "game/lobby/masteries/mastery_popup.h"
#include "game/tutorial/overlay.h"

namespace tutorial {

using namespace ui_services;

namespace {

const Registered<TutAnchorView, config::TutorialConfig> registered;
std::map<TutAnchorObject, Ref<GameObject>> anchors;
Ref<TutorialContainer> container;

template <class Popup>
Ref<GameObject> FirstCellOf(items::CollectType wanted) {
    auto popup = app::Service::Get<PopupManager>()->Cached<Popup>();
    auto list = popup ? popup->template GetBelow<items::AbstractInventoryView>() : nullptr;
    if (!list) return {};
    for (auto& item : list->collectdata)
        for (auto& cell : list->gameObject->template AllBelow<items::BaseInventoryItemView>())
            if (cell->collectData == item && cell->GetCollectType() == wanted) return cell->gameObject;
    return {};
}

}

void TutAnchorView::Mark(const Ref<GameObject>& button, TutAnchorObject kind) {
    button->GetOrAdd<TutAnchorView>()->type = kind;
}

void TutAnchorView::OnFrame() { TutorialTools::SetAnchorObj(type, gameObject); }

void TutorialTools::SetAnchorObj(TutAnchorObject kind, const Ref<GameObject>& object) { anchors[kind] = object; }

Ref<GameObject> TutorialTools::GetAnchorObj(TutAnchorObject kind) {
    switch (kind) {
        case TutAnchorObject::NONE: return {};
        case TutAnchorObject::INVENTORY_RUNE: return FirstCellOf<lobby::MasteryPopup>(items::CollectType::RUNE);
        case TutAnchorObject::INVENTORY_HIGHEST_WEAPON:
            return FirstCellOf<items::EquipmentPopup>(items::CollectType::EQUIPMENT);
        default: return anchors[kind];
    }
}

Ref<TutorialContainer> TutorialTools::GetTutorialContainer() {
    if (!container) {
        auto root = Utils::PopupsRoot(Utils::GetCamera(PopupCamera::UI_4));
        container = Utils::InstantiatePrefab<TutorialContainer>("GUIPrefabs/Tutorial/TutorialContainer", root);
    }
    return container;
}

Ref<TutorialContainer> TutorialTools::FindTutorialContainer() { return container; }

}
