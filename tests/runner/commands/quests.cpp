// Chooses the day's quests, and counts what a player does elsewhere.
#include "game/app/service.h"
#include "game/app/time_utils.h"
#include "game/live/quests/quest_start.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/goals/achievement_logic.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"

namespace runner {
namespace {

using namespace player_data;

// Puts a complete new set in place of the hero's: progress and status for each id, and the present
// moment as the last refresh. What was counted for earlier quests is dropped with the old data.
void DrawQuests(const std::vector<int>& ids) {
    auto data = Make<DailyQuestData>();
    data->lastRefreshTimeInSeconds = app::TimeUtils::CurrentTimeInSecond();
    data->isNewDailyQuest = false;
    data->questIds = ids;
    data->masterQuestId = data->masterQuestStatus.questId = 1;
    for (int id : ids) {
        data->AddProgress(Progress::NotReadyProgress(id));
        // Statuses are kept by the id as text, so quest 12 is found under "12".
        data->questStatuses[std::to_string(id)].questId = id;
    }
    CurrentHero()->dailyQuestData = data;
    // Runs last, when the hero already holds the new data, so that the quest logic is set up from
    // it and not from the old set.
    live::InitDailyQuestLogicCommand().Execute();
}

const ScriptCommand draw("todays_quests ID ...", "in place of those that were drawn", [](const Words& words) {
    std::vector<int> ids;
    for (std::size_t i = 0; words.Has(i); ++i) ids.push_back(words.Whole(i));
    DrawQuests(ids);
});

const ScriptCommand drawMaster("master_quest ID", "the one above today's quests, which need not exist any more",
                               [](const Words& words) {
                                   // Changed in place and without setting the logic up again, so
                                   // today's quests and their progress stay. DrawQuests puts the
                                   // master quest at 1, so this has to come after it in a script.
                                   auto& data = *CurrentHero()->dailyQuestData;
                                   data.masterQuestId = data.masterQuestStatus.questId = words.Whole(0);
                               });

const ScriptCommand count("count_for_quests METRIC VALUE", "as if he had done it", [](const Words& words) {
    // Goes through the game's own report, so whichever of today's quests count this metric move on
    // by its rules.
    DailyQuest::Report(ToEnum<DailyQuest::MetricsList>(words[0]), words.Whole(1));
    Frame();
});

const ScriptCommand achieve("count_for_achievements METRIC VALUE ...", "as if he had done it; cookies follow",
                            [](const Words& words) {
                                std::vector<std::string> cookies;
                                // Every word from the third on is a cookie, and there may be none.
                                for (std::size_t i = 2; words.Has(i); ++i) cookies.push_back(words[i]);
                                app::Service::Get<AchievementLogic>()->UpdateMetric(
                                    ToEnum<Achievement::MetricsList>(words[0]), words.Whole(1), cookies);
                                Frame();
                            });

// A missing goal fails with its own message before its value is read, so callers can hand over
// what FindProgress returned without looking at it.
void ExpectAtLeast(const Ref<Progress>& progress, int least) {
    if (!progress) Fail("there is no such goal");
    if (progress->GetProgressValue() < least) Fail(fmt::format("it stands at {}", progress->GetProgressValue()));
}

const ScriptCommand counted("counted ID LEAST [MOST]", "so far is this one of today's quests", [](const Words& words) {
    auto progress = CurrentHero()->dailyQuestData->FindProgress(words.Whole(0));
    ExpectAtLeast(progress, words.Whole(1));
    // Without MOST there is no upper bound. "counted 5 2 3" passes at 2 or 3, and fails at 1 or 4.
    // The progress is known to exist here, as ExpectAtLeast has checked it.
    if (words.Has(2) && progress->GetProgressValue() > words.Whole(2))
        Fail(fmt::format("it stands at {}", progress->GetProgressValue()));
});

const ScriptCommand achieved("achieved ID LEAST", "so far is this achievement", [](const Words& words) {
    ExpectAtLeast(CurrentHero()->achievementData->FindProgress(words.Whole(0)), words.Whole(1));
});

// Only the mark is set, while the quests and their progress stay as they are. DrawQuests clears
// it, so a script that needs both has to draw first.
const ScriptCommand fresh("quests_are_new", "as for a hero who has just got his first ones",
                          [](const Words&) { CurrentHero()->dailyQuestData->isNewDailyQuest = true; });

}
}
