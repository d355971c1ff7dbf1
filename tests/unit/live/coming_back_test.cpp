/*
 * Checks what brings a player back: the login calendar, the seven-day campaign and the star
 * chests, mostly through their signals as the game sends them. The fixture fixes the clock at
 * noon, binds the three features and replaces payment by a counter, so tests move the clock,
 * dispatch a claim and compare counters or progress. Calendars are exchanged in
 * ValidateDailyLoginData, which therefore has to run after a clock change before a new one can be
 * expected. The campaign needs StartCampaign before reports count, and tests that replace the
 * hero's road do so first. The two table tests do without the fixture and parse small JSON texts.
 */
#include "game/config/quests/campaign_config.h"
#include "game/config/quests/daily_login_config.h"
#include "game/doors/deeds.h"
#include "game/doors/payment.h"
#include "game/dungeon/results/road_progress.h"
#include "game/live/campaign/campaign_logic.h"
#include "game/live/campaign/campaign_utils.h"
#include "game/live/login/daily_login.h"
#include "game/live/quests/quest_notices.h"
#include "game/lobby/world_map/star_chests.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/arena_data.h"
#include "tests/unit/bag/smithy.h"
#include <gtest/gtest.h>

using namespace live;
using app::Service;
using app::SignalManager;
using config::CampaignConfig;
using player_data::UserDataUtils;

namespace {

// Whole division cuts the number to a multiple of 86400, the start of a day, and 43200 moves it to
// noon, so half a day either way lands exactly on midnight.
constexpr std::int64_t noon = 1'800'014'400 / 86400 * 86400 + 43200, day = 86400;

// The hero was made at noon and has opened the campaign. Rewards and payments are only counted.
struct ComingBack : Smithy {
    ComingBack() {
        // Comes first, because the campaign data and the calendar made below are expected to begin
        // at this time.
        SetClock(noon);
        hero->sevenDayCampaignData = Make<CampaignData>();
        auto bindings = Context::Root();
        for (auto* feature : {"daily login", "seven-day campaign", "star chests"})
            app::Feature::Bind(feature, *bindings);
        // Takes the purchase command off its signal, so that the listener added below stands in
        // for it: it counts the payment and delivers at once, whatever the hero owns.
        bindings->commandBinder->Unbind<shop::CheckAndConsumeResourcesToPurchaseSignal>();
        // Counts the signals sent, not the items in them.
        SignalManager::Get<player_data::AddRewardFromItemInfoSignal>()->Add([this](auto&) { ++rewards; });
        SignalManager::Get<shop::CheckAndConsumeResourcesToPurchaseSignal>()->Add(
            [this](auto, auto, const Callback<>& deliver, auto) { ++payments, Callback<>(deliver)(); });
        ClearUntil(5);
        DailyLoginUtils::ValidateDailyLoginData(*hero);
    }

    void ClearUntil(int node) {
        // Ids start at 0, so ClearUntil(5) clears 0 to 4 with three stars each, the 15 stars that
        // later tests count on. A later call with a higher number goes over the earlier ones
        // again.
        for (int id = 0; id < node; ++id)
            lobby::RoadProgress::ClearDungeonAndUnLockNextDungeon(id, 3, *hero->worldMapData, *dungeons);
    }
    DailyLoginData& Calendar() { return *hero->GetDailyLoginData(); }
    bool ClaimGift(int gift) {
        // The result tells whether the gift could be claimed beforehand; a refused gift sends no
        // signal, so the counter stays untouched.
        if (!DailyLoginUtils::IsClaimable(Calendar(), gift)) return false;
        Dispatch<ClaimDailyLoginRewardSignal>(gift);
        return true;
    }
    void StartCampaign() {
        // The service is emptied before the new logic takes its place. The logic works on the
        // hero's own campaign data, so reports end up where the tests read them.
        Service::Unset<CampaignLogic>();
        logic = Make<CampaignLogic>(CampaignUtils::GetConfig(), hero->sevenDayCampaignData);
        Service::Set<CampaignLogic>(logic);
    }
    int Progress(const char* quest) {
        for (auto& row : CampaignUtils::GetConfig()->GetAllQuests())
            if (row->name == quest) return CampaignUtils::GetQuestProgress(*row);
        // A quest name that is not in the table gives -1 and cannot pass for a quest without
        // progress.
        return -1;
    }

