#include "game/lobby/tower/challenge_screen.h"
#include "game/items/bag/bag_signals.h"
#include "game/lobby/lead_to.h"
#include "game/lobby/masteries/mastery_signals.h"

namespace lobby {

void ChallengeScreen::OnCreate() {
    BasePopup::OnCreate();
    LeadTo<items::ShowEquipmentPopupSignal>(btn_equipment);
    LeadTo<items::ShowChestPopupSignal>(btn_chest);
    LeadTo<ShowMasteryPopupSignal>(btn_mastery);
    LeadTo<ShowSkillTreePopupSignal>(btn_skill);
}

}
