/*
 * Checks how analytics events are named, written as JSON, timed and passed on, and which of them a
 * hero's changes set off. AnalyticsTest gathers the log and the names that reach a service, while
 * Reports listens earlier, at Sender::onSend, and keeps all names but only the last values. Both
 * hook into static lists with callbacks that point into the fixture, so their destructors must
 * unhook them before the next test.
 */
#include "engine/core/log.h"
#include "engine/io/analytics.h"
#include "engine/io/preferences.h"
#include "game/analytics/base_data.h"
#include "game/analytics/currency_events.h"
#include "game/analytics/item_events.h"
#include "game/analytics/marketing_events.h"
#include "game/analytics/metric.h"
#include "game/app/feature.h"
#include "game/config/dungeon_config.h"
#include "game/player_data/resource_commands.h"
#include "tests/unit/new_hero.h"
#include <gtest/gtest.h>

using namespace services;

namespace {

struct AnalyticsTest : testing::Test {
    AnalyticsTest() {
        LogStream::Lines().Add(reader);
        Analytics::services.Add([this](const std::string& name, const std::string&) { delivered.push_back(name); });
    }
    ~AnalyticsTest() override {
        // The reader is a member so that the very callback that was added can be taken out again,
        // leaving other readers of the log in place. The services are emptied as a whole.
        LogStream::Lines().Remove(reader);
        Analytics::services.Clear();
    }
    bool Logged(std::string_view words) const { return log.find(words) != std::string::npos; }

    std::string log;
    std::vector<std::string> delivered;
    Callback<LogLine> reader = [this](const LogLine& line) { log += line.message + "\n"; };
    Ref<Metric> metric = Make<Metric>();
};

// Notes its duration instead of sending it, so a test can see how often and with what value it was
// sent.
struct Stopwatch : DurationMetric {
    Stopwatch() : DurationMetric(MetricName::ShopAndIapPlayCardShop) {}
    void OnSend() override { sent.push_back(Duration()); }
    std::vector<float> sent;
};

}

TEST(MetricNames, HaveTheirFamilyBeforeADot) {
    std::set<std::string> names;
    // A set, so two members with the same name would lower the count below 124. A new metric
    // changes that number too.
    for (auto name : EnumMembers<MetricName>()) names.insert(MetricNameMethods::Value(name));
    EXPECT_EQ(names.size(), 124u);
    for (auto* name : {"Coreloop.SoulIn", "Coreloop.ArenaHighestRank", "Feature.OnlineGift", "CrossPromotion.Open",
                       "Tutorial.HubLevel.EnhanceItem", "ShopAndIap.ShopAndIapWatchVod"})
        EXPECT_TRUE(names.contains(name)) << name;
}

TEST(CustomEventData, KeepsEachKeyOnceInItsFirstPlace) {
    EXPECT_EQ(CustomEventData().Json(), "{}");
    CustomEventData data(config::CharacterName::Dodid);
    // The second level replaces "a" but stays in the first one's place, and the removed playing
    // time leaves no trace. An index of -1 adds nothing to the key, while 0 and 2 are appended to
    // it.
    data.AddLevel("a").AddPlayingTime(9).AddCost(0.1f).AddWin(true).AddLevel("b\"").RemovePlayingTime();
    data.AddVisualName("x", -1).AddVisualName("y", 0).AddSkillId(7, 2).Add("own", "text");
    EXPECT_EQ(data.Json(), R"({"heroName":"Dodid","level":"b\"","cost":0.1,"isWin":true,)"
                           R"("visualName":"x","visualName0":"y","skillId2":7,"own":"text"})");
    // A value without a name of its own is written as its number.
    EXPECT_EQ(CustomEventData(config::CharacterName(5)).ShowHeroName(), "5");
}

TEST(CustomEventData, NodesAreWrittenByMapAndOrder) {
    auto dungeons = json::To<Ref<config::DungeonConfig>>(R"({"dungeons": {
        "1": {"mapId": 3, "nodeOrder": 5}, "2": {"mapId": 3, "nodeOrder": 5, "difficulty": "HARD"}}})");
    // The inner parentheses are needed because the macro would split its arguments at the comma
    // within the braces.
    EXPECT_EQ((NodeId{1, dungeons}.Value()), "3_5");
    EXPECT_EQ((NodeId{2, dungeons}.Value()), "3_5_HARD");
    EXPECT_EQ((NodeValue{2, dungeons}.Value()), "1_3_5");
    EXPECT_THROW((NodeId{3, dungeons}.Value()), Error);
}

