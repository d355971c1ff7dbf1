/*
 * Takes one player's account through sign-in, linking and saving, with two simulated devices
 * sharing one cloud. The play time and the soul count mark each save, so a test can tell whether
 * the local or the cloud's one survived. Signals count the saves and the refusals. Answers arrive
 * while frames run, so each request is followed by Run before anything is checked.
 */
#include "game/player_data/cloud/account_logins.h"
#include "engine/io/backend.h"
#include "engine/io/device.h"
#include "game/player_data/save_controller.h"
#include "tests/unit/bag/smithy.h"

// One player's account on two devices, with the service that the game runs inside itself.
namespace player_data {

namespace {

// The device that each test starts on; the test that changes devices puts it back at its end.
constexpr const char* home = "0123456789abcdef0123456789abcdef";

struct AccountLogins : Smithy {
    TemporaryFolder folder;
    // The first sign-in creates the account and later ones must find it. The flag is static
    // because the sign-in hook captures nothing, and so each fixture sets it again.
    static inline bool isNew = true;

    AccountLogins() {
        device::Simulate(home);
        backend::Configure({});
        backend::AnswerInline(true);
        isNew = true;
        FirebaseCloudDataController::signInPlayer = [](Callback<std::string> success, Callback<std::string> error) {
            Authentication::DefaultInstance()->SignInPlayer("kai", "secret", std::exchange(isNew, false),
                                                            [=](const std::string& token, const std::string& fault) {
                                                                // An empty token means that the sign-in failed, and
                                                                // the fault then goes to the error callback.
                                                                token.empty() ? error(fault) : success(token);
                                                            });
        };
        FirebaseAuth::SetAuth(Authentication::DefaultInstance());
        app::Service::Set<FirebaseCloudDataController>(Make<FirebaseCloudDataController>(RealtimeDatabase::At()));
        app::Service::Set<SaveAndLoadDataController>(Make<SaveAndLoadDataController>());
        auto& binder = *Context::Root()->injectionBinder;
        binder.BindSingle<ShowAutoSaveNotifyPopupSignal>();
        binder.BindSingle<ui_services::ShowErrorPopupSignal>();
        app::SignalManager::Get<ShowAutoSaveNotifyPopupSignal>()->Add([this] { ++saves; });
        app::SignalManager::Get<ui_services::ShowErrorPopupSignal>()->Add([this] { ++refusals; });
    }
    ~AccountLogins() override {
        // Logging out comes before closing, with a short run between them so that pending work can
        // finish.
        FirebaseAuth::Logout();
        Run(0.2);
        backend::Close();
        FirebaseCloudDataController::signInPlayer = nullptr;
    }

    void Login() {
        // Starts without a value, so a login that never answers fails the check below just like
        // one that answers with an error.
        std::optional<std::string> error;
        auto login = Make<GoogleLogin>();
        login->Listen([&](bool, const std::string& message) { error = message; });
        login->Login();
        Run(1);
        EXPECT_EQ(error, "");
    }
    static UserData& Account() { return *app::Service::Get<UserData>(); }
    // The play time decides which save is newer, and the soul count shows whose save it is.
    static void PlayOn(int seconds, int soul) {
        Account().lasTimePlayed = seconds;
        Account().MainCharacterCollectDatas[0]->soul = soul;
    }

    int saves = 0, refusals = 0;
};

TEST_F(AccountLogins, TheNewerSaveWinsUnlessAnotherDeviceWroteTheCloudsOne) {
    PlayOn(100, 1000);
    Login();  // nothing in the cloud yet
    EXPECT_EQ(saves, 1);
    EXPECT_EQ(Account().type, UserDataType::Google);
    EXPECT_FALSE(Account().fireBaseUserId.empty());

    // One second ahead of the cloud, so the local 2000 stays and goes up.
    PlayOn(Account().lasTimePlayed + 1, 2000);
    Login();
    EXPECT_EQ(Account().MainCharacterCollectDatas[0]->soul, 2000);
    // Ten seconds behind the cloud, so the login brings back 2000 in place of 5.
    PlayOn(Account().lasTimePlayed - 10, 5);
    Login();
    EXPECT_EQ(Account().MainCharacterCollectDatas[0]->soul, 2000) << "the cloud's was newer";

    const int savesBefore = saves;
    Make<AutoSaveCloudManager>(Make<LoginDataManager>())->Save();
    Run(1);
    EXPECT_EQ(saves, savesBefore + 1);

    FirebaseAuth::Logout();
    Run(0.2);
    backend::Close();
    // The key file belongs to the first device and has to go before the new identity is taken on.
    std::filesystem::remove(folder.path + "/device.key");
    device::Simulate("another");
    // This save is 100 seconds newer, but the cloud's was written by the other device. Saving is
    // therefore refused, and the login below takes the cloud's 2000 over the local 7.
    PlayOn(Account().lasTimePlayed + 100, 7);
    auto login = Make<GoogleLogin>();
    login->SaveDataToFireBase(true);
    Run(1);
    EXPECT_EQ(refusals, 1) << "the other device's save was overwritten";
    Login();
    EXPECT_EQ(Account().MainCharacterCollectDatas[0]->soul, 2000);
    // After the login the account carries the new device's id.
    EXPECT_EQ(Account().lastDeviceId, "another");
    device::Simulate(home);
}

TEST_F(AccountLogins, AGuestWhoLinksASignInComesBackByIt) {
    auto cloud = Cloud();
    // Starts with a text, so a callback that never comes fails the check for an empty error.
    std::string error = "no answer";
    cloud->LinkToGoogle(app::Service::Get<UserData>(), [&](bool, const std::string& text) { error = text; });
    Run(1);
    EXPECT_EQ(error, "");
    EXPECT_EQ(Account().type, UserDataType::Guest);
    const std::string guest = cloud->GetFirebaseUserId();
    EXPECT_FALSE(guest.empty());
    cloud->SignOut();
    Run(0.2);
    // Linking has used up `isNew`, so this signs in to the existing account and must arrive at the
    // guest's id.
    Login();
    EXPECT_EQ(cloud->GetFirebaseUserId(), guest);

    cloud->LinkToFacebook(app::Service::Get<UserData>(), [&](bool, const std::string& text) { error = text; });
    Run(0.2);
    // The error was empty after the first link, so any text here comes from the Facebook attempt.
    EXPECT_NE(error, "") << "there is no social network";
}

TEST_F(AccountLogins, AFailedSignInLeavesTheSaveAlone) {
    // An unknown name is reported as "WrongPassword", and nothing may be saved after it.
    isNew = false;  // nobody has that name
    std::string error;
    auto login = Make<GoogleLogin>();
    login->Listen([&](bool, const std::string& message) { error = message; });
    login->Login();
    Run(1);
    EXPECT_EQ(error, "WrongPassword");
    EXPECT_EQ(saves, 0);
}

}
}
