#pragma once
#include "game/records/feature_records.h"

// What a hero keeps of the login calendar and the seven-day campaign.
namespace live {
using namespace engine;

struct DailyLoginGift {
    RECORD(DailyLoginGift)
    FIELD(int, day) = 0;
    FIELD(std::string, rewardType);
    FIELD(int, configId) = 0;
    FIELD(int, quantity) = 0;
};
class CompactedDailyLoginData : public Object {
    RECORD(CompactedDailyLoginData)
    FIELD(int, claimCount) = 0;
    FIELD(int, claimBonusCount) = 0;
    FIELD(OrderedMap<int>, rewards);  // sums by reward type
};
// One cycle of the calendar.
class DailyLoginData : public Object {
    RECORD(DailyLoginData)
    FIELD(int, receivedGiftCount) = 0;
    FIELD(int, eventId) = 1;
    FIELD(int, timeGenerate) = 0;
    FIELD(std::vector<int>, dayClaimBonusReward);
    FIELD(std::vector<int>, dayClaimReward);
    FIELD(std::vector<DailyLoginGift>, rewards);
    FIELD(Ref<CompactedDailyLoginData>, compactedData);  // of a closed cycle
    FIELD(int, lastTimeClaim) = 0;
    FIELD(int, lastClaimDay) = -1;  // -1: missed days can be claimed too
};

struct CampaignQuestStatus {
    RECORD(CampaignQuestStatus)
    FIELD(int, questId) = 0;
    FIELD(bool, isClaimed) = false;
    FIELD(bool, isUnlock) = false;
};
class CampaignData : public Object {
    RECORD(CampaignData)
    CampaignData();

    FIELD(int, timeGenerated) = 0;  // the campaign's start
    FIELD(int, lastLoginTime) = 0;
    FIELD(std::vector<Ref<player_data::Progress>>, progresses);
    FIELD(OrderedMap<CampaignQuestStatus>, questStatuses);
};

}
