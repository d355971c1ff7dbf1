#include "service/service.h"
#include "service/callers.h"
#include "service/query.h"
#include "service/seasons.h"
#include "tests/unit/temporary_folder.h"
#include <boost/json.hpp>
#include <csignal>
#include <deque>
#include <gtest/gtest.h>
#include <iostream>
#include <map>
#include <optional>
#include <set>
#include <sqlite3.h>
#include <sys/resource.h>
#include <utility>

using boost::json::object;
using boost::json::value;
using service::Answer;
using service::Seasons;

namespace {

constexpr std::int64_t start = 1'800'000'000'000;
constexpr std::int64_t minute = 60 * 1000;

const char* seed = R"({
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
std::function<void()> justBeforeWriting;

int WatchForWriting(sqlite3* database, char**, const sqlite3_api_routines*) {
    auto onStatement = [](unsigned, void*, void* statement, void*) {
        const bool isWriting = !sqlite3_stmt_readonly(static_cast<sqlite3_stmt*>(statement));
        if (isWriting && justBeforeWriting) std::exchange(justBeforeWriting, {})();
        return 0;
    };
    return sqlite3_trace_v2(database, SQLITE_TRACE_STMT, onStatement, nullptr);
}

// A service with a clock of the test's own, and the devices that call it.
class ServiceTest : public testing::Test {
protected:
    static void SetUpTestSuite() { sqlite3_auto_extension(reinterpret_cast<void (*)()>(WatchForWriting)); }
    static void TearDownTestSuite() { sqlite3_reset_auto_extension(); }

    TemporaryFolder folder;
    std::int64_t now = start;
    std::filesystem::path File() const { return std::filesystem::path(folder.path) / "backend.sqlite"; }
    service::Settings SettingsWith(const std::string& bots) const {
        auto print = [](const std::string& fault) { std::cerr << "service: " << fault << '\n'; };
        return {.database = File(), .seed = bots, .guestDomain = "guest.example", .report = print};
    }
    std::optional<service::Service> house{std::in_place, SettingsWith(seed), now};

    void Restart(const std::string& bots = seed) {
        house.reset();
        house.emplace(SettingsWith(bots), now);
    }
    void RestartWithRoom(
        std::int64_t room, const service::Report& report = [](auto&) {}) {
        house.reset();
        house.emplace(service::Settings{File(), seed, "guest.example", room, report}, now);
    }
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
            tree["arena/config/bots/progress/" + bot] = object{{"s", 5 * i}};
        }
        RestartWith(tree);
    }

    Answer Ask(const std::string& method, const std::string& target, const std::string& body = {}) {
        return house->Handle({method, target, body, now});
    }
    std::string TokenOf(const std::string& device, const std::string& secret = "secret") {
        object request{{"device", device}, {"secret", device + secret}};
        Answer answer = Ask("POST", "/token", boost::json::serialize(request));
        return answer.status == 200 ? std::string(boost::json::parse(answer.body).at("token").as_string()) : "";
    }

    struct Device {
        ServiceTest& test;
        std::string id;
        std::string token = test.TokenOf(id);
        std::string hero = id + "_Kai_17";

        value Call(const std::string& function, const std::string& values = {}) const {
            return boost::json::parse(test.Ask("GET", "/" + token + "/" + function + "?" + values).body);
        }
        std::int64_t Code(const std::string& function, const std::string& values = {}) const {
            return Call(function, values).at("statusCode").as_int64();
        }
        value Result(const std::string& function, const std::string& values = {}) const {
            return Call(function, values).at("result");
        }
        Answer Db(const std::string& operation, const std::string& path, const std::string& body = {}) const {
            return test.Ask("POST", "/" + token + "/db/" + operation + "?path=" + path, body);
        }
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
        value JoinArena() const {
            ShowHero("arena");
            return Call("arena-joinSeason", "userId=" + hero + "&clientVersion=1.2&l=7&p=100");
        }
        void JoinRaid(int power = 100) const {
            ShowHero("raid", power);
            Call("raid-joinSeason", "cv=1.2&uid=" + hero);
        }
        void JoinAll(int powerInArena, int powerInRaid) const {
            JoinArena();
            ShowHero("arena", powerInArena);
            JoinRaid(powerInRaid);
        }
        value Search() const {
            value found = Result("arena-findOpponent", "userId=" + hero + "&clientVersion=1.2");
            return boost::json::parse(service::Scramble(std::string(found.at("v").as_string())));
        }
        value Report(const value& duel, int result, std::int64_t time = 10'000) const {
            test.now += time;
            std::string form = "userId=" + hero + "&opponentId=" + std::string(duel.at("o").at("userId").as_string()) +
                               "&result=" + std::to_string(result) +
                               "&duelId=" + std::string(duel.at("di").as_string()) + "&l=7&p=100";
            return boost::json::parse(
                test.Ask("POST", "/" + token + "/arena-updateDuelResult", service::Scramble(form)).body);
        }
        std::int64_t Fight(int result) const { return Report(Search(), result).at("result").at("s").as_int64(); }
    };
};

TEST_F(ServiceTest, ADeviceIsBoundToItsFirstSecretAndTokensEnd) {
    Device kai{*this, "a1"};
    EXPECT_FALSE(kai.token.empty());
    EXPECT_EQ(TokenOf("a1", "stolen"), "");
    EXPECT_EQ(TokenOf("Bot"), "") << "bots' ids belong to nobody";
    EXPECT_EQ(kai.Result("currentTimeInMillis").at("value"), now);
    now += 121 * minute;
    EXPECT_EQ(Ask("GET", "/" + kai.token + "/currentTimeInMillis").status, 401);
    EXPECT_EQ(Ask("GET", "/" + TokenOf("a1") + "/currentTimeInMillis").status, 200);
    EXPECT_EQ(Ask("GET", "/" + TokenOf("a1") + "/arena-everything").status, 404);
    EXPECT_EQ(Ask("DELETE", "/token").status, 405);
}

