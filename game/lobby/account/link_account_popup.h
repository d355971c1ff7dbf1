#pragma once
#include "game/player_data/cloud/cloud_data_controller.h"
#include "game/ui_services/popup.h"

// The player's own save to the cloud, and the way back.
namespace lobby {
using namespace engine;

struct ShowLinkAccountPopupParameter {
    Callback<> OnSuccess;
    bool IsSave = true;  // or load
};
class ShowLinkAccountPopupSignal : public Signal<ShowLinkAccountPopupParameter> {};

class LinkAccountPopup : public ui_services::BasePopup {
    RECORD(LinkAccountPopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_content);
    FIELD(Ref<Label>, lb_linkGG);
    FIELD(Ref<GameObject>, btn_linkGG);
    FIELD(Ref<GameObject>, btn_close);

    void Show(const ShowLinkAccountPopupParameter& parameter);
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;

private:
    void UpdateData();
    void LinkToGoogle();
    void Finish(bool isDone, std::string text);
    void FinishSave();
    void FinishLoad();
    ShowLinkAccountPopupParameter parameter;
};

// What the popup does with a provider's account. Where both the device and the cloud have a hero, the player chooses.
class AbsMethod : public Object {
public:
    using Loaded = player_data::FirebaseCloudDataController::Loaded;
    using Result = player_data::CloudResult;  // failed with no text: the player has changed his mind

    void Save(Result result);
    void Load(Result result);

protected:
    virtual void LoadData(Loaded callback) = 0;
};

class GoogleMethod : public AbsMethod {
    void LoadData(Loaded callback) override;
};

}
