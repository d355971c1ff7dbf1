#pragma once
#include "engine/core/signal.h"
#include "game/app/time_engines.h"
#include "game/player_data/cloud/cloud_data_controller.h"

// Signing in, and whose save wins then: the device's or the cloud's.
namespace player_data {

class InitCloudSignal : public Signal<> {};  // at the start of the game: sets the backend and the controller up

// Whether the backend can be signed in to. Bound, so that commands can inject it.
class FirebaseAvailability : public Object {
public:
    explicit FirebaseAvailability(bool isAvailable) : isAvailable(isAvailable) {}
    bool IsAvailable() const { return isAvailable; }

private:
    bool isAvailable;
};

class ShowAutoSaveNotifyPopupSignal : public Signal<> {};  // a save has reached the cloud

// A login of the title, which no screen offers today. It asks nobody whose save wins; LinkAccountPopup does.
class AbsLogin : public Object {
public:
    using Loaded = FirebaseCloudDataController::Loaded;

    void Listen(CloudResult callback) { action = std::move(callback); }
    void Login();

    // Signs in by itself where the login may. With the check, a copy that another device wrote last is not
    // overwritten: the player is asked to sign in again.
    void SaveDataToFireBase(bool checkDeviceId);

    virtual void LoadData(Loaded callback) = 0;
    virtual UserDataType Type() const = 0;
    virtual bool EnableAuthenticateWhenSave() const = 0;
    virtual void SignOut() {}

private:
    void CompareData(const Ref<UserData>& cloud);  // plays on with the save that wins, and keeps it on both sides
    void Claim(UserData& account) const;
    void Save(const Ref<UserData>& local, const Ref<UserData>& cloud, bool checkDeviceId);

    CloudResult action;
};

class GuestLogin : public AbsLogin {
public:
    void LoadData(Loaded callback) override;
    UserDataType Type() const override { return UserDataType::Guest; }
    bool EnableAuthenticateWhenSave() const override { return true; }
};

class FacebookLogin : public AbsLogin {
public:
    void LoadData(Loaded callback) override;
    UserDataType Type() const override { return UserDataType::Facebook; }
    bool EnableAuthenticateWhenSave() const override { return false; }
    void SignOut() override;
};

class GoogleLogin : public AbsLogin {
public:
    void LoadData(Loaded callback) override;
    UserDataType Type() const override { return UserDataType::Google; }
    bool EnableAuthenticateWhenSave() const override { return true; }
    void SignOut() override;
};

Ref<AbsLogin> GetLoginMode(const UserData& record);
void CheckInternet(Callback<bool> callback);

// For the title's logins, which no screen offers today. Players sign in by LinkAccountPopup (game/lobby/account).
class LoginDataManager : public Object {
public:
    void LoginGuest(CloudResult finish) { Login(guest, std::move(finish)); }
    void LoginFacebook(CloudResult finish) { Login(facebook, std::move(finish)); }
    void LoginGoogle(CloudResult finish) { Login(google, std::move(finish)); }
    void AutoSave(bool checkDevice);  // by the login of the registered account, if it has one
    void SignOut();

private:
    static void Login(const Ref<AbsLogin>& login, CloudResult finish);
    Ref<AbsLogin> Current() const;

    Ref<AbsLogin> guest = Make<GuestLogin>(), facebook = Make<FacebookLogin>(), google = Make<GoogleLogin>();
};

// For saves to the cloud at intervals, which the game doesn't make today: the player saves from the settings.
class AutoSaveCloudManager : public Object, public app::SimTimeObserver {
public:
    explicit AutoSaveCloudManager(Ref<LoginDataManager> loginDataManager)
        : loginDataManager(std::move(loginDataManager)) {}
    void UpdateTimeDelaySave(float delayAutoSave, float delaySaveToServer);
    void OnSaveLocal(bool forceSaveToCloud);
    void Save();
    void OnSimTime(std::uint32_t) override {}

private:
    Ref<LoginDataManager> loginDataManager;
    float DELAY_AUTO_SAVE = 3600, DELAY_SAVE_WITH_LOCAL = 600;  // seconds
    float saveWithLocal = 0, delaySave = 0;
};

// ---- The title's logins. No screen offers them today.

ENUM(LoginMethod, Guest = 0, Facebook, Google)
class LoginGameSignal : public Signal<LoginMethod> {};
class LoginGameSuccessSignal : public Signal<> {};
class LoginGameErrorSignal : public Signal<std::string> {};

}
