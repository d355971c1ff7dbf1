#pragma once
#include "game/records/progress_data.h"
#include "game/records/scenario_difficulty.h"

namespace config {
class DungeonConfig;
}

namespace lobby {

// The rules by which the nodes of the world map open. A node's id is that of its dungeon.
struct WorldMapUtils {
    using Dungeons = config::DungeonConfig;

    static bool ParseToNodeId(std::string_view text, int& nodeId);  // 3_10_HARD; 0 and false for what names no node
    static NodeStatus StarToStatus(int star);                       // a victory is worth one at least
    static int StatusToStar(NodeStatus status);

    // The highest node with at least this status whose dungeon exists, or none.
    static Ref<NodeProgress> GetHighestNodeWithHigherOrSameStatus(const WorldMapData& map, const Dungeons& dungeons,
                                                                  NodeStatus status,
                                                                  std::optional<config::ScenarioDifficulty> of = {});

    static config::ScenarioDifficulty GetHighestDifficultyPlayable(const Dungeons& dungeons);
    // Its difficulty is in play, and the hero has the stars for it.
    static bool NodeIsValid(int nodeId, const WorldMapData& map, const Dungeons& dungeons);
    static int GetNextNodeId(int nodeId, const Dungeons& dungeons);  // across maps and difficulties
    static void ClearDungeonAndUnLockNextDungeon(int nodeId, int star, WorldMapData& map, const Dungeons& dungeons);
};

}
