/*
 * Keeps the achievements with their conditions and metrics for look-ups by id and by metric. The
 * maps are filled from the table; OnMapValue then links the conditions to the metrics and derives
 * the sorted list and the index from them. Until it has run, both of these are empty.
 */
#pragma once
#include "game/config/quests/quest_rows.h"

namespace config {

// A hero's lifetime goals.
class JsonAchievementConfig : public IConfig {
    RECORD(JsonAchievementConfig)

    class AchievementItem : public RewardedGoalItem {
        RECORD(AchievementItem, RewardedGoalItem)
        FIELD(std::string, name);          // for analytics
        FIELD(std::string, explaination);  // for the table's authors
        FIELD(std::string, icon);
    };

    using PropertyItem = config::PropertyItem;
    using MetricItem = config::MetricItem;
    using ActRule = config::ActRule;
    using Achievements = std::vector<Ref<AchievementItem>>;

    FIELD(OrderedMap<Ref<AchievementItem>>, achievements);  // all three by id
    FIELD(OrderedMap<PropertyItem>, properties);
    FIELD(OrderedMap<MetricItem>, metrics);

    // This is the member itself, so a caller that sorts or erases here changes what later callers
    // get.
    Achievements& GetListAllAchievementItems() { return achievementItems; }  // sorted, until its reader sorts it anew
    Achievements GetListAchievementWithMetric(int metricId) const;
    Ref<AchievementItem> GetAchievementItem(int id) const { return achievements.At(std::to_string(id)); }  // or raises
    const PropertyItem& GetAchievementPropertyItem(int id) const { return properties.At(std::to_string(id)); }

    void OnMapValue(std::string_view content) override;

private:
    Achievements achievementItems;
    // By the metric's id; a metric that feeds no achievement has no entry.
    Dictionary<int, Achievements> metricIdToAchievementItems;
};

}
