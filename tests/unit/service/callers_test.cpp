/*
 * Checks who may act for a device, an account and a hero, by sending the requests of several
 * players to one service. A Device gets its token by its id and key, and its account through Auth;
 * what it may read, write or bring then follows from both. Several tests open the service's file a
 * second time, as the operator would, and change keys, passwords or devices there while the
 * service runs, so what was granted before has to end with the next request. Time passes only when
 * a test adds to now.
 */
#include "tests/unit/service/service_test.h"

namespace {

TEST_F(ServiceTest, ADeviceIsBoundToItsFirstSecretAndTokensEnd) {
    Device kai{*this, "a1"};
    EXPECT_FALSE(kai.token.empty());
    // The key is made of the id and the secret together, a1secret by default, and the first one
    // that came stays bound to a1.
    EXPECT_EQ(TokenOf("a1", "stolen"), "");
    EXPECT_EQ(TokenOf("Bot"), "") << "bots' ids belong to nobody";
    EXPECT_EQ(kai.Result("currentTimeInMillis").at("value"), now);
    // After 121 minutes the old token is refused, but the same key still gets a new one, so the
    // 404 below is about the operation and not about the caller.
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
    // Only the last two characters differ, and c3 is a device that the service knows, yet the
    // token opens nothing.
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
    // Found while the old key still holds, as by a request that is under way when the operator
    // admits another. Authenticate must notice the change by itself and throw, or that request
    // would bring the old key into an account after all.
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
    // player is captured by reference, so each token is for the password and the create flag that
    // it holds at the moment of the call.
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
    // Fetched under the old password and kept: it works now and must fail after the change,
    // although the token itself is still the same.
    const value spare = tokenFor(thief);
    EXPECT_EQ(signIn(thief, spare).status, 200);
    EXPECT_EQ(thief.Db("read", save).status, 200);
    // A second name of the thief's own, linked to Kai's account, would outlast the password if
    // links were left alone. Afterwards it still signs him in, but no longer to Kai's save.
    object alias{{"name", "Thief"}, {"password", "his"}, {"create", true}};
    const value other = boost::json::parse(thief.Auth("player", alias).body).at("token");
    EXPECT_EQ(thief.Auth("link", {{"token", other}}).status, 200);
    EXPECT_EQ(kai.Bring("old_Kai_17"), 200) << "from a computer that was never here";
    object own{{"provider", "password"}, {"email", "thief@example"}, {"password", "lantern"}};
    EXPECT_EQ(thief.Auth("create", own).status, 200);
    EXPECT_EQ(accomplice.Auth("signIn", own).status, 200);
    // Both have signed out of the thief's account, yet can still bring Kai's hero. The change has
    // to take him from them, even from the accomplice, who was never in Kai's account, while their
    // own heroes stay.
    for (const Device* device : {&thief, &accomplice}) {
        EXPECT_EQ(device->Auth("signOut", {}).status, 200);
        EXPECT_EQ(device->Bring("old_Kai_17"), 200);
        EXPECT_EQ(device->Bring(device->hero), 200);
    }
    Device phone{*this, "b2"};
    player["password"] = "forgotten";
    // These are more wrong guesses than the ten after which
    // AnAccountOpensItsSaveOnEveryDeviceThatSignsIn gets 429, so the phone's later sign-in could
    // fail if they still counted.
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

    // Fetched before the hook is set, so that the hook can only run within the sign-in below. The
    // token was right when it was asked for, and the password changes before the sign-in is
    // written.
    const value known = tokenFor("Kai", password, false);
    // The assignment also keeps password up to date, so the next tokenFor for Kai asks with the
    // one in force.
    justBeforeWriting = [&] { EXPECT_TRUE(operators.ChangePassword("Kai", password = "new")); };
    EXPECT_EQ(thief.Auth("signIn", {{"provider", "games"}, {"token", known}}).status, 403);
    EXPECT_EQ(thief.Db("read", save).status, 403);

    EXPECT_EQ(thief.Auth("signIn", {{"provider", "games"}, {"token", tokenFor("Kai", password, false)}}).status, 200);
    // Now the change comes in the middle of a link. If that were still written, the thief's own
    // name would lead to Kai's save from then on.
    justBeforeWriting = [&] { EXPECT_TRUE(operators.ChangePassword("Kai", password = "newer")); };
    EXPECT_EQ(thief.Auth("link", {{"token", own}}).status, 403) << "a way in of his own";
    EXPECT_EQ(thief.Auth("signIn", {{"provider", "games"}, {"token", own}}).status, 200);
    EXPECT_EQ(thief.Db("read", save).status, 403);

    justBeforeWriting = [&] { EXPECT_TRUE(operators.Admit("c3", service::HashOf("c3new"))); };
    EXPECT_EQ(thief.Bring(thief.hero), 401) << "the device has another key now";
    EXPECT_FALSE(justBeforeWriting);
}

TEST_F(ServiceTest, AnAccountOpensItsSaveOnEveryDeviceThatSignsIn) {
    Device home{*this, "a1"}, away{*this, "b2"}, thief{*this, "c3"};
    object person{{"provider", "password"}, {"email", "kai@example"}, {"password", "lantern"}};
    Answer created = home.Auth("create", person);
    std::string account(boost::json::parse(created.body).at("id").as_string());
    // The save has to be kept as text: read as a number, 1.10 would come back without its last
    // zero.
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
    // Ten wrong guesses close the account even to the right password, for devices that were never
    // in it. The one at home gets in all the same, and 16 minutes later so does a new one.
    EXPECT_EQ(thief.Auth("signIn", person).status, 429);
    EXPECT_EQ((Device{*this, "d4"}.Auth("signIn", person).status), 429) << "however many devices guess";
    EXPECT_EQ(home.Auth("signIn", person).status, 200) << "nobody locks him out of his own device";
    now += 16 * minute;
    EXPECT_EQ((Device{*this, "d4"}.Auth("signIn", person).status), 200);
    EXPECT_EQ(away.Auth("signOut", {}).status, 200);
    EXPECT_EQ(away.Db("read", "usersData/" + account).status, 403);
}

TEST_F(ServiceTest, EachKeyOfARefusedDeviceIsTold) {
    std::string told;
    house.reset();
    house.emplace(service::Settings{.database = File(), .report = [&](auto& fault) { told = fault; }}, now);
    // Shows a hero first, so that the report has a name to call the device's player by.
    Device{*this, "a1"}.ShowHero("arena");
    auto expectRefused = [&](const std::string& key, const std::string& rest) {
        EXPECT_EQ(TokenOf("a1", key), "");
        // told holds the latest report alone, so finding this key's name there proves that each
        // key was reported, though the device is the same.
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
    // Had nothing been reported, the next check would pass without testing anything.
    EXPECT_NE(told, "");
    EXPECT_EQ(told.find(line), told.npos) << told;
}

TEST_F(ServiceTest, AGuestsAccountOpensOnHisOwnDeviceOnly) {
    Device kai{*this, "a1"}, other{*this, "b2"};
    // The address names device a1, and the right password doesn't help another device, not even
    // after both have shared an account.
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
    // All 150 sign in, but only 98 share what is home's; with home and away that makes 100
    // devices.
    int sharing = 0;
    for (int i = 0; i < 150; ++i) {
        Device made{*this, "made" + std::to_string(i)};
        EXPECT_EQ(made.Auth("signIn", same).status, 200);
        sharing += made.Db("read", "giftCodeUser/Kai_a1/LANTERN").status == 200;
    }
    EXPECT_EQ(sharing, 98) << "each request looks at all devices";
}

TEST_F(ServiceTest, NoNewAccountsNameSteersATerminal) {
    const Device kai{*this, "a1"};
    // An escape sequence, a delete character and U+009B, a control character of two bytes in
    // UTF-8, are refused, while letters beyond ASCII pass.
    for (const auto& [name, status] : {std::pair("\x1b[2J", 400), {"Kai\x7f", 400}, {"K\xc2\x9b", 400}, {"Đức", 200}}) {
        const object account{{"name", name}, {"email", name}, {"password", "lantern"}, {"create", true}};
        EXPECT_EQ(kai.Auth("player", account).status, status);
        EXPECT_EQ(kai.Auth("create", account).status, status);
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
    // No hero is called Fou, and three are shown, as many as the devices that have joined; Foul is
    // a whole name and shows one.
    EXPECT_EQ(callers.HeroesCalled("Fou").size(), 3) << "the name that he saw may have more letters";
    const std::vector<service::Callers::Shown> found = callers.HeroesCalled("Foul");
    ASSERT_EQ(found.size(), 1);
    callers.ShutOut(found.front().device);
    for (const Device& device : {cheat, tablet}) {
        EXPECT_EQ(Ask("GET", "/" + device.token + "/currentTimeInMillis").status, 401);
        EXPECT_EQ(TokenOf(device.id), "");
    }
    const value ranks = kai.Result("arena-getLeaderboard", "seasons=current").at("current").at("data");
    // Kai and two bots are left: the heroes of both devices in the cheat's account are gone,
    // though only one device was named.
    EXPECT_EQ(ranks.as_object().size(), 3) << "with two bots";
}

}
