/*
 * Checks which devices may bring a hero when his own device, the one that brought him first and
 * those that share an account each have a claim. A hero's id begins with the device he comes from,
 * such as old in old_Kai_17, and a gift code's user is written the other way round, as Kai_old.
 * The order in which devices register, bring heroes and sign in decides between the claims, so the
 * steps of a test can't be rearranged. Some tests change the service's tables directly and restart
 * it, to see that the claims outlast that.
 */
#include "tests/unit/service/service_test.h"

namespace {

// Along a chain of friends, each of whom shares an account with the next.
TEST_F(ServiceTest, ALoanLastsWhileAccountsLeadToTheBorrowerThoughThereAreThousands) {
    service::Database database(File());
    // Account n holds devices n and n + 1, so the chain leads from device 1, which is still in his
    // account, to the last friend. LIMIT ends a recursion that has no end of its own. The thief
    // borrows the same hero, but he has left the account and no other one leads to him.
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
    // These are the 20,000 friends and a1, whose own hero it is.
    EXPECT_EQ(keepers.size(), 20'001);
    EXPECT_FALSE(keepers.contains("thief"));
}

// All accounts of a device are gone through for each of its requests.
TEST_F(ServiceTest, ADeviceSharesHeroesWithFiftyAccounts) {
    Device kai{*this, "a1"}, phone{*this, "b2"};
    kai.ShowHero("arena");
    const object person{{"provider", "password"}, {"email", "kai@example"}, {"password", "lantern"}};
    EXPECT_EQ(kai.Auth("create", person).status, 200);
    service::Database database(File());
    // With Kai's account the phone is in 51, one too many, so his hero stays out of its reach
    // though the sign-in succeeds. Once account 7 is gone, 50 are left and the phone may bring
    // him.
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
    // From here on his device has been in two accounts, and a hero met in the first may pass
    // through it to a device of the second.
    EXPECT_EQ(kai.Auth("create", person("second")).status, 200);
    EXPECT_EQ(kai.Bring(phone.hero), 200) << "loaded from the first account, and now in the second";
    EXPECT_EQ(phone.Bring(kai.hero), 200);
    EXPECT_EQ(phone.Auth("create", person("third")).status, 200);
    EXPECT_EQ(phone.Bring("old_Kai_17"), 200) << "the other device has brought him into the first account";
    EXPECT_EQ(other.Auth("signIn", person("second")).status, 200);
    EXPECT_EQ(other.Bring(phone.hero), 200) << "the second account has brought him here, too";

    // Registers the very id that begins the hero's name, yet after Kai's claim it gets neither
    // him, his gift codes nor the next hero from there.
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
    // The thief acts before any device has registered as a1. Its claims must not keep a1 from its
    // own heroes later, and the one to Kai's hero ends once a1 has come.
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
    // Both send the same user, Tam_old, but the second device's update passes although the first
    // has already set the same marks. Only a repeat by the same device is refused.
    for (const Device* device : {&thief, &kai}) {
        const char* gift = R"({"giftCodeUsage/MANY/count":1, "giftCodeUsage/MANY/Tam_old":true,
                               "giftCodeUser/Tam_old/MANY":true})";
        EXPECT_EQ(device->Db("update", "&claim=" + device->id, gift).status, 200) << "each has codes of his own";
        EXPECT_EQ(device->Db("read", "giftCodeUser/Tam_old/MANY").body, "true");
        EXPECT_EQ(device->Db("update", "&claim=again", gift).status, 403);
    }
    EXPECT_EQ(kai.Bring("old_Tam_19"), 200) << "the next one from there";

    for (const char* change : {"DELETE FROM kept_heroes WHERE hero GLOB '*_Kai_*'", "DROP TABLE first_bringers"}) {
        // The service is closed before its file is changed. Each change takes away one of the
        // places where Kai's claim is recorded, and what remains must be enough to bring the same
        // answers.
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
    // The tablet has not used this code itself; the account it shares with the sister's device is
    // what refuses it.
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
    // There are two rounds, as the first two strings are one. The first leaves only what a former
    // version kept, from which the restart has to work out the claims while the accounts are still
    // there; the second removes the accounts, so those claims must have been stored by then.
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

}
