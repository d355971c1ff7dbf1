/*
 * Keeps the claims of the login calendar and the quest states of the campaign. While a calendar
 * cycle is open, its claims are lists of days; once a summary is set, the lists are emptied and
 * totals come from the summary. Quest states are made on first access.
 */
#include "game/records/quest_data.h"
#include "engine/core/lists.h"
#include "game/app/time_utils.h"
#include <numeric>

namespace live {

using app::TimeUtils;
using player_data::ItemType;

// ---- The login calendar

int CompactedDailyLoginData::GetRewardQuantity(ItemType type) const {
    auto* sum = rewards.Find(ToText(type));
    return sum ? *sum : 0;
}

void DailyLoginData::ClaimReward(int day) {
    dayClaimReward.push_back(day);
    // Setting lastClaimDay in a StackUp record would turn it into a DayByDay one.
    if (ClaimMode() != DailyLoginRewardClaimMode::DayByDay) return;
    lastClaimDay = day;
    NoteGift();
}

void DailyLoginData::ListCountedGifts() {
    // The count is zeroed as it is read, so a second call adds nothing. A count of 3 appends days
    // 1, 2 and 3.
    const int counted = std::max(std::exchange(receivedGiftCount, 0), 0);
    const auto first = dayClaimReward.insert(dayClaimReward.end(), counted, 0);
    std::iota(first, dayClaimReward.end(), 1);
}

int DailyLoginData::GetTotalDayClaimed() const {
    return compactedData ? compactedData->claimCount : int(dayClaimReward.size());
}

void DailyLoginData::SetCompactedData(const Ref<CompactedDailyLoginData>& summary) {
    compactedData = summary;
    if (!summary) return;
    dayClaimReward.clear();
    dayClaimBonusReward.clear();
    rewards.clear();
}

int DailyLoginData::GetCompactedReward(ItemType type) const {
    return compactedData ? compactedData->GetRewardQuantity(type) : 0;
}

// ---- The seven-day campaign

CampaignData::CampaignData() : timeGenerated(TimeUtils::CurrentTimeInSecond()), lastLoginTime(timeGenerated) {}

void CampaignData::SaveLastLoginTime() { lastLoginTime = TimeUtils::CurrentTimeInSecond(); }

std::vector<int> CampaignData::GetPropertyIds() const {
    std::vector<int> ids;
    for (auto& progress : progresses) AddOnce(ids, progress->propertyId);
    return ids;
}

CampaignQuestStatus& CampaignData::GetQuestStatus(int questId) {
    auto& status = questStatuses[std::to_string(questId)];
    status.questId = questId;
    return status;
}

void CampaignData::ClaimQuest(int questId) {
    // This must be read before GetQuestStatus, which adds the missing entry.
    const bool isKnown = questStatuses.Contains(std::to_string(questId));
    auto& status = GetQuestStatus(questId);
    status.isClaimed = true;
    if (!isKnown) status.isUnlock = true;
}

}
