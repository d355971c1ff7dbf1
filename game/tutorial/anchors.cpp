/*
 * Keeps the register in which a pointer looks up the object of a kind, and the one container that
 * the tutorial views live in. A marked object enters itself again on every frame that it runs, so
 * the latest to do so holds the kind.
 */
#include "game/tutorial/anchors.h"
#include "game/config/tutorial_config.h"
#include "game/tutorial/overlay.h"
#include "game/ui_services/utils_screens.h"

namespace tutorial {

using namespace ui_services;

namespace {

const Registered<TutAnchorView, config::TutorialConfig> registered;
std::map<TutAnchorObject, Ref<GameObject>> anchors;
std::map<TutAnchorObject, Ref<GameObject> (*)()> finders;
Ref<TutorialContainer> container;

}

void TutAnchorView::Mark(const Ref<GameObject>& button, TutAnchorObject kind) {
    button->GetOrAdd<TutAnchorView>()->type = kind;
}

void TutAnchorView::OnFrame() { TutorialTools::SetAnchorObj(type, gameObject); }

void TutorialTools::SetAnchorObj(TutAnchorObject kind, const Ref<GameObject>& object) { anchors[kind] = object; }

void TutorialTools::SetFinder(TutAnchorObject kind, Ref<GameObject> (*find)()) { finders[kind] = find; }

Ref<GameObject> TutorialTools::GetAnchorObj(TutAnchorObject kind) {
    if (kind == TutAnchorObject::NONE) return {};
    // A finder wins over a marked object and is run at each call, so nothing it returns is kept
    // here.
    if (auto find = finders.find(kind); find != finders.end()) return find->second();
    // A kind that nothing has marked gets an empty entry, and the caller receives none.
    return anchors[kind];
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
