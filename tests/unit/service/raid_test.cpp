/*
 * Plays raids through the service's calls and checks which companion a search brings and how
 * victories become ranks and rewards. A hero joins the season, a search finds a companion and
 * opens a battle, and a result closes it, in this order: without joining a search gets 105,
 * without an open battle a result gets 101. The tests move the shared clock now by hand, as play
 * time, the bot's victories and the ranks follow from it.
 */
#include "service/seasons.h"
#include "tests/unit/service/service_test.h"

using service::Seasons;

namespace {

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
    // Asks for a companion to a hero of this power and gives the companion's own power, by which
    // the tests tell them apart. Each search also leaves a battle open that a later result can
    // close.
    auto search = [](const Device& device, int power, int difficulty = 1) {
        const std::string party = "gi=1&sm=False&cv=1.2&uid=" + device.hero + "&p=" + std::to_string(power);
        return device.Result("raid-findParty", party + "&di=" + std::to_string(difficulty)).at("p").as_int64();
    };
    using Powers = std::set<std::int64_t>;
    Powers powers{search(kai, 400), search(kai, 400)};
    EXPECT_EQ(powers, (Powers{350, 420})) << "first those who are as strong";
    // For 400, 420 is still near enough and 500 too strong. 250 comes only after the two nearest,
    // and the giant with 5000 doesn't come, though he is a friend.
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
        // With Lan there are four to choose from, 250, 350, 401 and 420, so four searches in a row
        // meet him once.
        std::multiset<std::int64_t> found;
        for (int i = 0; i < 4; ++i) found.insert(search(kai, 400));
        EXPECT_EQ(found.count(401), 1u) << "and soon again for who taps past him";
    }
    for (int difficulty : {2, 1})
        EXPECT_EQ(search(kai, 400, difficulty), 401) << "at once where the difficulty changes";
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

    // Half of the season brings the bot 20 of its 40 victories, so the hero who was first after
    // three minutes is now second with one.
    now = start + Seasons::length / 2;
    kai.token = TokenOf("a1");
    const value own = kai.Result("raid-getBossKillRank", "s=Current&uid=" + kai.hero).at("normal");
    EXPECT_EQ(own.at("int_rank"), 2);
    EXPECT_EQ(own.at("int_kills"), 1);
    EXPECT_EQ(kai.Db("read", "raid/seasons/1/1/globalProgress/bk").body, "21") << "half of the bot's 40, and his own";
    std::string reward = "raid/seasons/1/1/usersClaimGlobalRewardStatus/" + kai.hero;
    EXPECT_EQ(kai.Db("set", reward, R"("1,3")").status, 200);
    EXPECT_EQ(kai.Db("set", reward, R"("3,1")").status, 403) << "the list must grow";
    // The repeated list adds nothing, so it passes by its mark x, which is that of the claim
    // before.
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
            // Each victory takes this long by the clock, so b2 and c3 tie at 2 in 60'000
            // altogether, while d4 needs 50'000 and goes before them.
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
        // Ranks start at 1. There are only five places, and at throws for a sixth, so e5 must be
        // missing from the board. A hero's name begins with its device, and Bo is the bot.
        ranking.at(row.at("r").as_int64() - 1) = std::string(hero).substr(0, 2);
    }
    EXPECT_EQ(ranking, (std::vector<std::string>{"d4", "b2", "c3", "Bo", "a1"})) << "e5 was faster than anybody can be";
}

}
