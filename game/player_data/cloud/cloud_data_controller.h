#pragma once
#include "game/app/service.h"
#include "game/player_data/cloud/firebase_auth.h"

namespace player_data {

// The way from the account's logins to the backend: signs in, loads, saves and removes the account's copy there.
// Cloud() is there from the start of the game.
class FirebaseCloudDataController : public Object {
public:
    // An empty text is success; without a copy in the cloud there is no account then.
    using Loaded = Callback<std::string, Ref<UserData>>;
    using Token = Callback<std::string>;
    using Failed = Callback<std::string>;

    explicit FirebaseCloudDataController(const Ref<RealtimeDatabase>& database);

    void SaveToCloud(const BackendUser& user, const Ref<UserData>& record, CloudResult callback);
    void LoadFromCloud(const BackendUser& user, Loaded callback);

    // Each signs in and then loads.
    void GetFirebaseDataWithFacebook(Loaded callback, const std::string& token);
    void GetFirebaseDataWithGoogle(Loaded callback, const std::string& token);
    void GetFirebaseDataWithEmail(const std::string& email, const std::string& password, Loaded callback);
    void GetFirebaseDataWithGameCenter(Loaded callback, const std::string& email, const std::string& password);
    void GetFirebaseFacebookData(Loaded callback);
    void LoginWithEmail(const std::string& email, const std::string& password, Loaded callback);  // creates the account

    // What the providers say of the player. The game services ask him by a dialog (signInPlayer) and give a token.
    void LoginFacebook(Callback<> success, Failed error);
    void LoginGoogle(Token success, Failed error);
    void LoginGameCenter(Callback<std::string, std::string> success, Failed error);  // another platform's: it fails
    void ForgetPlayer();                                                             // signs out of the game services
    static inline void (*signInPlayer)(Token success, Failed error) = nullptr;
    static inline void (*signOutPlayer)() = nullptr;

    // Add a provider to the account that the record's own login leads to.
    void LinkToFacebook(const Ref<UserData>& record, CloudResult callback);
    void LinkToGoogle(const Ref<UserData>& record, CloudResult callback);

    std::optional<BackendUser> GetFirebaseUser() const { return FirebaseAuth::CurrentUser(); }
    bool HasLoginFirebase() const { return FirebaseAuth::IsLoggedIn(); }
    std::string GetFirebaseUserId() const { return FirebaseAuth::ShowUserId(); }
    void SignOut() { FirebaseAuth::Logout(); }

    // Every guest has an account of his device. The service lets only that device in.
    static std::string GuestLoginEmail();
    static std::string GuestLoginPassword();

private:
    FirebaseAuth::SignedIn LoadingAfterwards(Loaded callback);
    void Link(const Ref<UserData>& record, Callback<CloudResult> link, CloudResult callback);

    FirebaseAuth firebaseAuth;
    Ref<FirebaseUserDataSavingOperation> saveOperation;
    Ref<FirebaseUserDataLoadingOperation> loadingOperation;
};

inline const Ref<FirebaseCloudDataController>& Cloud() { return app::Service::Get<FirebaseCloudDataController>(); }

// Another account takes the place of the registered one, and is what the device saves from now on.
void ReplaceAccount(const Ref<UserData>& account);

}