TEST_F(ServiceTest, AFloodOfTokensLeavesAFriendsInForce) {
    Device kai{*this, "a1"};
    for (int i = 0; i < 20'000; ++i) TokenOf("c3");
    EXPECT_EQ(Ask("GET", "/" + kai.token + "/currentTimeInMillis").status, 200);
    EXPECT_EQ(TokenOf("a1"), kai.token) << "a caller has one turn, and is known by it";
    const std::string forged = kai.token.substr(0, kai.token.size() - 2) + "c3";
    EXPECT_EQ(Ask("GET", "/" + forged + "/currentTimeInMillis").status, 401);
}

TEST_F(ServiceTest, WhoeverHadADeviceIsOutOnceAnotherKeyIsLetIn) {
    Device thief{*this, "c3"}, taken{*this, "a1"};
    object person{{"provider", "password"}, {"email", "thief@example"}, {"password", "lantern"}};
    EXPECT_EQ(thief.Auth("create", person).status, 200);
    EXPECT_EQ(taken.Auth("signIn", person).status, 200);
    taken.ShowHero("arena");
    EXPECT_EQ(thief.Auth("signOut", {}).status, 200);
    EXPECT_EQ(thief.Bring(taken.hero), 200) << "he has him twice now";
    service::Database database(File());
    service::Callers callers(database, "", {});
    const service::Caller signingIn = callers.Find({"a1", service::HashOf("a1secret")});
    callers.Admit("a1", service::HashOf("a1new"));
    service::Turns turns;
    std::unique_lock lock(turns);
    EXPECT_THROW(callers.Authenticate("signIn", {person, signingIn, now, lock}), service::Denied);
    EXPECT_EQ(TokenOf("a1"), "");
    EXPECT_EQ(Ask("GET", "/" + taken.token + "/currentTimeInMillis").status, 401);
    Device kai{*this, "a1", TokenOf("a1", "new")};
    kai.ShowHero("arena");
    EXPECT_EQ(thief.Db("set", "arena/usersData/mainCharactersData/" + kai.hero, "{}").status, 403);
}

TEST_F(ServiceTest, ANewPasswordEndsWhatTheOldOneOpened) {
    Device kai{*this, "a1"}, thief{*this, "c3"}, accomplice{*this, "d4"};
    object player{{"name", "Kai"}, {"password", "lantern"}, {"create", true}};
    auto tokenFor = [&](const Device& device) {
        return boost::json::parse(device.Auth("player", player).body).as_object()["token"];
    };
    auto signIn = [](const Device& device, const value& token) {
        return device.Auth("signIn", {{"provider", "games"}, {"token", token}});
    };
    const object guest{{"provider", "password"}, {"email", "a1@guest.example"}, {"password", "123456"}};
    EXPECT_EQ(kai.Auth("create", guest).status, 200);
    EXPECT_EQ(kai.Auth("link", {{"token", tokenFor(kai)}}).status, 200);
    const std::string save =
        "usersData/" + std::string(boost::json::parse(signIn(kai, tokenFor(kai)).body).at("id").as_string());
    player.erase("create");
    const value spare = tokenFor(thief);
    EXPECT_EQ(signIn(thief, spare).status, 200);
    EXPECT_EQ(thief.Db("read", save).status, 200);
    object alias{{"name", "Thief"}, {"password", "his"}, {"create", true}};
    const value other = boost::json::parse(thief.Auth("player", alias).body).at("token");
    EXPECT_EQ(thief.Auth("link", {{"token", other}}).status, 200);
    EXPECT_EQ(kai.Bring("old_Kai_17"), 200) << "from a computer that was never here";
    object own{{"provider", "password"}, {"email", "thief@example"}, {"password", "lantern"}};
    EXPECT_EQ(thief.Auth("create", own).status, 200);
    EXPECT_EQ(accomplice.Auth("signIn", own).status, 200);
    for (const Device* device : {&thief, &accomplice}) {
        EXPECT_EQ(device->Auth("signOut", {}).status, 200);
        EXPECT_EQ(device->Bring("old_Kai_17"), 200);
        EXPECT_EQ(device->Bring(device->hero), 200);
    }
    Device phone{*this, "b2"};
    player["password"] = "forgotten";
    for (int i = 0; i < 11; ++i) phone.Auth("player", player);

    service::Database database(File());
    EXPECT_TRUE(service::Callers(database, "", {}).ChangePassword("Kai", "new"));
    EXPECT_EQ(signIn(thief, spare).status, 403);
    EXPECT_EQ(signIn(thief, other).status, 200) << "in an account of his own";
    EXPECT_EQ(thief.Db("read", save).status, 403);
    for (const Device* device : {&thief, &accomplice}) {
        EXPECT_EQ(device->Bring("old_Kai_17"), 403);
        EXPECT_EQ(device->Bring(device->hero), 200);
    }
    player["password"] = "new";
    EXPECT_EQ(signIn(phone, tokenFor(phone)).status, 200) << "his wrong guesses were at the old one";
    EXPECT_EQ(phone.Db("read", save).status, 200);
    EXPECT_EQ(phone.Bring("old_Kai_17"), 200) << "though his first device is gone";
    EXPECT_EQ(kai.Auth("create", guest).status, 409) << "a game asks this first";
    EXPECT_EQ(kai.Auth("signIn", guest).status, 200);
    EXPECT_EQ(kai.Db("read", save).status, 403) << "to whoever has taken it";
}

TEST_F(ServiceTest, WhatTheOperatorChangesAlsoStopsWhatIsUnderWay) {
    Device kai{*this, "a1"}, thief{*this, "c3"};
    auto tokenFor = [&](const char* name, const std::string& password, bool create) {
        return boost::json::parse(
                   thief.Auth("player", {{"name", name}, {"password", password}, {"create", create}}).body)
            .at("token");
    };
    const value own = tokenFor("Thief", "his", true);
    std::string password = "lantern";
    const value first = tokenFor("Kai", password, true);
    const std::string account(
        boost::json::parse(kai.Auth("signIn", {{"provider", "games"}, {"token", first}}).body).at("id").as_string());
    const std::string save = "usersData/" + account;
    service::Database database(File());
    service::Callers operators(database, "", {});

    const value known = tokenFor("Kai", password, false);
    justBeforeWriting = [&] { EXPECT_TRUE(operators.ChangePassword("Kai", password = "new")); };
    EXPECT_EQ(thief.Auth("signIn", {{"provider", "games"}, {"token", known}}).status, 403);
    EXPECT_EQ(thief.Db("read", save).status, 403);

    EXPECT_EQ(thief.Auth("signIn", {{"provider", "games"}, {"token", tokenFor("Kai", password, false)}}).status, 200);
    justBeforeWriting = [&] { EXPECT_TRUE(operators.ChangePassword("Kai", password = "newer")); };
    EXPECT_EQ(thief.Auth("link", {{"token", own}}).status, 403) << "a way in of his own";
    EXPECT_EQ(thief.Auth("signIn", {{"provider", "games"}, {"token", own}}).status, 200);
    EXPECT_EQ(thief.Db("read", save).status, 403);

    justBeforeWriting = [&] { EXPECT_TRUE(operators.Admit("c3", service::HashOf("c3new"))); };
    EXPECT_EQ(thief.Bring(thief.hero), 401) << "the device has another key now";
    EXPECT_FALSE(justBeforeWriting);
}

// Along a chain of friends, each of whom shares an account with the next.
TEST_F(ServiceTest, ALoanLastsWhileAccountsLeadToTheBorrowerThoughThereAreThousands) {
    service::Database database(File());
    database.Run(R"(
        CREATE TEMP TABLE friends AS WITH RECURSIVE numbers (n) AS (VALUES (1) UNION ALL SELECT n + 1 FROM numbers)
            SELECT n FROM numbers LIMIT 20000;
        INSERT INTO account_devices (account, device) SELECT n, n FROM friends UNION SELECT n, n + 1 FROM friends;
        INSERT INTO account_devices (account, device, former)
            VALUES ('his', 'a1', 1), ('his', 'thief', 1), ('his', 1, 0);
        INSERT INTO kept_heroes (hero, device, borrowed) VALUES ('a1_Kai_17', 'a1', 0), ('a1_Kai_17', 'thief', 1);
        INSERT INTO kept_heroes (hero, device, borrowed) SELECT 'a1_Kai_17', n, 1 FROM friends;
    )");
    service::Keepers(database).EndLoansOfAccount("his");
    const service::Texts keepers = database.AllTexts("SELECT device FROM kept_heroes");
    EXPECT_EQ(keepers.size(), 20'001);
    EXPECT_FALSE(keepers.contains("thief"));
}

TEST_F(ServiceTest, AnAccountOpensItsSaveOnEveryDeviceThatSignsIn) {
    Device home{*this, "a1"}, away{*this, "b2"}, thief{*this, "c3"};
    object person{{"provider", "password"}, {"email", "kai@example"}, {"password", "lantern"}};
    Answer created = home.Auth("create", person);
    std::string account(boost::json::parse(created.body).at("id").as_string());
    EXPECT_EQ(home.Db("set", "usersData/" + account, R"({"soul":1.10,"empty":{}})").status, 200);
    EXPECT_EQ(boost::json::parse(away.Auth("create", person).body).at("code"), 8);
    EXPECT_EQ(away.Db("read", "usersData/" + account).status, 403);
    EXPECT_EQ(away.Auth("signIn", person).status, 200);
    EXPECT_EQ(away.Db("read", "usersData/" + account).body, R"({"soul":1.10,"empty":{}})") << "as it came";

    away.ShowHero("arena");
    std::string copy = R"({"level":1})";
    EXPECT_EQ(home.Db("set", "arena/usersData/mainCharactersData/" + away.hero, copy).status, 200)
        << "a hero who came along through the cloud still has the other device's id";
    EXPECT_EQ(thief.Db("set", "arena/usersData/mainCharactersData/" + away.hero, copy).status, 403);

    person["password"] = "guess";
    for (int i = 0; i < 10; ++i) EXPECT_EQ(thief.Auth("signIn", person).status, 403);
    person["password"] = "lantern";
    EXPECT_EQ(thief.Auth("signIn", person).status, 429);
    EXPECT_EQ((Device{*this, "d4"}.Auth("signIn", person).status), 429) << "however many devices guess";
    EXPECT_EQ(home.Auth("signIn", person).status, 200) << "nobody locks him out of his own device";
    now += 16 * minute;
    EXPECT_EQ((Device{*this, "d4"}.Auth("signIn", person).status), 200);
    EXPECT_EQ(away.Auth("signOut", {}).status, 200);
    EXPECT_EQ(away.Db("read", "usersData/" + account).status, 403);
}

// All accounts of a device are gone through for each of its requests.
TEST_F(ServiceTest, ADeviceSharesHeroesWithFiftyAccounts) {
    Device kai{*this, "a1"}, phone{*this, "b2"};
    kai.ShowHero("arena");
    const object person{{"provider", "password"}, {"email", "kai@example"}, {"password", "lantern"}};
    EXPECT_EQ(kai.Auth("create", person).status, 200);
    service::Database database(File());
    for (int i = 0; i < 50; ++i) database.Do("INSERT INTO account_devices (account, device) VALUES (?, 'b2')", i);
    EXPECT_EQ(phone.Auth("signIn", person).status, 200);
    EXPECT_EQ(phone.Bring(kai.hero), 403);
    database.Run("DELETE FROM account_devices WHERE account = '7'");
    EXPECT_EQ(phone.Auth("signIn", person).status, 200);
    EXPECT_EQ(phone.Bring(kai.hero), 200);
}

TEST_F(ServiceTest, AHeroWhoCameAlongFromElsewhereIsHisPlayers) {
    Device kai{*this, "a1"}, phone{*this, "b2"}, other{*this, "c3"};
    EXPECT_EQ(kai.Bring("old_Kai_17"), 200) << "his first device was never on this server";
    EXPECT_EQ(other.Bring("old_Kai_17"), 403) << "whoever comes first";
    EXPECT_EQ(other.Bring(phone.hero), 403);

    auto person = [](const char* name) {
        return object{{"provider", "password"}, {"email", name}, {"password", "lantern"}};
    };
    EXPECT_EQ(phone.Auth("create", person("first")).status, 200);
    EXPECT_EQ(kai.Auth("signIn", person("first")).status, 200);
    EXPECT_EQ(kai.Auth("create", person("second")).status, 200);
    EXPECT_EQ(kai.Bring(phone.hero), 200) << "loaded from the first account, and now in the second";
    EXPECT_EQ(phone.Bring(kai.hero), 200);
    EXPECT_EQ(phone.Auth("create", person("third")).status, 200);
    EXPECT_EQ(phone.Bring("old_Kai_17"), 200) << "the other device has brought him into the first account";
    EXPECT_EQ(other.Auth("signIn", person("second")).status, 200);
    EXPECT_EQ(other.Bring(phone.hero), 200) << "the second account has brought him here, too";

    Device late{*this, "old"};
    EXPECT_EQ(late.Bring("old_Kai_17"), 403) << "his first device comes late, maybe a stranger's who read its id";
    EXPECT_EQ(kai.Bring("old_Kai_17"), 200);
    EXPECT_EQ(kai.Db("read", "giftCodeUser/Kai_old/LANTERN").status, 200);
    EXPECT_EQ(late.Db("read", "giftCodeUser/Kai_old/LANTERN").status, 403);
    EXPECT_EQ(kai.Bring("old_Lan_18"), 200) << "the next one from there";
    EXPECT_EQ(late.Bring("old_Lan_18"), 403);
    EXPECT_EQ((Device{*this, "d4"}.Bring("old_Tam_19")), 403);
}

TEST_F(ServiceTest, AStrangerWhoWasHereFirstLocksNobodyOut) {
    Device thief{*this, "c3"};
    auto join = [](const Device& device, const std::string& hero) {
        return device.Code("raid-joinSeason", "cv=1.2&uid=" + hero);
    };
    EXPECT_EQ(join(thief, "a1_Kai_17"), 1);
    EXPECT_EQ(thief.Bring("a1_Lan_18"), 200);
    Device kai{*this, "a1"};
    EXPECT_EQ(join(kai, "a1_Kai_17"), 1);
    EXPECT_EQ(kai.Bring("a1_Kai_17"), 200);
    EXPECT_EQ(join(kai, "a1_Tam_19"), 1);
    EXPECT_EQ(kai.Db("read", "giftCodeUser/Kai_a1/LANTERN").status, 200);
    EXPECT_EQ(join(thief, "a1_Kai_17"), 101);
}

// A leaderboard names the computer from which a friend has brought his hero.
TEST_F(ServiceTest, WhoeverRegistersAFriendsOldComputerGetsNothingOfHis) {
    const std::string hero = "old_Kai_17", user = "giftCodeUser/Kai_old/LANTERN";
    Device kai{*this, "a1"};
    EXPECT_EQ(kai.Bring(hero), 200);
    Device thief{*this, "old"};
    auto join = [](const Device& device, const std::string& anyHero) {
        return device.Code("raid-joinSeason", "cv=1.2&uid=" + anyHero);
    };
    auto expectHisOwn = [&](const char* when) {
        SCOPED_TRACE(when);
        for (Device* device : {&kai, &thief}) device->token = TokenOf(device->id);
        for (const char* his : {"old_Kai_17", "old_Kai_1"}) EXPECT_EQ(thief.Bring(his), 403) << his;
        EXPECT_EQ(thief.Db("read", user).status, 403);
        EXPECT_EQ(join(thief, hero), 101);
        EXPECT_EQ(kai.Bring(hero), 200);
        EXPECT_EQ(kai.Db("read", user).status, 200);
    };
    expectHisOwn("at once");
    EXPECT_EQ(join(thief, "old_Lan_1"), 1);
    EXPECT_EQ(join(kai, hero), 1);
    EXPECT_EQ(thief.Bring("old_Tam_1"), 200) << "it may be the friend's sister who plays there now";
    for (const Device* device : {&thief, &kai}) {
        const char* gift = R"({"giftCodeUsage/MANY/count":1, "giftCodeUsage/MANY/Tam_old":true,
                               "giftCodeUser/Tam_old/MANY":true})";
        EXPECT_EQ(device->Db("update", "&claim=" + device->id, gift).status, 200) << "each has codes of his own";
        EXPECT_EQ(device->Db("read", "giftCodeUser/Tam_old/MANY").body, "true");
        EXPECT_EQ(device->Db("update", "&claim=again", gift).status, 403);
    }
    EXPECT_EQ(kai.Bring("old_Tam_19"), 200) << "the next one from there";

    for (const char* change : {"DELETE FROM kept_heroes WHERE hero GLOB '*_Kai_*'", "DROP TABLE first_bringers"}) {
        house.reset();
        service::Database(File()).Run(change);
        Restart();
        expectHisOwn(change);
    }
}

