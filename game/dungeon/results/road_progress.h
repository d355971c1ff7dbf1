#pragma once
#include "game/player_data/world_map_utils.h"

namespace lobby {

// What a run changes on the hero's way. The tutorial counts for neither.
struct RoadProgress {
    using Dungeons = config::DungeonConfig;
    static void ClearDungeonAndUnLockNextDungeon(int nodeId, int star, WorldMapData& map, const Dungeons& dungeons);
    static void UpdateLoseProgress(int nodeId, WorldMapData& map, const Dungeons& dungeons);
};

}
