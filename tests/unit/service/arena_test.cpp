/*
 * Plays arena duels through the service's requests, with each Device standing for one player, and
 * checks stars, ranks and who is offered as an opponent. A test lets its devices join, then
 * searches and reports; the service remembers earlier searches and results, so the order of calls
 * decides whom the next search may return. Search alone leaves a duel open, while Report settles
 * it with 1 for a victory or -1 for a defeat. RestartWith comes before the first Device and sets
 * the powers of the bots, whose names end in their index in that list.
 */
#include "tests/unit/service/service_test.h"
#include <deque>

namespace {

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
    // A report sent twice brings the first answer again and no second star, so a game may repeat
    // it when an answer was lost.
    EXPECT_EQ(kai.Report(duel, 1), won) << "a repeat";
    duel.at("di") = "other";
    EXPECT_EQ(kai.Report(duel, 1).at("statusCode"), 101);
    EXPECT_EQ(kai.Search().at("o").at("userId"), "Bot_Lan_2") << "rather a distant one than none";
}

TEST_F(ServiceTest, PeopleMeetPeopleAndStreaksPay) {
    Device kai{*this, "a1"}, lan{*this, "b2"}, tam{*this, "c3"};
    for (const Device* device : {&kai, &lan, &tam}) device->JoinArena();
    EXPECT_NE(kai.Search().at("o").at("userId"), kai.Search().at("o").at("userId")) << "never the last one again";
    // From one star, two victories give one star each and the third in a row gives two: 1, 2, 3,
    // 5. A defeat then takes one.
    EXPECT_EQ(kai.Fight(1), 2);
    EXPECT_EQ(kai.Fight(1), 3);
    EXPECT_EQ(kai.Fight(1), 5);
    EXPECT_EQ(kai.Fight(-1), 4);
    // Three of these defeats bring 4 stars down to 1; the others, and the one below, must leave
    // them there.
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
    // Lan beats him in the first duel and is met again at once, though she was the last one. That
    // was his revenge, so the second defeat earns no third meeting. The fourth duel is a new
    // defeat by her, the fifth is the revenge for it, and after his victory the sixth is against
    // someone else.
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
    // Each device shows the other's hero while it is in the other's account. Swapping back at once
    // restores both, so that the later searches ask for the right heroes.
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
    // None of these searches is reported. The first four must include exactly one bot, and ten in
    // all must bring ten different opponents, as the set keeps each only once; the eleventh can
    // only repeat one.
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
            // A bot's name ends in its index in powers: one that ends in _6 has 700.
            const int met = powers.at(std::stoul(bot.substr(bot.rfind('_') + 1)));
            EXPECT_TRUE(met >= least && met <= most) << met << " against " << power;
        }
        // A defeat wins no stars, so he goes on to the next power as low as he began.
        kai.Fight(-1);
    }
}

TEST_F(ServiceTest, FirstDuelsOfTheStrongestAreNotAgainstTheirEquals) {
    std::vector<int> powers(25, 1000);
    // resize keeps the first 25 at 1000 and adds five of 2000, so an index below 25 is a weaker
    // bot.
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
        // Defeats and victories take turns, so no streak lifts him away from the others. In 150
        // duels the giant must be met at least once and at most 39 times, about a quarter.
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
    // With no three victories in a row each one gives a single star: 1, 2, 1, 2, 3, 2, 3. That
    // makes 3 stars and four victories.
    for (int result : {1, -1, 1, 1, -1, 1}) kai.Fight(result);
    const value ranks = kai.Result("arena-getLeaderboard", "seasons=current").at("current").at("data");
    EXPECT_EQ(ranks.at(kai.hero).at("r"), 2);
    EXPECT_EQ(ranks.at("Bot_Minh_1").at("r"), 3) << "with as many stars and victories";
}

}
