/*
 * Asks for a name and a password and trades them for an identity token, which goes to whoever
 * opened the popup. Show resets the form, Ask checks the input and sends it, and Answered either
 * hands the token on and hides, or leaves the popup open with an error to correct. While isAsking
 * is set, a second request and closing are both ignored. The cloud controller reaches the popup
 * through hooks set at binding, and the popup shares the controller's waiting cover under
 * LOAD_CLOUD_DATA.
 */
#include "game/lobby/account/player_sign_in_popup.h"
#include "engine/io/authentication.h"
#include "engine/io/backend.h"
#include "engine/io/known_server.h"
#include "engine/io/preferences.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/online/request_notices.h"
#include "game/player_data/cloud/cloud_data_controller.h"
#include "game/ui_services/show_popup.h"
#include "game/ui_services/waiting_response.h"

namespace lobby {

using namespace ui_services;
using app::Service;

static constexpr int mostLetters = 40;
static constexpr int shortestPassword = 6;
static constexpr const char* lastName = "accountName";  // a preference

static const Registered<PlayerSignInPopup> registered;

void PlayerSignInPopup::OnCreate() {
    BasePopup::OnCreate();
    name->limit = mostLetters;
    password->limit = mostLetters;
    OnClick(btn_create).Add(this, &PlayerSignInPopup::Create);
    OnClick(btn_signIn).Add(this, &PlayerSignInPopup::SignIn);
    OnClick(btn_close).Add(this, &PlayerSignInPopup::Close);
    password->onSubmit.Add(this, &PlayerSignInPopup::SignIn);
    for (auto& input : {name, password}) input->onChange.Add(this, [this] { lb_error->text = ""; });
}

void PlayerSignInPopup::Show(const ShowPlayerSignInParameter& wanted) {
    // Whoever asks for the sign-in may already have begun the wait. It ends here so that the
    // player can type, and Ask begins it again.
    Service::Get<WaitResponseManager>()->OnServerResponse(WaitResponseManager::LOAD_CLOUD_DATA);
    SetActive(true);
    parameter = wanted;
    isAsking = false;
    name->hint = LocalizationText::GetString("SIGN_IN_NAME");
    password->hint = LocalizationText::GetString("SIGN_IN_PASSWORD");
    // Only the name is remembered. With one filled in, the cursor starts in the password,
    // otherwise in the name.
    name->SetText(Preferences::GetString(lastName));
    password->SetText("");
    lb_error->text = "";
    (name->text.empty() ? name : password)->Select(true);
    lb_place->text = backend::IsInside()
                         ? LocalizationText::GetString("SIGN_IN_PLACE_HERE")
                         : LocalizationText::Format("SIGN_IN_PLACE_SERVER", WithoutWord(backend::Address()));
}

void PlayerSignInPopup::Ask(bool isNew) {
    // Submitting from the password field and pressing a button both lead here, so a second press
    // during a request must do nothing.
    if (isAsking) return;
    name->SetText(std::string(Trim(name->text)));  // a blank that nobody sees would make it another name
    if (name->text.empty()) return Refuse("SIGN_IN_NAME_MISSING", name);
    // The password isn't trimmed, so its blanks count: five characters are refused, six are sent.
    if (Length(password->text) < shortestPassword) return Refuse("SIGN_IN_PASSWORD_SHORT", password);
    isAsking = true;
    lb_error->text = "";
    Service::Get<WaitResponseManager>()->OnSendRequest(WaitResponseManager::LOAD_CLOUD_DATA);
    Authentication::DefaultInstance()->SignInPlayer(
        name->text, password->text, isNew,
        {this, [=, this](const std::string& token, const std::string& error) { Answered(isNew, token, error); }});
}

void PlayerSignInPopup::Answered(bool isNew, const std::string& token, const std::string& error) {
    // Must be cleared before the retry below can work, as Ask returns at once while it is set.
    isAsking = false;
    online::WarnOfListeners();
    if (!token.empty()) {  // the waiting goes on: the save is looked for next
        // Stored only after the service has accepted it, so a mistyped name isn't offered next
        // time.
        Preferences::SetString(lastName, name->text);
        password->SetText("");
        Hide();
        return parameter.success(token);
    }
    // Only a failure ends the wait here, because the player has to see the form again.
    Service::Get<WaitResponseManager>()->OnServerResponse(WaitResponseManager::LOAD_CLOUD_DATA);
    // When this takes over, the error isn't shown in the popup. The retry repeats the same kind of
    // request, creating or signing in, with what the fields hold then.
    if (online::AskWhetherServerChanged({this, [=, this] { Ask(isNew); }})) return;
    if (error == "WrongPassword") {
        Refuse("SIGN_IN_WRONG", password);
        // Has to follow Refuse, which replaces the whole text; the hint is added behind it.
        lb_error->text += " " + LocalizationText::GetString("SIGN_IN_NONE_YET");
    } else if (error == "AccountExistsWithDifferentCredentials") Refuse("SIGN_IN_NAME_TAKEN", name);
    else if (error == "TooManyRequests") Refuse("SIGN_IN_TOO_OFTEN");
    else lb_error->text = online::WordsFor("SERVICE_UNREACHABLE");
}

// Shows the words and puts the cursor where the correction is due. Too many requests can't be
// cured by typing, so that case names no field.
void PlayerSignInPopup::Refuse(std::string_view key, const Ref<TextInput>& toCorrect) {
    lb_error->text = LocalizationText::GetString(key);
    if (toCorrect) toCorrect->Select(true);
}

void PlayerSignInPopup::Close() {
    if (isAsking) return;
    password->SetText("");
    Hide();
    // Closing counts as an error for the opener, so it hears of the end even when no token was
    // asked for.
    parameter.error(LocalizationText::GetString("SIGN_IN_CANCELED"));
}

namespace {

using ShowPlayerSignInPopupCmd = ShowPopupCmd<PlayerSignInPopup, "GUIPrefabsLocal/Popups/PlayerSignInPopup",
                                              PopupCamera::UI_3, ShowPlayerSignInParameter>;

}

static void BindPlayerSignIn(Context& context) {
    context.commandBinder->Bind<ShowPlayerSignInPopupSignal>().To<ShowPlayerSignInPopupCmd>();
    // The controller calls these hooks, so it needs to know nothing of the popup; the lambda only
    // turns the call into a signal.
    player_data::FirebaseCloudDataController::signInPlayer = [](Callback<std::string> success,
                                                                Callback<std::string> error) {
        app::SignalManager::Get<ShowPlayerSignInPopupSignal>()->Dispatch({success, error});
    };
    // Signing out forgets the name, so the next Show starts with an empty name field.
    player_data::FirebaseCloudDataController::signOutPlayer = [] { Preferences::DeleteKey(lastName); };
}
static const app::Feature feature("player sign-in", BindPlayerSignIn);

}
