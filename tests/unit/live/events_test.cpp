/*
 * Checks the live events by sending signals at a chosen time and looking at what the hero was
 * granted. A test sets the clock, maps small JSON tables over the shipped ones where it needs
 * exact numbers, dispatches the signals that add progress or claim, and compares the granted
 * reward types with what the rules should pay. The clock, the mapped tables, the "dc_time"
 * preference and the id of the current war are shared beyond a single object, so the fixture sets
 * or resets them around each test.
 */
#include "game/config/event_tables.h"
#include "game/doors/deeds.h"
#include "game/doors/event_window.h"
#include "game/doors/feature_unlock.h"
#include "game/live/event_utilities.h"
#include "game/live/seasons/anniversary.h"
#include "game/live/seasons/winter.h"
#include "game/live/war/event_login.h"
#include "game/player_data/resource_commands.h"
#include "tests/unit/bag/smithy.h"

using namespace live;
using player_data::MainCharacterData;
using player_data::RewardReason;

namespace {

// Seconds in a day, the unit of each time below.
constexpr std::int64_t day = 86400;
// A whole multiple of a day, so it falls on a midnight in UTC. The tests reach the edges of a day
// from here: `monday + day - 60` is one minute before the next midnight.
constexpr std::int64_t monday = 20000 * day;

// A hero for whom all events are open, and a list of what he was granted.
struct Events : Smithy {
    // The preference is written anew here because IsOpen leaves its last window in it. The
    // features are switched on without a dungeon requirement, so no test has to clear dungeons
    // before its event reacts.
    Events() {
        SetClock(monday);
        Preferences::SetString("dc_time", "");
        MapTable<lobby::FeatureUnlockConfig>(R"({"features": {
            "1": {"featureName": "EventWar", "enable": true, "dungeonRequire": "NULL"},
            "2": {"featureName": "EventLogin", "enable": true, "dungeonRequire": "NULL"}}})");
        for (auto* feature : {"event war", "event login", "anniversary", "winter event"})
            app::Feature::Bind(feature, *Context::Root());
        // One entry is stored for each item info, whatever its quantity, so the size of `granted`
        // counts payouts and its texts name their types.
        app::SignalManager::Get<player_data::AddRewardFromItemInfoSignal>()->Add(
            [this](const Ref<player_data::AddRewardParameter>& reward) {
                for (auto& item : reward->ItemInfos) granted.push_back(ToText(item->type));
            });
    }
    ~Events() override {
        // The id is static and would outlive this hero, carrying the war of one test into the
        // next.
        MainCharacterData::currentEventWarId = nullptr;
        config::GetConfigManager()->Init();  // the shipped tables again
    }

    template <class T>
    static void MapTable(const char* text) {
        config::GetConfigManager()->MapConfig<T>(text);
    }
    // Maps one war whose id is the only thing that varies, so a second call with another id stands
    // for the next war. Its dates span 2020 to 2037 and so contain each clock used here. Reward 1
    // costs 30 tokens and reward 2 costs 10, which means that the order of the ids is not the
    // order of the prices.
    static void MapWar(const std::string& id) {
        const std::string text = R"({"time": {"war": {"id": ")" + id +
                                 R"(", "startTime": "2020-01-01 00:00", "endTime": "2037-12-31 23:59"}}, "rewards": {
            "_1": {"id": 1, "token": 30, "rewardType": "Soul", "value": 5, "quantity": 1},
            "_2": {"id": 2, "token": 10, "rewardType": "Crystal", "value": 5, "quantity": 1}}})";
        MapTable<config::EventWarConfig>(text.c_str());
    }
    // The window stays in the preference after the call and governs later checks until it is
    // written again.
    bool IsOpen(const char* window) {
        Preferences::SetString("dc_time", window);
        return EventWarUtils::IsEventAvailable();
    }

    std::vector<std::string> granted;
};
using Texts = std::vector<std::string>;

}

