#pragma once
#include "engine/ui/controls.h"
#include "game/ui_services/popup.h"

// Two popups into which the player types.
namespace lobby {
using namespace engine;

// ---- A hero's name

struct ShowChangeDisplayNameParameter {
    Callback<> OnHide;             // a name was accepted
    Callback<std::string> Output;  // after that, with the name as typed
};
class ShowChangeDisplayNamePopupSignal : public Signal<ShowChangeDisplayNameParameter> {};

// Names become parts of online ids and database paths, so they hold none of these.
inline constexpr std::string_view signsRefusedInNames = "_/.#$[]";

class ChangeDisplayNamePopup : public ui_services::BasePopup {
    RECORD(ChangeDisplayNamePopup, ui_services::BasePopup)
    FIELD(Ref<TextInput>, input);
    FIELD(Ref<GameObject>, btn_confirm);
    FIELD(Ref<GameObject>, btn_dice);
    FIELD(Ref<Label>, nameArray);  // tells how long a name may be

    void Show(const ShowChangeDisplayNameParameter& parameter);
    void RandomName();
    bool EnableBack() override { return false; }

protected:
    void OnCreate() override;

private:
    void Click();
    ShowChangeDisplayNameParameter parameter;
};

// ---- A gift code

class ShowGiftCodePopupSignal : public Signal<> {};
class UseGiftCodeSignal : public Signal<std::string> {};

class GiftCodePopup : public ui_services::BasePopup {
    RECORD(GiftCodePopup, ui_services::BasePopup)
    FIELD(Ref<TextInput>, input);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, btn_receive);

    void Show();
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;

private:
    void Receive();
};

}