TEST_F(ServiceTest, WhoCameLaterUsesAGiftCodeOnceOnAllHisDevices) {
    Device kai{*this, "a1"};
    EXPECT_EQ(kai.Bring("old_Kai_17"), 200);
    Device sister{*this, "old"}, tablet{*this, "b2"};
    EXPECT_EQ(sister.Bring("old_Tam_1"), 200);
    const object person{{"provider", "password"}, {"email", "sister"}, {"password", "lantern"}};
    EXPECT_EQ(sister.Auth("create", person).status, 200);
    EXPECT_EQ(tablet.Auth("signIn", person).status, 200);
    auto redeem = [](const Device& device, const std::string& code, const std::string& group = {}) {
        return device.Redeem(code, group, "Tam_old", device.id);
    };
    EXPECT_EQ(redeem(sister, "MANY"), 200);
    EXPECT_EQ(redeem(sister, "LANTERN", "3"), 200);
    EXPECT_EQ(redeem(tablet, "MANY"), 403);
    EXPECT_EQ(tablet.Db("read", "giftCodeUsage/MANY/Tam_old").body, "true") << "so her game says why";
    EXPECT_EQ(tablet.Db("read", "giftCodeUserGroup/Tam_old/3").body, "true");
}

TEST_F(ServiceTest, HeroesStayTheirPlayersInAFolderOfAFormerVersion) {
    Device lan{*this, "b2"}, kai{*this, "a1"}, thief{*this, "c3"};
    const object person{{"provider", "password"}, {"email", "both"}, {"password", "lantern"}};
    EXPECT_EQ(lan.Auth("create", person).status, 200);
    EXPECT_EQ(kai.Auth("signIn", person).status, 200);
    EXPECT_EQ(lan.Bring("b2_Lan_17"), 200);
    for (const char* hero : {"a1_Kai_17", "old_Kai_17"}) EXPECT_EQ(kai.Bring(hero), 200);
    for (const char* change : {"DELETE FROM kept_heroes; DROP TABLE first_bringers;"
                               "INSERT INTO brought_heroes VALUES ('a1', 'old'), ('a1', 'b2')",
                               "DELETE FROM account_devices"}) {
        house.reset();
        service::Database(File()).Run(change);
        Restart();
    }
    for (Device* device : {&lan, &kai, &thief}) device->token = TokenOf(device->id);
    EXPECT_EQ(lan.Bring("b2_Lan_17"), 200) << "her friend had only brought him out of their account";
    for (const char* hero : {"a1_Kai_17", "old_Kai_17"}) {
        EXPECT_EQ(thief.Bring(hero), 403);
        EXPECT_EQ(kai.Bring(hero), 200);
    }
}

TEST_F(ServiceTest, EachKeyOfARefusedDeviceIsTold) {
    std::string told;
    house.reset();
    house.emplace(service::Settings{.database = File(), .report = [&](auto& fault) { told = fault; }}, now);
    Device{*this, "a1"}.ShowHero("arena");
    auto expectRefused = [&](const std::string& key, const std::string& rest) {
        EXPECT_EQ(TokenOf("a1", key), "");
        const std::string name = service::NameOfKey(service::HashOf("a1" + key));
        EXPECT_TRUE(told.starts_with("the key " + name + " is refused: its device " + rest)) << told;
    };
    expectRefused("guess", "has Kai. If its player's game names this key, ");
    expectRefused("new", "has Kai. ");
    service::Database database(File());
    service::Callers(database, "", {}).ShutOut("a1");
    expectRefused("new", "was shut out. To have its player back, ");
}