    Ref<config::DungeonConfig> dungeons = config::Dungeons();
    Ref<CampaignLogic> logic;
    int rewards = 0, payments = 0;
};

}

// ---- The login calendar

TEST_F(ComingBack, GiftsComeOneADateAndMissedDaysWait) {
    EXPECT_TRUE(DailyLoginUtils::TodayCanClaimReward(Calendar()));
    EXPECT_FALSE(ClaimGift(2));
    EXPECT_TRUE(ClaimGift(1));
    EXPECT_EQ(rewards, 1);
    EXPECT_FALSE(DailyLoginUtils::TodayCanClaimReward(Calendar()));
    EXPECT_TRUE(DailyLoginUtils::IsTodayReward(Calendar(), 1));
    EXPECT_FALSE(ClaimGift(2));

    // Five days on, the gift due is still the second: missed days neither skip a gift nor add one.
    SetClock(noon + 5 * day);
    EXPECT_FALSE(ClaimGift(1) || ClaimGift(3));
    EXPECT_TRUE(DailyLoginUtils::IsTodayReward(Calendar(), 2));
    EXPECT_TRUE(ClaimGift(2));
    // With the clock set back, the gift taken on the later date blocks this one, so turning time
    // back earns nothing.
    SetClock(noon);
    EXPECT_FALSE(ClaimGift(3) || DailyLoginUtils::TodayCanClaimReward(Calendar()));
    SetClock(noon + day);  // it was four days ahead when he took the last one, and is right again
    EXPECT_TRUE(DailyLoginUtils::TodayCanClaimReward(Calendar()));
    EXPECT_TRUE(ClaimGift(3));
    SetClock(noon - day);
    EXPECT_FALSE(ClaimGift(4)) << "before the calendar began";
}

TEST_F(ComingBack, CalendarsOfOlderSavesLetMissedDaysPileUp) {
    auto old = Make<DailyLoginData>();
    old->eventId = 7;
    // Four days before noon makes today the fifth day, so with two gifts counted, 3 to 5 are open
    // and 6 is not.
    old->timeGenerate = int(noon - 4 * day);
    old->receivedGiftCount = 2;
    // Turns the bare count of 2 into the list of gifts 1 and 2 that is read back below.
    old->ListCountedGifts();
    hero->AddNewDailyLoginData(old);
    DailyLoginUtils::ValidateDailyLoginData(*hero);
    EXPECT_EQ(Calendar().GetListDayClaimedReward(), (std::vector{1, 2}));
    // On such a calendar the open gifts may be taken in any order and on the same date.
    EXPECT_TRUE(ClaimGift(5) && ClaimGift(3));
    EXPECT_FALSE(ClaimGift(6));
    SetClock(noon + 40 * day);
    // The day is held at the last gift, 28, however long ago the calendar began.
    EXPECT_TRUE(DailyLoginUtils::IsTodayReward(Calendar(), 28));
}

