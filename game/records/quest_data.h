#pragma once
#include "game/records/feature_records.h"
#include "game/records/gift_a_day.h"
#include "game/records/item_info.h"
#include <algorithm>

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

    int GetRewardQuantity(player_data::ItemType type) const;
};

ENUM(DailyLoginRewardClaimMode, DayByDay = 0, StackUp)

// One cycle of the calendar: gifts for days that are claimed one after another, one a date. In records of older saves
// missed days pile up, and can be claimed together.
class DailyLoginData : public GiftADay {
    RECORD(DailyLoginData, GiftADay)
    void Init() { lastClaimDay = 0; }  // from now on day by day
    DailyLoginRewardClaimMode ClaimMode() const {
        return lastClaimDay >= 0 ? DailyLoginRewardClaimMode::DayByDay : DailyLoginRewardClaimMode::StackUp;
    }

    void ClaimReward(int day);
    bool IsClaimedReward(int day) const { return std::ranges::count(dayClaimReward, day) > 0; }
    const std::vector<int>& GetListDayClaimedReward() const { return dayClaimReward; }
    void ListCountedGifts();  // an older save has only their number
    void ClaimBonusReward(int day) { dayClaimBonusReward.push_back(day); }
    bool IsClaimedBonusReward(int day) const { return std::ranges::count(dayClaimBonusReward, day) > 0; }
    int GetTotalDayClaimed() const;

    // A closed cycle keeps only its sums.
    bool IsCompacted() const { return bool(compactedData); }
    void SetCompactedData(const Ref<CompactedDailyLoginData>& summary);
    int GetCompactedReward(player_data::ItemType type) const;

    FIELD(int, receivedGiftCount) = 0;
    FIELD(int, eventId) = 1;
    FIELD(std::vector<int>, dayClaimBonusReward);
    FIELD(std::vector<int>, dayClaimReward);
    FIELD(std::vector<DailyLoginGift>, rewards);
    FIELD(Ref<CompactedDailyLoginData>, compactedData);  // of a closed cycle
    FIELD(int, lastClaimDay) = -1;                       // -1: missed days pile up
};

struct CampaignQuestStatus {
    RECORD(CampaignQuestStatus)
    FIELD(int, questId) = 0;
    FIELD(bool, isClaimed) = false;
    FIELD(bool, isUnlock) = false;  // the player was told that he can claim it
};
class CampaignData : public Object {
    RECORD(CampaignData)
    CampaignData();
    void SaveLastLoginTime();  // now

    Ref<player_data::Progress> FindProgress(int propertyId) const {
        return player_data::FindProgress(progresses, propertyId);
    }
    std::vector<int> GetPropertyIds() const;  // each once
    void AddProgress(Ref<player_data::Progress> progress) { player_data::AddProgress(progresses, std::move(progress)); }

    CampaignQuestStatus& GetQuestStatus(int questId);  // made when it is first asked for
    bool IsClaimed(int questId) { return GetQuestStatus(questId).isClaimed; }
    void ClaimQuest(int questId);

    FIELD(int, timeGenerated) = 0;  // the campaign's start
    FIELD(int, lastLoginTime) = 0;
    FIELD(std::vector<Ref<player_data::Progress>>, progresses);
    FIELD(OrderedMap<CampaignQuestStatus>, questStatuses);
};

}
