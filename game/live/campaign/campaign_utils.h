#pragma once
#include "game/config/quests/campaign_config.h"
#include "game/player_data/last_shown.h"

namespace live {
class CampaignData;
}
namespace player_data {
class MainCharacterData;
}

namespace live {
using namespace engine;
using config::CampaignQuestItem;

// The rules of the current hero's campaign. Its days are calendar days from the one on which he was made.
struct CampaignUtils {
    static bool IsFeatureEnabled();
    static Ref<config::CampaignConfig> GetConfig();
    static int GetHighestDay() { return GetConfig()->GetLatestDay(); }
    static Ref<CampaignData> GetCampaignData(const Ref<player_data::MainCharacterData>& hero = {});

    // The days are counted from when the hero sets out on the road: after his creation he may wait for weeks.
    static void BeginUnlessOnTheRoad(player_data::MainCharacterData& hero);
    static int GetCurrentDay();
    static bool IsValidDay(int day) { return GetCurrentDay() >= day; }
    static Date GetEndTime();
    static bool IsEventEnd();
    static bool IsRunning() { return IsFeatureEnabled() && !IsEventEnd(); }
    static bool IsOpen();  // while a reward waits or can still be earned

    static int GetQuestRequirement(const CampaignQuestItem& quest);
    static int GetQuestProgress(const CampaignQuestItem& quest);
    static bool IsQuestClaimed(const CampaignQuestItem& quest);
    static bool IsQuestClaimable(const CampaignQuestItem& quest);  // says nothing of whether it was claimed
    static bool IsWaiting(const CampaignQuestItem& quest) { return !IsQuestClaimed(quest) && IsQuestClaimable(quest); }
    static bool IsDayClaimable(int day);
    static bool IsCampaignClaimable();
    static bool IsMasterQuest(const CampaignQuestItem& quest);
    static int GetMasterProgress();

    static constexpr LastShown popupShown{PreferenceStore::LAST_TIME_SHOW_CAMPAIGN, LastShown::EachHero};
};

}
