/*
 * Turns a provider's sign-in into a sign-in at the backend, followed by loading the account's
 * copy, and also saves copies and links further providers. The GetFirebaseDataWith methods hand
 * FirebaseAuth a callback from LoadingAfterwards, which leads on to LoadFromCloud. Results travel
 * as a text and an account, where an empty text means success. Linking runs the record's own login
 * from account_logins.cpp first, and that login comes back here to load and save.
 */
#include "game/player_data/cloud/cloud_data_controller.h"
#include "engine/io/device.h"
#include "engine/scene/assets.h"
#include "game/app/build_config.h"
#include "game/app/of_hero.h"
#include "game/app/service.h"
#include "game/player_data/cloud/account_logins.h"
#include "game/player_data/cloud/facebook_social.h"
#include "game/player_data/save_controller.h"

namespace player_data {

FirebaseCloudDataController::FirebaseCloudDataController(const Ref<RealtimeDatabase>& database)
    : saveOperation(Make<FirebaseUserDataSavingOperation>(database)),
      loadingOperation(Make<FirebaseUserDataLoadingOperation>(database)) {}

void FirebaseCloudDataController::SaveToCloud(const BackendUser& user, const Ref<UserData>& record,
                                              CloudResult callback) {
    saveOperation->Save(user.id, record, std::move(callback));
}

// Only the code Unknown becomes an error text. Any other code answers with an empty text and the
// record as it came, which may be null, so callers test it.
void FirebaseCloudDataController::LoadFromCloud(const BackendUser& user, Loaded callback) {
    loadingOperation->Load(user.id, [=](bool, const std::string& message, ErrorCode code, const Ref<UserData>& record) {
        if (code == ErrorCode::Unknown) callback("Load Data Error: " + message, nullptr);
        else callback("", record);
    });
}

// Makes the step that follows a sign-in. The user is read only on success, so FirebaseAuth must
// give one then; on failure the caller gets the text and no account.
FirebaseAuth::SignedIn FirebaseCloudDataController::LoadingAfterwards(Loaded callback) {
    auto load = [=, this](bool isIn, const std::string& message, const std::optional<BackendUser>& user) {
        if (isIn) LoadFromCloud(*user, callback);
        else callback("Login Firebase Error: " + message, nullptr);
    };
    return {this, load};
}

void FirebaseCloudDataController::GetFirebaseDataWithFacebook(Loaded callback, const std::string& token) {
    firebaseAuth.LoginWithFacebook(token, LoadingAfterwards(std::move(callback)));
}
void FirebaseCloudDataController::GetFirebaseDataWithGoogle(Loaded callback, const std::string& token) {
    firebaseAuth.LoginWithGoogle(token, LoadingAfterwards(std::move(callback)));
}
void FirebaseCloudDataController::GetFirebaseDataWithEmail(const std::string& email, const std::string& password,
                                                           Loaded callback) {
    firebaseAuth.LoginWithEmail(email, password, LoadingAfterwards(std::move(callback)));
}

void FirebaseCloudDataController::GetFirebaseDataWithGameCenter(Loaded callback, const std::string& email,
                                                                const std::string& password) {
    firebaseAuth.LoginWithGameCenter(email, password, LoadingAfterwards(std::move(callback)));
}

void FirebaseCloudDataController::GetFirebaseFacebookData(Loaded callback) {
    // The token is read inside the callback, once the network's login has succeeded, and not when
    // this method is called.
    auto load = [=, this] { GetFirebaseDataWithFacebook(callback, FacebookSocial::facebookToken()); };
    LoginFacebook({this, load}, [=](const std::string& text) { callback(text, nullptr); });
}

void FirebaseCloudDataController::LoginWithEmail(const std::string& email, const std::string& password,
                                                 Loaded callback) {
    // The sign-in follows only when the creation reports success; otherwise its message goes to
    // the caller as the error.
    auto load = [=, this](bool isCreated, const std::string& message) {
        if (isCreated) GetFirebaseDataWithEmail(email, password, callback);
        else callback(message, nullptr);
    };
    firebaseAuth.CreateFirebaseAccount(email, password, {this, load});
}

void FirebaseCloudDataController::LoginFacebook(Callback<> success, Failed error) {
    FacebookSocial::InitSocial()->Login(std::move(success), std::move(error));
}

void FirebaseCloudDataController::LoginGoogle(Token success, Failed error) {
    // The pointer is null until something sets it. The error is then called before this method
    // returns, so callers must be ready for an answer at once.
    if (signInPlayer) signInPlayer(std::move(success), std::move(error));
    else error("Login Google Failed(1).");
}

// Never calls the success callback, which is why that parameter has no name.
void FirebaseCloudDataController::LoginGameCenter(Callback<std::string, std::string>, Failed error) {
    error("Login Game Center Failed(1).");
}

void FirebaseCloudDataController::ForgetPlayer() {
    if (signOutPlayer) signOutPlayer();
}

// A provider is added to the user who is signed in, so the record's own login runs first, and
// `link` follows only if it succeeds. That login is a whole one: it also compares the saves and
// may replace the registered account before the link is made.
void FirebaseCloudDataController::Link(const Ref<UserData>& record, Callback<CloudResult> link, CloudResult callback) {
    auto login = GetLoginMode(*record);
    login->Listen([=](bool isIn, const std::string& message) {
        if (isIn) link(callback);
        else callback(false, message);
    });
    login->Login();
}

void FirebaseCloudDataController::LinkToFacebook(const Ref<UserData>& record, CloudResult callback) {
    // An existing link answers with success at once, without asking the player.
    if (record->HasLinkWith(UserDataType::Facebook)) return callback(true, "");
    auto link = [=, this](const CloudResult& done) {
        firebaseAuth.LinkToFacebook(FacebookSocial::facebookToken(), done);
    };
    // For a guest's record the order is: the network's login, the guest's login, then the link
    // with the network's token. If the player breaks off the first, the saves haven't been
    // compared yet and nothing has changed.
    LoginFacebook({this,
                   [=, this] {
                       Link(record, {this, link}, callback);
                   }},
                  [=](const std::string& text) { callback(false, text); });
}

void FirebaseCloudDataController::LinkToGoogle(const Ref<UserData>& record, CloudResult callback) {
    if (record->HasLinkWith(UserDataType::Google)) return callback(true, "");
    // Here the token comes as an argument and is carried through the record's login to the link.
    auto link = [=, this](const std::string& token) {
        Link(record, {this, [=, this](const CloudResult& done) { firebaseAuth.LinkToGoogle(token, done); }}, callback);
    };
    LoginGoogle({this, link}, [=](const std::string& text) { callback(false, text); });
}

// The same device gets the same address each time and so returns to its account: an identifier abc
// gives an address that starts with abc@.
std::string FirebaseCloudDataController::GuestLoginEmail() {
    return device::Identifier() + "@" + Assets::Settings<app::BuildConfig>()->guestDomain;
}
std::string FirebaseCloudDataController::GuestLoginPassword() {
    return Assets::Settings<app::BuildConfig>()->guestPassword;
}

// The registered account and the save controller's target must change together, or the device
// would go on saving the old one. BeginHero comes when both are in place. A Ref taken earlier,
// such as `local` in CompareData, still holds the old account.
void ReplaceAccount(const Ref<UserData>& account) {
    app::Service::Unset<UserData>();
    app::Service::Set<UserData>(account);
    app::Service::Get<SaveAndLoadDataController>()->SetTarget(account);
    app::BeginHero();
}

}
