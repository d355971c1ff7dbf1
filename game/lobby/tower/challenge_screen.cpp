/*
 * Wires the four shortcut buttons of a challenge screen to the signals that open their popups
 * once, at creation, and starts the challenge map's music each time the screen is enabled.
 */
#include "game/lobby/tower/challenge_screen.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/doors/lead_to.h"
#include "game/doors/mastery_signals.h"
#include "game/ui_services/sound_manager.h"

namespace lobby {

void ChallengeScreen::OnCreate() {
    BasePopup::OnCreate();
    LeadTo<items::ShowEquipmentPopupSignal>(btn_equipment);
    LeadTo<items::ShowChestPopupSignal>(btn_chest);
    LeadTo<ShowMasteryPopupSignal>(btn_mastery);
    LeadTo<ShowSkillTreePopupSignal>(btn_skill);
}

void ChallengeScreen::onEnable() {
    BasePopup::onEnable();
    using namespace ui_services;
    app::Service::Get<SoundManager>()->playMusic(MusicScene::CHALLENGE_MAP);
}

}
