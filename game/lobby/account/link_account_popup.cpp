/*
 * Moves a player's save between the device and the cloud. A button of the popup picks a sign-in
 * method, Invoke starts its Save or Load, and one result callback brings the outcome back to
 * Finish. Save first tries the cloud account already on record, while Load signs in each time.
 * Where a hero would be lost, the player is asked, and the cloud is read once more after his
 * answer, before either side is replaced. A failure with an empty text means that he declined, so
 * no message follows. LinkData is separate: it adds a sign-in method to the current account.
 */
#include "game/lobby/account/link_account_popup.h"
#include "engine/core/posted.h"
#include "engine/scene/scenes.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/doors/main_scene_entry.h"
#include "game/lobby/account/data_selection_popup.h"
#include "game/online/request_notices.h"
#include "game/player_data/cloud/account_logins.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "game/player_data/save_controller.h"
#include "game/records/preference_store.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/show_popup.h"
#include "game/ui_services/waiting_response.h"

namespace lobby {

using namespace player_data;
using namespace ui_services;
using app::Service;
using app::SignalManager;

static const Registered<LinkAccountPopup> registered;

// Uploads and links wait under LOAD_CLOUD_DATA too, so EndWaiting closes whatever BeginWaiting
// opened, whichever of them it was.
static void BeginWaiting() { Service::Get<WaitResponseManager>()->OnSendRequest(WaitResponseManager::LOAD_CLOUD_DATA); }
static void EndWaiting() {
    Service::Get<WaitResponseManager>()->OnServerResponse(WaitResponseManager::LOAD_CLOUD_DATA);
}
// An account without a current character counts as no save at all. In the cloud it may be
// overwritten without a question, and it can't be loaded.
static bool HasHero(const Ref<UserData>& account) { return account && account->GetCurrentCharacterData(); }

// Somebody has played, or bought something.
static bool HasAnythingToLose(const UserData& account) {
    // One hero is enough. With exp 0 and realMoneySpent 5 the account is worth a question; with 0
    // and 0 for each hero it may be replaced silently.
    return std::ranges::any_of(account.MainCharacterCollectDatas,
                               [](auto& hero) { return hero->exp > 0 || hero->realMoneySpent > 0; });
}

// ---- Saving and loading

// What went wrong is for the log; the player can only try again.
static std::string TakeFault(const std::string& fault) {
    // An empty fault must stay empty, because the callers take an empty text for success.
    if (fault.empty()) return {};
    LogWarning("The save online can't be reached: {}", fault);
    return online::WordsFor("SERVICE_UNREACHABLE");
}

// Wraps a callback so that it gets words fit for the player instead of the raw fault. The account
// passes through unchanged.
static FirebaseCloudDataController::Loaded InPlainWords(FirebaseCloudDataController::Loaded callback) {
    return [=](const std::string& fault, const Ref<UserData>& cloud) { callback(TakeFault(fault), cloud); };
}

void FacebookMethod::LoadData(Loaded callback) { Cloud()->GetFirebaseFacebookData(std::move(callback)); }

void GameCenterMethod::LoadData(Loaded callback) {
    Cloud()->LoginGameCenter(
        [=](const std::string& email, const std::string& password) {
            // Two steps with different failures: the sign-in's own text goes to the callback as it
            // is, while a fault in fetching the save is first put in plain words.
            Cloud()->GetFirebaseDataWithGameCenter(InPlainWords(callback), email, password);
        },
        [=](const std::string& text) { callback(text, nullptr); });
}

void GoogleMethod::LoadData(Loaded callback) {
    auto load = [=](const std::string& token) { Cloud()->GetFirebaseDataWithGoogle(InPlainWords(callback), token); };
    Cloud()->LoginGoogle(load, [=](const std::string& text) { callback(text, nullptr); });
}

static void Upload(const BackendUser& user, AbsMethod::Result result) {
    BeginWaiting();  // again, where the player was asked
    SignalManager::Get<ShowBlockInputPopupSignal>()->Dispatch();
    const Ref<UserData> account = Service::Get<UserData>();
    // The id goes in before both SaveNow and SaveToCloud, so the copy on the device and the one
    // sent up carry the same owner.
    account->SetFirebaseUID(user.id);
    SaveNow();
    Cloud()->SaveToCloud(user, account, [=](bool isSaved, const std::string& message) {
        // The input block is lifted first and on either outcome; otherwise a failed upload would
        // leave the screen blocked.
        SignalManager::Get<HideBlockInputPopupSignal>()->Dispatch();
        result(isSaved, isSaved ? "" : TakeFault(message));
    });
}

static void TakeFromCloud(const BackendUser& user, const Ref<UserData>& account, AbsMethod::Result result) {
    // SaveNow takes no account, so the replacement and the id must both be in place before it
    // runs.
    ReplaceAccount(account);
    account->SetFirebaseUID(user.id);
    SaveNow();
    result(true, "");
}

static void LetPlayerChoose(const Ref<UserData>& cloud, bool isSave, Callback<> goOn, AbsMethod::Result result) {
    // Declining ends the operation as a failure with an empty text, which Finish passes over in
    // silence.
    SignalManager::Get<ShowFacebookDataSelectionPopupSignal>()->Dispatch(
        {Service::Get<UserData>(), cloud, std::move(goOn), [=] { result(false, ""); }, isSave});
}

// Declared ahead because it and AskToReplace call each other: a save that changed meanwhile leads
// to a new question.
static void GoOnUnlessChanged(const BackendUser& user, const Ref<UserData>& seen, bool isSave,
                              AbsMethod::Result result);

static void AskToReplace(const BackendUser& user, const Ref<UserData>& cloud, bool isSave, AbsMethod::Result result) {
    auto replace = [=] {
        Post([=] { GoOnUnlessChanged(user, cloud, isSave, result); });  // the question's own cover ends first
    };
    LetPlayerChoose(cloud, isSave, replace, result);
}

// While the player was being asked, his other device may have saved there.
static void GoOnUnlessChanged(const BackendUser& user, const Ref<UserData>& seen, bool isSave,
                              AbsMethod::Result result) {
    // Reads the cloud again and goes on only if it still holds what the player saw. Each new
    // question carries the newer copy, so this can repeat until an answer and the cloud agree.
    BeginWaiting();
    auto goOn = [=](const std::string& fault, const Ref<UserData>& cloud) {
        EndWaiting();
        if (!fault.empty()) return result(false, fault);
        // Compares the contents, not the references. If the player saw a hero with exp 100 and the
        // cloud now has 150, he is asked again, with the 150 copy beside his own. A cloud that has
        // no hero any more doesn't stop him.
        if (HasHero(cloud) && json::From(cloud) != json::From(seen)) {
            AskToReplace(user, cloud, isSave, result);
            return ShowTooltip(LocalizationText::GetString("SAVED_ELSEWHERE"));
        }
        if (isSave) Upload(user, result);
        else TakeFromCloud(user, seen, result);
    };
    Cloud()->LoadFromCloud(user, InPlainWords(goOn));
}

void AbsMethod::SignIn(Callback<BackendUser, Ref<UserData>> signedIn, Result result) {
    LoadData([=](const std::string& message, const Ref<UserData>& cloud) {
        // An empty message means success, and by then the controller must hold a signed-in user,
        // as it is dereferenced here.
        if (message.empty()) signedIn(*Cloud()->GetFirebaseUser(), cloud);
        else result(false, message);
    });
}

void AbsMethod::Save(Result result) {
    auto save = [=](const BackendUser& user, const Ref<UserData>& cloud) {
        // Without a hero in the cloud there is nothing to overwrite, so the upload needs no
        // question. This comes before the check of the device, so an account without a hero can go
        // up as well.
        if (!HasHero(cloud)) return Upload(user, result);
        // The cloud has a hero and the device has none: saving would wipe the only one, so it is
        // refused.
        if (!HasHero(Service::Get<UserData>()))
            return result(false, LocalizationText::GetString("NEED_CREATE_CHARACTER"));
        AskToReplace(user, cloud, true, result);
    };
    const Ref<UserData> account = Service::Get<UserData>();
    // Only an account with no id on record has to sign in first. With one, the cloud is read
    // directly and the player sees no sign-in.
    if (!account || account->fireBaseUserId.empty()) return SignIn(save, result);
    const BackendUser owner{.id = account->fireBaseUserId};
    // The callback gets the raw fault here, not plain words, since it looks for the refusal's name
    // in it. It holds self because Invoke's caller keeps the method only for the length of the
    // call.
    Cloud()->LoadFromCloud(owner, [=, self = Ref(this)](const std::string& fault, const Ref<UserData>& cloud) {
        // The device is signed out, as by a new password, or in to another account.
        const bool isRefused = fault.find("PermissionDenied") != std::string::npos;
        // A refusal can be cured by signing in, after which the same save step runs with the new
        // user. Any other fault ends the attempt.
        if (isRefused) self->SignIn(save, result);
        else if (fault.empty()) save(owner, cloud);
        else result(false, TakeFault(fault));
    });
}

void AbsMethod::Load(Result result) {
    auto load = [=](const BackendUser& user, const Ref<UserData>& cloud) {
        if (!HasHero(cloud)) return result(false, LocalizationText::GetString("NO_DATA_ON_CLOUD"));
        const auto here = Service::Get<UserData>();
        // No account, or only heroes with no exp and no money spent: the cloud's copy is taken
        // without a question.
        if (!here || !HasAnythingToLose(*here)) return TakeFromCloud(user, cloud, result);
        AskToReplace(user, cloud, false, result);
    };
    SignIn(load, result);
}

// ---- The popup

void LinkAccountPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_linkFb).Add(this, &LinkAccountPopup::LinkToFb);
    OnClick(btn_linkGG).Add(this, &LinkAccountPopup::LinkToGoogle);
    OnClick(btn_linkGC).Add(this, &LinkAccountPopup::LinkToGameCenter);
    OnClick(btn_close).Add(this, &LinkAccountPopup::Hide);
}