TEST_F(AnalyticsTest, OnlyDirectEventsReachAServiceAndNoneStopsPlay) {
    // Send reaches neither the service nor the log here, while Deliver reaches both, so a single
    // name is found below.
    Metric::Send(MetricName::CoreloopSoulIn, [] { return CustomEventData().AddQuantity(5); });
    EXPECT_EQ(log, "");
    Metric::Deliver(MetricName::CoreloopInvestSkillPoint, [] { return CustomEventData().AddSkillPoint(1); });
    EXPECT_EQ(delivered, std::vector<std::string>{"Coreloop.InvestSkillPoint"});
    EXPECT_EQ(log, "Coreloop.InvestSkillPoint Ok {\"skillPoint\":1}\n");

    // There is no hero to read, so building the values fails. The error must end up in the log and
    // not in the caller.
    Metric::Send(MetricName::CoreloopSoulIn, [] { return BaseData(nullptr).Common(); });
    EXPECT_TRUE(Logged("MainCharacterData"));
    // The dot becomes an underscore and the ending InDungeonMode is dropped.
    Make<FirebaseTarget>()->Receive("PlayerProgression.UseHpPotionInDungeonMode", {});
    EXPECT_TRUE(Logged("PlayerProgression_UseHpPotion {}"));
}

TEST_F(AnalyticsTest, ATimedEventIsSentOnceForEachStart) {
    constexpr auto name = MetricName::ShopAndIapPlayCardShop;
    auto watch = Make<Stopwatch>();
    EXPECT_FALSE(metric->IsTracking(name));
    // Two starts under one name. Finishing at 9 would suit the first, begun at 1, so the complaint
    // shows that the second, begun at 10, has taken its place. The refused finish leaves it
    // running: 12.5 gives 2.5, and at 20 nothing is left to send.
    metric->StartTrack(Make<Stopwatch>(), 1);
    metric->StartTrack(watch, 10);
    metric->Finish(name, 9);
    EXPECT_TRUE(Logged("End time is less than start time") && Logged("PlayCardShop hasnot been finished"));
    metric->Finish(name, 12.5f);
    metric->Finish(name, 20);
    EXPECT_EQ(watch->sent, std::vector{2.5f});
    EXPECT_TRUE(Logged("PlayCardShop: Send, duration 2.5"));
}

// ---- What is told of a hero

namespace {

struct Reports : NewHero {
    Reports() {
        Sender::onSend.Add([this](const std::string& name, const CustomEventData& values) {
            names.push_back(name);
            last = values.Json();
        });
    }
    ~Reports() override { Sender::onSend.Clear(); }
    // Sees the latest event alone, so it has to be asked before the next change is reported.
    bool LastHolds(std::string_view words) const { return last.find(words) != std::string::npos; }

    std::vector<std::string> names;
    std::string last;
};

}

TEST_F(Reports, TellEveryChangeOfSoulAndCrystal) {
    // Set directly and before the reports are hooked up, so the 100 itself is not told. Spending
    // 60 then reports 40 left.
    hero->soul = 100;
    ReportCurrenciesOf(*hero);
    hero->ConsumeSoul(60, "Shop.BuyFromShop");
    EXPECT_TRUE(LastHolds(R"("currentGold":40)") && LastHolds(R"("source":"Shop.BuyFromShop","quantity":60)")) << last;
    // Adding nothing is no change, so this call leaves no name in the list.
    hero->AddSoul(0, "");
    hero->AddCrystal(5, "");
    EXPECT_EQ(names, (std::vector<std::string>{"Coreloop.SoulOut", "Coreloop.CrystalIn"}));
}

TEST_F(Reports, NameAPetWithoutBlanks) {
    SendCoreLoopSellPet(CoreloopData(hero), "Fire Fox", "RARE");
    EXPECT_TRUE(LastHolds(R"("petName":"FireFox","petRariry":"RARE")")) << last;
}

TEST_F(Reports, ReachMilestonesThatThePreferenceNames) {
    constexpr int never = std::numeric_limits<int>::max();
    const struct {
        const char* text;
        int duels, days, level;
    } cases[] = {{"434,126,25", 434, 126, 25},
                 {"", never, never, never},
                 {"10, x", 10, 0, never},
                 {"  ", 0, never, never},
                 {"1,2,3,4", 1, 2, 3}};
    for (auto& [text, duels, days, level] : cases) {
        Preferences::SetString("mmp", text);
        MarketingMetricManager milestones;
        EXPECT_EQ(milestones.GetIntParameter(MarketingMetricType::PvP_Battle), duels) << text;
        EXPECT_EQ(milestones.GetIntParameter(MarketingMetricType::Daily_Login_Claimed), days) << text;
        EXPECT_EQ(milestones.GetIntParameter(MarketingMetricType::LevelUp), level) << text;
    }
    SendMarketingDailyLoginClaimed(BaseData(hero), 126);
    EXPECT_TRUE(LastHolds(R"("dailyCount":"126")")) << last;

    // The preference has to be there before the manager that serves the feature is made.
    Preferences::SetString("mmp", "434,126,25");
    app::Service::Set<MarketingMetricManager>(Make<MarketingMetricManager>());
    auto game = Make<Context>();
    app::Feature::Bind("marketing events", *game);
    SetLevel(25);
    // Of the three levels only 25 equals the milestone, so one event follows. The other name in
    // the list comes from the login sent directly above.
    for (int level : {24, 25, 26}) game->injectionBinder->Get<player_data::LevelReachedSignal>()->Dispatch(level);
    game->injectionBinder->End();
    EXPECT_EQ(names, (std::vector<std::string>{"Marketing.DailyLoginClaimed_126", "Marketing.LevelUp_Level_25"}));
}
