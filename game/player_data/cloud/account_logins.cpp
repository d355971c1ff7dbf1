/*
 * Signs the player in by one of three logins, decides whether the device's save or the cloud's
 * goes on, and writes the winner to the cloud. A login fetches the cloud's copy by LoadData,
 * CompareData picks the winner, Claim marks it as this login's, and SaveDataToFireBase sends it.
 * What they share is the UserData registered in Service, which CompareData may replace.
 * InitCloudSignal must have set up the backend and its controller before a login starts. The
 * title's command puts an internet check in front and can go on offline.
 */
#include "game/player_data/cloud/account_logins.h"
#include "engine/core/log.h"
#include "engine/io/device.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/config/game_constants.h"
#include "game/player_data/cloud/facebook_social.h"
#include "game/player_data/save_controller.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/waiting_response.h"

namespace player_data {

using app::LocalizationText;
using app::Service;
using app::SignalManager;
using ui_services::WaitResponseManager;

void CheckInternet(Callback<bool> callback) {
    auto& constants = config::GetConfig<config::GameConfigConstant>()->config;
    ui_services::Utils::CheckInternetConnection(std::move(callback), constants.arenaCurrentTimeInMillis);
}

// ---- The three logins

void GuestLogin::LoadData(Loaded callback) {
    Cloud()->LoginWithEmail(FirebaseCloudDataController::GuestLoginEmail(),
                            FirebaseCloudDataController::GuestLoginPassword(), std::move(callback));
}

void FacebookLogin::LoadData(Loaded callback) { Cloud()->GetFirebaseFacebookData(std::move(callback)); }

void FacebookLogin::SignOut() { FacebookSocial::network->LogOut(); }

void GoogleLogin::SignOut() { Cloud()->ForgetPlayer(); }

// Two steps: the game services give a token, then the backend takes it. A failure of the first is
// passed on as a text without an account, and it is the text that Login() tells failure by.
void GoogleLogin::LoadData(Loaded callback) {
    Cloud()->LoginGoogle([=](const std::string& token) { Cloud()->GetFirebaseDataWithGoogle(callback, token); },
                         [=](const std::string& text) { callback(text, nullptr); });
}

// Init, like any type but Google and Facebook, gets the guest's login. The login is new and has no
// listener yet, so the caller sets one by Listen before Login().
Ref<AbsLogin> GetLoginMode(const UserData& record) {
    if (record.type == UserDataType::Google) return Make<GoogleLogin>();
    if (record.type == UserDataType::Facebook) return Make<FacebookLogin>();
    return Make<GuestLogin>();
}

// ---- Whose save wins

static bool HasSignedInAnotherDevice(const Ref<UserData>& cloud) {
    // A copy without a device id counts as this device's own, as does no copy at all.
    return cloud && !cloud->lastDeviceId.empty() && cloud->lastDeviceId != device::Identifier();
}

// A device that has never signed in (Init) yields to any copy, and a copy from another device wins
// even if it is older. Otherwise the later time wins and a tie keeps the local save: with 1000 on
// the device, a cloud time of 1000 loses and 1001 wins.
static bool CloudWins(const UserData& local, const Ref<UserData>& cloud) {
    if (!cloud) return false;
    return local.type == UserDataType::Init || HasSignedInAnotherDevice(cloud) ||
           local.lasTimePlayed < cloud->lasTimePlayed;
}

void AbsLogin::Login() {
    LoadData({this, [this](const std::string& message, const Ref<UserData>& cloud) {
                  // Success may come with a null copy, when the cloud holds none yet. CompareData
                  // then keeps the local save.
                  if (message.empty()) CompareData(cloud);
                  else action(false, message);
              }});
}

// Needs a signed-in user, for it notes his id. The type set here is what Current() and
// GetLoginMode later choose the login by.
void AbsLogin::Claim(UserData& account) const {
    account.type = Type();
    account.LinkDataTo(Type());
    account.hasUseNewLogin = true;
    account.fireBaseUserId = Cloud()->GetFirebaseUserId();
}

void AbsLogin::CompareData(const Ref<UserData>& cloud) {
    const Ref<UserData> local = Service::Get<UserData>();
    if (CloudWins(*local, cloud)) {
        ReplaceAccount(cloud);
        // Claimed before SaveSoon, so that the device's save is asked for with the new type and
        // user id in place.
        Claim(*cloud);
        SaveSoon();
    } else {
        Claim(*local);
        local->lasTimePlayed = app::TimeUtils::CurrentTimeInSecond();
    }
    // Without the device check: if another device's copy has just won, the cloud still bears that
    // device's id, and the check would refuse the save.
    SaveDataToFireBase(false);
    // Reports the login itself. If the save to the cloud fails, that is only logged.
    action(true, "");
}

// ---- Saving

void AbsLogin::SaveDataToFireBase(bool checkDeviceId) {
    // Taken now, so the save concerns the account registered at the call, even if another one
    // replaces it while the cloud answers.
    const Ref<UserData> account = Service::Get<UserData>();
    auto save = [=, this](const std::string& message, const Ref<UserData>& cloud) {
        if (message.empty()) Save(account, cloud, checkDeviceId);
        else LogError("the account is not saved to the cloud: {}", message);
    };
    // The cloud's copy is loaded before each save, because Save may have to compare its device id;
    // if loading fails, nothing is written. Without a user the login signs in first where it may.
    // Facebook's may not, so its save is then dropped silently.
    if (auto user = Cloud()->GetFirebaseUser()) Cloud()->LoadFromCloud(*user, {this, save});
    else if (EnableAuthenticateWhenSave()) LoadData({this, save});
}

static void TellOfOtherDevice() {
    SignalManager::Get<ui_services::ShowErrorPopupSignal>()->Dispatch(
        {LocalizationText::GetString("ACCOUNT_SIGNED_ANOTHER_DEVICE"), LocalizationText::GetString("BTN_RELOGIN"),
         [] { SignalManager::Get<app::LoadTitleSceneSignal>()->Dispatch(); }});
}

void AbsLogin::Save(const Ref<UserData>& local, const Ref<UserData>& cloud, bool checkDeviceId) {
    if (checkDeviceId && HasSignedInAnotherDevice(cloud)) return TellOfOtherDevice();
    const auto user = Cloud()->GetFirebaseUser();
    if (!user) return;  // signed out meanwhile
    // Stamped before sending, so that the cloud's copy names this device. A checked save from here
    // passes next time, and one from another device is stopped.
    local->fireBaseUserId = user->id;
    local->lastDeviceId = device::Identifier();
    local->lasTimePlayed = app::TimeUtils::CurrentTimeInSecond();
    Cloud()->SaveToCloud(*user, local, [](bool isSaved, const std::string& message) {
        if (isSaved) SignalManager::Get<ShowAutoSaveNotifyPopupSignal>()->Dispatch();
        else LogError("the account is not saved to the cloud: {}", message);
    });
}

// ---- The managers

void LoginDataManager::Login(const Ref<AbsLogin>& login, CloudResult finish) {
    // The listener comes first, as Login() ends by calling it. Each login keeps one listener, and
    // a new one replaces the last.
    login->Listen(std::move(finish));
    login->Login();
}

Ref<AbsLogin> LoginDataManager::Current() const {
    const Ref<UserData> account = Service::Get<UserData>();
    if (!account) return {};
    switch (account->type) {
        case UserDataType::Google: return google;
        case UserDataType::Facebook: return facebook;
        case UserDataType::Guest: return guest;
        // An Init account has no login yet, so AutoSave and SignOut do nothing for it.
        default: return {};
    }
}

void LoginDataManager::AutoSave(bool checkDevice) {
    if (auto login = Current()) login->SaveDataToFireBase(checkDevice);
}

void LoginDataManager::SignOut() {
    if (auto login = Current()) login->SignOut();
}

void AutoSaveCloudManager::UpdateTimeDelaySave(float delayAutoSave, float delaySaveToServer) {
    DELAY_AUTO_SAVE = delayAutoSave;
    DELAY_SAVE_WITH_LOCAL = delaySaveToServer;
}

void AutoSaveCloudManager::OnSaveLocal(bool forceSaveToCloud) {
    if (!forceSaveToCloud && saveWithLocal > 0) return;
    saveWithLocal = DELAY_SAVE_WITH_LOCAL;
    delaySave = 0;
}

void AutoSaveCloudManager::Save() {
    CheckInternet({this, [this](bool isOnline) {
                       if (!isOnline) return;
                       Log("Auto save");
                       // With the device check, since no comparison of the saves has come before
                       // this one.
                       loginDataManager->AutoSave(true);
                   }});
}

// ---- The title's login

namespace {

// Runs across several callbacks, so it retains itself until the login ends. Finish and StayLocal
// are its two ends: each dispatches a result and then releases. A new way out must do both, too.
class LoginGameCmd : public Command {
    Inject<LoginMethod> method;
    Inject<LoginGameSuccessSignal> success;
    Inject<LoginGameErrorSignal> error;
    const Ref<LoginDataManager> manager = Make<LoginDataManager>();

