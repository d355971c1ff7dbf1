/*
 * Checks what a device may read and write in the service's tree of data, and with which status it
 * is refused. The tests go through Device::Db and the calls built on it: first which places exist
 * and how heroes may be named, then what others see of a hero and how much a device may store. The
 * last ones are about order and repetition: saves of one player from two devices, and gift codes
 * with their limits. A claim marks a request, so that the same one sent twice is known again.
 */
#include "tests/unit/service/service_test.h"

namespace {

TEST_F(ServiceTest, OnlyTheListedPlacesOfTheTreeExist) {
    Device kai{*this, "a1"};
    // Among the places that can't be read is reportCrash/a1, though the same device may write it
    // below.
    for (const char* path : {"", "usersData", "arena", "arena/config/bots/progress/Bot_Minh_1", "giftCodeConfig",
                             "usersData/a/../b", "reportCrash/a1", "facts/seed"}) {
        EXPECT_NE(kai.Db("read", path).status, 200) << path;
    }
    EXPECT_EQ(kai.Db("set", "reportCrash/a1", R"({"name":"x"})").status, 200);
    // A device writes crash reports under its own name alone, so a1 is refused at b2.
    EXPECT_EQ(kai.Db("set", "reportCrash/b2", "1").status, 403);
    EXPECT_EQ(kai.Db("set", "config/ShopConfig/data", "1").status, 403);
    EXPECT_EQ(kai.Db("set", "reportCrash/a1", "{broken").status, 400);
    // Well-formed JSON, but nested 200 deep. It gets the same 400 as broken text.
    EXPECT_EQ(kai.Db("set", "reportCrash/a1", std::string(200, '[') + std::string(200, ']')).status, 400);
    EXPECT_EQ(kai.Db("read", "arena/config/bots/mainCharactersData/Bot_Minh_1").status, 200);
}

TEST_F(ServiceTest, WhatIsNoTextSpoilsNobodysAnswers) {
    Device kai{*this, "a1"};
    // The byte ff occurs in no UTF-8 text, so this name can't be stored or sent on as JSON.
    EXPECT_EQ(kai.Db("set", "raid/usersData/mainCharactersData/a1_%ff_17", R"({"level":1})").status, 400);
    EXPECT_EQ(kai.Code("raid-joinSeason", "uid=a1_%ff_17&cv=1.2"), 101);
    // These bytes are valid UTF-8 for U+009B, a control character that opens a command to a
    // terminal.
    EXPECT_EQ(kai.Code("raid-joinSeason", "uid=a1_%c2%9b_17&cv=1.2"), 101) << "a terminal may obey it";
    // The letter ư is written as two bytes as well, which shows that names beyond ASCII pass.
    EXPECT_EQ(kai.Code("raid-joinSeason", "uid=a1_H%C6%B0ng_17&cv=1.2"), 1);
}

// Or a game that meets one reads the copy of another.
TEST_F(ServiceTest, AHerosIdIsWrittenInOneWay) {
    Device kai{*this, "a1"};
    // A leading zero, a plus sign, a minus before zero, one part too many, and a number one above
    // the largest that 32 bits with a sign hold.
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
    // Names of 3 to 14 letters pass, counted as UTF-16 does, not in bytes: "Nguyễn Văn An " with
    // its last space has 14 letters in 17 bytes, and three daggers are 3 letters in 9 bytes. Tone
    // marks count as letters of their own.
    for (const std::string& name :
         {std::string("Wwwwwwwwwwwwww"), std::string("Nguy%E1%BB%85n%20V%C4%83n%20An%20"),
          std::string("%F0%9F%8C%9E%F0%9F%8C%9E"), dagger + dagger + dagger, thai + tone + tone + tone + tone})
        EXPECT_EQ(kai.Bring("a1_" + name + "_17"), 200) << name;
    // One sun counts as two letters and is refused like "Wu", while two suns above count as four
    // and pass.
    for (const char* name : {"Wwwwwwwwwwwwwww", "Wwwwwwwwwwwww%F0%9F%8C%9E", "Wu", "%F0%9F%8C%9E"})
        EXPECT_EQ(kai.Bring("a1_" + std::string(name) + "_17"), 403) << name;
}

// An older game sends much more than others need.
TEST_F(ServiceTest, OthersReadOfAHeroWhatTheyMeetAndWhenHisCopyCame) {
    Device kai{*this, "a1"}, lan{*this, "b2"};
    const std::string place = "raid/usersData/mainCharactersData/" + kai.hero;
    EXPECT_EQ(lan.Db("read", place).body, "null");
    // Full of traps for a search by text: a "ts" inside exp and one inside the quoted name must
    // stay as they are, while the outer one, with a space before its colon, becomes the time of
    // the save. The fields soul and worldMapData and the runes of the inventory are left out for
    // others, and a level that is a list does no harm.
    const char* copy = R"({"soul":7,"exp":{"ts":{".sv":1}},"displayName":"\"ts\":{","ts" : {".sv":"timestamp"},)"
                       R"("worldMapData":{"level":1},"inventoryData":{"runes":[{}],"petCollectDatas":[]},"level":[7]})";
    EXPECT_EQ(kai.Db("set", place, copy).status, 200);
    EXPECT_EQ(lan.Db("read", place).body, R"({"exp":{"ts":{".sv":1}},"displayName":"\"ts\":{","ts":1800000000000,)"
                                          R"("inventoryData":{"petCollectDatas":[]},"level":[7]})");
}

