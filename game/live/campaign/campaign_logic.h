#pragma once
#include "game/config/quests/campaign_config.h"
#include "game/doors/campaign_signals.h"
#include "game/player_data/goals/unlockable_system.h"
#include "game/records/quest_data.h"

namespace lobby {
class WorldMapData;
}
namespace online {
enum class ArenaDivision : int;
enum class ArenaTier : int;
}
namespace player_data {
class MainCharacterData;
}

namespace live {

// Counts for the campaign of one hero, as long as it runs; his days also before it opens, and his claims after its end.
class CampaignLogic : public Object {
public:
    using Cookies = std::vector<std::string>;
    using Properties = player_data::unlockable::UnlockableSystem::Properties;

    CampaignLogic(Ref<config::CampaignConfig> config, Ref<CampaignData> campaignData);

    void UpdateMetric(CampaignMetrics metric, int value, const Cookies& cookies);          // a failure is logged
    int GetProgressValueByMetricId(CampaignMetrics metric, const Cookies& cookies) const;  // of the first that it feeds
    Properties GetPropertiesByMetricId(CampaignMetrics metric) const;                      // whatever their cookies

    CallbackList<CampaignMetrics> onUpdateMetric;

private:
    Ref<config::CampaignConfig> config;
    Ref<CampaignData> campaignData;
    Ref<player_data::unlockable::UnlockableSystem> unlockableSystem;
};

// Tells the player once of each quest that he can claim.
class CampaignQuestUnlockNotifyManager : public Object {
public:
    explicit CampaignQuestUnlockNotifyManager(Ref<CampaignData> campaignData) : campaignData(std::move(campaignData)) {}
    void OnUpdateMetricProgress(CampaignMetrics metric);

private:
    void UnlockAllMasterQuest();
    static void AddToQueue(const config::CampaignQuestItem& quest);
    Ref<CampaignData> campaignData;
};

// ---- What may have happened while nobody counted: each brings the campaign up to what the hero has reached.

struct CheckInListener {
    void OnUpdateCheckIn();  // once for each later day
};

struct CharacterLevelListener {
    Ref<player_data::MainCharacterData> hero;
    Ref<CampaignLogic> logic;
    void OnUpdateCharacterLevel();
};

struct AdventureTotalStarListener {
    Ref<CampaignLogic> logic;
    void OnUpdateTotalStars(const lobby::WorldMapData& map);
};

struct HighestTowerFloorListener {
    Ref<player_data::MainCharacterData> hero;
    Ref<CampaignLogic> logic;
    void OnUpdateHighestFloor();
};

struct AdventureProgressListener {
    Ref<player_data::MainCharacterData> hero;
    Ref<CampaignLogic> logic;
    void OnUpdateMapProgress();
};

struct ArenaRankListener {
    Ref<CampaignLogic> logic;
    void OnUpdateRank(online::ArenaTier tier, online::ArenaDivision division, int rank);
};

void CatchUpWithHero();  // his level, stars, tower floor and place on the road; the arena tells its rank itself

}
