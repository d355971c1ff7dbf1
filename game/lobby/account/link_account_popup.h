#pragma once
#include "engine/ui/lists.h"
#include "game/player_data/cloud/cloud_data_controller.h"
#include "game/ui_services/popup.h"

// The player's own save to the cloud, and the way back. Of the three ways to sign in only the game's own account is
// offered: the template hides the social network's button, and the game center belongs to another platform.
namespace lobby {
using namespace engine;

struct ShowLinkAccountPopupParameter {
    Callback<> OnSuccess;
    bool IsSave = true;  // or load
};
class ShowLinkAccountPopupSignal : public Signal<ShowLinkAccountPopupParameter> {};

class AbsMethod;

class LinkAccountPopup : public ui_services::BasePopup {
    RECORD(LinkAccountPopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_content);
    FIELD(Ref<Label>, lb_linkFb);
    FIELD(Ref<Label>, lb_linkGG);
    FIELD(Ref<Label>, lb_linkGC);
    FIELD(Ref<GameObject>, btn_linkFb);
    FIELD(Ref<GameObject>, btn_linkGG);
    FIELD(Ref<GameObject>, btn_linkGC);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<Table>, table);

    void Show(const ShowLinkAccountPopupParameter& parameter);
    bool EnableBack() override { return true; }

    // Adds a way to sign in to the account. The action is one of the cloud controller's links.
    using LinkAction = Callback<Ref<player_data::UserData>, player_data::CloudResult>;
    void LinkData(player_data::UserDataType type, LinkAction link, const std::string& success);

protected:
    void OnCreate() override;

private:
    void UpdateData();
    void LinkToFb();
    void LinkToGoogle();
    void LinkToGameCenter();
    void Invoke(const Ref<AbsMethod>& method);
    void Finish(bool isDone, const std::string& text);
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

private:
    void SignIn(Callback<BackendUser, Ref<player_data::UserData>> signedIn, Result result);
};

class FacebookMethod : public AbsMethod {
    void LoadData(Loaded callback) override;
};
class GoogleMethod : public AbsMethod {
    void LoadData(Loaded callback) override;
};
class GameCenterMethod : public AbsMethod {
    void LoadData(Loaded callback) override;
};

}