void LinkAccountPopup::Show(const ShowLinkAccountPopupParameter& wanted) {
    SetActive(true);
    // Must come before UpdateData, which chooses the title and the text by IsSave.
    parameter = wanted;
    UpdateData();
}

void LinkAccountPopup::UpdateData() {
    lb_linkFb->text = LocalizationText::GetString("FACEBOOK_ACCOUNT");
    lb_linkGG->text = LocalizationText::GetString("GOOGLE_ACCOUNT");
    lb_linkGC->text = LocalizationText::GetString("GAME_CENTER_ACCOUNT");
    lb_title->text = LocalizationText::GetString(parameter.IsSave ? "SAVE_GAME" : "LOAD_GAME");
    lb_content->text = LocalizationText::GetString(parameter.IsSave ? "SAVE_GAME_ABOUT" : "LOAD_GAME_ABOUT");
    btn_linkGG->SetActive(true);
    btn_linkGC->SetActive(false);
    // Comes after the buttons are switched on and off, so that the layout follows the ones shown.
    table->Reposition();
}

void LinkAccountPopup::LinkToFb() { Invoke(Make<FacebookMethod>()); }
void LinkAccountPopup::LinkToGoogle() { Invoke(Make<GoogleMethod>()); }
void LinkAccountPopup::LinkToGameCenter() { Invoke(Make<GameCenterMethod>()); }

