// Plays the start's check for newer tables against a server that answers by script. Each finding is a line of the log
// that ends in True or False; the downloads take some ten seconds.
#include "engine/core/log.h"
#include "engine/io/input.h"
#include "game/app/coroutiner.h"
#include "game/config/remote/dynamic_config.h"
#include "game/devtools/test_scenes.h"

namespace devtools {
namespace {

using namespace config;

// One value for each call that Game can receive: a scenario names the call it expects, and
// DefaultGame records the one it got.
enum class GameAction {
    ContinueUsingLocalConfig,
    ReloadLocalConfigThenContinue,
    StopLoading,
    PauseLoading,
    Quit,
    ShowConfigDownloadingProgress
};

// One scripted server and player, with what the game must have been told in the end. An entry
// names just what differs from these defaults: a server that is up, a player who quits, a download
// that breaks off. The doubles and the trial keep a reference to it, so it has to outlive them.
struct Scenario {
    const char* label;
    bool success = true;  // whether the server's state can be read
    ServerStatusValue serverStatusValue = ServerStatusValue::TRUE;
    std::vector<MaintenancePopupAction> answers{
        MaintenancePopupAction::Quit};  // of the player, the last again and again
    std::vector<const char*> versions;  // as each reading finds them, the last again and again; none: it fails
    bool downloadSuccess = false;
    GameAction expected = GameAction::ContinueUsingLocalConfig;
    // Needed in each scenario that leads to a download, since OnProgress reads it without asking.
    // Where it is absent and there is one answer, Begin judges at once.
    std::optional<GameAction> expectedAfterDownload;
};

constexpr const char* localVersion = "1.23.0.0";
constexpr float downloadStep = 0.1f, answerDelay = 1;
// The percent at which a download breaks off or is complete. At 0.1 s for each percent that is
// after 5 s or 10 s.
constexpr int failsAt = 50, finished = 100;

const Scenario scenarios[] = {
    {.label = "TestFailureOfServerStatusReading", .success = false},
    {.label = "ServerStatusIsMaintenanceAndQuit",
     .serverStatusValue = ServerStatusValue::FALSE,
     .expected = GameAction::Quit},
    {.label = "ServerAvailable_ReadRemoteConfigVersionFail", .versions = {nullptr}},
    {.label = "ServerAvailable_ReadRemoteConfigVersionSuccess_LocalConfigUpToDate", .versions = {localVersion}},
    {.label = "ServerAvailable_ReadRemoteConfigVersionSuccess_LocalConfigOutDate_RequireToUpdateClient",
     .versions = {"1.24.0.0"},
     .expected = GameAction::StopLoading},
    {.label = "ServerAvailable_ReadRemoteConfigVersionSuccess_LocalConfigOutDate_NotRequireToUpdateClient",
     .versions = {"1.23.1.0"},
     .expected = GameAction::ShowConfigDownloadingProgress,
     .expectedAfterDownload = GameAction::ContinueUsingLocalConfig},
    {.label = "ServerAvailable_ReadRemoteConfigVersionSuccess_LocalConfigOutDate_NotRequireToUpdateClient_"
              "SuccessDownloading_FailedReadRemoteConfigVersion2nd",
     .versions = {"1.23.1.0", nullptr},
     .downloadSuccess = true,
     .expected = GameAction::ShowConfigDownloadingProgress,
     .expectedAfterDownload = GameAction::ContinueUsingLocalConfig},
    {.label = "DifferentRemoteConfigVersion",
     .versions = {"1.23.1.0", "1.23.1.1"},
     .downloadSuccess = true,
     .expected = GameAction::ShowConfigDownloadingProgress,
     .expectedAfterDownload = GameAction::ContinueUsingLocalConfig},
    {.label = "LoadNewConfig",
     .versions = {"1.23.1.0"},
     .downloadSuccess = true,
     .expected = GameAction::ShowConfigDownloadingProgress,
     .expectedAfterDownload = GameAction::ReloadLocalConfigThenContinue},
};

// Kept out of the table because it starts on a key. The first Show answers Retry after 1 s, the
// second answers Quit at once.
const Scenario retry{.label = "ServerMaintenanceWithTwoRetriesThenQuit",
                     .serverStatusValue = ServerStatusValue::FALSE,
                     .answers = {MaintenancePopupAction::Retry, MaintenancePopupAction::Quit},
                     .expected = GameAction::Quit};

// The answer of this call, of which the last stands for all later ones.
template <class T>
T NextOf(const std::vector<T>& answers, std::size_t& count) {
    // The count runs on while the index stops at the last entry: {Retry, Quit} is read at 0, 1, 1
    // and so on. The list must hold something, or size() - 1 would wrap round.
    return answers[std::min(count++, answers.size() - 1)];
}

struct DefaultServerStatus : ServerStatus {
    explicit DefaultServerStatus(const Scenario& scenario) : scenario(scenario) {}
    void Read(Callback<bool, ServerStatusValue> callback) override {
        // Answers before Read returns, so what the check does next happens inside the same call.
        callback(scenario.success, scenario.serverStatusValue);
    }
    const Scenario& scenario;
};

// A retry takes the player a moment, and so the server is asked again later.
struct DefaultMaintenancePopup : MaintenancePopup {
    explicit DefaultMaintenancePopup(const Scenario& scenario) : scenario(scenario) {}
    void Show(Callback<MaintenancePopupAction> callback) override {
        Log("Show, counter: {}", counter);
        const MaintenancePopupAction answer = NextOf(scenario.answers, counter);
        if (answer == MaintenancePopupAction::Retry) app::VORNCoroutiner::StartCoroutine(AnswerLater(callback, answer));
        else callback(answer);
    }
    // Static, with both arguments by value: the coroutine goes on after Show has returned and may
    // not lean on Show's variables.
    static Routine AnswerLater(Callback<MaintenancePopupAction> callback, MaintenancePopupAction answer) {
        co_yield Seconds{answerDelay};
        callback(answer);
        Log("a");
    }
    const Scenario& scenario;
    std::size_t counter = 0;
};

struct DefaultUpdateGameClientPopup : UpdateGameClientPopup {
    void Show() override { Log("DefaultUpdateGameClientPopup:Show()"); }
};

struct DefaultGame : Game {
    void ContinueUsingLocalConfig() override { Do(GameAction::ContinueUsingLocalConfig, "ContinueUsingLocalConfig"); }
    void ReloadLocalConfigThenContinue() override {
        Do(GameAction::ReloadLocalConfigThenContinue, "ReloadLocalConfigThenContinue");
    }
    void StopLoading() override { Do(GameAction::StopLoading, "StopLoading"); }
    void PauseLoading() override { Do(GameAction::PauseLoading, "PauseLoading"); }
    void Quit() override { Do(GameAction::Quit, "Quit"); }
    // Sets the action without Do because the log line carries the percent. Each report sets it
    // again, so it stands until the check makes another call.
    void ShowConfigDownloadingProgress(const ConfigVersion&, const std::string&, int percent) override {
        Log("DefaultGame:ShowConfigDownloadingProgress(): {}", percent);
        currentAction = GameAction::ShowConfigDownloadingProgress;
    }
    void Do(GameAction action, const char* name) {
        Log("DefaultGame:{}()", name);
        currentAction = action;
    }
    // The last call alone counts. It is empty before the first one, and empty equals no expected
    // action, so a check that calls nothing is logged as False.
    std::optional<GameAction> currentAction;
};

struct DefaultRemoteConfig : RemoteConfig {
    DefaultRemoteConfig(const Scenario& scenario, Callback<DownloadProgress> otherProgressCallback)
        : scenario(scenario), otherProgressCallback(std::move(otherProgressCallback)) {}
    void ReadConfigVersion(Callback<bool, ConfigVersion> callback) override {
        const char* version = NextOf(scenario.versions, counter);
        // A failed reading still has to hand over some version, hence the "0".
        callback(version != nullptr, ConfigVersion(version ? version : "0"));
    }
    void DownloadConfig(Callback<DownloadProgress> progress) override {
        app::VORNCoroutiner::StartCoroutine(Download(this, progress));
    }
    void SaveAllDownloadedConfigUnderVersion(const ConfigVersion& version) override {
        Log("DefaultRemoteConfig:SaveAllDownloadedConfigUnderVersion(): {}", version.RawValue());
    }
    static Routine Download(Ref<DefaultRemoteConfig> self, Callback<DownloadProgress> progress) {
        // What is downloaded is the version of the first reading, even where a later reading finds
        // another, as in DifferentRemoteConfigVersion.
        const ConfigVersion version(self->scenario.versions.front());
        const int last = self->scenario.downloadSuccess ? finished : failsAt;
        for (int percent = 1; percent <= last; ++percent) {
            co_yield Seconds{downloadStep};
            // A broken download fails in its last report alone: with last at 50, percents 1 to 49
            // succeed and 50 fails. With last at 100 all of them succeed.
            const DownloadProgress report{percent < last || last == finished, version, "blah", percent};
            // The check hears of it first, so that the trial, told next, finds the game's reaction
            // already recorded.
            progress(report);
            self->otherProgressCallback(report);
        }
    }
    const Scenario& scenario;
    const Callback<DownloadProgress> otherProgressCallback;
    std::size_t counter = 0;
};

// One scenario with the game that it is played on.
class Trial : public RegionObject {
public:
    explicit Trial(const Scenario& scenario) : scenario(scenario) {}

