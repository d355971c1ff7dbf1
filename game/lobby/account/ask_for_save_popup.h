#pragma once
#include "game/ui_services/popup.h"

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

}
