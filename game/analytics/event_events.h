#pragma once
#include "game/analytics/metric.h"
#include "game/records/reasons.h"

// What players gain and claim in the live events.
namespace services {

// Tokens are those that the hero has in all.
void SendEventWarTokenIn(int token, int quantity, player_data::RewardReason source);
void SendEventWarClaim(int rewardId, int token);

// The seasons. Their events have a name for each activity, or for each day or quest; the last two raise for another.
void SendFeatureAnni(MetricName name, int level, int continuousDayCount);
void SendFeatureXmas(MetricName name, int level, int mile);
void SendFeatureXmasLogin(MetricName name, int level, int mile, int dayLeft);
MetricName GetMetricNameForAnniversaryLoginOfDay(int day);
MetricName GetMetricNameForAnniversaryQuest(int questCount);

}
