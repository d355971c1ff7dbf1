/*
 * Gives the service tests a backend on a database file in a temporary folder, with a clock that
 * moves when a test changes it. Requests go through Ask, which hands the service the current value
 * of that clock. A Device fetches a token as it is made, puts it into the address of its calls and
 * sends them through the same Ask, so it keeps working when the service behind it is restarted. A
 * hook on SQLite's statements lets a test act in the middle of a request, just before that request
 * first writes.
 */
#pragma once
#include "service/callers.h"
#include "tests/unit/temporary_folder.h"
#include <gtest/gtest.h>
#include <iostream>

using boost::json::object;
using boost::json::value;
using service::Answer;

// In milliseconds, as the minute below shows. The seed counts in seconds: LATE ends at
// 1'700'000'000, before this start, while LANTERN and MANY end at 1'900'000'000, after it.
constexpr std::int64_t start = 1'800'000'000'000;
constexpr std::int64_t minute = 60 * 1000;

// Tests lean on these numbers: LANTERN wants its group 3 named and has two uses, so a third player
// is refused. Whoever changes a limit here must look at the tests that count up to it.
constexpr const char* seed = R"({
    "tree": {
        "arena/config/bots/mainCharactersData/Bot_Minh_1": {"displayName": "Minh", "level": 5, "power": 90},
        "arena/config/bots/progress/Bot_Minh_1": {"s": 3, "m": 0, "w": 4, "l": 2},
        "arena/config/bots/mainCharactersData/Bot_Lan_2": {"displayName": "Lan", "level": 80, "power": 9000},
        "arena/config/bots/progress/Bot_Lan_2": {"s": 140, "m": 1500, "w": 90, "l": 10},
        "raid/config/bots/mainCharactersData/Bot_Tam_3": {"displayName": "Tam", "level": 20, "power": 400},
        "raid/config/bots/ranking/progresses/1/Bot_Tam_3": {"bc": 50, "bk": 40, "tpt": 4000000}
    },
    "giftCodes": {
        "LANTERN": {"code": "LANTERN", "group": 3, "usageCount": 2, "expireTimeInSeconds": 1900000000, "rewards": []},
        "MANY": {"code": "MANY", "group": -1, "usageCount": 99, "expireTimeInSeconds": 1900000000, "rewards": []},
        "LATE": {"code": "LATE", "group": -1, "usageCount": 9, "expireTimeInSeconds": 1700000000, "rewards": []}
    }
})";

// What the operator does in a process of his own, at the last moment before somebody's request begins to write.
inline std::function<void()> justBeforeWriting;

// Has the shape of an SQLite extension's entry point, because SQLite calls it by itself for each
// connection opened after it was registered. That is how the connection inside the service is
// reached without the service knowing.
inline int WatchForWriting(sqlite3* database, char**, const sqlite3_api_routines*) {
    auto onStatement = [](unsigned, void*, void* statement, void*) {
        const bool isWriting = !sqlite3_stmt_readonly(static_cast<sqlite3_stmt*>(statement));
        // The hook is emptied before it is called, so it runs once, and statements that it runs
        // itself don't call it again.
        if (isWriting && justBeforeWriting) std::exchange(justBeforeWriting, {})();
        return 0;
    };
    // Whatever isn't SQLITE_OK here makes the opening of the connection fail, so a trace that
    // can't be set doesn't go unnoticed.
    return sqlite3_trace_v2(database, SQLITE_TRACE_STMT, onStatement, nullptr);
}

// A service with a clock of the test's own, and the devices that call it.
class ServiceTest : public testing::Test {
protected:
    // The list of automatic extensions belongs to the whole process. It must be filled before a
    // fixture is made, since the fixture's members already open a service, and it is emptied
    // afterwards so that other suites open plain connections.
    static void SetUpTestSuite() { sqlite3_auto_extension(reinterpret_cast<void (*)()>(WatchForWriting)); }
    static void TearDownTestSuite() { sqlite3_reset_auto_extension(); }

