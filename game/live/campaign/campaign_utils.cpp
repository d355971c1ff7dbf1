/*
 * Works out which campaign day it is for the current hero, when the campaign ends and which quests
 * hold a reward. The day answers all go back to the saved timeGenerated; the quest answers join
 * goal progress, quest day and claimed ids. It keeps no state of its own, so BeginUnlessOnTheRoad
 * has to set the start before the days mean anything.
 */
#include "game/live/campaign/campaign_utils.h"
#include "game/doors/feature_unlock.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/goals/goal_setup.h"
#include "game/records/progress_data.h"
#include "game/records/quest_data.h"

namespace live {

using app::TimeUtils;

bool CampaignUtils::IsFeatureEnabled() {
    return lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::SevenDaysCampaign);
}

Ref<config::CampaignConfig> CampaignUtils::GetConfig() { return config::GetConfig<config::CampaignConfig>(); }

Ref<CampaignData> CampaignUtils::GetCampaignData(const Ref<player_data::MainCharacterData>& hero) {
    return (hero ? hero : player_data::CurrentHero())->sevenDayCampaignData;
}

// ---- Days

void CampaignUtils::BeginUnlessOnTheRoad(player_data::MainCharacterData& hero) {
    // Each call before dungeon 0 is cleared moves the start to now. After that it must stay, as a
    // new start would set the count back to day 1.
    constexpr int firstDungeon = 0;
    if (hero.worldMapData->HasCleared(firstDungeon)) return;
    hero.sevenDayCampaignData->timeGenerated = TimeUtils::CurrentTimeInSecond();
    hero.sevenDayCampaignData->SaveLastLoginTime();
}

static int DaysSinceBegin() {
    return TimeUtils::DaysSince(CampaignUtils::GetCampaignData()->timeGenerated, TimeUtils::CurrentTimeInSecond());
}
static Date FirstMidnight() { return TimeUtils::CurrentTime().Midnight().AddDays(-DaysSinceBegin()); }

int CampaignUtils::GetCurrentDay() { return DaysSinceBegin() + 1; }

// A start on the 1st with a duration of 7 ends at midnight as the 8th begins, whatever the hour of
// the start.
Date CampaignUtils::GetEndTime() { return FirstMidnight().AddDays(GetConfig()->GetConstants().durationByDay); }

bool CampaignUtils::IsEventEnd() { return GetEndTime() < TimeUtils::CurrentTime(); }

bool CampaignUtils::IsOpen() {
    // After the end, just a finished but unclaimed quest keeps the campaign open; before it, an
    // unclaimed quest of a later day does too.
    auto isLeft = [](auto& quest) { return IsEventEnd() ? IsWaiting(*quest) : !IsQuestClaimed(*quest); };
    return IsFeatureEnabled() && std::ranges::any_of(GetConfig()->GetAllQuests(), isLeft);
}

// ---- Quests

int CampaignUtils::GetQuestRequirement(const CampaignQuestItem& quest) { return player_data::GoalRequirement(quest); }

int CampaignUtils::GetQuestProgress(const CampaignQuestItem& quest) {
    return player_data::GoalProgress(quest, GetCampaignData()->progresses);
}

bool CampaignUtils::IsQuestClaimed(const CampaignQuestItem& quest) { return GetCampaignData()->IsClaimed(quest.id); }

bool CampaignUtils::IsQuestClaimable(const CampaignQuestItem& quest) {
    // A quest of day 3 stays closed on day 2 even if its goal is already met.
    return IsValidDay(quest.day) && GetQuestProgress(quest) >= GetQuestRequirement(quest);
}

static bool AnyWaiting(const config::CampaignConfig::Quests& quests) {
    return std::ranges::any_of(quests, [](auto& quest) { return CampaignUtils::IsWaiting(*quest); });
}

bool CampaignUtils::IsDayClaimable(int day) { return AnyWaiting(GetConfig()->GetQuestsByDay(day)); }

bool CampaignUtils::IsCampaignClaimable() { return AnyWaiting(GetConfig()->GetAllQuests()); }

bool CampaignUtils::IsMasterQuest(const CampaignQuestItem& quest) {
    return std::ranges::any_of(GetConfig()->GetMasterQuests(), [&](auto& master) { return master->id == quest.id; });
}

// Speaks for the other master quests only while they share the first one's goal.
int CampaignUtils::GetMasterProgress() { return GetQuestProgress(*GetConfig()->GetMasterQuests().at(0)); }

}
