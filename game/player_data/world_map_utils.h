#pragma once
#include "game/records/progress_data.h"
#include "game/records/scenario_difficulty.h"

namespace config {
class DungeonConfig;
class ScenarioStarChestRewardInfo;
}

namespace lobby {

ENUM(StarChestStatus, Locked = 0, Available, Opened)

// The rules by which the nodes of the world map open. A node's id is that of its dungeon.
struct WorldMapUtils {
    using Dungeons = config::DungeonConfig;
    using Difficulty = config::ScenarioDifficulty;

    // ---- Nodes
    static bool IsTutorial(int nodeId, const Dungeons& dungeons);
    static bool ParseToNodeId(std::string_view text, int& nodeId);  // 3_10_HARD; 0 and false for what names no node
    static std::string ParseNodeIdToString(int nodeId, const Dungeons& dungeons);
    static int GetNodeStart();                                       // of a new hero
    static int GetNextNodeId(int nodeId, const Dungeons& dungeons);  // across maps and difficulties
    static int GetStaminaRequireToEnterNode(int nodeId, const Dungeons& dungeons);

    // ---- What is in play
    static Difficulty GetHighestDifficultyPlayable(const Dungeons& dungeons);
    static bool IsLockedByConfigConstant(int nodeId);  // it lies beyond the end of this release
    static bool MapIsValid(int mapId, Difficulty difficulty, const Dungeons& dungeons);  // it has all its nodes
    static bool CanMoveNextRegion(int mapId, Difficulty difficulty, const Dungeons& dungeons);
    static bool CanMovePreviousRegion(int mapId, Difficulty difficulty, const Dungeons& dungeons);
    // Its difficulty is in play, and the hero has the stars for it.
    static bool NodeIsValid(int nodeId, const WorldMapData& map, const Dungeons& dungeons);
    static bool NextNodeIsValid(int nodeId, const WorldMapData& map, const Dungeons& dungeons);

    // ---- How far a hero has come. Each may find none.
    static Ref<NodeProgress> GetHighestNodeWithHigherOrSameStatus(const WorldMapData& map, const Dungeons& dungeons,
                                                                  NodeStatus status, std::optional<Difficulty> of = {});
    static Ref<NodeProgress> GetHighestPlayableNode(const WorldMapData& map, const Dungeons& dungeons);
    // Among its valid nodes; the first of them while all are locked.
    static Ref<NodeProgress> GetHighestPlayableNode(const WorldMapData& map, const Dungeons& dungeons, Difficulty of);

    // ---- Stars
    static NodeStatus StarToStatus(int star);  // a victory is worth one at least
    static int StatusToStar(NodeStatus status);
    static int GetTotalStarCollected(const WorldMapData& map) { return map.GetTotalStarCollected(); }
    static int GetStarCollectedOfMap(const WorldMapData& map, const Dungeons& dungeons, int mapId,
                                     Difficulty difficulty);
    static StarChestStatus GetStarChestStatus(const WorldMapData& map, const Dungeons& dungeons,
                                              const config::ScenarioStarChestRewardInfo& chest);
};

}
