/*
 * Hands sign-in, account creation and linking to one shared Authentication object and turns its
 * answers into the game's callbacks. Each of these methods first checks that the object is there
 * and otherwise fails at once, before returning; after that the answer comes through a handler
 * from TellingUser or TellingLink, or through the one in CreateFirebaseAccount. SetAuth must
 * therefore have run before the first login.
 */
#include "game/player_data/cloud/firebase_auth.h"
#include "game/app/localization.h"

namespace player_data {

using Answer = Authentication::Answer;

static constexpr const char* notAvailable = "FirebaseAuth is not available";

// Of several failures the last one is told, the same one whose code GetErrorMessage returns.
static std::string MessageOf(const Answer& answer) {
    return answer.failures.empty() ? "unknown" : answer.failures.back().name;
}
// Like MessageOf, but in a longer form: failures named A and B give "AuthError.B: ".
static std::string ErrorName(const Answer& answer) {
    return answer.failures.empty() ? "unknown" : fmt::format("AuthError.{}: ", answer.failures.back().name);
}
// Has the shape that TellingUser expects of a describer, and keeps the failure's name from the
// caller.
static std::string Unknown(const Answer&) { return "unknown"; }

// The describer is asked only when the call faulted. A cancelled call gives "unknown" whichever
// describer was chosen.
static Authentication::Done TellingUser(FirebaseAuth::SignedIn callback, std::string (*describe)(const Answer&)) {
    return [=](const Answer& answer) {
        if (answer.end == CallEnd::Completed) callback(true, "", answer.user);
        else callback(false, answer.end == CallEnd::Faulted ? describe(answer) : "unknown", std::nullopt);
    };
}

// Collects the names of all failures: A and B give "Link data encountered an error(A)(B)". Unlike
// TellingUser it has a text of its own for a cancelled call.
static Authentication::Done TellingLink(CloudResult callback) {
    return [=](const Answer& answer) {
        if (answer.end == CallEnd::Completed) return callback(true, "");
        if (answer.end == CallEnd::Canceled) return callback(false, "Link data was canceled.");
        std::string text = "Link data encountered an error";
        for (const Authentication::Failure& failure : answer.failures) {
            bool isInUse = failure.code == Authentication::AccountExistsWithDifferentCredentials ||
                           failure.code == Authentication::CredentialAlreadyInUse;
            // Replaces what was gathered so far with the translated text, so names that came
            // earlier are dropped, while names that follow are still added to it.
            if (isInUse) text = app::LocalizationText::GetString("CREDENTIAL_ALREADY_IN_USE");
            else text += "(" + failure.name + ")";
        }
        callback(false, text);
    };
}

// Returned by reference so that SetAuth can fill it. It is empty until then, and the other methods
// test it before use.
Ref<Authentication>& FirebaseAuth::Auth() {
    static Ref<Authentication> shared;
    return shared;
}

void FirebaseAuth::SetAuth(const Ref<Authentication>& auth) {
    if (auth) Auth() = auth;
}

// A missing backend looks the same as nobody being signed in, so IsLoggedIn covers both cases.
std::optional<BackendUser> FirebaseAuth::CurrentUser() { return Auth() ? Auth()->CurrentUser() : std::nullopt; }

std::string FirebaseAuth::ShowUserId() {
    auto user = CurrentUser();
    return user ? user->id : "";
}

// NotAvailable means that nobody is signed in. A provider that matches no name raises instead, so
// the two cases stay apart.
ProviderId FirebaseAuth::ShowProviderId() {
    const auto user = CurrentUser();
    if (!user) return ProviderId::NotAvailable;
    if (auto known = FindEnum<ProviderId>(user->provider, true)) return *known;
    Raise(ErrorKind::InvalidOperation, "Undefine ProviderId of '" + user->provider + "'");
}

// Gives a number, not a text, in spite of its name.
int FirebaseAuth::GetErrorMessage(const Answer& failure) {
    return failure.failures.empty() ? 1 : failure.failures.back().code;
}

void FirebaseAuth::Logout() {
    // IsLoggedIn is true only when the shared object exists, so it needs no test of its own here.
    if (IsLoggedIn()) Auth()->SignOut();
}

void FirebaseAuth::LoginWithFacebook(const std::string& accessToken, SignedIn callback) {
    if (!Auth()) return callback(false, notAvailable, std::nullopt);
    if (accessToken.empty()) return callback(false, "Token is empty", std::nullopt);
    Auth()->SignInWithSocialNetwork(accessToken, TellingUser(callback, MessageOf));
}

void FirebaseAuth::LoginWithGoogle(const std::string& identityToken, SignedIn callback) {
    if (!Auth()) return callback(false, notAvailable, std::nullopt);
    Auth()->SignInWithGameServices(identityToken, TellingUser(callback, ErrorName));
}

void FirebaseAuth::LoginWithEmail(const std::string& email, const std::string& password, SignedIn callback) {
    if (!Auth()) return callback(false, notAvailable, std::nullopt);
    Auth()->SignInWithEmail(email, password, TellingUser(callback, MessageOf));
}

// Signs in by email just as LoginWithEmail does; only the text of a failure differs, "AuthError.A:
// " instead of "A".
void FirebaseAuth::LoginWithGameCenter(const std::string& email, const std::string& password, SignedIn callback) {
    if (!Auth()) return callback(false, notAvailable, std::nullopt);
    Auth()->SignInWithEmail(email, password, TellingUser(callback, ErrorName));
}

void FirebaseAuth::LoginAnonymously(SignedIn callback) {
    if (!Auth()) return callback(false, notAvailable, std::nullopt);
    Auth()->SignInAnonymously(TellingUser(callback, Unknown));
}

// An email that is already in use counts as success. So true means that an account with this email
// exists, not that it was made just now or that the password fits it.
void FirebaseAuth::CreateFirebaseAccount(const std::string& email, const std::string& password, CloudResult callback) {
    if (!Auth()) return callback(false, notAvailable);
    Auth()->CreateUser(email, password, [=](const Answer& answer) {
        bool exists = std::ranges::any_of(
            answer.failures, [](auto& failure) { return failure.code == Authentication::EmailAlreadyInUse; });
        if (answer.end == CallEnd::Completed || exists) callback(true, "");
        else callback(false, answer.end == CallEnd::Faulted ? ErrorName(answer) : "unknown");
    });
}

// Calls the link operation without asking whether anybody is signed in; a refusal by the backend
// comes back through TellingLink.
void FirebaseAuth::LinkToFacebook(const std::string& accessToken, CloudResult callback) {
    if (!Auth()) return callback(false, notAvailable);
    Auth()->LinkSocialNetwork(accessToken, TellingLink(callback));
}

void FirebaseAuth::LinkToGoogle(const std::string& identityToken, CloudResult callback) {
    if (!Auth()) return callback(false, notAvailable);
    Auth()->LinkGameServices(identityToken, TellingLink(callback));
}

}
