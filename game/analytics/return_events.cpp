/*
 * Reports rewards claimed for daily logins and campaigns. The login event builds on Common(), the
 * two campaign events on Identity().
 */
#include "game/analytics/return_events.h"
#include "game/analytics/metric.h"

namespace services {

void SendCoreloopReceivedDailyLogin(const CoreloopData& data, DailyCount dailyCount, EventId eventId) {
    Metric::Send(MetricName::CoreloopReceivedDailyLogin,
                 [&] { return data.Common().AddDailyCount(dailyCount.Value()).AddEventId(eventId.Value()); });
}

void SendCampaignClaim(const BaseData& baseData, int questId, int mile) {
    Metric::Send(MetricName::FeatureCampaign, [&] { return baseData.Identity().AddQuestId(questId).AddMile(mile); });
}

// Goes out as "Feature.CampaignPet", apart from the "Feature.Campaign" of ordinary claims, and
// tells a visual name where those tell a mile.
void SendCampaignClaimMaster(const BaseData& baseData, int questId, const std::string& visualName) {
    Metric::Send(MetricName::FeatureCampaignPet,
                 [&] { return baseData.Identity().AddQuestId(questId).AddVisualName(visualName, -1); });
}

}
