/*
 * Checks daily quests and achievements from the parsing of their tables to the claiming of
 * rewards. Small JSON tables are turned into configs, the logic objects count reported metrics
 * against them, and the progress is kept in separate data records that outlive a logic object.
 * Time comes from a clock that the tests set themselves, so midnight can be crossed at will.
 */
#include "engine/core/date.h"
#include "game/app/service.h"
#include "game/player_data/goals/achievement_listeners.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "tests/unit/temporary_folder.h"
#include <gtest/gtest.h>

using namespace engine;
using namespace player_data;
using namespace config;
namespace Count = player_data::DailyQuest;

namespace {

// Twelve o'clock UTC: 20,833 days of 86,400 seconds and 43,200 more. Adding whole days lands on
// noon again, with one midnight crossed for each.
constexpr int noon = 1'800'014'400;
constexpr int day = 86'400;

template <class T>
Ref<T> Table(std::string text) {
    auto tables = Make<ConfigManager>();
    tables->MapConfig<T>(std::move(text));
    return tables->GetConfig<T>();
}

// Quests 1 and 2 can be drawn, while 3 lacks "enable". Quest 1 asks for five of metric 4, quest 2
// for one of metric 12 with the cookie 1100_1_6. The master quest needs two fulfilled quests, so
// it takes both.
Ref<DailyQuestConfig> Pool() {
    return Table<DailyQuestConfig>(R"({
        "quests": {
            "1": {"id": 1, "enable": true, "order": 2, "rewardType": "Soul", "properties": ["group=4 cookies= gt=5 init=0 tags="]},
            "2": {"id": 2, "enable": true, "order": 1, "rewardType": "Soul", "properties": ["group=12 cookies=1100_1_6 gt=1 init=0 tags="]},
            "3": {"id": 3, "properties": ["group=4 cookies= gt=1 init=0 tags="]}},
        "masterQuests": {"1": {"id": 1, "questCount": 2, "rewardType": "Crystal", "rewardValue": 15}},
        "metrics": {"4": {"id": 4, "propertyGroup": 4}, "12": {"id": 12, "propertyGroup": 12}}})");
}

}

TEST(QuestTable, ReadsConditionsByTheirPlaceAndLinksThemToMetrics) {
    auto table = Table<DailyQuestConfig>(R"({
        "quests": {"7": {"id": 7, "properties": ["g=1 c=boss;;elite gt=5 i=2 t=x", "g=2 c= gt=9 i=0 t="]}, "5": {"id": 5}},
        "metrics": {"a": {"id": 30, "propertyGroup": 1}, "b": {"id": 31, "propertyGroup": 2}}})");
    // The names before the equals signs are shortened here, yet the values are found by their
    // position. The empty entry between the two semicolons is dropped.
    auto& first = table->GetDailyQuest(7)->PropertyItems[0];
    EXPECT_EQ(first.cookies, (std::vector<std::string>{"boss", "elite"}));
    EXPECT_EQ(first.activationValue, 5);
    EXPECT_EQ(first.initValue, 2);
    // Quest 7 has goals of 5 and 9, and the lookup by quest id gives the one defined last.
    EXPECT_EQ(table->GetDailyQuestPropertyItem(7).activationValue, 9);
    EXPECT_EQ(table->metrics.At("a").PropertyIds, std::vector{7});
    EXPECT_EQ(table->metrics.At("b").PropertyIds, std::vector{7});
    // The unknown id 99 is passed over, which leaves quests 5 and 7.
    EXPECT_EQ(table->GetAllDailyQuest({5, 99, 7}).size(), 2u);

    std::vector<std::string> errors;
    auto reader = Make<Object>();
    Callback<LogLine> listen(reader.Raw(), [&](const LogLine& line) { errors.push_back(line.message); });
    LogStream::Lines().Add(listen);
    // Two spaces after the group shift the positions, so an empty part stands where the cookies
    // are expected. The log has to name the field and quote the property.
    Table<DailyQuestConfig>(R"({"quests": {"1": {"id": 1, "properties": ["group=1  cookies= gt=5 init=0 tags="]}}})");
    // The callback writes into a local list, so it must leave the log before that list is gone.
    LogStream::Lines().Remove(listen);
    ASSERT_FALSE(errors.empty());
    EXPECT_TRUE(errors[0].starts_with("Error parsing 'cookies' for property 'group=1  cookies")) << errors[0];
}

