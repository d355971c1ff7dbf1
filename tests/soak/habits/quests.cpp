// Fulfils some of the day's quests and of the achievements, and presses twice for each reward.
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/live/quests/quest_signals.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/goals/achievement_logic.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "tests/soak/days.h"
#include <fmt/ranges.h>

namespace soak {
namespace {

using namespace player_data;
using app::SignalManager;
using config::JsonAchievementConfig;

// Both presses send the same values inside one action, so they fall under a single claim named by
// what. The values are captured by reference, so Claim has to run the action before it returns.
template <class S, class... Values>
void PressTwice(Day& day, const std::string& what, const Values&... values) {
    day.Claim(what, [&] {
        for (int i = 0; i < 2; ++i) SignalManager::Get<S>()->Dispatch(values...);
    });
}

void FulfilQuests(Day& day) {
    auto hero = CurrentHero();
    auto table = config::GetConfig<config::DailyQuestConfig>();
    auto logic = app::Service::Get<DailyQuestLogic>();
    auto data = hero->dailyQuestData;
    // A reset is tried only while nothing has been claimed. Once something has, the random draw
    // isn't made either.
    if (!data->HasClaimAnyQuest() && day.random.Hit(0.1f)) logic->ManualResetQuest();

    // With the last claim of an older day others take their place. Two that a wrong clock had dated ahead may both have
    // been put back to the same second.
    auto set = [&] {
        // A function and not a fixed text, because the quest ids and the refresh time may change
        // between two claims of the same loop. Each call reads them afresh.
        return fmt::format(" of {} to {}, among {}", hero->id, data->lastRefreshTimeInSeconds,
                           fmt::join(data->questIds, " "));
    };
    for (auto& quest : table->GetAllDailyQuest(data->questIds)) {
        auto& task = quest->PropertyItems.front();
        // With an activationValue of 5 the bounds are 0 and 11, so the progress may be nothing,
        // too little, enough or more than enough.
        const int done = day.random.Range(0, 2 * task.activationValue + 1);
        logic->UpdateMetric(DailyQuest::MetricsList(task.Group), done, task.cookies);
        // Asked after UpdateMetric, so progress made just now counts. Some waiting quests are left
        // unclaimed on purpose by the draw.
        if (data->IsWaiting(quest->id) && day.random.Hit(0.8f))
            PressTwice<live::ClaimDailyQuestSignal>(day, quest->localizationName + set(), quest);
    }
    // Comes after the loop, so that the claims made there are already in when the master quest is
    // asked about.
    if (data->IsUnlockMasterQuest())
        PressTwice<live::ClaimMasterQuestSignal>(day, "the master quest" + set(),
                                                 table->GetMasterQuestItem(data->masterQuestId));
}

void FulfilAchievements(Day& day) {
    auto data = CurrentHero()->achievementData;
    for (auto& [key, goal] : config::GetConfig<JsonAchievementConfig>()->achievements) {
        auto& task = goal->PropertyItems.front();
        // No progress is reported for this goal, since it is earned by the mastery training among
        // the playing habits. Its reward is still claimed below.
        const bool followsHero = task.Group == int(Achievement::REACH_A_MASTERY_LEVEL);  // who trains for real
        // The amount is more than half of what is needed and never zero for a positive goal: 10
        // gives 6, and 1 gives 1.
        if (!followsHero && day.random.Hit(0.05f))
            app::Service::Get<AchievementLogic>()->UpdateMetric(Achievement::MetricsList(task.Group),
                                                                task.activationValue / 2 + 1, task.cookies);
        // Only isUnlock is asked, whether or not progress was reported above, so a goal is pressed
        // for again on later days as long as that flag stands.
        if (data->GetAchievementItemData(goal->id).isUnlock)
            PressTwice<live::ClaimAchievementSignal>(day, goal->name, goal);
    }
}

const DailyHabit quests("quests", FulfilQuests);
const DailyHabit achievements("achievements", FulfilAchievements);

}
}
