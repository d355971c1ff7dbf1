/*
 * Runs the cross promotion view against a local web server that hands out a page and a list of
 * games. Each event appends a word to the one string `heard`, so a single comparison checks which
 * events came and in what order. Tests open the view, pass it page messages by hand and read that
 * string back.
 */
#include "game/outside/cross_promotion.h"
#include "engine/core/log.h"
#include "engine/io/files.h"
#include "engine/io/web.h"
#include "game/app/coroutiner.h"
#include "tests/unit/await.h"
#include "tests/unit/local_server.h"
#include "tests/unit/stage.h"
#include "tests/unit/temporary_folder.h"

using namespace crosspromotion;

struct Promotion : Stage {
    TemporaryFolder folder;
    LocalServer server;
    std::string heard;

    Promotion() {
        StopListening();  // as the game does once it has been started
        server.Set("/", {"<p>Games</p>"});
        server.Set(
            "/config/CrossPromotionConfig.txt",
            {R"({"items": {"a": {"id": 1, "name": "Moth", "enable": true, "androidLink": "market://details?id=moth"}}})"});
        CrossPromotion::errorAction.Add([this](crosspromotion::Error error, const std::string&) {
            heard += error == crosspromotion::Error::LoadConfig ? "list " : "net ";
        });
        CrossPromotion::rewardAction.Add(
            [this](const std::string& type, int value) { heard += fmt::format("{}{} ", type, value); });
        CrossPromotion::interact.Add(
            [this](Interact, const Ref<CrossPromotionItemConfig>& game) { heard += game ? game->name + " " : "? "; });
        CrossPromotion::onOpen.Add([this] { heard += "open "; });
        CrossPromotion::onClose.Add([this] { heard += "close "; });
    }
    ~Promotion() override {
        // A view left open by a test is closed here, before the listeners go.
        if (View()) Say("close");
        StopListening();
    }
    // The events are static and outlive the fixture, while the listeners capture `this`. Without
    // clearing them at the end, the next test would call into a destroyed object.
    static void StopListening() {
        CrossPromotion::errorAction.Clear();
        CrossPromotion::rewardAction.Clear();
        CrossPromotion::interact.Clear();
        CrossPromotion::onOpen.Clear();
        CrossPromotion::onClose.Clear();
    }

    static Ref<GameObject> View() { return Scenes::Find("WebView"); }
    // Any word ends the wait, an error as much as "open". Clear `heard` before opening again, or
    // the condition already holds.
    void Open() {
        CrossPromotion::Show(server.address);
        Await([&] { return !heard.empty(); }, [&] { Frame(0.001); });
    }
    // With no page given, the message seems to come from the server's own page; pass another
    // address to play a foreign one.
    void Say(const std::string& path, const OrderedMap<std::string>& values = {}, const std::string& page = {}) {
        CrossPromotion::OnReceivedMessage({page.empty() ? server.address + "/?data=" : page, path, values});
    }
    static OrderedMap<std::string> Claim(const std::string& id) {
        OrderedMap<std::string> values;
        values["type"] = "Soul";
        values["value"] = "50";
        values["id"] = id;
        return values;
    }
};

TEST_F(Promotion, AGamePaysOnce) {
    Open();
    Say("reward", Claim("1"), "https://elsewhere.example/");
    Say("reward", Claim("1"));
    Say("reward", Claim("1"));
    Say("reward", Claim("9"));  // not in the list
    Say("reward", Claim("x"));
    // Five claims give two payments: one for game 1, whose three claims pay once, and one that
    // comes with a null game, heard as "?".
    EXPECT_EQ(heard, "open Soul50 Moth Soul50 ? ");
    Say("close");
    Frame();
    EXPECT_FALSE(View());

    heard.clear();
    Open();
    Say("reward", Claim("1"));
    EXPECT_EQ(heard, "open ") << "the claims are kept";
}

TEST_F(Promotion, ABrokenListOrHostIsTold) {
    // The lists fail in three ways: no JSON at all, a JSON null, and a null entry among the items.
    // None of them lets "open" be heard.
    for (const char* list : {"<html>", "null", R"({"items": {"a": null}})"}) {
        server.Set("/config/CrossPromotionConfig.txt", {list});
        heard.clear();
        Open();
        EXPECT_EQ(heard, "list ") << list;
    }
    // The last broken list is still being served, yet the missing page is what gets reported.
    server.Set("/", {"gone", 404});
    heard.clear();
    Open();
    EXPECT_EQ(heard, "net ");
}

TEST_F(Promotion, UnreadableClaimsAreKeptAsideAndBeginAnew) {
    // The text lacks the frame that saved files carry, so it is moved to a numbered name and an
    // empty list is written in its place.
    files::Write(folder.path + "/crossPromotion.data", "torn");
    Open();
    EXPECT_EQ(heard, "open ");
    EXPECT_TRUE(files::Exists(folder.path + "/crossPromotion.data.unreadable1"));
    EXPECT_EQ(files::Unframe(files::Read(folder.path + "/crossPromotion.data")), R"({"items":[]})");
}
