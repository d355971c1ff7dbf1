/*
 * Starts the game with tables published by a local server, or held in the backend's tree, and
 * checks which of them it uses. The fixture points the shipped constants at the server, Publish
 * lays out a full set of tables there, and StartUntil or RunUntil turns frames until the game gets
 * to a given point. InUse then tells the version and one marked value, so an old set, a new one
 * and a mixture can be told apart.
 */
#include "engine/core/document.h"
#include "engine/io/backend.h"
#include "game/app/game_static_data.h"
#include "game/config/account/ask_for_config.h"
#include "game/config/config_manager.h"
#include "game/config/loading_tips.h"
#include "game/config/remote/config_files.h"
#include "game/start/config_check.h"
#include "tests/unit/local_server.h"
#include "tests/unit/start/game_test.h"

namespace start {
namespace {

using End = LocalServer::End;

// The game with the address of a folder that publishes its tables.
struct NewerTables : GameTest {
    static constexpr const char* constants = "Config/GameConfigConstant";

    NewerTables() {
        // The base has started a game with the shipped constants; the changed ones have to be
        // there before the next start.
        GameTest::End();
        Document table = Document::Parse(shippedConstants);
        table.Member("config").Set("configFolderUrl", server.address + "/tables");
        Assets::Put(constants, ".json", table.ToJson());
        CheckRemoteConfigVersionCommand::versionTimeLimit = 60;  // the machine may be busy
    }
    // The table and the time limit are shared by all tests in the process, so they get their usual
    // values back.
    ~NewerTables() override {
        Assets::Put(constants, ".json", shippedConstants);
        CheckRemoteConfigVersionCommand::versionTimeLimit = 5;
    }

    static std::string TextOf(const std::string& table) { return Assets::Load<TextAsset>("Config/" + table)->text; }
    static std::string PathOf(const std::string& table) { return "/tables/" + table + ".txt"; }

    // Publishes each table as shipped, then the version and the marked reward. These two come
    // last, so that the loop can't put the shipped text over them.
    void Publish(const std::string& version, int reward) {
        for (auto& table : Make<config::ConfigManager>()->GetListConfigInitWhenRun())
            server.Set(PathOf(table), {TextOf(table)});
        server.Set(PathOf("VersionConstant"),
                   {fmt::format(R"({{"config": {{"version": "{}", "status": "TRUE"}}}})", version)});
        Document saves = Document::Parse(TextOf("AskForSaveConfig"));
        saves.Member("info").Member("1").Set("reward", reward);
        server.Set(PathOf("AskForSaveConfig"), {saves.ToJson()});
    }

    // The server answers in its own time.
    void StartUntil(const std::function<bool()>& done) {
        Start();
        RunUntil(done);
    }
    // Goes on with a running game, as after a click, where StartUntil would begin it anew.
    void RunUntil(const std::function<bool()>& done) {
        for (int frame = 0; frame < 100'000 && !done(); ++frame) {
            Run(0.02);
            usleep(1000);
        }
        EXPECT_TRUE(done());
    }
    static std::string InUse() {
        return fmt::format("{}: {}", config::GetConfigManager()->Version(),
                           config::GetConfig<config::AskForSaveConfig>()->GetInfo().reward);
    }

    // Read before the constructor's body replaces the table, since both the change and the way
    // back need the original.
    const std::string shippedConstants = TextOf("GameConfigConstant");
    LocalServer server;
};

TEST_F(NewerTables, AreUsedAtOnceAndNothingElseTakesTheirPlace) {
    Publish("1.0.1.0", 777);
    StartUntil(IsReady);
    EXPECT_EQ(InUse(), "1.0.1.0: 777");

    // Each spoils a single table of a set that is otherwise good, and the whole set must then be
    // refused.
    const struct {
        const char* what;
        LocalServer::Page page;
    } faults[] = {
        {"an error page", {"<html>Closed for today</html>", 500}},
        {"a cut transfer", {TextOf("HeroConfig"), 200, End::Cut}},
        {"a page of words as if it were the table", {"<html>Please sign in to this network</html>"}},
        {"a table that contradicts itself", {R"({"skillStats": {"none": {}}})"}},
    };
    for (auto& fault : faults) {
        SCOPED_TRACE(fault.what);
        GameTest::End();
        Publish("1.0.2.0", 888);
        server.Set(PathOf("HeroConfig"), fault.page);
        StartUntil(IsReady);
        EXPECT_EQ(InUse(), "1.0.1.0: 777");
        EXPECT_FALSE(Service::Get<PopupManager>()->IsShowPopup<ConfirmPopup>());
    }

    GameTest::End();
    server.Set(PathOf("HeroConfig"), {TextOf("HeroConfig"), 200, End::Silent});
    // Waits for the request and not for the title, so that the game can be ended with the download
    // still open.
    StartUntil([&] { return server.WasAskedFor(PathOf("HeroConfig")); });
    GameTest::End();  // in the middle of the download
    // With no version to be had, the start must fall back on what was kept, unharmed by the broken
    // download.
    server.Set(PathOf("VersionConstant"), {"", 404});
    StartUntil(IsReady);
    EXPECT_EQ(InUse(), "1.0.1.0: 777");
}

TEST_F(NewerTables, ClosedServersAndOldGamesAreTold) {
    auto popups = [] { return Service::Get<PopupManager>(); };
    // Asked on every frame from the start on, when the popup manager may not be set yet.
    auto asks = [&] { return Service::IsSet<PopupManager>() && popups()->IsShowPopup<ConfirmPopup>(); };
    server.Set(PathOf("VersionConstant"), {R"({"config": {"version": "1.0.0.0", "status": "FALSE"}})"});
    StartUntil(asks);
    EXPECT_EQ(popups()->Cached<ConfirmPopup>()->lb_content->text, LocalizationText::GetString("MAINTENANCE_MESSAGE"));
    EXPECT_FALSE(IsReady());

    server.Set(PathOf("VersionConstant"), {R"({"config": {"version": "1.1.0.0", "status": "TRUE"}})"});
    Touches::Click(popups()->Cached<ConfirmPopup>()->btn_left);
    RunUntil([] { return bool(Error()); });
    EXPECT_EQ(Error()->lb_content->text, LocalizationText::GetString("GAME_OUTDATE_MESSAGE"));
    EXPECT_FALSE(IsReady());
}

TEST_F(GameTest, ATableFromTheCloudIsUsedAtOnceAndKept) {
    auto reward = [] { return config::GetConfig<config::AskForSaveConfig>()->GetInfo().reward; };
    backend::Close();
    // The first table is good. The second has a number where its tips should be, and must not
    // replace the tips the game has.
    backend::Configure({.seed = [] {
        return R"({"giftCodes": {}, "tree": {
            "config/AskForSaveConfig/meta": {"status": true, "version": "1.0.9.0", "supportedVersion": "1.0.0.0"},
            "config/AskForSaveConfig/data": {"info": {"1": {"reward": 777}}},
            "config/LoadingTipConfig/meta": {"status": true, "version": "1.0.9.0", "supportedVersion": "1.0.0.0"},
            "config/LoadingTipConfig/data": {"tips": 5}}})";
    }});
    backend::AnswerInline(true);
    config::LoadCloudTables();
    Run(0.5);
    EXPECT_EQ(reward(), 777);
    GameTest::End();
    // After a restart the reward must still be the cloud's, and there must still be tips to show.
    Start();
    EXPECT_EQ(reward(), 777);
    EXPECT_FALSE(config::GetConfig<config::LoadingTipConfig>()->GetTipInfos().empty());
}

}
}
