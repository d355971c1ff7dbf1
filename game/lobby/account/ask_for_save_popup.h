#pragma once
#include "game/ui_services/popup.h"
#include "game/ui_services/text_loading.h"

namespace lobby {
using namespace engine;

class ShowAskForSavePopupSignal : public Signal<Callback<>> {};  // with what to do when it closes

// Invites the player to save to the cloud, for a reward.
class AskForSavePopup : public ui_services::BasePopup {
    RECORD(AskForSavePopup, ui_services::BasePopup)
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, btn_remindMeLater);
    FIELD(Ref<GameObject>, btn_rate5Star);  // saves
    FIELD(Ref<Label>, lb_reward);

    void Show(Callback<> action);
    void Close();
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Close(); }

protected:
    void OnCreate() override;

private:
    void SaveGame();
    void Reward();
    Callback<> onClose;
};

// Says for a moment that the game is saving. Where there is a resource bar, its mark does so instead.
class AutoSaveNotifyPopup : public ui_services::BasePopup {
    RECORD(AutoSaveNotifyPopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_text);

    void Show();
    bool EnableBack() override { return false; }

protected:
    void OnFrame() override;

private:
    static constexpr float TIME_TO_HIDE = 3;
    ui_services::TextLoading textLoading;
    float timeToHide = TIME_TO_HIDE;
};

}
