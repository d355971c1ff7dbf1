/*
 * Declares the gift code popup and the signal that sends a typed code to be redeemed.
 */
#pragma once
#include "engine/ui/controls.h"
#include "game/ui_services/popup.h"

namespace lobby {
using namespace engine;

struct Result;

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
    void OnFrame() override;

private:
    void Receive();
    void OnAnswer(const Result& answer);
    /* False only between a successful answer and the moment the input is selected again; true at
       the start, so OnFrame does nothing. */
    bool isRewardSeen = true;
};

}