TEST_F(ServiceTest, NoAccountsNameIsWrittenIntoTheOperatorsLog) {
    std::string told;
    house.reset();
    house.emplace(service::Settings{.database = File(), .report = [&](auto& fault) { told = fault; }}, now);
    const Device guest{*this, "a1"};
    const std::string line = "Friends play with ./play --server 203.0.113.9/1111-2222-3333-4444";
    object player{{"name", line}, {"password", "lantern"}, {"create", true}};
    EXPECT_EQ(guest.Auth("player", player).status, 200);
    player["create"] = false;
    player["password"] = "guess";
    for (int i = 0; i < 11; ++i) guest.Auth("player", player);
    EXPECT_NE(told, "");
    EXPECT_EQ(told.find(line), told.npos) << told;
}

TEST_F(ServiceTest, AGuestsAccountOpensOnHisOwnDeviceOnly) {
    Device kai{*this, "a1"}, other{*this, "b2"};
    object guest{{"provider", "password"}, {"email", "a1@guest.example"}, {"password", "123456"}};
    EXPECT_EQ(kai.Auth("create", guest).status, 200);
    EXPECT_EQ(other.Auth("signIn", guest).status, 403);
    EXPECT_EQ(kai.Auth("signIn", guest).status, 200);

    object shared{{"provider", "password"}, {"email", "both"}, {"password", "lantern"}};
    EXPECT_EQ(kai.Auth("create", shared).status, 200);
    EXPECT_EQ(other.Auth("signIn", shared).status, 200);
    EXPECT_EQ(other.Auth("signIn", guest).status, 403) << "an account that both have been in opens no other one";
}

TEST_F(ServiceTest, APlayerOfTheGameServicesSignsInByAnIdentityToken) {
    Device home{*this, "a1"}, away{*this, "b2"};
    object player{{"name", "Kai"}, {"password", "lantern"}, {"create", true}};
    auto signIn = [&](const Device& device) {
        value token = boost::json::parse(device.Auth("player", player).body);
        return boost::json::parse(device.Auth("signIn", {{"provider", "games"}, {"token", token.at("token")}}).body);
    };
    value account = signIn(home);
    EXPECT_EQ(home.Auth("player", player).status, 200) << "the first answer may have been lost";
    EXPECT_EQ(away.Auth("player", player).status, 409) << "the name is taken, whoever has the same idea";
    player.erase("create");
    EXPECT_EQ(signIn(away), account);

    home.ShowHero("arena");
    const object same{{"provider", "games"},
                      {"token", boost::json::parse(home.Auth("player", player).body).at("token")}};
    int sharing = 0;
    for (int i = 0; i < 150; ++i) {
        Device made{*this, "made" + std::to_string(i)};
        EXPECT_EQ(made.Auth("signIn", same).status, 200);
        sharing += made.Db("read", "giftCodeUser/Kai_a1/LANTERN").status == 200;
    }
    EXPECT_EQ(sharing, 98) << "each request looks at all devices";
}

TEST_F(ServiceTest, OnlyTheListedPlacesOfTheTreeExist) {
    Device kai{*this, "a1"};
    for (const char* path : {"", "usersData", "arena", "arena/config/bots/progress/Bot_Minh_1", "giftCodeConfig",
                             "usersData/a/../b", "reportCrash/a1", "facts/seed"}) {
        EXPECT_NE(kai.Db("read", path).status, 200) << path;
    }
    EXPECT_EQ(kai.Db("set", "reportCrash/a1", R"({"name":"x"})").status, 200);
    EXPECT_EQ(kai.Db("set", "reportCrash/b2", "1").status, 403);
    EXPECT_EQ(kai.Db("set", "config/ShopConfig/data", "1").status, 403);
    EXPECT_EQ(kai.Db("set", "reportCrash/a1", "{broken").status, 400);
    EXPECT_EQ(kai.Db("set", "reportCrash/a1", std::string(200, '[') + std::string(200, ']')).status, 400);
    EXPECT_EQ(kai.Db("read", "arena/config/bots/mainCharactersData/Bot_Minh_1").status, 200);
}

TEST_F(ServiceTest, WhatIsNoTextSpoilsNobodysAnswers) {
    Device kai{*this, "a1"};
    EXPECT_EQ(kai.Db("set", "raid/usersData/mainCharactersData/a1_%ff_17", R"({"level":1})").status, 400);
    EXPECT_EQ(kai.Code("raid-joinSeason", "uid=a1_%ff_17&cv=1.2"), 101);
    EXPECT_EQ(kai.Code("raid-joinSeason", "uid=a1_%c2%9b_17&cv=1.2"), 101) << "a terminal may obey it";
    EXPECT_EQ(kai.Code("raid-joinSeason", "uid=a1_H%C6%B0ng_17&cv=1.2"), 1);
}

TEST_F(ServiceTest, NoNewAccountsNameSteersATerminal) {
    const Device kai{*this, "a1"};
    for (const auto& [name, status] : {std::pair("\x1b[2J", 400), {"Kai\x7f", 400}, {"K\xc2\x9b", 400}, {"Đức", 200}}) {
        const object account{{"name", name}, {"email", name}, {"password", "lantern"}, {"create", true}};
        EXPECT_EQ(kai.Auth("player", account).status, status);
        EXPECT_EQ(kai.Auth("create", account).status, status);
    }
}

// Or a game that meets one reads the copy of another.
TEST_F(ServiceTest, AHerosIdIsWrittenInOneWay) {
    Device kai{*this, "a1"};
    for (const char* id : {"a1_Kai_017", "a1_Kai_+17", "a1_Kai_-0", "a1_Kai_17_0", "a1_Kai_2147483648"}) {
        EXPECT_EQ(kai.Bring(id), 403) << id;
        EXPECT_EQ(kai.Code("raid-joinSeason", "cv=1.2&uid=" + std::string(id)), 101) << id;
    }
    EXPECT_EQ(kai.Bring("a1_Kai_0"), 200);
    EXPECT_EQ(kai.Bring("a1_Kai_-17"), 200) << "made while a clock stood before 1970";
}

TEST_F(ServiceTest, AHeroIsCalledWhateverTheGameLetsHimBeCalled) {
    Device kai{*this, "a1"};
    // "%F0%9F%8C%9E" is a picture of the sun, which counts as two letters.
    const std::string dagger = "%E2%80%A0", thai = "%E0%B8%81", tone = "%E0%B9%88";
    for (const std::string& name :
         {std::string("Wwwwwwwwwwwwww"), std::string("Nguy%E1%BB%85n%20V%C4%83n%20An%20"),
          std::string("%F0%9F%8C%9E%F0%9F%8C%9E"), dagger + dagger + dagger, thai + tone + tone + tone + tone})
        EXPECT_EQ(kai.Bring("a1_" + name + "_17"), 200) << name;
    for (const char* name : {"Wwwwwwwwwwwwwww", "Wwwwwwwwwwwww%F0%9F%8C%9E", "Wu", "%F0%9F%8C%9E"})
        EXPECT_EQ(kai.Bring("a1_" + std::string(name) + "_17"), 403) << name;
}

// An older game sends much more than others need.
TEST_F(ServiceTest, OthersReadOfAHeroWhatTheyMeetAndWhenHisCopyCame) {
    Device kai{*this, "a1"}, lan{*this, "b2"};
    const std::string place = "raid/usersData/mainCharactersData/" + kai.hero;
    EXPECT_EQ(lan.Db("read", place).body, "null");
    const char* copy = R"({"soul":7,"exp":{"ts":{".sv":1}},"displayName":"\"ts\":{","ts" : {".sv":"timestamp"},)"
                       R"("worldMapData":{"level":1},"inventoryData":{"runes":[{}],"petCollectDatas":[]},"level":[7]})";
    EXPECT_EQ(kai.Db("set", place, copy).status, 200);
    EXPECT_EQ(lan.Db("read", place).body, R"({"exp":{"ts":{".sv":1}},"displayName":"\"ts\":{","ts":1800000000000,)"
                                          R"("inventoryData":{"petCollectDatas":[]},"level":[7]})");
}