    void Execute() override {
        Retain();
        CheckInternet({this, &LoginGameCmd::Begin});
    }

    void Begin(bool isOnline) {
        if (!isOnline) {
            // The command stays retained while the popup is open; its button leads on to
            // StayLocal.
            return SignalManager::Get<ui_services::ShowErrorPopupSignal>()->Dispatch(
                {LocalizationText::GetString("LOGIN_OFFFLINE_WARNING"),
                 LocalizationText::BTN_OK,
                 {this, &LoginGameCmd::StayLocal}});
        }
        Service::Get<WaitResponseManager>()->OnSendRequest(WaitResponseManager::LOAD_CLOUD_DATA);
        CloudResult finish(this, &LoginGameCmd::Finish);
        if (method == LoginMethod::Facebook) manager->LoginFacebook(finish);
        else if (method == LoginMethod::Google) manager->LoginGoogle(finish);
        else manager->LoginGuest(finish);
    }

    void Finish(bool isIn, std::string message) {
        // Closes the request that Begin opened, on success and failure alike, before anyone hears
        // of the result.
        Service::Get<WaitResponseManager>()->OnServerResponse(WaitResponseManager::LOAD_CLOUD_DATA);
        if (isIn) success->Dispatch();
        else error->Dispatch(message);
        Release();
    }