    // Picks the moment of judging by scenario: after the delayed answer if there are several,
    // straight after Read if no download is due, and otherwise in OnProgress. The second relies on
    // doubles that answer within Read.
    void Begin() {
        auto remote = Make<DefaultRemoteConfig>(scenario, Callback<DownloadProgress>(this, &Trial::OnProgress));
        check = Make<DynamicConfig>(Make<DefaultServerStatus>(scenario), Make<DefaultMaintenancePopup>(scenario),
                                    Make<DefaultUpdateGameClientPopup>(), game, remote, ConfigVersion(localVersion));
        check->Read();
        if (scenario.answers.size() > 1)
            app::VORNCoroutiner::StartCoroutine(FindLater(this, "Pass", scenario.expected));
        else if (!scenario.expectedAfterDownload) Find("Pass", scenario.expected);
    }

private:
    void OnProgress(DownloadProgress report) {
        // The first report must have put the progress on show. A failure is judged at once, since
        // the check has just had the same report; after a success the judging waits, to leave the
        // check time for its second reading and what follows from it.
        if (report.percent == 1) Find("Pass#1", scenario.expected);
        if (!report.success) Find("Pass#2", *scenario.expectedAfterDownload);
        else if (report.percent == finished)
            app::VORNCoroutiner::StartCoroutine(FindLater(this, "Pass#2", *scenario.expectedAfterDownload));
    }
    static Routine FindLater(Ref<Trial> self, const char* mark, GameAction expected) {
        // 1 + 0.1 = 1.1 s, just past the popup's delay of 1 s. That covers one retry; a second
        // would be answered only after about 2 s.
        co_yield Seconds{answerDelay + downloadStep};
        self->Find(mark, expected);
    }
    void Find(const char* mark, GameAction expected) {
        if (game->currentAction == expected) Log("----{}----{}: True", scenario.label, mark);
        else LogError("----{}----{}: False", scenario.label, mark);
    }

    const Scenario& scenario;
    const Ref<DefaultGame> game = Make<DefaultGame>();
    Ref<DynamicConfig> check;
};

class DynamicConfigTest : public Component {
    RECORD(DynamicConfigTest, Component)
protected:
    void OnStart() override {
        // None waits for the one before, so the downloads run side by side and their log lines
        // mix. The label tells them apart.
        for (auto& scenario : scenarios) Try(scenario);
    }
    void OnFrame() override {
        if (Input::Pressed("R")) Try(retry);
    }

private:
    void Try(const Scenario& scenario) {
        // Each press of R adds a trial with doubles of its own, whose counters begin at 0, so the
        // retry plays out in the same way again.
        trials.push_back(Make<Trial>(scenario));
        trials.back()->Begin();
    }
    std::vector<Ref<Trial>> trials;
};
const Registered<DynamicConfigTest> registered;
const DevTool tool("Tables: newer ones", RunHarness<DynamicConfigTest>({{"R", "Retry, then quit"}}));

}
}