TEST_F(ComingBack, AFullOrOldCalendarGivesWayToTheNextAndKeepsItsSums) {
    auto first = hero->GetDailyLoginData();
    first->rewards = {{1, "Crystal", 50, 1}, {2, "Crystal", 50, 1}, {3, "RandomRune", 3, 2}};
    // Claims on the data itself, past the date check and the reward signal, so 27 gifts fit into
    // one date and the reward counter stays at 0.
    for (int gift = 1; gift <= 27; ++gift) first->ClaimReward(gift);
    DailyLoginUtils::ValidateDailyLoginData(*hero);
    EXPECT_EQ(Calendar().eventId, 1);
    first->ClaimReward(28);
    SetClock(noon + 30 * day);
    EXPECT_FALSE(DailyLoginUtils::TodayCanClaimReward(*first));
    SetClock(noon);
    DailyLoginUtils::ValidateDailyLoginData(*hero);
    EXPECT_EQ(Calendar().eventId, 1) << "today has had its gift";
    SetClock(noon + day);
    DailyLoginUtils::ValidateDailyLoginData(*hero);
    EXPECT_EQ(Calendar().eventId, 2);
    EXPECT_EQ(Calendar().rewards.size(), 28u);
    // The signal carries the calendar the bonus was offered for, so the reward still arrives
    // although that calendar has been replaced.
    Dispatch<ClaimDailyLoginBonusRewardSignal>(first, 3);  // he was asked before midnight
    EXPECT_EQ(rewards, 1);
    EXPECT_TRUE(ClaimGift(1));
    DailyLoginUtils::ValidateDailyLoginData(*hero);
    // The two crystal gifts add up their third value, 50 + 50 = 100, while the rune gift counts by
    // its fourth, 2, and not by the 3 before it.
    EXPECT_EQ(first->GetCompactedReward(player_data::ItemType::Crystal), 100);
    EXPECT_EQ(first->GetCompactedReward(player_data::ItemType::RandomRune), 2);
    EXPECT_EQ(first->GetTotalDayClaimed(), 28);

    // The second calendar began on day 1. On day 61 it is 60 days old and still stands; one day
    // later it gives way although it is not full.
    SetClock(noon + 61 * day);
    DailyLoginUtils::ValidateDailyLoginData(*hero);
    EXPECT_EQ(Calendar().eventId, 2);
    SetClock(noon + 62 * day);
    DailyLoginUtils::ValidateDailyLoginData(*hero);
    EXPECT_EQ(Calendar().eventId, 3);
    // The third calendar had no gift taken, and with the clock back in the second one's time the
    // second is current again and goes on with its gift 2.
    SetClock(noon + 35 * day);  // the clock had run ahead
    DailyLoginUtils::ValidateDailyLoginData(*hero);
    EXPECT_EQ(Calendar().eventId, 2);
    EXPECT_TRUE(ClaimGift(2));

    SetClock(noon + 65 * day);  // again, for an evening with a gift
    DailyLoginUtils::ValidateDailyLoginData(*hero);
    EXPECT_TRUE(ClaimGift(1));
    DailyLoginUtils::ValidateDailyLoginData(*hero);
    // This time the calendar from the future has had a gift, and the hero still returns to the
    // second one, where gift 3 is next.
    SetClock(noon + 36 * day);
    DailyLoginUtils::ValidateDailyLoginData(*hero);
    EXPECT_TRUE(ClaimGift(3));
    // The gift on this date came from another calendar, yet the current one refuses, so taken
    // dates have to count across calendars.
    SetClock(noon + 65 * day);
    EXPECT_FALSE(DailyLoginUtils::IsValidTimeToClaim(Calendar())) << "this date has brought one";
}

TEST_F(ComingBack, TheBonusIsPaidForOnlyWhileThereIsOne) {
    auto calendar = hero->GetDailyLoginData();
    // The sheet has 28 gifts, so 29 is taken as the last one and paid for. The second request, for
    // 28 itself, then finds it claimed and moves neither counter.
    Dispatch<ClaimDailyLoginBonusRewardSignal>(calendar, 29);
    EXPECT_TRUE(Calendar().IsClaimedBonusReward(28));
    Dispatch<ClaimDailyLoginBonusRewardSignal>(calendar, 28);
    EXPECT_EQ(payments, 1);
    EXPECT_EQ(rewards, 1);
}

