/*
 * Decides what happens when the player reaches a screen or a popup over it hides; the tutorial key
 * is passed on as a callback of the announcement check.
 */
#include "game/doors/arrival.h"
#include "game/doors/popup_notify.h"
#include "game/ui_services/common_popups.h"

namespace lobby {

using app::Service;
using ui_services::BasePopup;

void AnnounceArrival(const std::string& screenName, tutorial::TutorialKey key) {
    Service::Get<items::PopupNotifyManager>()->Check(screenName, [key] { TellTutorial(key); });
}

bool IsUncovered(const Ref<BasePopup>& screen, const Ref<BasePopup>& hidden, bool showAnotherPopup) {
    return screen->ActiveAndEnabled() && hidden != screen && !showAnotherPopup &&
           Service::Get<ui_services::PopupManager>()->IsLatestPopup(screen);
}

bool IsInterlude(const Ref<BasePopup>& hidden) {
    // Without a hidden popup, only a running announcement sequence counts.
    return (hidden && hidden->MoreFollows()) || Service::Get<items::PopupNotifyManager>()->isInSequence;
}

}
