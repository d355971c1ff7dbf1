/*
 * Checks how downloaded tables are kept on disk and how DynamicConfig chooses between local
 * tables, a download, a client update and waiting. The disk tests work in a temporary folder. The
 * DynamicConfig test replaces the collaborators with fakes that call back at once and write to one
 * shared Log, so each case compares a single string that also shows the order of the calls.
 */
#include "game/config/remote/config_files.h"
#include "game/config/remote/dynamic_config.h"
#include "tests/unit/temporary_folder.h"
#include <gtest/gtest.h>

namespace config {
namespace {

TEST(TablesOnTheDisk, CountOnlyAsAWholeSet) {
    TemporaryFolder folder;
    FileFromDisk disk;
    Ref<VersionConstant> version;
    std::string text;
    EXPECT_FALSE(disk.TryLoadVersionConstant(version));
    const std::string published = R"({"config": {"version": "1.23.1.0", "status": "TRUE"}})";
    ASSERT_TRUE(disk.SaveAll({{"A", "{}"}, {"VersionConstant", published}}));
    ASSERT_TRUE(disk.TryLoadVersionConstant(version));
    // Versions are compared number by number from the left: the third, 1 against 0, decides before
    // the 9 is looked at.
    EXPECT_TRUE(ConfigVersion(version->config.version).GreaterThan(ConfigVersion("1.23.0.9")));
    EXPECT_TRUE(disk.TryLoadConfigFile("A", text));

    // A folder that isn't empty now sits where the file B.txt belongs, so writing table B must
    // fail.
    std::filesystem::create_directories(folder.path + "/Config2/Files/B.txt/blocked");
    EXPECT_FALSE(disk.SaveAll({{"A", "[]"}, {"B", "{}"}, {"VersionConstant", published}}));
    // The version stands for the whole set: it could be read before, but must not be after a save
    // that failed partway.
    EXPECT_FALSE(disk.TryLoadVersionConstant(version)) << "old and new tables are mixed now";
}

TEST(TablesOnTheDisk, ACachedTableHasItsVersion) {
    TemporaryFolder folder;
    CachedFirebaseGameConfigLogic cache;
    std::string version, data;
    EXPECT_FALSE(cache.GetConfigVersion("A", version));
    ASSERT_TRUE(cache.Save("A", "1.2.3.0", "{}"));
    ASSERT_TRUE(cache.GetConfigVersion("A", version));
    EXPECT_TRUE(ConfigVersion(version).EqualTo(ConfigVersion("1.2.3.0")));
    EXPECT_TRUE(cache.GetConfigData("A", data));
}

// The collaborators write down what they are asked.
struct Log : Object {
    std::string text;
};
// Answers are used up from the front, so a case must list one for each expected Read; front() on
// an empty vector is undefined.
struct FakeStatus : ServerStatus {
    std::vector<std::pair<bool, ServerStatusValue>> answers;
    void Read(Callback<bool, ServerStatusValue> callback) override {
        // The answer is copied and removed before the callback, because the callback can lead to
        // another Read while this one is still running.
        auto [isRead, value] = answers.front();
        answers.erase(answers.begin());
        callback(isRead, value);
    }
};
// Retry is answered at once, so the status is read again until it lets the game go on.
struct FakeMaintenance : MaintenancePopup {
    void Show(Callback<MaintenancePopupAction> callback) override { callback(MaintenancePopupAction::Retry); }
};
struct FakeUpdate : UpdateGameClientPopup {
    Ref<Log> log;
    void Show() override { log->text += "update "; }
};
struct FakeGame : Game {
    Ref<Log> log;
    void ContinueUsingLocalConfig() override { log->text += "local "; }
    void ReloadLocalConfigThenContinue() override { log->text += "reload "; }
    void StopLoading() override { log->text += "stop "; }
    void PauseLoading() override { log->text += "pause "; }
    void Quit() override { log->text += "quit "; }
    void ShowConfigDownloadingProgress(const ConfigVersion&, const std::string&, int percent) override {
        log->text += std::to_string(percent) + " ";
    }
};
struct FakeRemote : RemoteConfig {
    Ref<Log> log;
    std::vector<std::string> versions;  // "" can't be read
    void ReadConfigVersion(Callback<bool, ConfigVersion> callback) override {
        const std::string version = versions.front();
        versions.erase(versions.begin());
        // The callback needs some version even on failure, so "0" is passed along with false.
        callback(!version.empty(), ConfigVersion(version.empty() ? "0" : version));
    }
    void DownloadConfig(Callback<DownloadProgress> progress) override {
        for (int percent : {0, 33, 66, 100}) progress({true, ConfigVersion("1"), "A", percent});
    }
    void SaveAllDownloadedConfigUnderVersion(const ConfigVersion&) override { log->text += "save "; }
};

TEST(DynamicConfig, AlwaysLeadsOnOrTellsWhyNot) {
    using enum ServerStatusValue;
    struct {
        std::vector<std::pair<bool, ServerStatusValue>> status;
        std::vector<std::string> versions;
        const char* expected;
    } const cases[] = {
        {{{false, TRUE}}, {}, "local "},
        {{{true, TRUE}}, {""}, "local "},
        {{{true, TRUE}}, {"1.2.3.0"}, "local "},
        {{{true, TRUE}}, {"1.3.0.0"}, "stop update "},
        {{{true, TRUE}}, {"1.2.4.0", "1.2.4.0"}, "0 33 66 save reload "},
        {{{true, TRUE}}, {"1.2.4.0", "1.2.5.0"}, "0 33 66 local "},
        {{{true, TRUE}}, {"1.2.3"}, "local "},  // can't be compared
        {{{true, TRUE}}, {"2"}, "local "},
        {{{true, FALSE}, {true, TRUE}}, {"1.2.3.0"}, "pause local "},
    };
    for (auto& c : cases) {
        // Log and fakes are made anew for each case, since the fakes use up their answers.
        auto log = Make<Log>();
        auto status = Make<FakeStatus>();
        auto update = Make<FakeUpdate>();
        auto game = Make<FakeGame>();
        auto remote = Make<FakeRemote>();
        status->answers = c.status;
        remote->versions = c.versions;
        update->log = game->log = remote->log = log;
        // The temporary DynamicConfig lives until the end of this statement, which is enough
        // because the fakes call back before Read returns.
        Make<DynamicConfig>(status, Make<FakeMaintenance>(), update, game, remote, ConfigVersion("1.2.3.0"))->Read();
        EXPECT_EQ(log->text, c.expected);
    }
}

}
}
