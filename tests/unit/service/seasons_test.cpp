/*
 * Moves the clock through seasons and checks what can be joined, won and claimed in each. A season
 * is Seasons::length long, with a gap at its end. The first tests use one device in and around
 * season 1; PastSeasons restarts the service in later seasons and asks for ranks that were not
 * claimed in time. Asking pays nothing: a season is paid when its claim is set, and then the next
 * older one is offered.
 */
#include "service/seasons.h"
#include "tests/unit/service/service_test.h"

using service::Seasons;

namespace {

TEST_F(ServiceTest, SeasonsFollowFromTheClock) {
    Device kai{*this, "a1"};
    EXPECT_EQ(kai.Code("arena-getPreviousSeasonId"), 106);
    EXPECT_EQ(kai.JoinArena().at("statusCode"), 1);
    now = start + Seasons::length - minute;  // in the gap
    kai.token = TokenOf("a1");
    value season = kai.Result("raid-getSeasonData");
    // In the gap the service already speaks of season 2, though it begins later, while joining is
    // refused and season 1 isn't paid yet.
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

TEST_F(ServiceTest, VictoriesTakeTime) {
    Device kai{*this, "a1"};
    kai.JoinArena();
    kai.JoinRaid();
    // The twenty raids take 20'000 of the clock together, and only 4 count, one for each 5000,
    // though each report is answered with 1. In the arena, too, s stays at 1 through twenty
    // victories.
    for (int i = 0; i < 20; ++i) {
        EXPECT_EQ(kai.Report(kai.Search(), 1, 1000).at("result").at("s"), 1);
        kai.Call("raid-findParty", "di=1&gi=1&p=100&sm=True&cv=1.2&uid=" + kai.hero);
        now += 1000;
        EXPECT_EQ(kai.Code("raid-updateBattleResult", "di=1&ibd=True&uid=" + kai.hero), 1);
    }
    EXPECT_EQ(kai.Result("raid-getLeaderboard", "di=1").at("data").at(kai.hero).at("bk"), 4);
    EXPECT_EQ(kai.Fight(1), 2);
    // A clock that was set back must not block victories until it has caught up.
    now = start - 60 * minute;
    EXPECT_EQ(kai.Fight(1), 3) << "the clock was ahead when the service first began";
}

// Two players of whom one was better, and what becomes of their ranks when nobody remembers the season.
class PastSeasons : public ServiceTest {
protected:
    // Season 1 begins at start itself, so season 5 begins four lengths after it.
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
        // Writes the outcome straight into the database: equal stars, and a rating of 1400 for Lan
        // against 1300. The pattern works because a hero's name begins with its device.
        service::Database(File()).Do(
            "UPDATE duellists SET stars = 150, rating = iif(hero GLOB 'b2*', 1400, 1300) "
            "WHERE season = ?",
            season);
    }
    Begin(5);
    const std::string ask = "seasonsAndReward=current,previous,reward&userId=" + kai.hero;
    // Gives the season on offer and the hero's rank there, where 0 means none. With
    // claimsBegun=none the newest unpaid season comes first.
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
    // Both win once in the same time, and Lan was first, hence rank 2 for the other.
    win(lan, 2);
    win(kai, 2);
    Begin(2);
    for (int difficulty : {3, 4}) win(kai, difficulty);
    // Season 3 is passed over later, as it has no rank to pay.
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
    // First the season, then the ranks at difficulties 2, 3 and 4, with -1 for none. In season 2
    // the hero was alone at 3 and 4; 5 is just the season before the current one.
    const std::vector<std::int64_t> second{2, -1, 1, 1}, first{1, 2, -1, -1}, none{5, -1, -1, -1};
    EXPECT_EQ(previous(""), none) << "a former game claims the last or none";
    EXPECT_EQ(previous("&claimsBegun=none"), second);
    EXPECT_EQ(claim(2, 3), 200);
    // A season stays on offer until each difficulty with a rank is paid: here 4 is still open.
    EXPECT_EQ(previous("&claimsBegun=none"), second);
    EXPECT_EQ(claim(2, 4), 200);
    EXPECT_EQ(previous("&claimsBegun=9,2"), second) << "his game may not have heard of it";
    EXPECT_EQ(previous("&claimsBegun=none"), first) << "behind Lan";
    EXPECT_EQ(claim(1, 2), 200);
    EXPECT_EQ(previous("&claimsBegun=none"), none);
}

}
