#pragma once
#include "game/analytics/coreloop_data.h"

// What brings players back: the login calendar and the seven-day campaign.
namespace services {

void SendCoreloopReceivedDailyLogin(const CoreloopData& data, DailyCount dailyCount, EventId eventId);
void SendCampaignClaim(const BaseData& baseData, int questId, int mile);
void SendCampaignClaimMaster(const BaseData& baseData, int questId, const std::string& visualName);

}
