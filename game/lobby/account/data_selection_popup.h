/*
 * Declares the request that asks which way a save shall go, and the popup that puts it to the
 * player. The signal carries both saves and the two callbacks; the popup calls one of them
 * according to the answer.
 */
#pragma once
#include "engine/ui/lists.h"
#include "game/items/display/reward_views.h"
#include "game/ui_services/popup.h"

namespace lobby {
using namespace engine;

struct ShowFacebookDataSelectionParameter {
    Ref<player_data::UserData> local;  // may be none
    Ref<player_data::UserData> cloud;
    Callback<> right;  // the player has confirmed
    Callback<> left;   // the player has declined
    // Picks the texts, and whether Yes asks once more: true writes to the cloud, false loads from
    // it.
    bool isSave = true;
};
class ShowFacebookDataSelectionPopupSignal : public Signal<ShowFacebookDataSelectionParameter> {};

// Shows the device's save beside the cloud's, and asks before one replaces the other.
class FacebookDataSelectionPopup : public ui_services::BasePopup {
    RECORD(FacebookDataSelectionPopup, ui_services::BasePopup)
    FIELD(Ref<items::UserDataPreview>, userDataLeft);
    FIELD(Ref<items::UserDataPreview>, userDataRight);
    FIELD(Ref<GameObject>, btn_no);
    FIELD(Ref<GameObject>, btn_yes);
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_content);
    FIELD(Ref<Label>, lb_buttonLeft);
    FIELD(Ref<Label>, lb_buttonRight);
    FIELD(Ref<Table>, table);

    void Show(const ShowFacebookDataSelectionParameter& parameter);
    bool EnableBack() override { return true; }
    // The back key counts as declining, so the left callback runs then too.
    void ExecuteBack() override { No(); }

protected:
    void OnCreate() override;

private:
    void Yes();
    void No();
    void Confirmed();
    ShowFacebookDataSelectionParameter parameter;
};

}
