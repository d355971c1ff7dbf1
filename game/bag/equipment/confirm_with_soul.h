#pragma once
#include "game/ui_services/popup.h"

namespace items {
using namespace engine;

class ButtonSellView;

// Asks whether something is worth a price in soul. It takes nothing: the action pays.
struct ShowConfirmWithSoulPopupParameter {
    std::string title;
    std::string content;
    int soul = 0;
    Callback<> onAccept;
};
class ShowConfirmWithSoulPopupSignal : public Signal<ShowConfirmWithSoulPopupParameter> {};

class ConfirmWithSoulPopup : public ui_services::BasePopup {
    RECORD(ConfirmWithSoulPopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_content);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, wg_btnSoul);  // holds the button with the price

    void Show(const ShowConfirmWithSoulPopupParameter& parameter);
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Hide(); }

protected:
    void OnCreate() override;

private:
    void Sell();
    Ref<ButtonSellView> buttonSellView;
    Callback<> accept;
};

}
