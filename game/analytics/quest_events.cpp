/*
 * Reports daily missions and achievements through Metric::Send. The three mission events differ in
 * name alone and share one helper, while the achievement adds its id and name.
 */
#include "game/analytics/quest_events.h"
#include "game/analytics/metric.h"

namespace services {

// Mission events carry the values of Purse(), not those of Common() that the achievement event
// starts from; a field added here reaches all three.
static void SendDailyMission(MetricName name, const FeatureData& data) {
    Metric::Send(name, [&] { return data.Purse(); });
}

void SendFeatureDailyMissionShow(const FeatureData& data) {
    SendDailyMission(MetricName::FeatureDailyMissionShow, data);
}
void SendFeatureDailyMissionMinorQuestCompleted(const FeatureData& data) {
    SendDailyMission(MetricName::FeatureDailyMissionMinorQuestCompleted, data);
}
void SendFeatureDailyMissionMasterQuestCompleted(const FeatureData& data) {
    SendDailyMission(MetricName::FeatureDailyMissionMasterQuestCompleted, data);
}

void SendCoreloopReceivedAchievement(const CoreloopData& data, AchievementId id, const std::string& name) {
    Metric::Send(MetricName::CoreloopReceivedAchievement,
                 [&] { return data.Common().AddAchievementId(id.Value()).AddAchievementName(name); });
}

}