TEST(DailyLoginTable, GivesTheSheetOfTheHighestBracket) {
    auto table = json::To<Ref<config::DailyLoginConfig>>(R"({"lv1": {"a": {"day": 2}, "b": {"day": 1}}})");
    // The days are given out of order and a key that is no bracket is mixed in; the gifts must
    // come out sorted and the key ignored.
    table->OnMapValue(R"({"lv1": {"a": {"day": 2}, "b": {"day": 1}}, "lv10": {"a": {"day": 5}}, "note": {}})");
    // Level 0 lies below the lowest bracket and gets that bracket's sheet; 9 is still short of
    // lv10, and 99 takes the highest.
    EXPECT_EQ(table->GetDailyLoginGifts(0).at(0).day, 1);
    EXPECT_EQ(table->GetDailyLoginGifts(9).size(), 2u);
    EXPECT_EQ(table->GetDailyLoginGifts(99).at(0).day, 5);
}

// ---- The seven-day campaign

TEST_F(ComingBack, CampaignDaysBeginAtMidnight) {
    EXPECT_EQ(CampaignUtils::GetCurrentDay(), 1);
    // Half a day after noon is midnight, and one second more is surely in the second day.
    SetClock(noon + day / 2 + 1);
    EXPECT_EQ(CampaignUtils::GetCurrentDay(), 2);
    const int duration = CampaignUtils::GetConfig()->GetConstants().durationByDay;
    // The end is counted from the midnight before the start, not from noon. The last second,
    // exactly the full duration later, still belongs to the campaign.
    SetClock(noon - day / 2 + duration * day);
    EXPECT_FALSE(CampaignUtils::IsEventEnd());
    SetClock(noon - day / 2 + duration * day + 1);
    EXPECT_TRUE(CampaignUtils::IsEventEnd());
}

TEST_F(ComingBack, CampaignDaysOfAHeroWhoWasOnlyMetBeginWithHisRoad) {
    hero->worldMapData = Make<lobby::WorldMapData>();
    hero->worldMapData->ValidateWithConfig(dungeons->DungeonIds());
    SetClock(noon + 30 * day);
    // Nothing is cleared on the road, so the start moves to now. After the first dungeon the same
    // call leaves the start alone, and a day later it is day two.
    CampaignUtils::BeginUnlessOnTheRoad(*hero);
    EXPECT_EQ(CampaignUtils::GetCurrentDay(), 1);
    ClearUntil(1);
    SetClock(noon + 31 * day);
    CampaignUtils::BeginUnlessOnTheRoad(*hero);
    EXPECT_EQ(CampaignUtils::GetCurrentDay(), 2);
}

TEST_F(ComingBack, ShippedQuestsBeginBelowTheirGoals) {
    for (auto& quest : CampaignUtils::GetConfig()->GetAllQuests()) {
        // An assert, because the next line reads the first element and must not run on an empty
        // list.
        ASSERT_EQ(quest->PropertyItems.size(), 1u) << quest->name;
        // A quest whose start value reached its goal would count as fulfilled before the player
        // did anything.
        EXPECT_LT(quest->PropertyItems[0].initValue, quest->PropertyItems[0].activationValue) << quest->name;
        EXPECT_FALSE(quest->RewardItems.empty()) << quest->name;
    }
}

TEST_F(ComingBack, AReportCountsForTheQuestsWithItsCookiesWhileTheCampaignRuns) {
    StartCampaign();
    // The strings have to match the quest's cookies, so a report for 7 leaves the quest for 10 at
    // 0.
    ReportToCampaign(CampaignMetrics::PASS_A_DUNGEON, 1, {"1", "7", "NORMAL"});
    EXPECT_EQ(Progress("PASS_1_7"), 1);
    EXPECT_EQ(Progress("PASS_1_10"), 0);
    SetClock(noon + 30 * day);
    ReportToCampaign(CampaignMetrics::PASS_A_DUNGEON, 1, {"1", "10", "NORMAL"});
    EXPECT_EQ(Progress("PASS_1_10"), 0);
}

