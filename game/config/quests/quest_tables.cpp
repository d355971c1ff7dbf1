/*
 * Derives the look-ups of the daily quests and the achievements once their tables are read. Both
 * link conditions to metrics first; the daily quests then pick the master quests that are running,
 * and the achievements build their sorted list and their index by metric.
 */
#include "engine/core/time.h"
#include "game/app/time_utils.h"
#include "game/config/quests/achievement_config.h"
#include "game/config/quests/daily_quest_config.h"
#include "game/config/reading/rows.h"

namespace config {

static const Tables<DailyQuestConfig, JsonAchievementConfig> tables;

// ---- Daily quests

bool DailyQuestConfig::MasterQuestItem::IsTimeValid() const {
    Date begin, end;
    // A date that can't be parsed makes the quest count as not running.
    if (!app::TimeUtils::ParseFromddMMyyyytoDateTime(from, begin)) return false;
    if (!app::TimeUtils::ParseFromddMMyyyytoDateTime(to, end)) return false;
    // UTC plus the device's offset gives local time, to compare with dates written without a zone.
    const Date now = Date(Time::Utc()).AddSeconds(Time::UtcOffset());
    return begin <= now && now <= end;
}

void DailyQuestConfig::OnMapValue(std::string_view) {
    LinkProperties(quests, properties, metrics);
    for (auto& [key, master] : masterQuests)
        if (master->IsTimeBased() && master->IsTimeValid()) validTimeBased.push_back(master);
}

DailyQuestConfig::Quests DailyQuestConfig::GetAllDailyQuest(const std::vector<int>& questIds) const {
    Quests found;
    // The result follows the order of questIds and keeps repeats: {5, 9, 5} without a row 9 gives
    // quest 5 twice.
    for (int id : questIds)
        if (auto* quest = quests.Find(std::to_string(id))) found.push_back(*quest);
    return found;
}

// ---- Achievements

void JsonAchievementConfig::OnMapValue(std::string_view) {
    LinkProperties(achievements, properties, metrics);
    achievementItems = SortedBy(&AchievementItem::order, achievements);
    IndexByMetric(achievements, metrics, metricIdToAchievementItems);
}

JsonAchievementConfig::Achievements JsonAchievementConfig::GetListAchievementWithMetric(int metricId) const {
    return RowOf(metricIdToAchievementItems, metricId);
}

}