    // The order of these members matters: the service below is built from the folder's path and
    // the clock, so both must be declared before it. It is also destroyed before the folder that
    // holds its file.
    TemporaryFolder folder;
    std::int64_t now = start;
    std::filesystem::path File() const { return std::filesystem::path(folder.path) / "backend.sqlite"; }
    service::Settings SettingsWith(const std::string& bots) const {
        auto print = [](const std::string& fault) { std::cerr << "service: " << fault << '\n'; };
        return {.database = File(), .seed = bots, .guestDomain = "guest.example", .report = print};
    }
    std::optional<service::Service> house{std::in_place, SettingsWith(seed), now};

    // The database file stays where it is, so the new service starts on what the old one left
    // there, with the seed given here.
    void Restart(const std::string& bots = seed) {
        house.reset();
        house.emplace(SettingsWith(bots), now);
    }
    // The settings are given by position here, and faults are dropped unless the caller passes a
    // report, where SettingsWith prints them.
    void RestartWithRoom(
        std::int64_t room, const service::Report& report = [](auto&) {}) {
        house.reset();
        house.emplace(service::Settings{File(), seed, "guest.example", room, report}, now);
    }
    // Saves for one new device after another, f0, f1 and so on, so that no device's own limit gets
    // in the way. The size stays at 380'000 while saves succeed and is halved at a refusal, down
    // to 0, which leaves hardly a gap. It ends only where saves come to be refused, so call it
    // after RestartWithRoom with a small room.
    void FillRoom() {
        for (std::size_t size = 380'000, i = 0; size > 0; ++i)
            if (Device{*this, "f" + std::to_string(i)}.Save(size) != 200) size /= 2;
    }
    void RestartWith(const object& tree) {
        Restart(boost::json::serialize(object{{"tree", tree}, {"giftCodes", object()}}));
    }
    // Bots of the arena, each five stars above the one before.
    void RestartWith(const std::vector<int>& powers) {
        object tree;
        for (std::size_t i = 0; i < powers.size(); ++i) {
            const std::string bot = "Bot_Minh_" + std::to_string(i);
            tree["arena/config/bots/mainCharactersData/" + bot] = object{{"displayName", "Minh"}, {"power", powers[i]}};
            // Three powers give Bot_Minh_0 with 0 stars, Bot_Minh_1 with 5 and Bot_Minh_2 with 10.
            tree["arena/config/bots/progress/" + bot] = object{{"s", 5 * i}};
        }
        RestartWith(tree);
    }

    Answer Ask(const std::string& method, const std::string& target, const std::string& body = {}) {
        return house->Handle({method, target, body, now});
    }
    // Device "a1" shows the secret "a1secret" unless the caller passes another ending, which makes
    // the same device come with a wrong one. A refusal gives an empty token instead of a failure,
    // so tests can compare it.
    std::string TokenOf(const std::string& device, const std::string& secret = "secret") {
        object request{{"device", device}, {"secret", device + secret}};
        Answer answer = Ask("POST", "/token", boost::json::serialize(request));
        return answer.status == 200 ? std::string(boost::json::parse(answer.body).at("token").as_string()) : "";
    }

    // The token is fetched by a member initializer that uses the two members above it, so their
    // order must stay. The fixture is held by reference and must outlive the device.
    struct Device {
        ServiceTest& test;
        std::string id;
        std::string token = test.TokenOf(id);
        std::string hero = id + "_Kai_17";

        // Values go into the address as they are, so the caller writes special letters as %xx. The
        // status isn't looked at, and a body that is no JSON throws.
        value Call(const std::string& function, const std::string& values = {}) const {
            return boost::json::parse(test.Ask("GET", "/" + token + "/" + function + "?" + values).body);
        }
        std::int64_t Code(const std::string& function, const std::string& values = {}) const {
            return Call(function, values).at("statusCode").as_int64();
        }
        value Result(const std::string& function, const std::string& values = {}) const {
            return Call(function, values).at("result");
        }
        // The path comes last in the address so that a caller can append more parameters to it,
        // such as "&claim=x".
        Answer Db(const std::string& operation, const std::string& path, const std::string& body = {}) const {
            return test.Ask("POST", "/" + token + "/db/" + operation + "?path=" + path, body);
        }
        // Sends what the game writes for one use as a single update of several places. For Kai_a1
        // and LANTERN in group 3 these are the count, giftCodeUsage/LANTERN/Kai_a1,
        // giftCodeUser/Kai_a1/LANTERN and giftCodeUserGroup/Kai_a1/3. The count sent is 1 for a
        // second player too.
        int Redeem(const std::string& code, const std::string& group, const std::string& user,
                   const std::string& claim) const {
            object entries{{"giftCodeUsage/" + code + "/count", 1},
                           {"giftCodeUsage/" + code + "/" + user, true},
                           {"giftCodeUser/" + user + "/" + code, true}};
            if (!group.empty()) entries["giftCodeUserGroup/" + user + "/" + group] = true;
            return Db("update", "&claim=" + claim, boost::json::serialize(entries)).status;
        }
        Answer Auth(const std::string& operation, const object& request) const {
            return test.Ask("POST", "/" + token + "/auth/" + operation, boost::json::serialize(request));
        }

        void ShowHero(const std::string& realm, int power = 100) const {
            object snapshot{{"displayName", "Kai"}, {"level", 7}, {"power", power}, {"groupId", 2}};
            snapshot["CountryInfo"] = object{{"CountryCode", "VN"}};
            // A placeholder, for which the service puts in the time of its own clock.
            snapshot["ts"] = object{{".sv", "timestamp"}};
            Answer answer =
                Db("set", realm + "/usersData/mainCharactersData/" + hero, boost::json::serialize(snapshot));
            EXPECT_EQ(answer.status, 200) << answer.body;
        }
        int Bring(const std::string& anyHero) const {
            return Db("set", "raid/usersData/mainCharactersData/" + anyHero, R"({"level":1})").status;
        }
        int Save(std::size_t size) const {
            const std::string copy = R"({"x":")" + std::string(size, 'x') + "\"}";
            return Db("set", "raid/usersData/mainCharactersData/" + hero, copy).status;
        }
        // The copy is stored before the hero joins, and the level and power in the call repeat
        // those in the copy.
        value JoinArena() const {
            ShowHero("arena");
            return Call("arena-joinSeason", "userId=" + hero + "&clientVersion=1.2&l=7&p=100");
        }
        void JoinRaid(int power = 100) const {
            ShowHero("raid", power);
            Call("raid-joinSeason", "cv=1.2&uid=" + hero);
        }
        // He joins the arena with a power of 100, and his copy there gets the wished power
        // afterwards. In the raid the copy has its power before he joins.
        void JoinAll(int powerInArena, int powerInRaid) const {
            JoinArena();
            ShowHero("arena", powerInArena);
            JoinRaid(powerInRaid);
        }
        // The opponent arrives as scrambled text inside the answer. The same Scramble that makes
        // it readable here hides the form in Report.
        value Search() const {
            value found = Result("arena-findOpponent", "userId=" + hero + "&clientVersion=1.2");
            return boost::json::parse(service::Scramble(std::string(found.at("v").as_string())));
        }
        // Moves the test's clock on before it sends, by ten seconds unless told otherwise, so the
        // service sees the report come that much later than the search. Later requests of the test
        // see the moved clock too.
        value Report(const value& duel, int result, std::int64_t time = 10'000) const {
            test.now += time;
            std::string form = "userId=" + hero + "&opponentId=" + std::string(duel.at("o").at("userId").as_string()) +
                               "&result=" + std::to_string(result) +
                               "&duelId=" + std::string(duel.at("di").as_string()) + "&l=7&p=100";
            return boost::json::parse(
                test.Ask("POST", "/" + token + "/arena-updateDuelResult", service::Scramble(form)).body);
        }
        // A search or report that is refused lacks the fields read here, and at() then throws,
        // which ends the test.
        std::int64_t Fight(int result) const { return Report(Search(), result).at("result").at("s").as_int64(); }
    };
};
