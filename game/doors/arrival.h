#pragma once
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/popup.h"

// What a screen does when the player comes to it, or back to it from a popup.
namespace lobby {
using namespace engine;

// Runs the announcements that are due there, then offers the tutorial its key.
void AnnounceArrival(const std::string& screenName, tutorial::TutorialKey key);

// A popup has hidden, and left the screen in front.
bool IsUncovered(const Ref<ui_services::BasePopup>& screen, const Ref<ui_services::BasePopup>& hidden,
                 bool showAnotherPopup);
// More is to follow it: it belongs to an announcement or a reward, or only held the input.
bool IsInterlude(const Ref<ui_services::BasePopup>& hidden);

}
