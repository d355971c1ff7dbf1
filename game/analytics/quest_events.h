/*
 * Declares the events for daily missions and achievements; FeatureData is only another name for
 * CoreloopData, so the same object serves both kinds.
 */
#pragma once
#include "game/analytics/coreloop_data.h"

// Daily quests and achievements.
namespace services {

using FeatureData = CoreloopData;

void SendFeatureDailyMissionShow(const FeatureData& data);  // the list was opened
void SendFeatureDailyMissionMinorQuestCompleted(const FeatureData& data);
void SendFeatureDailyMissionMasterQuestCompleted(const FeatureData& data);
void SendCoreloopReceivedAchievement(const CoreloopData& data, AchievementId id, const std::string& name);

}
