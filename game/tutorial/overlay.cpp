/*
 * Lays a stage over the screen: after any delay, spent with input paused, it opens the dialog or
 * the pointer and fits the blockers around that view's anchor. If showing fails, the error is
 * logged, everything is hidden and the stage is completed, so the tutorial moves on.
 */
#include "game/tutorial/overlay.h"
#include "engine/core/log.h"
#include "engine/ui/touch.h"
#include "game/ui_services/common_popups.h"

namespace tutorial {

using namespace ui_services;

static const Registered<TutorialContainer> registered;

void TutorialContainer::Show(const Ref<TutorialStage>& stage) {
    const ITutParameter& parameter = stage->Parameter();
    // Blockers work only for a stage that demands a touch on its target and keeps its mask; a hint
    // leaves the rest of the screen usable.
    for (auto& blocker : blockers)
        blocker->Get<TouchArea>()->SetEnabled(parameter.RequireTouchToTarget() && !parameter.DisableMask());
    if (parameter.delayEnable > 0) PauseInput(parameter.delayEnable, {this, [=, this] { ShowView(stage); }});
    else ShowView(stage);
}

void TutorialContainer::ShowView(const Ref<TutorialStage>& stage) {
    try {
        gameObject->SetActive(true);
        const Ref<TutorialPopup> view = stage->Dialog() ? Ref<TutorialPopup>(dialog) : Ref<TutorialPopup>(pointer);
        view->Show(stage);
        AnchorBlockers(view->anchor->gameObject);
    } catch (const std::exception& error) {
        LogException(error, "showing a lesson");
        Hide();
        stage->OnComplete();
    }
}

void TutorialContainer::AnchorBlockers(const Ref<GameObject>& open) {
    // Relative 0 is the opening's left or bottom edge and 1 its right or top. The left blocker
    // thus ends where the opening begins, and the upper one starts where it ends.
    const Anchor least{.target = open, .relative = 0}, most{.target = open, .relative = 1};
    blockers[0]->right = least;
    blockers[1]->left = most;
    blockers[2]->top = least;
    blockers[3]->bottom = most;
    blockers[2]->left = blockers[3]->left = least;
    blockers[2]->right = blockers[3]->right = most;
}

// The blockers bridge the frames between two stages. When none follows, they must not stay.
void TutorialContainer::OnLateFrame() {
    if (!TutorialStage::IsRunning()) Hide();
}

// Leaves the container and its blockers active for a stage that may follow.
void TutorialContainer::Hide(const TutorialStage& stage) {
    if (stage.Dialog()) dialog->gameObject->SetActive(false);
    if (stage.Pointer()) pointer->gameObject->SetActive(false);
}

void TutorialContainer::Hide() {
    dialog->gameObject->SetActive(false);
    pointer->gameObject->SetActive(false);
    gameObject->SetActive(false);
}

}
