#pragma once
#include "game/ui_services/popup.h"

namespace lobby {
using namespace engine;

// The player's switches, the language, and the numbers that support staff ask for.
class SettingPopup : public ui_services::BasePopup {
    RECORD(SettingPopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_sound);
    FIELD(Ref<Label>, lb_music);
    FIELD(Ref<Label>, lb_fps);
    FIELD(Ref<Label>, lb_noti);
    FIELD(Ref<Label>, lb_damage);
    FIELD(Ref<Label>, lb_language);
    FIELD(Ref<Label>, lb_version);
    FIELD(Ref<Label>, lb_configVersion);
    FIELD(Ref<Label>, lb_userId);
    FIELD(Ref<GameObject>, btn_sound);
    FIELD(Ref<GameObject>, btn_music);
    FIELD(Ref<GameObject>, btn_fps);
    FIELD(Ref<GameObject>, btn_noti);
    FIELD(Ref<GameObject>, btn_damage);
    FIELD(Ref<GameObject>, btn_language);
    FIELD(Ref<GameObject>, btn_control);
    FIELD(Ref<GameObject>, btn_giftCode);
    FIELD(Ref<GameObject>, btn_save);
    FIELD(Ref<GameObject>, btn_load);
    FIELD(Ref<GameObject>, btn_copyUID);
    FIELD(Ref<GameObject>, btn_close);

    void Show(Callback<> onClose);
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Close(); }

protected:
    void OnCreate() override;

private:
    void UpdateData();
    void Close();
    void CopyIdentity();
    Callback<> onHide;
};

}