TEST(QuestTable, AMasterQuestOfCertainDaysTakesThePlaceOfTheOthers) {
    // Dates are written day first, with or without leading zeros: from 1 February to 3 February
    // 2024. The results below show that the first day counts from midnight and that the quest is
    // over by one o'clock on the last.
    const std::string text = R"({"quests": {"1": {"id": 1, "enable": true}}, "masterQuests": {
        "1": {"id": 1, "questCount": 1}, "2": {"id": 2, "questCount": 1, "from": "1/2/2024", "to": "03/02/2024"}}})";
    const auto drawnOn = [&](Date date) {
        // The clock is set before the pool is built, since the master quest depends on the current
        // date.
        SetClock(date.ToSeconds());
        return QuestPool(Table<DailyQuestConfig>(text)).Obtain().MasterQuest->id;
    };
    EXPECT_EQ(drawnOn(Date(2024, 1, 31, 23)), 1);
    EXPECT_EQ(drawnOn(Date(2024, 2, 1)), 2);
    EXPECT_EQ(drawnOn(Date(2024, 2, 3, 1)), 1);
}

TEST(DailyQuests, AreCountedUntilMidnightAndReplacedOnceNothingWaits) {
    SetClock(noon);
    auto data = Make<DailyQuestData>();
    auto logic = Make<DailyQuestLogic>(data, Pool());
    std::vector<int> told;
    logic->onQuestUnlockedEvent.Add([&](int id) { told.push_back(id); });
    logic->onMasterQuestUnlockedEvent.Add([&] { told.push_back(0); });
    // Creating the logic with empty data draws the first set. The ids are compared as a set
    // because their order is not promised.
    EXPECT_EQ(std::set(data->questIds.begin(), data->questIds.end()), (std::set{1, 2}));

    logic->UpdateMetric(Count::KILL_ANY_MONSTER, 4);
    // The cookie differs from the 1100_1_6 that quest 2 asks for, so this kill does not count.
    // Quest 1 stands at 4 of 5.
    logic->UpdateMetric(Count::KILL_SPECIFIC_MONSTER, 1, {"1100_1_5"});
    EXPECT_EQ(told, std::vector<int>{});
    // The fifth kill fulfils quest 1, and the call returns what was fulfilled by it. The sixth
    // must not report it again.
    EXPECT_EQ(logic->UpdateMetric(Count::KILL_ANY_MONSTER, 1).size(), 1u);
    logic->UpdateMetric(Count::KILL_ANY_MONSTER, 1);

    // What was fulfilled is news no more after a restart, but can still be claimed after midnight.
    logic = Make<DailyQuestLogic>(data, Pool());
    // Listeners belong to the logic object, so the new one needs them again, while the progress
    // lives on in data.
    logic->onQuestUnlockedEvent.Add([&](int id) { told.push_back(id); });
    logic->onMasterQuestUnlockedEvent.Add([&] { told.push_back(0); });
    logic->UpdateMetric(Count::KILL_ANY_MONSTER, 1);
    logic->UpdateMetric(Count::KILL_SPECIFIC_MONSTER, 1, {"1100_1_6"});
    // Quest 1 was told before the restart and quest 2 after it. The 0 of the master quest comes
    // last, because the second fulfilled quest is what unlocks it.
    EXPECT_EQ(told, (std::vector{1, 2, 0}));
    SetClock(noon + day);
    logic->UpdateMetric(Count::KILL_ANY_MONSTER, 1);
    // The count was 4 + 1 + 1 + 1 = 7 before midnight, and the kill after it is not added.
    EXPECT_EQ(data->FindProgress(1)->GetProgressValue(), 7);
    EXPECT_TRUE(logic->ClaimQuest(1));
    EXPECT_FALSE(logic->ClaimQuest(1));
    EXPECT_TRUE(logic->ClaimQuest(2));
    EXPECT_TRUE(data->IsUnlockMasterQuest());
    EXPECT_TRUE(logic->ClaimMasterQuest());  // the last one: a new set comes at once
    EXPECT_FALSE(data->IsUnlockMasterQuest());
    EXPECT_EQ(data->lastRefreshTimeInSeconds, noon + day);
    // With two quests to draw from, quest 1 is in the new set again, but it has no progress there
    // yet.
    EXPECT_FALSE(logic->ClaimQuest(1));

    SetClock(noon + 2 * day);
    data->questStatuses["99"] = {.questId = 99, .isUnlock = true};  // an update has taken it out of the table
    logic->RenewWhenDue();
    EXPECT_EQ(data->lastRefreshTimeInSeconds, noon + 2 * day);
}