    void StayLocal() {
        // In the order of LoginMethod's values, which index it: Google is 2 and finds
        // UserDataType::Google. A change to the enum must be made here as well.
        static constexpr UserDataType types[] = {UserDataType::Guest, UserDataType::Facebook, UserDataType::Google};
        UserDataType& type = Service::Get<UserData>()->type;
        // Only a fresh account takes the chosen type. From then on it isn't Init, so at a later
        // login CloudWins goes by device and time.
        if (type == UserDataType::Init) type = types[int(LoginMethod(method))];
        success->Dispatch();
        Release();
    }
};

// Commands that sign the player in find the backend by this binding.
class InitFirebaseDatabaseCommand : public Command {
    Inject<InjectionBinder> binder;

    void Execute() override {
        Log("InitFirebaseDatabaseCommand");
        // Set before IsAuthAvailable is asked below, whose answer is bound as a fixed value.
        FirebaseAuth::SetAuth(Authentication::DefaultInstance());
        // The old binding goes first, so that a repeated InitCloudSignal binds the new answer in
        // its place.
        binder->Unbind<FirebaseAvailability>();
        binder->BindValue<FirebaseAvailability>(Make<FirebaseAvailability>(FirebaseAuth::IsAuthAvailable()))
            .CrossContext();
    }
};

class InitCloudDataControllerCmd : public Command {
    void Execute() override {
        // A repeated InitCloudSignal keeps the controller that is already registered.
        if (Service::IsSet<FirebaseCloudDataController>()) return;
        Service::Set<FirebaseCloudDataController>(Make<FirebaseCloudDataController>(RealtimeDatabase::At()));
    }
};

}

static void BindLogins(Context& context) {
    context.commandBinder->Bind<LoginGameSignal>().To<LoginGameCmd>();
    context.commandBinder->Bind<InitCloudSignal>()
        .To<InitFirebaseDatabaseCommand>()
        .To<InitCloudDataControllerCmd>()
        .InSequence();
}
static const app::Feature feature("account logins", BindLogins);

}