TEST_F(ComingBack, WhatTheSevenDaysOweIsClaimedAfterThemAndCountsForTheCompanion) {
    StartCampaign();
    ReportToCampaign(CampaignMetrics::PASS_A_DUNGEON, 1, {"1", "7", "NORMAL"});
    SetClock(noon + 30 * day);
    // The seven days are over, but a fulfilled quest is still unclaimed and keeps the campaign
    // open. Claiming it closes the campaign and still counts towards the master quests.
    EXPECT_TRUE(CampaignUtils::IsOpen());
    for (auto& quest : CampaignUtils::GetConfig()->GetQuestsByDay(1))
        if (quest->name == "PASS_1_7") Dispatch<ClaimCampaignQuestSignal>(quest);
    EXPECT_EQ(CampaignUtils::GetMasterProgress(), 1);
    EXPECT_FALSE(CampaignUtils::IsOpen());
}

TEST_F(ComingBack, TheSevenDaysCloseEarlyOnceAllIsClaimed) {
    StartCampaign();
    EXPECT_TRUE(CampaignUtils::IsOpen());
    for (auto& quest : CampaignUtils::GetConfig()->GetAllQuests())
        CampaignUtils::GetCampaignData()->ClaimQuest(quest->id);
    EXPECT_FALSE(CampaignUtils::IsOpen());
}

TEST_F(ComingBack, CatchingUpComparesDungeonsAsPlacesOnOneRoad) {
    StartCampaign();
    ClearUntil(9);  // he stands before 1-10
    AdventureProgressListener{hero, logic}.OnUpdateMapProgress();
    EXPECT_EQ(Progress("PASS_1_7"), 1);
    // Compared by the second number alone, 2-3 would count as passed, since 3 comes before 10.
    EXPECT_EQ(Progress("PASS_2_3"), 0);
    // Catching up again must not add to what was already counted.
    AdventureProgressListener{hero, logic}.OnUpdateMapProgress();
    EXPECT_EQ(Progress("PASS_1_7"), 1);
}

TEST_F(ComingBack, TheWinThatOpensTheCampaignBringsItUpToTheHero) {
    hero->worldMapData = Make<lobby::WorldMapData>();
    hero->worldMapData->ValidateWithConfig(dungeons->DungeonIds());
    hero->SetExp(UserDataUtils::GetExpNeedToUpToLevel(1, 1, 4));
    ClearUntil(4);
    StartCampaign();
    // Four cleared dungeons are not enough to start the campaign; this makes sure that the fifth
    // win below is what opens it.
    ASSERT_FALSE(CampaignUtils::IsRunning());
    ClearUntil(5);
    Dispatch<OnAdventureWonSignal>(4);
    // Catching up takes over what the hero already has: level 4, and three stars from each of five
    // dungeons.
    EXPECT_EQ(Progress("LEVEL_7"), 4);
    EXPECT_EQ(Progress("STARS_20"), 15);
}

TEST_F(ComingBack, AWinThatBringsANewLevelCountsItsDungeonOnce) {
    StartCampaign();
    ClearUntil(7);
    // Both signals can credit the same dungeon, id 6, which is 1-7; the quest must move by one in
    // total.
    Dispatch<player_data::LevelReachedSignal>(7);
    Dispatch<OnAdventureWonSignal>(6);
    EXPECT_EQ(Progress("PASS_1_7"), 1);
}

TEST_F(ComingBack, AQuestFulfilledAheadOfItsDayIsNotAnnouncedOnceItIsClaimed) {
    StartCampaign();
    auto notices = Make<CampaignQuestUnlockNotifyManager>(hero->sevenDayCampaignData);
    logic->onUpdateMetric.Add(notices, &CampaignQuestUnlockNotifyManager::OnUpdateMetricProgress);
    int announced = 0;
    SignalManager::Get<ShowAchievementUnlockNotifyPopupSignal>()->Add([&](auto&, auto next) {
        ++announced;
        // Hands on at once, so that one notice cannot hold up the next and spoil the count.
        next();
    });
    // Sent on the first day, before the quest claimed below is due.
    for (auto* node : {"3", "7"}) ReportToCampaign(CampaignMetrics::PASS_A_DUNGEON, 1, {"2", node, "NORMAL"});
    SetClock(noon + 2 * day);
    for (auto& quest : CampaignUtils::GetConfig()->GetQuestsByDay(2))
        if (quest->name == "PASS_2_3") Dispatch<ClaimCampaignQuestSignal>(quest);
    // Lets time pass before the check, so a notice that comes with a delay would be counted too.
    Run(0.3);
    EXPECT_EQ(announced, 0);
    ReportToCampaign(CampaignMetrics::PASS_A_DUNGEON, 1, {"2", "8", "NORMAL"});
    Run(0.3);
    EXPECT_EQ(announced, 1);  // of the third day's
}

