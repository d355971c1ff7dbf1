/*
 * Tests the service within the test's own process, above all where room runs out: a database with
 * a fixed limit, a log that grows beside it and a disk that takes no more. FillRoom uses up the
 * limit, and saves, claims and a restart are tried after it. What is stored must stay and may be
 * replaced, small rewards still fit, and a save that grows too far gets 507.
 */
#include "tests/unit/service/service_test.h"
#include <csignal>
#include <deque>
#include <sys/resource.h>

namespace {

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
    // The small ones take what is left: each tries 380'000 and halves it until it fits or reaches
    // 0, so that not enough remains for 372'000 afterwards.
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
    // A new seed with a bot of 40'000 characters must not keep the service from starting, though
    // the room is full.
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
    // The longer mark makes each save a little larger than the one it replaces.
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

TEST_F(ServiceTest, AfterACheckpointTheFileAloneHasEverything) {
    EXPECT_NE(TokenOf("a1"), "");
    house->Checkpoint();
    const std::filesystem::path copy = folder.path + "/copy.sqlite";
    // Only the main file is copied, without the log beside it, so whatever the checkpoint had left
    // in the log would be missing.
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
    // SQLite takes its snapshot at the first step. While it is held, the log can't start over, and
    // five saves of 8 MB pile up to more than 40 MB.
    EXPECT_TRUE(backup->Next());
    EXPECT_GT(saveOften(), 40'000'000);
    backup.reset();
    // Now the log has to be cut, since using it again from its beginning would leave the file as
    // large.
    EXPECT_LT(saveOften(), 20'000'000);
}

TEST_F(ServiceTest, AFullDiskStopsNoCheckpointForGood) {
    std::string told;
    house.emplace(service::Settings{.database = File(), .report = [&](const std::string& fault) { told = fault; }},
                  now);
    EXPECT_NE(TokenOf("a1"), "");
    // A write past the limit raises SIGXFSZ, which would end the process; ignored, the write fails
    // instead, much as on a full disk. Only the soft limit is lowered, so it can be raised again.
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

TEST(Service, OnlyRequestsWithAPasswordAreSlow) {
    EXPECT_TRUE(service::ChecksPassword("/token/auth/player", R"({"name":"Kai","password":"x"})"));
    EXPECT_TRUE(service::ChecksPassword("//token/auth/signIn?", R"({"p\u0061ssword":"x"})")) << "it is read the same";
    EXPECT_FALSE(service::ChecksPassword("/token/auth/signIn", R"({"provider":"games","token":"x"})"));
    EXPECT_FALSE(service::ChecksPassword("/token/auth/signIn", R"({"password":)"));
    EXPECT_FALSE(service::ChecksPassword("/token/db/set", R"({"password":"x"})"));
}

}