TEST(DailyQuests, OnlyWhatTheHeroCanFulfilIsDrawnWhereThereIsEnough) {
    const auto drawn = [](QuestFilter isPossible) {
        std::set<int> ids;
        for (auto& quest : QuestPool(Pool(), std::move(isPossible)).Obtain().Quests) ids.insert(quest->id);
        return ids;
    };
    EXPECT_EQ(drawn({}), (std::set{1, 2}));
    // The filter leaves one quest where two are wanted, so the refused quest must fill the gap
    // instead of the set coming up short.
    for (int i = 0; i < 20; ++i) EXPECT_EQ(drawn([](auto& quest) { return quest.id != 2; }).size(), 2u);
}

TEST(Achievements, FollowTheNumbersThatTheirListenersReport) {
    auto data = Make<AchievementData>();
    auto table = Table<JsonAchievementConfig>(R"({
        "achievements": {
            "1": {"id": 1, "order": 3, "properties": ["group=13 cookies= gt=10 init=0 tags="]},
            "2": {"id": 2, "order": 1, "properties": ["group=16 cookies=Rune;RARE gt=5 init=0 tags="]},
            "3": {"id": 3, "order": 2, "properties": ["group=8 cookies= gt=0 init=0 tags="]}},
        "metrics": {"13": {"id": 13, "propertyGroup": 13}, "16": {"id": 16, "propertyGroup": 16}, "8": {"id": 8, "propertyGroup": 8}}})");
    EXPECT_EQ(table->GetListAllAchievementItems()[0]->id, 2);
    EXPECT_EQ(table->GetListAchievementWithMetric(13)[0]->id, 1);
    auto logic = Make<AchievementLogic>(table, data);
    // The listeners below are made without arguments and reach the logic through the service
    // registry, so it has to be registered first.
    app::Service::Set<AchievementLogic>(logic);
    const auto progress = [&](int id) { return data->FindProgress(id)->GetProgressValue(); };

    MasteryUpgradeListener().OnMasteryUpgrade(0, 7);
    MasteryUpgradeListener().OnMasteryUpgrade(7, 9);
    // The two upgrades lead from 0 to 7 and from 7 to 9, which makes 9. Adding up the levels
    // reached would wrongly give 16.
    EXPECT_EQ(progress(1), 9);
    const ItemInfo runes(Make<items::Rune>(0, 6, items::RuneType::TACTIC, items::RuneRarity::RARE));
    ObtainItemListener().OnObtain(runes);
    ObtainItemListener().OnObtain(ItemInfo(ItemType::Soul, 5, 1));
    // The six rare runes match the cookies Rune and RARE, and the soul matches neither.
    EXPECT_EQ(progress(2), 6);
    // A goal of 0 is raised to 1; otherwise the achievement would be fulfilled before anything was
    // done.
    EXPECT_EQ(AchievementTools::GetAchievementRequire(*table->GetAchievementItem(3)), 1);
    EXPECT_FALSE(AchievementTools::IsUnlockAchievement(*table->GetAchievementItem(3), *data));
    logic->UpdateMetric(Achievement::REACH_AN_ATTACK_POWER_LEVEL, 1);
    EXPECT_TRUE(AchievementTools::IsUnlockAchievement(*table->GetAchievementItem(3), *data));

    data->GetAchievementItemData(3).isClaimed = true;
    std::vector<int> shown;
    for (auto& goal : AchievementTools::SortAchievement(table->GetListAllAchievementItems(), *data))
        shown.push_back(goal->id);
    // Order alone would give 2, 3, 1. Achievement 2 is fulfilled with 6 of 5 and waits to be
    // claimed, 1 stands at 9 of 10, and 3 moves to the end because it has been claimed.
    EXPECT_EQ(shown, (std::vector{2, 1, 3}));
    app::Service::ResetAll();
}