void LinkAccountPopup::Invoke(const Ref<AbsMethod>& method) {
    BeginWaiting();
    auto result = [popup = Ref(this)](bool isDone, const std::string& text) {
        EndWaiting();  // also when a change of scene has ended the popup
        if (popup) popup->Finish(isDone, text);
    };
    if (parameter.IsSave) method->Save(result);
    else method->Load(result);
}

void LinkAccountPopup::Finish(bool isDone, const std::string& text) {
    if (isDone) return parameter.IsSave ? FinishSave() : FinishLoad();
    if (!text.empty()) ShowTooltip(text);
}

void LinkAccountPopup::FinishSave() {
    // Save can succeed for an account without a hero, so the quest is reported only where there is
    // one.
    if (HasHero(Service::Get<UserData>())) DailyQuest::Report(DailyQuest::SAVE_GAME, 1);
    Hide();
    SignalManager::Get<HideSettingPopupSignal>()->Dispatch();
    parameter.OnSuccess();
    ShowGoodNews(LocalizationText::GetString("SAVE_DATA_SUCCESS"));
}

// The account has been replaced under the running game, so any scene but the title is left for the
// title.
void LinkAccountPopup::FinishLoad() {
    Hide();
    Preferences::SetInt(PreferenceStore::LAST_TIME_LOAD_DATA, app::TimeUtils::CurrentTimeInSecond());
    SignalManager::Get<HideSettingPopupSignal>()->Dispatch();
    parameter.OnSuccess();
    Post([] { ShowGoodNews(LocalizationText::GetString("LOAD_DATA_SUCCESS")); });  // once the title is there
    if (Scenes::Active() == "TitleScene") return;  // also after a failed start, when the title isn't ready yet
    SignalManager::Get<app::LoadTitleSceneSignal>()->Dispatch();
}

// ---- Linking

static void TellInPopup(const std::string& text) {
    SignalManager::Get<ShowErrorPopupSignal>()->Dispatch({text, LocalizationText::BTN_CLOSE});
}

// Both early refusals come before BeginWaiting, so they have no wait to end. From the call of link
// on, finish must be called to end it.
void LinkAccountPopup::LinkData(UserDataType type, LinkAction link, const std::string& success) {
    const Ref<UserData> account = Service::Get<UserData>();
    if (account->HasLinkWith(type)) return TellInPopup(LocalizationText::GetString("YOU_HAVE_LINKED_THE_ACCOUNT"));
    auto finish = [=, popup = Ref(this)](bool isLinked, const std::string& failure) {
        EndWaiting();
        if (!isLinked) return TellInPopup(failure);
        // Asks the service anew instead of using the captured account, so the link is recorded in
        // the one that is current now.
        Service::Get<UserData>()->LinkDataTo(type);  // signing in may have brought another one
        SaveNow();
        ShowGoodNews(success);
        // The link is already saved at this point; only the redrawing depends on the popup still
        // being there.
        if (popup) popup->UpdateData();
    };
    CheckInternet([=](bool isOnline) {
        if (!isOnline) return TellInPopup(LocalizationText::GetString("NO_INTERNET"));
        BeginWaiting();
        link(account, finish);
    });
}

namespace {

using ShowLinkAccountPopupCmd = ShowPopupCmd<LinkAccountPopup, "GUIPrefabsLocal/Popups/LinkAccountPopup",
                                             PopupCamera::UI_3, ShowLinkAccountPopupParameter>;

}

static void BindLinkAccount(Context& context) {
    context.commandBinder->Bind<ShowLinkAccountPopupSignal>().To<ShowLinkAccountPopupCmd>();
}
static const app::Feature feature("account link", BindLinkAccount);

}
