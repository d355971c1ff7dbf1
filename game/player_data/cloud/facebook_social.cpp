/*
 * Signs the player in to the social network and, on top of that, shares a link, invites friends
 * and logs purchases; the page and the group are merely opened as links. Share and Invite hand
 * their real work to Login as its success callback, so it runs only after a fresh login. Answers
 * from the network pass through Process, which picks either the success callback or an error text.
 * A login changes two things that outlast it: the user id in the object and the token in the
 * preferences.
 */
#include "game/player_data/cloud/facebook_social.h"
#include "engine/core/guard.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/device.h"
#include "game/app/localization.h"
#include "game/player_data/current_hero.h"
#include "game/records/preference_store.h"
#include "game/ui_services/utils.h"

namespace player_data {

// Stands both for an error from the network and for an answer that can't be parsed, so callers
// can't tell the two apart by the text.
static constexpr const char* refused = "Login Facebook Error";

struct LoginResultParse {
    RECORD(LoginResultParse)
    FIELD(std::string, user_id);
    FIELD(std::string, access_token);
};

struct FacebookAppRequestResponse {
    RECORD(FacebookAppRequestResponse)
    FIELD(std::string, request);
    FIELD(std::string, to);
    // The ids come joined by commas: "12,34" gives "12" and "34".
    std::vector<std::string> GetUserIdsInvited() const { return Split(to, ","); }
};

// Turns a parsing exception into a log entry and an empty result, so that callers can answer with
// their own error callback.
template <class T>
static std::optional<T> Read(const std::string& json) {
    try {
        return json::To<T>(json, "the social network's answer");
    } catch (const std::exception& error) {
        LogException(error);
        return {};
    }
}

Ref<FacebookSocial> FacebookSocial::InitSocial() {
    using Text = app::LocalizationText;
    // Built on the first call only, so the links and texts are those that were set at that moment.
    static Ref<FacebookSocial> client =
        Make<FacebookSocial>(Text::FB_LIKE_URL_PROTOCOL, Text::FB_LIKE_URL, Text::FB_GROUP_APP_URL,
                             Text::FB_GROUP_WEB_URL, Text::FB_INVITE_MESSAGE, Text::FB_SHARE_URL);
    return client;
}

FacebookSocial::FacebookSocial(std::string likeUrlProtocol, std::string likeUrl, std::string groupAppUrl,
                               std::string groupWebUrl, std::string inviteMessage, std::string shareUrl)
    : _likeUrlProtocol(std::move(likeUrlProtocol)),
      likeUrl(std::move(likeUrl)),
      groupAppUrl(std::move(groupAppUrl)),
      groupWebUrl(std::move(groupWebUrl)),
      inviteMessage(std::move(inviteMessage)),
      shareUrl(std::move(shareUrl)),
      userId(device::Identifier()) {}

// Calls exactly one of the two callbacks before it returns. The order of the tests matters: the
// result must exist before its fields are read, and a cancelled answer must be told as "Cancel"
// before its JSON is looked at.
void FacebookSocial::Process(const std::optional<SocialNetwork::Result>& result, const Callback<>& success,
                             const Failed& error) {
    if (!result) error("Null Response\n");
    else if (!result->error.empty()) error(refused);
    else if (result->isCancelled) error("Cancel");
    else if (result->json.empty()) error("Empty Response\n");
    else success();
}

// Runs the callback at once if the network is ready, otherwise when its start has finished.
// Callers must cope with both.
void FacebookSocial::Init(Callback<bool> done) {
    if (network->IsInitialized()) return done(true);
    network->Init([done] {
        done(true);
        network->ActivateApp();
        network->FetchDeferredAppLinkData();
    });
}

void FacebookSocial::Login(Callback<> success, Failed error) {
    // From here until KeepLogin succeeds UserId() is empty, and it stays empty after a failed or
    // cancelled login.
    userId.clear();
    if (network->IsLoggedIn()) network->LogOut();
    auto answer = [=, this](const std::optional<SocialNetwork::Result>& result) {
        // The inner function may hold the result by reference, because Process calls it before
        // returning.
        Process(
            result, [&] { KeepLogin(result->json) ? success() : error(refused); }, error);
    };
    Init([this, answer] {
        network->LogInWithReadPermissions({"public_profile", "email", "user_friends"}, {this, answer});
    });
}

// Nothing is changed unless the answer can be read. The prefix marks where the id comes from:
// user_id 42 becomes "fb_42".
bool FacebookSocial::KeepLogin(const std::string& json) {
    const auto login = Read<LoginResultParse>(json);
    if (!login) return false;
    userId = "fb_" + login->user_id;
    Preferences::SetString(PreferenceStore::FB_TOKEN, login->access_token);
    return true;
}

std::string FacebookSocial::facebookToken() { return Preferences::GetString(PreferenceStore::FB_TOKEN); }

void FacebookSocial::OpenEither(const std::string& inApplication, const std::string& inBrowser) {
    device::Open(ui_services::Utils::HasInstalledFbApp() ? inApplication : inBrowser);
}

// Success means only that a link was handed to the device; whether the player liked the page isn't
// known here.
void FacebookSocial::Like(Callback<> success, Failed) {
    OpenEither(_likeUrlProtocol, likeUrl);
    success();
}

void FacebookSocial::JoinGroup(Callback<> success, Failed) {
    OpenEither(groupAppUrl, groupWebUrl);
    success();
}

// A failed login and a failed share both arrive at the same error callback, and a failed login
// keeps the link from being shared.
void FacebookSocial::Share(Callback<> success, Failed error) {
    auto share = [=, this] {
        network->ShareLink(shareUrl, [=](const auto& result) { Process(result, success, error); });
    };
    Login({this, share}, error);
}

void FacebookSocial::Invite(Invited success, Failed error) {
    auto tell = [=](const std::optional<SocialNetwork::Result>& result) {
        auto tellWhom = [&] {
            // The result can be dereferenced here because Process has already ruled out a missing
            // one.
            auto request = Read<FacebookAppRequestResponse>(result->json);
            request ? success(request->GetUserIdsInvited()) : error(refused);
        };
        Process(result, tellWhom, error);
    };
    auto invite = [=, this] { network->AppRequest({inviteMessage, {"app_non_users"}}, tell); };
    Login({this, invite}, error);
}

void FacebookSocial::SendEventIap(float price, const Parameters& parameters) {
    Guard(LogLevel::Exception, "the social network's purchase event", [&] {
        // The price and parameters are captured by value, since the network may become ready after
        // this method has returned. The hero's name is read only then.
        Init([=] {
            if (CurrentHero()->displayName == testerName) return;
            network->LogPurchase(price, "USD", parameters);
        });
    });
}

}
