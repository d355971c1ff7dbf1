#pragma once
#include "engine/ui/controls.h"
#include "game/ui_services/popup.h"

// Where the player names a hero.
namespace lobby {
using namespace engine;

struct ShowChangeDisplayNameParameter {
    Callback<> OnHide;             // a name was accepted
    Callback<std::string> Output;  // after that, with the name
    bool mayClose = false;         // by the cross or the back key; nobody is named then
};
class ShowChangeDisplayNamePopupSignal : public Signal<ShowChangeDisplayNameParameter> {};

class ChangeDisplayNamePopup : public ui_services::BasePopup {
    RECORD(ChangeDisplayNamePopup, ui_services::BasePopup)
    FIELD(Ref<TextInput>, input);
    FIELD(Ref<GameObject>, btn_confirm);
    FIELD(Ref<GameObject>, btn_dice);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<Label>, nameArray);  // tells how long a name may be

    void Show(const ShowChangeDisplayNameParameter& parameter);
    void RandomName();
    bool EnableBack() override { return parameter.mayClose; }

protected:
    void OnCreate() override;

private:
    void Click();
    ShowChangeDisplayNameParameter parameter;
};

}
