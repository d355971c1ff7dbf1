#pragma once
#include "engine/ui/controls.h"
#include "game/ui_services/popup.h"

namespace lobby {
using namespace engine;

struct ShowPlayerSignInParameter {
    Callback<std::string> success;  // with the identity token
    Callback<std::string> error;    // the player has closed it
};
class ShowPlayerSignInPopupSignal : public Signal<ShowPlayerSignInParameter> {};

// Stands in for the platform's game services: the player signs in to an account of the game's own service by a name
// and a password, or makes one.
class PlayerSignInPopup : public ui_services::BasePopup {
    RECORD(PlayerSignInPopup, ui_services::BasePopup)
    FIELD(Ref<TextInput>, name);
    FIELD(Ref<TextInput>, password);
    FIELD(Ref<Label>, lb_place);  // where the account is kept
    FIELD(Ref<Label>, lb_error);
    FIELD(Ref<GameObject>, btn_create);
    FIELD(Ref<GameObject>, btn_signIn);
    FIELD(Ref<GameObject>, btn_close);

    void Show(const ShowPlayerSignInParameter& parameter);
    bool EnableBack() override { return !isAsking; }
    void ExecuteBack() override { Close(); }

protected:
    void OnCreate() override;

private:
    void Create() { Ask(true); }
    void SignIn() { Ask(false); }
    void Ask(bool isNew);
    void Answered(bool isNew, const std::string& token, const std::string& error);
    void Close();
    void Refuse(std::string_view key, const Ref<TextInput>& toCorrect = {});
    ShowPlayerSignInParameter parameter;
    bool isAsking = false;
};

}
