#pragma once
#include "engine/io/authentication.h"
#include "game/player_data/cloud/cloud_save.h"

namespace player_data {

ENUM(ProviderId, NotAvailable = 0, Facebook, Firebase)

// Signs in to the backend, and tells failures in a few words. Until SetAuth, everything fails.
class FirebaseAuth : public Object {
public:
    using SignedIn = Callback<bool, std::string, std::optional<BackendUser>>;

    static void SetAuth(const Ref<Authentication>& auth);  // none changes nothing
    static bool IsAuthAvailable() { return bool(Auth()); }
    static std::optional<BackendUser> CurrentUser();
    static bool IsLoggedIn() { return CurrentUser().has_value(); }
    static std::string ShowUserId();     // "" when nobody is signed in
    static ProviderId ShowProviderId();  // raises for one that the game doesn't know
    static void Logout();

    void LoginWithFacebook(const std::string& accessToken, SignedIn callback);
    void LoginWithGoogle(const std::string& identityToken, SignedIn callback);
    void LoginWithEmail(const std::string& email, const std::string& password, SignedIn callback);
    void LoginWithGameCenter(const std::string& email, const std::string& password, SignedIn callback);
    void LoginAnonymously(SignedIn callback);
    void CreateFirebaseAccount(const std::string& email, const std::string& password, CloudResult callback);

    // Add a way to sign in to the account that is signed in.
    void LinkToFacebook(const std::string& accessToken, CloudResult callback);
    void LinkToGoogle(const std::string& identityToken, CloudResult callback);

    static int GetErrorMessage(const Authentication::Answer& failure);  // its code, or 1 where the backend gave none

private:
    static Ref<Authentication>& Auth();
};

}
