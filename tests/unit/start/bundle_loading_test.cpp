/*
 * Starts the whole game in the mode that fetches bundles, first from a server without the bundle
 * and then from one that has it. The fixture ends the game its base has begun, changes the
 * settings and leaves the start to the test.
 */
#include "game/app/build_config.h"
#include "tests/unit/local_server.h"
#include "tests/unit/packed_bundle.h"
#include "tests/unit/start/game_test.h"

namespace start {
namespace {

// A build that fetches a bundle from this server.
struct BundledGame : GameTest {
    static constexpr const char* list = "Config/AssetsVersionConfig";

    BundledGame() {
        // The base has already started a game with the usual settings; the new ones are for the
        // next Start.
        GameTest::End();
        Assets::Settings<BuildConfig>()->loadAssetsMode = LoadAssetsMode::Bundle;
        Assets::Put(
            list, ".json",
            fmt::format(R"({{"assets": {{"words": {{"bundleName": "words", "host": "{}", "dir": "b", "version": "1",
                                "size": 1}}}}}})",
                        server.address));
    }
    // The settings and the table are shared with later tests, so both are put back.
    ~BundledGame() override {
        Assets::Settings<BuildConfig>()->loadAssetsMode = LoadAssetsMode::Resources;
        Assets::Put(list, ".json", R"({"assets": {}})");
    }

    // The server answers in its own time.
    void Await(const std::function<bool()>& done) {
        // Each turn is one game frame and a real millisecond, for frames alone would run far ahead
        // of the server. The limit keeps a failure from hanging.
        for (int frame = 0; frame < 100'000 && !done(); ++frame) {
            Run(0.02);
            usleep(1000);
        }
        EXPECT_TRUE(done());
    }
    // Early in a start there may be no popup manager yet, which counts as not asking.
    static bool IsAsking() {
        auto popups = Service::Get<PopupManager>();
        return popups && popups->IsShowPopup<ConfirmPopup>();
    }

    LocalServer server;
};

TEST_F(BundledGame, BeginsWithOrWithoutItsBundle) {
    Start();
    Await(IsAsking);  // the server has no such page
    EXPECT_FALSE(IsReady());
    // The left button goes on without the bundle.
    Touches::Click(Service::Get<PopupManager>()->Cached<ConfirmPopup>()->btn_left);
    Await(IsReady);
    GameTest::End();

    server.Set("/b/1/words", {PackedBundle("a lit lantern")});
    Start();
    Await(IsReady);
    EXPECT_EQ(Assets::Load<TextAsset>("Downloaded/Word")->text, "a lit lantern");
}

}
}
