#pragma once
#include "game/bag/equipment/equipment_popup.h"
#include "game/bag/rewards/chest_popup.h"
#include "game/heroes/masteries/mastery_popup.h"
#include "game/heroes/skills/skill_manager.h"
#include "game/ui_services/screens.h"

namespace lobby {
using namespace engine;

// A full screen of the challenges, with shortcuts to what a hero would change before one.
class ChallengeScreen : public ui_services::BasePopup {
    RECORD(ChallengeScreen, BasePopup)
    FIELD(Ref<GameObject>, btn_equipment);
    FIELD(Ref<GameObject>, btn_skill);
    FIELD(Ref<GameObject>, btn_chest);
    FIELD(Ref<GameObject>, btn_mastery);

    bool EnableBack() override { return true; }

    // Makes it known: the signal that shows it, to which the shortcuts' screens lead back, and that of its own way
    // back.
    template <class Screen, class ShowSignal, class BackSignal>
    static void Enter(ui_services::PopupManager& popups) {
        using ui_services::Screens;
        popups.AddFullScreen<Screen>();
        popups.SetAutoBack<Screen>(Screens::By<BackSignal>());
        popups.AddToBackPrePopupSystem<items::EquipmentPopup, Screen>(Screens::By<ShowSignal>());
        popups.AddToBackPrePopupSystem<items::ChestPopup, Screen>(Screens::By<ShowSignal>());
        popups.AddToBackPrePopupSystem<MasteryPopup, Screen>(Screens::By<ShowSignal>());
        popups.AddToBackPrePopupSystem<SkillManagerPopup, Screen>(Screens::By<ShowSignal>());
    }

protected:
    void OnCreate() override;
    void onEnable() override;
};

}