TEST_F(ComingBack, OneFinalRewardClosesAllAndCountsAsOneClaim) {
    StartCampaign();
    auto masters = CampaignUtils::GetConfig()->GetMasterQuests();
    // Claiming one master quest marks all of them claimed but adds one claim to the progress.
    // Asking for another afterwards brings no second reward.
    Dispatch<ClaimCampaignQuestSignal>(masters[1]);
    for (auto& quest : masters) EXPECT_TRUE(CampaignUtils::IsQuestClaimed(*quest));
    EXPECT_EQ(CampaignUtils::GetMasterProgress(), 1);
    Dispatch<ClaimCampaignQuestSignal>(masters[0]);
    EXPECT_EQ(rewards, 1);
}

TEST(CampaignTable, ReadsItsConditionsAndRefusesTheSameIdTwice) {
    auto read = [](const std::string& quests) {
        auto table = json::To<Ref<CampaignConfig>>(quests);
        // The step after parsing is run by hand, so read returns a finished table or throws.
        table->OnMapValue("");
        return table;
    };
    const std::string quest =
        R"("id": 4, "properties": ["group=5 cookies=a;;b gt=10 init=0 tags="], "rewardType": ["Soul", "Crystal", "Soul"],
           "rewardValue": [1, 2], "rewardQuantity": [1, 1, 1])";
    const std::string metrics =
        R"("metrics": {"m": {"id": 1, "propertyGroup": 5}, "n": {"id": 2, "propertyGroup": 6}})";
    auto table = read("{" + metrics + R"(, "quests": {"a": {"day": 3, )" + quest + "}}}");
    // Three types and quantities but two values make two rewards.
    EXPECT_EQ(table->GetQuestsByDay(3).at(0)->RewardItems.size(), 2u);
    // The empty piece between the two semicolons is dropped.
    EXPECT_EQ(table->GetPropertyItem(4).cookies, (std::vector<std::string>{"a", "b"}));
    // A quest is found through its group: 5 belongs to metric 1, while no quest has the group 6 of
    // metric 2.
    EXPECT_EQ(table->GetQuestWithMetric(1).size(), 1u);
    EXPECT_TRUE(table->GetQuestWithMetric(2).empty());
    EXPECT_EQ(table->GetLatestDay(), 3);
    // Ids are shared between quests and master quests, so id 4 in both is refused.
    EXPECT_THROW(read(R"({"quests": {"a": {)" + quest + R"(}}, "masterQuests": {"b": {)" + quest + "}}}"), Error);
}

// ---- Star chests

TEST_F(ComingBack, AStarChestOpensOnceWithTheStarsOfItsMap) {
    auto& chests = config::GetConfig<config::ScenarioStarChestConfig>()->GetChestRewardInfos(
        1, config::ScenarioDifficulty::NORMAL);
    // The second round asks again for the chest that is already open, and the counter has to stay
    // at 1.
    for (int tries = 0; tries < 2; ++tries)
        for (auto& chest : chests) Dispatch<lobby::OpenStarChestSignal>(chest);
    EXPECT_EQ(rewards, 1);  // he has 15 stars
    // The first chest is the one that 15 stars reach; those refused must not be recorded as
    // opened.
    EXPECT_EQ(hero->worldMapData->starChestOpened, std::vector{chests[0]->id});
}