TEST_F(Events, ShareOneWindowWhichIncludesBothEnds) {
    // Now is 18:00 on March 4. The first two windows start or end at exactly this minute and are
    // open; the next two miss it by one minute on either side and are closed. The text with
    // slashes lies before March 4 whichever of its numbers is the month.
    SetClock(Date(2026, 3, 4, 18).ToSeconds());
    EXPECT_TRUE(IsOpen("2026-03-04T18:00 | 2026-03-05"));
    EXPECT_TRUE(IsOpen("01/03/2026|2026-03-04T18:00"));
    EXPECT_FALSE(IsOpen("2026-03-04T18:01|2026-03-05"));
    EXPECT_FALSE(IsOpen("2026-03-01|2026-03-04T17:59"));
    EXPECT_TRUE(IsOpen("2026-03-01")) << "one text alone leaves the window to the table";
    EXPECT_FALSE(IsOpen("soon|2026-03-05")) << "what is no date keeps the event closed";
    // Called only for its side effect, to replace the unreadable window of the case above.
    IsOpen("");
    EXPECT_TRUE(EventUtilities::IsUnlocked());
    // A feature without a row in the table counts as locked, not as free of requirements.
    MapTable<lobby::FeatureUnlockConfig>("{}");
    EXPECT_FALSE(EventUtilities::IsUnlocked());
}

TEST_F(Events, WarTokensAreCountedForTheCurrentWarAndPayEachRewardOnce) {
    MapWar("spring");
    auto claim = [&](int id) { Dispatch<ClaimEventWarRewardSignal>(id); };
    // The amount is negative, yet the balance becomes 12: tokens are added by their size, without
    // the sign.
    Dispatch<AddEventWarTokenSignal>(AddEventWarTokenParams{-12, RewardReason::Challenge});
    EXPECT_EQ(EventWarUtils::GetCurrentToken(), 12);
    EXPECT_TRUE(EventWarUtils::HasClaimableReward());
    // Reward 1 costs 30 and only 12 tokens are there; reward 7 has no row. Neither claim may grant
    // anything.
    claim(1);
    claim(7);
    EXPECT_EQ(granted, Texts());
    // The price of 10 is covered by 12, so the first claim pays. The second finds the reward
    // already taken.
    claim(2);
    claim(2);
    EXPECT_EQ(granted, Texts{"Crystal"});
    // Four claims were sent and one paid, so with a count of 2 at least one refusal raises no
    // tooltip.
    EXPECT_EQ(tooltips, 2);
    // Nothing can be claimed now, since reward 2 is taken and reward 1 is out of reach, but reward
    // 1 at 30 tokens still lies ahead of the 12.
    EXPECT_FALSE(EventWarUtils::HasClaimableReward());
    EXPECT_TRUE(IsWarRewardAhead());

    // Another id starts again from zero, both for tokens and for claimed rewards. That is why
    // reward 2 pays a second time below, while the 12 tokens of "spring" stay stored under their
    // own key.
    MapWar("autumn");
    EXPECT_EQ(EventWarUtils::GetCurrentToken(), 0);
    Dispatch<AddEventWarTokenSignal>(AddEventWarTokenParams{30, RewardReason::Challenge});
    // With 30 tokens the dearest reward is reached, so none is left ahead even though none has
    // been claimed yet in this war.
    EXPECT_FALSE(IsWarRewardAhead());
    claim(2);
    EXPECT_EQ(granted.size(), 2u);
    EXPECT_EQ(hero->eventWarDatas.At("spring")->tokenData.token, 12);
}