TEST_F(ServiceTest, AFloodFillsNoMoreThanItsRoom) {
    constexpr std::int64_t room = 4 << 20;
    std::string told;
    RestartWithRoom(room, [&](auto& fault) { told = fault; });
    Device kai{*this, "a1"};
    kai.ShowHero("arena");
    for (std::size_t size : {346'000, 348'000, 350'000}) EXPECT_EQ(kai.Save(size), 200);
    std::deque<Device> small;
    for (int i = 0; i < 20; ++i) EXPECT_EQ(small.emplace_back(*this, "s" + std::to_string(i)).Save(1), 200);
    FillRoom();
    EXPECT_EQ(told, "database or disk is full");
    EXPECT_EQ(kai.Save(368'000), 200) << "what there is may grow";
    for (const Device& device : small)
        for (std::size_t size = 380'000; size > 0 && device.Save(size) != 200;) size /= 2;
    EXPECT_EQ(kai.Save(372'000), 507);
    EXPECT_EQ(kai.Save(368'000), 200) << "it takes the place of the one before";
    EXPECT_LE(std::int64_t(std::filesystem::file_size(File())), room);
    EXPECT_NE(kai.Db("read", "arena/usersData/mainCharactersData/" + kai.hero).body, "null");

    object bots;
    bots["arena/config/bots/mainCharactersData/Bot_Minh_1"] = object{{"power", 90}, {"x", std::string(40'000, 'x')}};
    house.reset();
    const std::string update = boost::json::serialize(object{{"tree", bots}, {"giftCodes", object()}});
    EXPECT_NO_THROW(house.emplace(service::Settings{File(), update, "guest.example", room}, now));
}

TEST_F(ServiceTest, OnAFullServerASaveTakesThePlaceOfTheOneBefore) {
    RestartWithRoom(4 << 20);
    std::deque<Device> friends;
    auto save = [&](const Device& device, const std::string& claim) {
        const Answer account = device.Auth("signIn", {{"provider", "anonymous"}});
        const std::string path = "usersData/" + std::string(boost::json::parse(account.body).at("id").as_string());
        return device.Db("set", path + "&claim=" + claim, '"' + std::string(9000, 'x') + '"').status;
    };
    for (int i = 0; i < 60; ++i) EXPECT_EQ(save(friends.emplace_back(*this, "a" + std::to_string(i)), ""), 200);
    FillRoom();
    for (const Device& device : friends) EXPECT_EQ(save(device, std::string(64, 'c')), 200) << device.id;
}

TEST_F(ServiceTest, OnAFullServerEverybodyGetsHisReward) {
    RestartWithRoom(64 << 20);
    FillRoom();
    for (int i = 0; i < 100; ++i) {
        const Device kai{*this, "a" + std::to_string(i)};
        const std::string reward = "raid/seasons/1/1/usersClaimGlobalRewardStatus/" + kai.hero;
        EXPECT_EQ(kai.Db("set", reward + "&claim=x", R"("1")").status, 200);
    }
}

TEST_F(ServiceTest, WhoeverIsShutOutGoesWithHisDevicesAndHeroes) {
    Device kai{*this, "a1"}, cheat{*this, "c3"}, tablet{*this, "d4"};
    cheat.hero = "old_Foul_17";
    const object person{{"provider", "password"}, {"email", "cheat@example"}, {"password", "lantern"}};
    EXPECT_EQ(cheat.Auth("create", person).status, 200);
    EXPECT_EQ(tablet.Auth("signIn", person).status, 200);
    for (const Device* device : {&kai, &cheat, &tablet}) device->JoinAll(100, 100);

    service::Database database(File());
    service::Callers callers(database, "", {});
    EXPECT_EQ(callers.HeroesCalled("Fou").size(), 3) << "the name that he saw may have more letters";
    const std::vector<service::Callers::Shown> found = callers.HeroesCalled("Foul");
    ASSERT_EQ(found.size(), 1);
    callers.ShutOut(found.front().device);
    for (const Device& device : {cheat, tablet}) {
        EXPECT_EQ(Ask("GET", "/" + device.token + "/currentTimeInMillis").status, 401);
        EXPECT_EQ(TokenOf(device.id), "");
    }
    const value ranks = kai.Result("arena-getLeaderboard", "seasons=current").at("current").at("data");
    EXPECT_EQ(ranks.as_object().size(), 3) << "with two bots";
}

TEST_F(ServiceTest, AfterACheckpointTheFileAloneHasEverything) {
    EXPECT_NE(TokenOf("a1"), "");
    house->Checkpoint();
    const std::filesystem::path copy = folder.path + "/copy.sqlite";
    std::filesystem::copy_file(File(), copy);
    house.emplace(service::Settings{copy, seed, "guest.example"}, now);
    EXPECT_EQ(TokenOf("a1", "another"), "") << "the device is known there";
}

TEST_F(ServiceTest, WhatIsSavedDuringABackupTakesRoomOnlyUntilItEnds) {
    const Device kai{*this, "a1"};
    const object guest{{"provider", "password"}, {"email", "a1@guest.example"}, {"password", "123456"}};
    const std::string account(boost::json::parse(kai.Auth("create", guest).body).at("id").as_string());
    auto saveOften = [&] {
        const std::string save = '"' + std::string(8'000'000, 'x') + '"';
        for (int i = 0; i < 5; ++i) EXPECT_EQ(kai.Db("set", "usersData/" + account, save).status, 200);
        return std::filesystem::file_size(File().string() + "-wal");
    };
    service::Database other(File());
    std::optional<service::Rows> backup(other.Ask("SELECT path FROM tree"));
    EXPECT_TRUE(backup->Next());
    EXPECT_GT(saveOften(), 40'000'000);
    backup.reset();
    EXPECT_LT(saveOften(), 20'000'000);
}

TEST_F(ServiceTest, AFullDiskStopsNoCheckpointForGood) {
    std::string told;
    house.emplace(service::Settings{.database = File(), .report = [&](const std::string& fault) { told = fault; }},
                  now);
    EXPECT_NE(TokenOf("a1"), "");
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit full{4096, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    house->Checkpoint();
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_NE(told, "");
    house->Checkpoint();
    EXPECT_NE(TokenOf("a1"), "");
}

TEST_F(ServiceTest, SmallThingsTakeLittleRoom) {
    Device kai{*this, "a1"};
    constexpr std::size_t most = 384 << 10;
    constexpr int heroes = 100;
    auto set = [&](int number, std::size_t size) {
        const std::string text = R"({"x":")" + std::string(size - 8, 'x') + "\"}";
        return kai.Db("set", "raid/usersData/mainCharactersData/" + kai.hero + std::to_string(number), text).status;
    };
    EXPECT_EQ(set(0, most + 1), 413);
    EXPECT_EQ(set(0, most), 200);
    for (int i = 1; i < heroes; ++i) EXPECT_EQ(set(i, 10), 200) << i;
    EXPECT_EQ(set(heroes, 10), 413);
    EXPECT_EQ(set(0, 10), 200) << "one that there is may change";
    EXPECT_EQ(kai.Db("set", "reportCrash/a1", '"' + std::string(70'000, 'x') + '"').status, 413);
    EXPECT_EQ(Ask("POST", "/token", std::string(20'000, ' ')).status, 413);
}

TEST(Service, OnlyRequestsWithAPasswordAreSlow) {
    EXPECT_TRUE(service::ChecksPassword("/token/auth/player", R"({"name":"Kai","password":"x"})"));
    EXPECT_TRUE(service::ChecksPassword("//token/auth/signIn?", R"({"p\u0061ssword":"x"})")) << "it is read the same";
    EXPECT_FALSE(service::ChecksPassword("/token/auth/signIn", R"({"provider":"games","token":"x"})"));
    EXPECT_FALSE(service::ChecksPassword("/token/auth/signIn", R"({"password":)"));
    EXPECT_FALSE(service::ChecksPassword("/token/db/set", R"({"password":"x"})"));
}

TEST_F(ServiceTest, SeasonsFollowFromTheClock) {
    Device kai{*this, "a1"};
    EXPECT_EQ(kai.Code("arena-getPreviousSeasonId"), 106);
    EXPECT_EQ(kai.JoinArena().at("statusCode"), 1);
    now = start + Seasons::length - minute;  // in the gap
    kai.token = TokenOf("a1");
    value season = kai.Result("raid-getSeasonData");
    EXPECT_EQ(season.at("int_currentSeasonId"), 2);
    EXPECT_EQ(season.at("isCurrentSeasonUnderTransition"), true);
    EXPECT_GT(season.at("int_currentSeasonStartTime").as_int64(), now);
    EXPECT_EQ(kai.JoinArena().at("statusCode"), 111);
    std::string claim = "arena/seasonal/seasons/1/usersWhoClaimRewardStatus/" + kai.hero;
    EXPECT_EQ(kai.Db("set", claim, "true").status, 403) << "ranks are not final yet";

    now = start + Seasons::length;
    Restart();
    kai.token = TokenOf("a1");
    EXPECT_EQ(kai.Result("arena-getPreviousSeasonId").at("id"), 1);
    EXPECT_EQ(kai.Db("set", claim + "&claim=x", "true").status, 200);
    EXPECT_EQ(kai.Db("set", claim + "&claim=x", "true").status, 200) << "the answer was lost, and it comes again";
    EXPECT_EQ(kai.Db("set", claim + "&claim=y", "true").status, 403);
}

TEST_F(ServiceTest, DuelsMoveStarsAndCountOnce) {
    Device kai{*this, "a1"}, other{*this, "b2"};
    EXPECT_EQ(kai.Code("arena-joinSeason", "userId=" + kai.hero + "&clientVersion=1&l=7&p=100"), 110);
    EXPECT_EQ(kai.JoinArena().at("result").at("newSeasonProgress").at("s"), 1);
    EXPECT_EQ(kai.Code("arena-joinSeason", "userId=" + other.hero + "&clientVersion=1&l=7&p=100"), 101);
    EXPECT_EQ(kai.Code("arena-findOpponent", "userId=" + kai.hero + "&clientVersion=one"), 112);

    value duel = kai.Search();
    EXPECT_EQ(duel.at("o").at("userId"), "Bot_Minh_1") << "the only one near him";
    value won = kai.Report(duel, 1);
    EXPECT_EQ(won.at("result").at("s"), 2);
    EXPECT_EQ(won.at("result").at("sb"), 1) << "for a game that has missed his duels elsewhere";
    EXPECT_EQ(kai.Report(duel, 1), won) << "a repeat";
    duel.at("di") = "other";
    EXPECT_EQ(kai.Report(duel, 1).at("statusCode"), 101);
    EXPECT_EQ(kai.Search().at("o").at("userId"), "Bot_Lan_2") << "rather a distant one than none";
}

TEST_F(ServiceTest, VictoriesTakeTime) {
    Device kai{*this, "a1"};
    kai.JoinArena();
    kai.JoinRaid();
    for (int i = 0; i < 20; ++i) {
        EXPECT_EQ(kai.Report(kai.Search(), 1, 1000).at("result").at("s"), 1);
        kai.Call("raid-findParty", "di=1&gi=1&p=100&sm=True&cv=1.2&uid=" + kai.hero);
        now += 1000;
        EXPECT_EQ(kai.Code("raid-updateBattleResult", "di=1&ibd=True&uid=" + kai.hero), 1);
    }
    EXPECT_EQ(kai.Result("raid-getLeaderboard", "di=1").at("data").at(kai.hero).at("bk"), 4);
    EXPECT_EQ(kai.Fight(1), 2);
    now = start - 60 * minute;
    EXPECT_EQ(kai.Fight(1), 3) << "the clock was ahead when the service first began";
}

TEST_F(ServiceTest, PeopleMeetPeopleAndStreaksPay) {
    Device kai{*this, "a1"}, lan{*this, "b2"}, tam{*this, "c3"};
    for (const Device* device : {&kai, &lan, &tam}) device->JoinArena();
    EXPECT_NE(kai.Search().at("o").at("userId"), kai.Search().at("o").at("userId")) << "never the last one again";
    EXPECT_EQ(kai.Fight(1), 2);
    EXPECT_EQ(kai.Fight(1), 3);
    EXPECT_EQ(kai.Fight(1), 5);
    EXPECT_EQ(kai.Fight(-1), 4);
    for (int i = 0; i < 9; ++i) kai.Fight(-1);
    EXPECT_EQ(kai.Fight(-1), 1) << "a defeat never leaves the tier";

    value board = kai.Result("arena-getLeaderboard", "seasons=current,previous");
    EXPECT_EQ(board.at("current").at("data").at("Bot_Lan_2").at("r"), 1);
    EXPECT_EQ(board.at("current").at("data").at(kai.hero).at("d").at("cc"), "VN");
    EXPECT_EQ(board.at("previous").at("existed"), false);
    value division = kai.Result("arena-getDivisionLeaderboard", "tier=Bronze&division=5");
    EXPECT_EQ(division.at("data").as_object().size(), 4);
    value progresses =
        kai.Result("arena-getUserSeasonProgressesAndRewardStatus", "seasonsAndReward=current&userId=Bot_Lan_2");
    EXPECT_EQ(progresses.at(3).at("rank"), 1);
    EXPECT_EQ(progresses.as_array().size(), 5);
}

TEST_F(ServiceTest, WhoLosesToAFriendMayHaveRevengeOnce) {
    Device kai{*this, "a1"}, lan{*this, "b2"};
    for (const Device* device : {&kai, &lan}) device->JoinArena();
    auto meetsLan = [&](int result) {
        const value duel = kai.Search();
        kai.Report(duel, result);
        return duel.at("o").at("userId") == value(lan.hero);
    };
    std::vector<bool> met;
    for (int result : {-1, -1, 1, -1, 1, 1}) met.push_back(meetsLan(result));
    EXPECT_EQ(met, (std::vector{true, true, false, true, true, false}));
}

TEST_F(ServiceTest, FriendsWhoHaveVisitedEachOtherStillMeet) {
    Device kai{*this, "a1"}, lan{*this, "b2"};
    kai.hero = "a0_Kai_17";  // both have brought their heroes along from older devices
    lan.hero = "b0_Kai_17";
    for (const Device* device : {&kai, &lan}) device->JoinArena();
    auto signIn = [](const Device& device, const char* operation, const char* name) {
        const object person{{"provider", "password"}, {"email", name}, {"password", "lantern"}};
        EXPECT_EQ(device.Auth(operation, person).status, 200);
    };
    signIn(kai, "create", "kai@example");
    signIn(lan, "create", "lan@example");
    auto meetsLan = [&] { return kai.Search().at("o").at("userId") == value(lan.hero); };
    signIn(lan, "signIn", "kai@example");
    EXPECT_FALSE(meetsLan()) << "another device of his own";

    signIn(kai, "signIn", "lan@example");
    for (Device* device : {&kai, &lan}) {
        std::swap(kai.hero, lan.hero);
        device->ShowHero("arena");
        std::swap(kai.hero, lan.hero);
    }
    signIn(kai, "signIn", "kai@example");
    signIn(lan, "signIn", "lan@example");
    EXPECT_FALSE(meetsLan()) << "his last copy came from the device that is the player's own again";
    for (const Device* device : {&kai, &lan}) device->ShowHero("arena");
    EXPECT_TRUE(meetsLan());
}

// Some of them may be unreadable for his game, so he must get past them all.
TEST_F(ServiceTest, WhoWasOfferedInVainComesAgainAfterAllOthers) {
    Device kai{*this, "a1"};
    kai.JoinArena();
    std::set<std::string> met;
    auto search = [&](int times) {
        for (int i = 0; i < times; ++i) met.insert(std::string(kai.Search().at("o").at("userId").as_string()));
    };
    for (int i = 0; i < 8; ++i) Device{*this, "friend" + std::to_string(i)}.JoinArena();
    search(4);
    EXPECT_EQ(std::ranges::count_if(met, service::IsBot), 1) << "who can be read for certain, before he gives up";
    search(6);
    EXPECT_EQ(met.size(), 10u) << "all eight people and both bots";
    EXPECT_TRUE(met.contains(std::string(kai.Search().at("o").at("userId").as_string())));
}

TEST_F(ServiceTest, FirstDuelsAreNotAgainstMuchWeakerBots) {
    std::vector<int> powers;
    for (int power = 100; power <= 3000; power += 100) powers.push_back(power);
    RestartWith(powers);
    Device kai{*this, "a1"};
    kai.JoinArena();
    for (auto [power, least, most] : {std::tuple(100, 100, 600), {2000, 700, 1600}, {9000, 2500, 3000}}) {
        kai.ShowHero("arena", power);
        for (int search = 0; search < 5; ++search) {
            const std::string bot(kai.Search().at("o").at("userId").as_string());
            const int met = powers.at(std::stoul(bot.substr(bot.rfind('_') + 1)));
            EXPECT_TRUE(met >= least && met <= most) << met << " against " << power;
        }
        kai.Fight(-1);
    }
}

TEST_F(ServiceTest, FirstDuelsOfTheStrongestAreNotAgainstTheirEquals) {
    std::vector<int> powers(25, 1000);
    powers.resize(30, 2000);
    RestartWith(powers);
    Device kai{*this, "a1"};
    kai.JoinArena();
    kai.ShowHero("arena", 2000);
    for (int search = 0; search < 5; ++search) {
        const std::string bot(kai.Search().at("o").at("userId").as_string());
        EXPECT_LT(std::stoul(bot.substr(bot.rfind('_') + 1)), 25);
    }
}

TEST_F(ServiceTest, FriendsOfUnlikeStrengthMeetNowAndThen) {
    RestartWith(std::vector(6, 90));
    Device kai{*this, "a1"}, giant{*this, "b2"};
    kai.JoinArena();
    giant.JoinArena();
    giant.ShowHero("arena", 5000);
    for (const char* others : {"nobody", "two friends of his own strength"}) {
        int met = 0;
        for (int duel = 0; duel < 150; ++duel) {
            const value found = kai.Search();
            met += found.at("o").at("userId") == value(giant.hero);
            kai.Report(found, duel % 2 ? 1 : -1);
        }
        EXPECT_GT(met, 0) << "beside " << others;
        EXPECT_LT(met, 40) << "beside " << others;
        for (const char* id : {"c3", "d4"}) Device{*this, id}.JoinArena();
    }
}

TEST_F(ServiceTest, AnotherSearchBringsNoStrongerCompanionToARaid) {
    object tree;
    for (int power : {150, 250, 350, 420, 500, 800, 1600}) {
        const std::string bot = "Bot_Tam_" + std::to_string(power);
        tree["raid/config/bots/mainCharactersData/" + bot] = object{{"displayName", "Tam"}, {"power", power}};
    }
    RestartWith(tree);
    Device kai{*this, "a1"}, giant{*this, "b2"};
    kai.ShowHero("raid", 399);
    giant.ShowHero("raid", 5000);
    for (const Device* device : {&kai, &giant}) device->Call("raid-joinSeason", "uid=" + device->hero + "&cv=1.2");
    auto search = [](const Device& device, int power, int difficulty = 1) {
        const std::string party = "gi=1&sm=False&cv=1.2&uid=" + device.hero + "&p=" + std::to_string(power);
        return device.Result("raid-findParty", party + "&di=" + std::to_string(difficulty)).at("p").as_int64();
    };
    using Powers = std::set<std::int64_t>;
    Powers powers{search(kai, 400), search(kai, 400)};
    EXPECT_EQ(powers, (Powers{350, 420})) << "first those who are as strong";
    for (int i = 0; i < 10; ++i) powers.insert(search(kai, 400));
    EXPECT_EQ(powers, (Powers{250, 350, 420}));
    EXPECT_EQ(search(kai, 100), 150) << "the nearest, where all are stronger";
    powers.clear();
    for (int i = 0; i < 4; ++i) powers.insert(search(giant, 5000));
    EXPECT_EQ(powers, (Powers{399, 500, 800, 1600})) << "a friend may be weaker";

    Device lan{*this, "c3"};
    lan.ShowHero("raid", 401);
    lan.Call("raid-joinSeason", "uid=" + lan.hero + "&cv=1.2");
    for (int raid = 0; raid < 2; ++raid) {
        EXPECT_EQ(kai.Code("raid-updateBattleResult", "di=1&uid=" + kai.hero + "&ibd=True"), 1);
        EXPECT_EQ(search(kai, 400), 401) << "a friend, one raid after the other";
    }
    for (int round = 0; round < 3; ++round) {
        std::multiset<std::int64_t> found;
        for (int i = 0; i < 4; ++i) found.insert(search(kai, 400));
        EXPECT_EQ(found.count(401), 1u) << "and soon again for who taps past him";
    }
    for (int difficulty : {2, 1})
        EXPECT_EQ(search(kai, 400, difficulty), 401) << "at once where the difficulty changes";
}

struct OnePlayersDevices : ServiceTest {
    OnePlayersDevices() {
        const object email{{"provider", "password"}, {"email", "kai@a.example"}, {"password", "123456"}};
        const value account = boost::json::parse(phone.Auth("create", email).body);
        path.append(account.at("id").as_string());
        EXPECT_EQ(tablet.Auth("signIn", email).status, 200);
    }
    const Device phone{*this, "a1"}, tablet{*this, "a2"};
    std::string path = "usersData/";
};

TEST_F(OnePlayersDevices, ASaveThatArrivesLateReplacesNoLaterOneUnlessItsGameWaits) {
    const auto begin = std::chrono::steady_clock::now();
    auto save = [&](const Device& device, const std::string& json, int second, bool isGivenUp = false) {
        service::Request request{"POST", "/" + device.token + "/db/set?path=" + path, json, now};
        request.began = begin + std::chrono::seconds(second);
        request.isGivenUp = isGivenUp;
        EXPECT_EQ(house->Handle(request).status, 200);
        return device.Db("read", path).body;
    };
    EXPECT_EQ(save(phone, "1", 1), "1");
    EXPECT_EQ(save(phone, "3", 3), "3");
    EXPECT_EQ(save(phone, "2", 2), "3") << "its line broke, and the game saved anew";
    EXPECT_EQ(save(tablet, "5", 5), "5");
    EXPECT_EQ(save(phone, "4", 4, true), "5") << "and his player has gone on at the tablet";
    EXPECT_EQ(save(phone, "4", 4), "4") << "on a slow line; its game is told that this was saved";
}

TEST_F(OnePlayersDevices, ASaveThatComesAgainReplacesNoneOfAnotherDevice) {
    EXPECT_EQ(phone.Db("set", path + "&claim=x", "1").status, 200);
    EXPECT_EQ(tablet.Db("set", path + "&claim=y", "2").status, 200);
    EXPECT_EQ(phone.Db("set", path + "&claim=x", "1").status, 200) << "the answer was lost, so its game sends it again";
    EXPECT_EQ(tablet.Db("read", path).body, "2");
    EXPECT_EQ(phone.Db("set", path + "&claim=z", "3").status, 200);
    EXPECT_EQ(tablet.Db("read", path).body, "3");
}

TEST_F(ServiceTest, AmongManyFriendsEachMeetsAllOthers) {
    const Device kai{*this, "a0"};
    kai.JoinAll(20000, 1000);
    for (int i = 1; i < 7; ++i) Device{*this, "a" + std::to_string(i)}.JoinAll(20000 - 300 * i, 1000);
    std::set<std::string> met;
    for (int duel = 0; duel < 200 && met.size() < 6; ++duel) {
        const value found = kai.Search();
        met.insert(std::string(found.at("o").at("userId").as_string()));
        kai.Report(found, duel % 2 ? 1 : -1);
    }
    EXPECT_EQ(met.size(), 6u);
}

TEST_F(ServiceTest, FriendsFightDuelsWithoutBots) {
    std::deque<Device> family;
    for (const char* id : {"a1", "b2", "c3", "d4"}) family.emplace_back(*this, id).JoinAll(100, 100);
    for (int i = 0; i < 60; ++i) {
        const value duel = family[0].Search();
        EXPECT_FALSE(service::IsBot(duel.at("o").at("userId").as_string()));
        family[0].Report(duel, i % 2 ? 1 : -1);
    }
}

TEST_F(ServiceTest, InATiePeopleStandBeforeBots) {
    const Device kai{*this, "a1"};
    kai.JoinArena();
    for (int result : {1, -1, 1, 1, -1, 1}) kai.Fight(result);
    const value ranks = kai.Result("arena-getLeaderboard", "seasons=current").at("current").at("data");
    EXPECT_EQ(ranks.at(kai.hero).at("r"), 2);
    EXPECT_EQ(ranks.at("Bot_Minh_1").at("r"), 3) << "with as many stars and victories";
}

TEST_F(ServiceTest, ARaidHasAPartyAResultAndARank) {
    Device kai{*this, "a1"}, lan{*this, "b2"};
    std::string party = "di=1&gi=1&p=100&uid=" + kai.hero + "&sm=False&cv=1.2";
    EXPECT_EQ(kai.Code("raid-findParty", party), 105);
    EXPECT_EQ(kai.Code("raid-joinSeason", "uid=" + kai.hero + "&cv=1.2"), 1);
    EXPECT_EQ(kai.Result("raid-findParty", party).at("userId"), "Bot_Tam_3");
    lan.ShowHero("raid", 105);
    lan.Call("raid-joinSeason", "uid=" + lan.hero + "&cv=1.2");
    EXPECT_EQ(kai.Result("raid-findParty", party).at("userId"), value(lan.hero));

    now += 3 * minute;
    std::string result = "di=1&uid=" + kai.hero + "&ibd=True";
    value won = kai.Result("raid-updateBattleResult", result);
    EXPECT_EQ(won.at("bossKill"), 1);
    EXPECT_EQ(won.at("totalPlayTime"), 3 * minute);
    EXPECT_EQ(won.at("rank").at("r"), 1);
    EXPECT_EQ(kai.Code("raid-updateBattleResult", result), 101) << "no battle is open";

    now = start + Seasons::length / 2;
    kai.token = TokenOf("a1");
    const value own = kai.Result("raid-getBossKillRank", "s=Current&uid=" + kai.hero).at("normal");
    EXPECT_EQ(own.at("int_rank"), 2);
    EXPECT_EQ(own.at("int_kills"), 1);
    EXPECT_EQ(kai.Db("read", "raid/seasons/1/1/globalProgress/bk").body, "21") << "half of the bot's 40, and his own";
    std::string reward = "raid/seasons/1/1/usersClaimGlobalRewardStatus/" + kai.hero;
    EXPECT_EQ(kai.Db("set", reward, R"("1,3")").status, 200);
    EXPECT_EQ(kai.Db("set", reward, R"("3,1")").status, 403) << "the list must grow";
    EXPECT_EQ(kai.Db("set", reward + "&claim=x", R"("1,3,4")").status, 200);
    EXPECT_EQ(kai.Db("set", reward + "&claim=x", R"("1,3,4")").status, 200)
        << "the answer was lost, and it comes again";
}

TEST_F(ServiceTest, ARaidersRankIsThatOfItsLeaderboard) {
    struct Raider {
        const char* device;
        int victories;
        std::int64_t time;
    };
    for (const auto& [device, victories, time] :
         {Raider{"a1", 1, 20'000}, {"b2", 2, 30'000}, {"c3", 2, 30'000}, {"d4", 2, 25'000}, {"e5", 1, 3000}}) {
        const Device raider{*this, device};
        raider.JoinRaid();
        for (int i = 0; i < victories; ++i) {
            raider.Call("raid-findParty", "di=1&gi=1&p=100&sm=True&cv=1.2&uid=" + raider.hero);
            now += time;
            raider.Call("raid-updateBattleResult", "di=1&ibd=True&uid=" + raider.hero);
        }
    }
    now = start + Seasons::length / 20;  // the bot has killed twice by now, and taken longer
    const Device kai{*this, "a1"};
    const value board = kai.Result("raid-getLeaderboard", "di=1").at("data");
    std::vector<std::string> ranking(5);
    for (const auto& [hero, row] : board.as_object()) {
        const value ranks = kai.Result("raid-getBossKillRank", "s=Current&uid=" + std::string(hero));
        EXPECT_EQ(row.at("r"), ranks.at("normal").at("int_rank")) << hero;
        ranking.at(row.at("r").as_int64() - 1) = std::string(hero).substr(0, 2);
    }
    EXPECT_EQ(ranking, (std::vector<std::string>{"d4", "b2", "c3", "Bo", "a1"})) << "e5 was faster than anybody can be";
}

// Two players of whom one was better, and what becomes of their ranks when nobody remembers the season.
class PastSeasons : public ServiceTest {
protected:
    void Begin(int season) {
        now = start + (season - 1) * Seasons::length;
        Restart();
        for (Device* device : {&kai, &lan}) device->token = TokenOf(device->id);
    }
    Device kai{*this, "a1"}, lan{*this, "b2"};
};

TEST_F(PastSeasons, TheArenaPaysThemOneByOneHoweverLate) {
    for (int season : {1, 2}) {
        Begin(season);
        kai.JoinArena();
        lan.JoinArena();
        service::Database(File()).Do(
            "UPDATE duellists SET stars = 150, rating = iif(hero GLOB 'b2*', 1400, 1300) "
            "WHERE season = ?",
            season);
    }
    Begin(5);
    const std::string ask = "seasonsAndReward=current,previous,reward&userId=" + kai.hero;
    auto previous = [&](const std::string& claimsBegun) {
        const value found = kai.Result("arena-getUserSeasonProgressesAndRewardStatus", ask + claimsBegun);
        return std::pair(found.at(1).at("season").as_int64(), found.at(4).at("rank").as_int64());
    };
    auto claim = [&](int season) {
        return kai
            .Db("set", "arena/seasonal/seasons/" + std::to_string(season) + "/usersWhoClaimRewardStatus/" + kai.hero,
                "true")
            .status;
    };
    const std::pair<std::int64_t, std::int64_t> second{2, 3}, first{1, 3}, none{4, 0};
    EXPECT_EQ(previous(""), none) << "a former game claims the last or none";
    EXPECT_EQ(previous("&claimsBegun=none"), second) << "behind a bot and Lan";
    EXPECT_EQ(claim(2), 200);
    EXPECT_EQ(previous("&claimsBegun=2"), second) << "his game may not have heard of it";
    EXPECT_EQ(previous("&claimsBegun=none"), first);
    EXPECT_EQ(claim(1), 200);
    EXPECT_EQ(previous("&claimsBegun=none"), none);
    EXPECT_EQ(claim(1), 403);
}

TEST_F(PastSeasons, TheRaidPaysEachDifficultyHoweverLate) {
    auto win = [&](const Device& device, int difficulty) {
        const std::string room = "di=" + std::to_string(difficulty) + "&uid=" + device.hero;
        device.JoinRaid();
        device.Call("raid-findParty", room + "&gi=1&p=100&sm=True&cv=1.2");
        now += 10'000;
        EXPECT_EQ(device.Code("raid-updateBattleResult", room + "&ibd=True"), 1);
    };
    win(lan, 2);
    win(kai, 2);
    Begin(2);
    for (int difficulty : {3, 4}) win(kai, difficulty);
    Begin(3);
    kai.JoinRaid();  // where he wins nothing
    Begin(6);
    auto previous = [&](const std::string& claimsBegun) {
        const value found = kai.Result("raid-getBossKillRank", "s=Previous&uid=" + kai.hero + claimsBegun);
        std::vector ranks = {found.at("season").as_int64()};
        for (const char* difficulty : {"hard", "hell", "insane"})
            ranks.push_back(found.at(difficulty).at("int_rank").as_int64());
        return ranks;
    };
    auto claim = [&](int season, int difficulty) {
        return kai
            .Db("set",
                "raid/seasons/" + std::to_string(season) + "/" + std::to_string(difficulty) +
                    "/usersWhoClaimRewardStatus/" + kai.hero,
                "true")
            .status;
    };
    const std::vector<std::int64_t> second{2, -1, 1, 1}, first{1, 2, -1, -1}, none{5, -1, -1, -1};
    EXPECT_EQ(previous(""), none) << "a former game claims the last or none";
    EXPECT_EQ(previous("&claimsBegun=none"), second);
    EXPECT_EQ(claim(2, 3), 200);
    EXPECT_EQ(previous("&claimsBegun=none"), second);
    EXPECT_EQ(claim(2, 4), 200);
    EXPECT_EQ(previous("&claimsBegun=9,2"), second) << "his game may not have heard of it";
    EXPECT_EQ(previous("&claimsBegun=none"), first) << "behind Lan";
    EXPECT_EQ(claim(1, 2), 200);
    EXPECT_EQ(previous("&claimsBegun=none"), none);
}

TEST_F(ServiceTest, AGiftCodeIsUsedWithinItsLimits) {
    Device kai{*this, "a1"}, lan{*this, "b2"}, tam{*this, "c3"};
    std::string claim = "x";
    auto redeem = [&](const Device& device, const std::string& code, const std::string& group,
                      const std::string& name = "Kai") {
        return device.Redeem(code, group, name + "_" + device.id, claim);
    };
    EXPECT_EQ(kai.Db("read", "giftCodeUsage/LANTERN").body, R"({"count":0})");
    EXPECT_EQ(redeem(kai, "LANTERN", ""), 403) << "the group is missing";
    EXPECT_EQ(redeem(kai, "LANTERN", "3"), 200);
    EXPECT_EQ(redeem(kai, "LANTERN", "3"), 200) << "the answer was lost, and it comes again";
    claim = "y";
    EXPECT_EQ(redeem(kai, "LANTERN", "3"), 403);
    EXPECT_EQ(kai.Db("read", "giftCodeUsage/LANTERN").body, R"({"count":1,"Kai_a1":true})");
    EXPECT_EQ(lan.Db("read", "giftCodeUsage/LANTERN").body, R"({"count":1})");
    EXPECT_EQ(redeem(lan, "LANTERN", "3"), 200);
    EXPECT_EQ(redeem(tam, "LANTERN", "3"), 403) << "used up";
    EXPECT_EQ(redeem(tam, "LATE", ""), 403);
    EXPECT_EQ(redeem(tam, "NONE", ""), 403);
    EXPECT_EQ(redeem(tam, "MANY", "", std::string(200, 'x')), 403) << "no hero has such a name";
    for (const char* name : {"A", "B", "C", "D", "E", "F", "G", "H"}) EXPECT_EQ(redeem(tam, "MANY", "", name), 200);
    EXPECT_EQ(redeem(tam, "MANY", "", "I"), 413) << "a device has no end of heroes";
    EXPECT_EQ(redeem(lan, "MANY", ""), 200);
}

}