TEST_F(ServiceTest, SmallThingsTakeLittleRoom) {
    Device kai{*this, "a1"};
    constexpr std::size_t most = 384 << 10;
    constexpr int heroes = 100;
    // The text around the x's takes 8 bytes, so the copy has exactly the given size: 10 gives two
    // x's. The number is appended to the hero's own, so 5 makes a1_Kai_175, another hero of the
    // same device.
    auto set = [&](int number, std::size_t size) {
        const std::string text = R"({"x":")" + std::string(size - 8, 'x') + "\"}";
        return kai.Db("set", "raid/usersData/mainCharactersData/" + kai.hero + std::to_string(number), text).status;
    };
    EXPECT_EQ(set(0, most + 1), 413);
    EXPECT_EQ(set(0, most), 200);
    for (int i = 1; i < heroes; ++i) EXPECT_EQ(set(i, 10), 200) << i;
    // Numbers 0 to 99 are the hundred heroes a device may store. The next one is refused however
    // small it is.
    EXPECT_EQ(set(heroes, 10), 413);
    EXPECT_EQ(set(0, 10), 200) << "one that there is may change";
    EXPECT_EQ(kai.Db("set", "reportCrash/a1", '"' + std::string(70'000, 'x') + '"').status, 413);
    EXPECT_EQ(Ask("POST", "/token", std::string(20'000, ' ')).status, 413);
}

// One account on two devices: the phone creates it and the tablet signs in to it, so both may
// write the same place under usersData. The constructor's body runs after the members below are
// set, so both tokens are there and the account's id is appended to the path's beginning.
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
    // Builds the request by hand because Ask can't set when it began or whether its game has given
    // up waiting. Each save is answered with 200, also one that isn't kept, so the stored text is
    // read back to tell them apart.
    auto save = [&](const Device& device, const std::string& json, int second, bool isGivenUp = false) {
        service::Request request{"POST", "/" + device.token + "/db/set?path=" + path, json, now};
        request.began = begin + std::chrono::seconds(second);
        request.isGivenUp = isGivenUp;
        EXPECT_EQ(house->Handle(request).status, 200);
        return device.Db("read", path).body;
    };
    EXPECT_EQ(save(phone, "1", 1), "1");
    EXPECT_EQ(save(phone, "3", 3), "3");
    // A save that began before a later one of the same device is dropped, even if it isn't marked
    // as given up. Against another device's save, as below, that mark decides.
    EXPECT_EQ(save(phone, "2", 2), "3") << "its line broke, and the game saved anew";
    EXPECT_EQ(save(tablet, "5", 5), "5");
    EXPECT_EQ(save(phone, "4", 4, true), "5") << "and his player has gone on at the tablet";
    EXPECT_EQ(save(phone, "4", 4), "4") << "on a slow line; its game is told that this was saved";
}

TEST_F(OnePlayersDevices, ASaveThatComesAgainReplacesNoneOfAnotherDevice) {
    EXPECT_EQ(phone.Db("set", path + "&claim=x", "1").status, 200);
    EXPECT_EQ(tablet.Db("set", path + "&claim=y", "2").status, 200);
    // Claim x was already carried out, so it is answered as before without being written again.
    // Otherwise the phone's old 1 would replace the tablet's 2.
    EXPECT_EQ(phone.Db("set", path + "&claim=x", "1").status, 200) << "the answer was lost, so its game sends it again";
    EXPECT_EQ(tablet.Db("read", path).body, "2");
    EXPECT_EQ(phone.Db("set", path + "&claim=z", "3").status, 200);
    EXPECT_EQ(tablet.Db("read", path).body, "3");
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
    // The same claim x is known again and counts no second use, as the count of 1 below shows.
    // With the new claim y it is a second attempt by the same hero and is refused.
    EXPECT_EQ(redeem(kai, "LANTERN", "3"), 200) << "the answer was lost, and it comes again";
    claim = "y";
    EXPECT_EQ(redeem(kai, "LANTERN", "3"), 403);
    EXPECT_EQ(kai.Db("read", "giftCodeUsage/LANTERN").body, R"({"count":1,"Kai_a1":true})");
    // Another device learns the count but not who used the code.
    EXPECT_EQ(lan.Db("read", "giftCodeUsage/LANTERN").body, R"({"count":1})");
    EXPECT_EQ(redeem(lan, "LANTERN", "3"), 200);
    EXPECT_EQ(redeem(tam, "LANTERN", "3"), 403) << "used up";
    EXPECT_EQ(redeem(tam, "LATE", ""), 403);
    EXPECT_EQ(redeem(tam, "NONE", ""), 403);
    EXPECT_EQ(redeem(tam, "MANY", "", std::string(200, 'x')), 403) << "no hero has such a name";
    // MANY still has uses enough, so it is the device's limit of eight names that refuses the
    // ninth.
    for (const char* name : {"A", "B", "C", "D", "E", "F", "G", "H"}) EXPECT_EQ(redeem(tam, "MANY", "", name), 200);
    EXPECT_EQ(redeem(tam, "MANY", "", "I"), 413) << "a device has no end of heroes";
    EXPECT_EQ(redeem(lan, "MANY", ""), 200);
}

}
