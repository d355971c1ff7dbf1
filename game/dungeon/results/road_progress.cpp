/*
 * Records on the hero's map what a campaign run has changed. A victory raises the node's status if
 * the stars are worth more than before, then unlocks what follows; a defeat is only noted.
 */
#include "game/dungeon/results/road_progress.h"
#include "game/analytics/hero_events.h"
#include "game/config/dungeon_config.h"
#include "game/player_data/current_hero.h"

namespace lobby {
using config::ScenarioDifficulty;
using player_data::CurrentHero;

static void UnlockNext(int nodeId, WorldMapData& map, const config::DungeonConfig& dungeons) {
    const int next = WorldMapUtils::GetNextNodeId(nodeId, dungeons);
    // Validity is checked before the progress is read. Only a locked node is touched, so one
    // already cleared does not fall back to unlocked.
    if (!WorldMapUtils::NodeIsValid(next, map, dungeons) || map.GetNodeProgress(next)->status != NodeStatus::LOCKED)
        return;
    map.UpdateNodeProgress(next, NodeStatus::UNLOCKED);
    services::SendPlayerProgressionUnlockDungeonNode({CurrentHero(), next});
}

void RoadProgress::ClearDungeonAndUnLockNextDungeon(int nodeId, int star, WorldMapData& map, const Dungeons& dungeons) {
    if (WorldMapUtils::IsTutorial(nodeId, dungeons)) return;
    auto hero = CurrentHero();
    // The status only rises: a win with fewer stars than an earlier one leaves it alone.
    if (auto node = map.GetNodeProgress(nodeId); node->status < WorldMapUtils::StarToStatus(star)) {
        // Asked before the update below, which would make the first clear look like a repeated
        // one.
        if (!node->IsCleared())
            services::SendPlayerProgressionFirstTimeClearDungeon({hero, nodeId}, node->loseBeforeClear);
        map.UpdateNodeProgress(nodeId, WorldMapUtils::StarToStatus(star));
    }
    UnlockNext(nodeId, map, dungeons);

    // A difficulty may have waited only for these stars.
    const int lastMap = dungeons.GetHighestMap()->id;
    for (auto difficulty : EnumMembers<ScenarioDifficulty>())
        if (const int last = dungeons.GetDungeonIdOfLastDungeonOfMap(lastMap, difficulty); map.HasCleared(last))
            UnlockNext(last, map, dungeons);
}

void RoadProgress::UpdateLoseProgress(int nodeId, WorldMapData& map, const Dungeons& dungeons) {
    if (!WorldMapUtils::IsTutorial(nodeId, dungeons)) map.UpdateLoseProgress(nodeId);
}

}