TEST_F(Events, LoginPaysOneDayAfterAnotherAndWaitsForTheNextMidnight) {
    const int last = EventLoginUtils::GetRewardCount();
    // One minute before midnight, to show that the wait depends on the calendar day and not on 24
    // hours passing: the second day opens 61 seconds later, at `monday + day + 1`.
    SetClock(monday + day - 60);
    EXPECT_TRUE(EventLoginUtils::IsClaimable(1));
    EXPECT_FALSE(EventLoginUtils::IsClaimable(2));
    Dispatch<ClaimEventLoginRewardSignal>(1);
    EXPECT_EQ(granted.size(), 1u);
    // Day 1 remains today's reward after it was claimed; only the new day moves on to day 2.
    EXPECT_TRUE(EventLoginUtils::IsTodayReward(1));
    EXPECT_FALSE(EventLoginUtils::IsClaimable(2));
    SetClock(monday - day);
    EXPECT_FALSE(EventLoginUtils::IsValidTimeToClaim()) << "a clock that was set back doesn't pay again";
    SetClock(monday + day + 1);
    EXPECT_TRUE(EventLoginUtils::IsClaimable(2));
    EXPECT_TRUE(EventLoginUtils::HasClaimableReward());
    // Set directly to skip the days between. Once the last day of the table is claimed, no new day
    // brings another reward.
    EventLoginUtils::GetData()->lastClaimDay = last;
    EXPECT_FALSE(EventLoginUtils::HasClaimableReward());
}

TEST_F(Events, SeasonRewardsFollowTheLevelOfTheirSheet) {
    // The rows of the first sheet are out of order on purpose: day 1 must be found by its `day`
    // field, not by its key or place.
    MapTable<FirstAnniversaryEventConfig>(R"({
        "loginRewards_Lv1": {"a": {"day": 2, "rewardType": "Soul"}, "b": {"day": 1, "rewardType": "Crystal"}},
        "loginRewards_Lv10": {"a": {"day": 1, "rewardType": "Stamina"}}})");
    auto table = FirstAnniversaryEventUtilities::Config();
    // Each pair is a level and the sheet reported for it, the highest one not above the level: 5
    // gives 1, while 10 and 99 give 10. Below the first sheet the answer is 0.
    for (auto [level, sheet] : {std::pair(-1, 0), {0, 0}, {5, 1}, {10, 10}, {99, 10}}) {
        // No case expects -1, so a lookup that leaves its output unwritten is noticed.
        int found = -1;
        table->GetLoginRewards(level, found);
        EXPECT_EQ(found, sheet) << level;
    }
    // Level 0 reports sheet 0 but is still paid from the lowest sheet. Level 12 uses the sheet of
    // level 10 alone: day 2 is missing there and is not borrowed from the first sheet.
    EXPECT_EQ(table->GetLoginReward(1, 0)->rewardType, "Crystal");
    EXPECT_EQ(table->GetLoginReward(1, 12)->rewardType, "Stamina");
    EXPECT_FALSE(table->GetLoginReward(2, 12));
}

TEST_F(Events, AnniversaryQuestsUseEachRowOnceAndPayInTheirOrder) {
    using Rules = FirstAnniversaryEventUtilities;
    FirstAnniversaryQuestConstant row{.questType = "PLAY_TOWER",
                                      .questRequireConstantX = 10,
                                      .questRequireConstantA = 3,
                                      .questRewardConstantX = 5,
                                      .questRewardConstantA = 2,
                                      .questRewardConstantB = 10};
    EXPECT_EQ(Rules::GenerateQuestRequire(&row, 4), 10);
    EXPECT_EQ(Rules::GenerateQuestReward(&row, 3), 20);
    // The same row and arguments now give 13 instead of 10 and 70 instead of 20, so each flag
    // selects another calculation and not just another source for the constants.
    row.requireRandomById = row.rewardRandomById = true;
    EXPECT_EQ(Rules::GenerateQuestRequire(&row, 4), 13);
    EXPECT_EQ(Rules::GenerateQuestReward(&row, 3), 70);

    Rules::StartNewChain(*hero);
    auto& quests = *hero->firstAnniversaryQuestData;
    ASSERT_EQ(int(quests.questInfos.size()), Rules::MaxQuestCount());
    // A copy, because the same quest is sent again after the chain has moved past it.
    const auto first = quests.questInfos[0];
    auto& progress = quests.GetQuestProgress()->progress;
    // One short of the requirement, so the claim that follows must be refused.
    Dispatch<UpdateFirstAnniversaryQuestProgressSignal>(quests.questInfos[0].GetQuestType(), first.require - 1);
    Dispatch<ClaimFirstAnniversaryQuestRewardSignal>(first);
    EXPECT_EQ(granted, Texts());
    progress = first.require;
    EXPECT_TRUE(AnniversaryQuestNotify().IsNotify());
    Dispatch<ClaimFirstAnniversaryQuestRewardSignal>(first);
    EXPECT_EQ(granted, Texts{"Crystal"});
    // The progress is fetched again because the claim has moved the chain on, and `progress` was
    // bound to the first quest. With the second quest finished, a claim that looked only at the
    // current progress would pay for the first one twice.
    quests.GetQuestProgress()->progress = INT32_MAX;
    Dispatch<ClaimFirstAnniversaryQuestRewardSignal>(first);
    EXPECT_EQ(granted.size(), 1u) << "the first quest again, while the second is done";
}

