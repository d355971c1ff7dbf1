// Sign-in and cloud copy by hand: each button asks the backend once, and the log shows what it answers.
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/app/service.h"
#include "game/devtools/test_scenes.h"
#include "game/player_data/cloud/firebase_auth.h"

namespace devtools {
namespace {

using namespace player_data;

// Signs in and out by button. The token for Facebook is typed into a field, and the user id is
// filled in from the answers.
class FirebaseAuthTest : public Component {
    RECORD(FirebaseAuthTest, Component)
    FIELD(std::string, facebookToken);
    FIELD(std::string, userId);

    void LoginWithFacebook() { auth.LoginWithFacebook(facebookToken, Reporting("login fb: ")); }
    void LoginAnonymously() { auth.LoginAnonymously(Reporting("login anonymously: ")); }
    void SetUserId() {
        // When nobody is signed in, the field keeps its former value, and that is what gets
        // logged.
        if (auto user = FirebaseAuth::CurrentUser()) userId = user->id;
        Log("user id: {}", userId);
    }
    void Logout() { FirebaseAuth::Logout(); }
    void CheckLoggingIn() { Log("firebase log in status: {}", ToText(FirebaseAuth::IsLoggedIn())); }
    void ShowProviderId() { Log("provider id: {}", ToText(FirebaseAuth::ShowProviderId())); }

private:
    // Builds the callback that both ways of signing in share; the prefix tells their answers apart
    // in the log. It is captured by value, because the answer may come after this method has
    // returned.
    FirebaseAuth::SignedIn Reporting(const std::string& prefix) {
        return {this, [this, prefix](bool success, const std::string& error, const std::optional<BackendUser>& user) {
                    Log("{}{} error: {}", prefix, ToText(success), error);
                    // The user is optional in an answer, so his line is written only when there is
                    // one.
                    if (user)
                        Log("{}user: userid: {} displayname: {} providerid: {}", prefix, user->id, user->name,
                            user->provider);
                    if (success) userId = user->id;
                }};
    }
    FirebaseAuth auth;
};

// Saves, loads and deletes the signed-in user's data in the realtime database. Each action first
// checks that someone is signed in, as the user's id says whose data is meant, and then makes an
// operation for this one request.
class FirebaseUserDataSavingOperationTest : public Component {
    RECORD(FirebaseUserDataSavingOperationTest, Component)
    void Save() {
        if (!IsLoggedIn()) return;
        Log("Begin saving");
        Make<FirebaseUserDataSavingOperation>(database)->Save(
            FirebaseAuth::ShowUserId(), app::Service::Get<UserData>(),
            {this, [](bool success, std::string error) { Log("success {} error: {}", ToText(success), error); }});
    }
    // The loaded data is only written to the log. The UserData in use isn't replaced by it.
    void Load() {
        if (!IsLoggedIn()) return;
        auto onLoaded = [](bool success, const std::string& error, ErrorCode code, const Ref<UserData>& account) {
            // The error code's number picks the name, so the order here must match the enum: 0
            // prints NotExistedData and 2 prints Ok. A new code needs its name here too, or the
            // index runs past the end.
            static constexpr const char* codes[] = {"NotExistedData", "Unknown", "Ok"};
            Log("success {} error: {} error code {} user data: {}", ToText(success), error, codes[int(code)],
                account ? json::From(account) : "null");
        };
        Make<FirebaseUserDataLoadingOperation>(database)->Load(FirebaseAuth::ShowUserId(), {this, onLoaded});
    }
    // Concerns the copy in the database; nothing here touches the UserData in memory.
    void Delete() {
        if (!IsLoggedIn()) return;
        Make<FirebaseUserDataDeletingOperation>(database)->Delete(
            FirebaseAuth::ShowUserId(),
            {this, [](bool success, std::string error) { Log("delete {} error: {}", ToText(success), error); }});
    }

private:
    // Writes the reason to the log itself, so the callers can simply return.
    static bool IsLoggedIn() {
        if (!FirebaseAuth::IsLoggedIn()) LogRoutineError("Not log in");
        return FirebaseAuth::IsLoggedIn();
    }
    // Fetched once when the component is made and then shared by the three operations.
    const Ref<RealtimeDatabase> database = RealtimeDatabase::At();
};

const Registered<FirebaseAuthTest, FirebaseUserDataSavingOperationTest> registered;
// Each pair joins a button's caption to the method that it runs. A new test method needs an entry
// here to get a button.
const DevTool signIn("Backend: sign-in",
                     RunTool<FirebaseAuthTest>({{"Login fb", &FirebaseAuthTest::LoginWithFacebook},
                                                {"Login anonymously", &FirebaseAuthTest::LoginAnonymously},
                                                {"Set user id", &FirebaseAuthTest::SetUserId},
                                                {"Logout", &FirebaseAuthTest::Logout},
                                                {"Check logging in", &FirebaseAuthTest::CheckLoggingIn},
                                                {"Show provider id", &FirebaseAuthTest::ShowProviderId}}));
const DevTool cloudCopy("Backend: cloud copy", RunTool<FirebaseUserDataSavingOperationTest>(
                                                   {{"Save", &FirebaseUserDataSavingOperationTest::Save},
                                                    {"Load", &FirebaseUserDataSavingOperationTest::Load},
                                                    {"Delete", &FirebaseUserDataSavingOperationTest::Delete}}));

}
}
