/*
 * Passes a won dungeon on to the achievements and then to the campaign. The hero's map must
 * already hold the result of this win, because the test for three stars reads it from there.
 */
#include "game/live/quests/dungeon_complete_listener.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "game/app/service.h"
#include "game/config/dungeon_config.h"
#include "game/doors/campaign_signals.h"
#include "game/live/campaign/campaign_logic.h"
#include "game/player_data/goals/achievement_logic.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/progress_data.h"

namespace live {
using namespace engine;

using config::Dungeon;
using player_data::AchievementLogic;
namespace Achievement = player_data::Achievement;

static bool HasAllStars(const Ref<Dungeon>& dungeon) {
    auto map = player_data::UserDataUtils::GetMainCharacterData()->worldMapData;
    return map->GetNodeProgress(dungeon->id)->status == lobby::NodeStatus::THREE_STAR;
}

// Both tests look at the present state and not at a first win, so winning the same dungeon again
// reports again. If a map's dungeons are 11, 12 and 13, a win in 11 reports the discovery, and a
// win in any of them reports completion once all three have three stars.
static void ReportToAchievements(const config::DungeonConfig& table, const Dungeon& won) {
    auto achievements = app::Service::Get<AchievementLogic>();
    if (!achievements) return;
    const std::vector<std::string> cookies{std::to_string(won.mapId), won.difficulty};
    if (table.GetDungeonIdOfFirstDungeonOfMap(won.mapId, won.GetDifficulty()) == won.id)
        achievements->UpdateMetric(Achievement::DISCOVER_A_MAP, 1, cookies);
    if (std::ranges::all_of(table.GetListDungeons(won.mapId, won.GetDifficulty()), HasAllStars))
        achievements->UpdateMetric(Achievement::COMPLETE_A_MAP_WITH_ALL_3_STAR, 1, cookies);
}

static void TellCampaign(const Dungeon& won) {
    ReportToCampaign(CampaignMetrics::PASS_A_DUNGEON, 1,
                     {std::to_string(won.mapId), std::to_string(won.nodeOrder), won.difficulty});
    CatchUpWithHero();  // this win may have opened the campaign
}

void DungeonCompleteListener::OnDungeonCompleted(int dungeonId) const {
    auto table = config::GetConfig<config::DungeonConfig>();
    // One guard spans the lookup and both reports: if the achievements fail, the campaign is not
    // told either.
    Guard(LogLevel::Error, [&] {
        auto won = table->GetDungeonInfo(dungeonId);
        ReportToAchievements(*table, *won);
        TellCampaign(*won);
    });
}

}
