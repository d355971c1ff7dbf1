/*
 * Redeems and imports gift codes, with the outcome of each attempt checked by its error text.
 * Redeeming runs against a backend configured from the JSON below, under a fixed clock and a
 * simulated device. An attempt goes through Use, which starts an operation and then turns frames
 * until its answer has come. Importing runs against a small database kept in a map, so the written
 * paths can be read back directly.
 */
#include "game/lobby/account/gift_codes.h"
#include "engine/io/backend.h"
#include "engine/io/device.h"
#include "game/online/request_notices.h"
#include "tests/unit/stage.h"
#include "tests/unit/temporary_folder.h"

namespace lobby {
namespace {

// Expiry times are set around the fixture's clock of 1800000000: ONCE ends in that very second and
// still works, LATE ended one second earlier. The bare 7 among the rewards of ONCE must be
// dropped, which leaves one reward. TWIN1 has no reward list and TWIN2 an empty one, and both
// belong to group 3.
constexpr const char* seed = R"({"tree": {}, "giftCodes": {
    "ONCE": {"code": "ONCE", "group": -1, "usageCount": 1, "expireTimeInSeconds": 1800000000,
             "rewards": [{"itemType": "Soul", "itemId": -1, "quantity": 500}, 7]},
    "TWIN1": {"code": "TWIN1", "group": 3, "usageCount": 9, "expireTimeInSeconds": 1900000000},
    "TWIN2": {"code": "TWIN2", "group": 3, "usageCount": 9, "expireTimeInSeconds": 1900000000, "rewards": []},
    "LATE": {"code": "LATE", "group": -1, "usageCount": 9, "expireTimeInSeconds": 1799999999, "rewards": []}
}})";

struct GiftCodes : Stage {
    TemporaryFolder folder;
    GiftCodes() {
        SetClock(1'800'000'000);
        device::Simulate("mine");
        backend::Configure({.address = {}, .seed = [=] { return std::string(seed); }, .guestDomain = {}});
        backend::AnswerInline(true);
    }
    // The body runs before the members are destroyed, so the backend closes while the folder still
    // exists.
    ~GiftCodes() override { backend::Close(); }

    Result Use(const std::string& user, const std::string& code) {
        std::vector<Result> answers;
        Make<GiftCodeOperation>(RealtimeDatabase::At())->Use(user, code, [&](const Result& r) {
            answers.push_back(r);
        });
        // The answer may come some frames later. The callback holds a reference to the local
        // answers, so it has to come within these frames.
        for (int frame = 0; frame < 20; ++frame) Frame(0.001);
        EXPECT_EQ(answers.size(), 1u) << code;
        return answers.empty() ? Result() : answers[0];
    }
};

TEST_F(GiftCodes, EachIsRedeemedWithinItsLimits) {
    // Lan_theirs first appears from another device. The last check of this test uses that name
    // from "mine" and expects a refusal.
    device::Simulate("theirs");
    Use("Lan_theirs", "NONE");
    backend::Close();
    device::Simulate("mine");
    // The rows run in order against the same data. Kai spends the single use of ONCE, so Lan finds
    // it depleted; TWIN1 closes group 3 to Kai, but not to Lan.
    struct {
        const char* user;
        const char* code;
        const char* error;
    } const uses[] = {
        {"Kai_mine", "", "Code is null or empty"},
        {"", "ONCE", "User id is null or empty"},
        {"Kai_mine", "NONE", "Code not existed"},
        {"Kai_mine", "a/b", "Code not existed"},
        {"K.i_mine", "ONCE", "Unknown error"},
        {"Kai_mine", "LATE", "Expired code"},
        {"Kai_mine", "ONCE", ""},  // in its last second
        {"Lan_mine", "ONCE", "Depleted code"},
        {"Kai_mine", "TWIN1", ""},
        {"Kai_mine", "TWIN1", "Already used this code"},
        {"Kai_mine", "TWIN2", "Already used code of this group"},
        {"Lan_mine", "TWIN2", ""},
    };
    for (auto& use : uses) {
        Result result = Use(use.user, use.code);
        EXPECT_EQ(result.error, use.error) << use.user << " " << use.code;
        EXPECT_EQ(result.success, !*use.error);
        EXPECT_EQ(result.rewards.size(), result.success && use.code == std::string("ONCE") ? 1u : 0u);
    }
    EXPECT_EQ(Use("Lan_theirs", "TWIN1").error, online::WordsFor("PermissionDenied")) << "somebody else's hero";
}

// A database that lets an operator write, and notes it.
struct OpenDatabase : RealtimeDatabase {
    std::map<std::string, std::string> values;
    // Like ReadFirst and Remove, this never calls its answer: the import has to manage with Read
    // and Update.
    void SetJson(const std::string&, const std::string&, Answer) override {}
    void Read(const std::string& path, Answer answer) override {
        // A path without a value answers with the JSON word null, not with an error.
        answer({.json = values.contains(path) ? values[path] : "null"});
    }
    void ReadFirst(const std::string&, int, Answer) override {}
    void Update(const Entries& entries, Answer answer) override {
        for (auto& [path, json] : entries) values[path] = json;
        answer({});
    }
    void Remove(const std::string&, Answer) override {}
};

TEST_F(GiftCodes, AnImportLeavesKnownCodesAlone) {
    auto database = Make<OpenDatabase>();
    database->values["giftCodeConfig/OLD"] = "{}";
    auto feed = Make<GiftCodeFeed>();
    feed->giftCodes["OLD"] = {};
    feed->giftCodes["NEW"] = {.code = "NEW", .rewards = {{"Soul", -1, 500}}};
    std::string told;
    auto tell = [&](bool, const std::string& code, const std::string& error) { told += code + ":" + error + " "; };
    Make<GiftCodeOperation>(database)->Import(feed, tell);
    EXPECT_EQ(told, "OLD:Already existed NEW: ");
    // A code is written field by field, each under its own path, and its usage counter starts at
    // 0.
    EXPECT_EQ(database->values["giftCodeConfig/NEW/rewards/0/quantity"], "500");
    EXPECT_EQ(database->values["giftCodeUsage/NEW/count"], "0");
}

}
}
