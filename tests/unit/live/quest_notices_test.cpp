/*
 * Checks when achievements and daily quests draw attention to themselves: as popups, as badges, or
 * not at all. The fixture starts both logics for a fresh hero and counts the popups; tests raise
 * metrics, clear dungeon nodes to open the places where rewards are claimed, and run time forward
 * so that pending popups can appear. The order of clearing and raising matters, since it decides
 * between a popup and a badge.
 */
#include "game/live/quests/quest_notices.h"
#include "game/app/service.h"
#include "game/config/dungeon_config.h"
#include "game/dungeon/results/road_progress.h"
#include "game/items/masteries/mastery_rules.h"
#include "game/live/quests/quest_badges.h"
#include "game/live/quests/quest_start.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "game/player_data/news.h"
#include "tests/unit/bag/smithy.h"
#include <gtest/gtest.h>

using namespace live;
using app::Service;
using player_data::AchievementLogic;
using player_data::DailyQuestLogic;

namespace {

struct NoticesOfGoals : Smithy {
    NoticesOfGoals() {
        SetClock(1'800'000'000);
        // Stands in for the popup: it counts the call and runs `next` at once, so the sender can
        // go on.
        app::SignalManager::Get<ShowAchievementUnlockNotifyPopupSignal>()->Add([this](auto&, auto next) {
            ++announced;
            next();
        });
        InitAchievementLogicCmd().Execute();
        InitDailyQuestLogicCommand().Execute();
    }
    void Clear(int node) {
        lobby::RoadProgress::ClearDungeonAndUnLockNextDungeon(node, 3, *hero->worldMapData, *dungeons);
    }
    // Raises each metric far at once, so a test needn't know which quests were drawn.
    void FulfilAllQuests() {
        auto logic = Service::Get<DailyQuestLogic>();
        for (auto metric : EnumMembers<player_data::DailyQuest::MetricsList>()) logic->UpdateMetric(metric, 1'000'000);
    }

    Ref<config::DungeonConfig> dungeons = config::Dungeons();
    int announced = 0;
};

}

TEST_F(NoticesOfGoals, NoQuestAsksWhoHasTrainedAllMasteriesToTrainOne) {
    constexpr int practice = 19, draws = 200;
    for (int node = 0; node < 50; ++node) Clear(node);
    // Draws are random, so one draw proves nothing. Finding the quest at least once in 200 draws
    // shows that it can come up, which gives the later zero its meaning.
    auto timesDrawn = [&] {
        int times = 0;
        for (int draw = 0; draw < draws; ++draw) {
            Service::Get<DailyQuestLogic>()->ManualResetQuest();
            times += int(std::ranges::count(hero->dailyQuestData->questIds, practice));
        }
        return times;
    };
    EXPECT_GT(timesDrawn(), 0);
    lobby::MasteryUtils::SetTotalMasteryLevel(1'000'000, *hero);
    EXPECT_EQ(timesDrawn(), 0);
}

TEST_F(NoticesOfGoals, ComeOnceTheirRewardsCanBeFoundAndWhatWasReachedBeforeWaitsThere) {
    using enum player_data::Achievement::MetricsList;
    auto achievements = Service::Get<AchievementLogic>();
    // Goals are reached before any node is cleared, so they must stay silent. After the clearing
    // they show up as badges, without a belated popup.
    FulfilAllQuests();
    achievements->UpdateMetric(KILL_A_MONSTER, 100);
    Run(0.3);
    EXPECT_EQ(announced, 0);

    for (int node = 0; node < 8; ++node) Clear(node);
    EXPECT_TRUE(DailyQuestNotify::IsNotify());
    EXPECT_TRUE(AchievementNotify::IsNotify());

    // Together with the earlier 100 this makes 1000 kills and brings one popup.
    achievements->UpdateMetric(KILL_A_MONSTER, 900);
    Run(0.3);
    EXPECT_EQ(announced, 1);
    // The old quests were fulfilled before, so new ones are drawn to have something left to
    // announce.
    Service::Get<DailyQuestLogic>()->ManualResetQuest();
    FulfilAllQuests();
    Run(0.6);
    EXPECT_GT(announced, 1);
}

TEST_F(NoticesOfGoals, AndNewItemsOfOneHeroAreNoNewsToTheNext) {
    for (int node = 0; node < 8; ++node) Clear(node);
    // No time runs between this and the new hero, so the announcement is still pending when the
    // hero changes and has to be dropped with him.
    Service::Get<AchievementLogic>()->UpdateMetric(player_data::Achievement::MetricsList::KILL_A_MONSTER, 1000);
    player_data::NewItems()->Add(items::RuneType::FORGE);
    app::BeginHero();
    Run(0.6);
    EXPECT_EQ(announced, 0);
    EXPECT_FALSE(player_data::NewItems()->Has(items::RuneType::FORGE));
}