TEST_F(Events, WinterBattlesEarnPointsForMilestones) {
    // Both quests have the same base point and factor, and each win passes the same 2 and 3, so a
    // difference in points between them comes from the mode.
    MapTable<XmasEventConfig>(R"({"warQuests": {
        "1": {"id": 1, "actionType": "WIN", "mode": "BloodyTower", "difficulty": "NORMAL", "basePoint": 10, "bonusFactor": 0.5},
        "2": {"id": 2, "actionType": "WIN", "mode": "Arena", "difficulty": "NORMAL", "basePoint": 10, "bonusFactor": 0.5}},
        "warMilestones": {"1": {"id": 1, "point": 50, "rewardType": "Soul", "configId": 5, "quantity": 1}}})");
    auto win = [&](battle::BattleMode mode) {
        Dispatch<UpdateXmasWarQuestProgressSignal>(
            UpdateXmasWarQuestProgressParameters{XmasWarQuestType::WIN, mode, {}, 2, 3});
    };
    auto war = XmasEventUtilities::GetWarData();
    win(battle::BattleMode::BloodyTower);
    EXPECT_EQ(war->totalPoints, 40);
    // 40 points are short of the milestone's 50, so nothing is paid yet.
    Dispatch<ClaimXmasWarMilestoneSignal>(1);
    EXPECT_EQ(granted, Texts());
    win(battle::BattleMode::Arena);
    // No quest names this mode. The two wins together add 21, which takes 40 to 61 and past the
    // milestone; the second of the two claims below then pays nothing more.
    win(battle::BattleMode::RaidBoss);
    EXPECT_EQ(war->totalPoints, 61);
    Dispatch<ClaimXmasWarMilestoneSignal>(1);
    Dispatch<ClaimXmasWarMilestoneSignal>(1);
    EXPECT_EQ(granted, Texts{"Soul"});
}

TEST_F(Events, ASeasonsStreakBreaksAfterAWholeMissedDay) {
    auto login = Make<XmasLoginData>();
    auto claimAt = [&](std::int64_t moment) {
        SetClock(moment);
        login->ClaimReward(1);
        return login->continousDayCount;
    };
    // The claims fall at 23:00 on the first day, 23:59 on the second and 00:01 on the fourth. The
    // first gap is 24 hours and 59 minutes and keeps the streak; the second is only 24 hours and 2
    // minutes but skips the third day, so the count restarts at 1. Days are counted, not hours.
    EXPECT_EQ(claimAt(monday + day - 3600), 1);
    EXPECT_EQ(claimAt(monday + 2 * day - 60), 2);
    EXPECT_EQ(claimAt(monday + 3 * day + 60), 1);
}

TEST_F(Events, TheWarIsAnnouncedOnceADay) {
    EventWarUtils::SaveCurrentTimeShowPopup();
    EXPECT_TRUE(EventWarUtils::TodayHasShowPopup());
    SetClock(monday + day);
    EXPECT_FALSE(EventWarUtils::TodayHasShowPopup());
    SetClock(monday - 30 * day);  // a clock that has run ahead is set right
    // The saved moment now lies 30 days in the future. A check that merely waited for a day to
    // pass since then would hold the announcement back for a month.
    EXPECT_FALSE(EventWarUtils::TodayHasShowPopup());
}
