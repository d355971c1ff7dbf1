#pragma once
#include "game/records/progress_data.h"
#include "game/records/scenario_difficulty.h"

namespace config {
class DungeonConfig;
class ScenarioStarChestRewardInfo;
}

namespace items {
class EquipmentConfigId;
}

namespace lobby {

ENUM(StarChestStatus, Locked = 0, Available, Opened)

// The rules by which the nodes of the world map open. A node's id is that of its dungeon.
struct WorldMapUtils {
    using Dungeons = config::DungeonConfig;
    using Difficulty = config::ScenarioDifficulty;

    // ---- Nodes
    static bool ParseToNodeId(std::string_view text, int& nodeId);  // 3_10_HARD; 0 and false for what names no node
    static std::string ParseNodeIdToString(int nodeId, const Dungeons& dungeons);
    static int GetNodeStart();                                       // of a new hero
    static int GetNextNodeId(int nodeId, const Dungeons& dungeons);  // across maps and difficulties
    static int GetStaminaRequireToEnterNode(int nodeId, const Dungeons& dungeons);
    // Samples of what can drop there, the best first. They are rolled once, for the hero who asks first.
    static const std::vector<Ref<items::EquipmentConfigId>>& GetListRewardCanReceive(int nodeId);
    // So many of them, from both ends: the best alone would hide what is common.
    static std::vector<Ref<items::EquipmentConfigId>> PickRewards(int nodeId, std::size_t most);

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

    // ---- After a run. The tutorial counts for neither.
    static void ClearDungeonAndUnLockNextDungeon(int nodeId, int star, WorldMapData& map, const Dungeons& dungeons);
    static void UpdateLoseProgress(int nodeId, WorldMapData& map, const Dungeons& dungeons);
};

ENUM(ShowWorldMapType, CurrentNode = 0, HighestNode, SpecificNode)

// On which node the world map opens; that is settled when this is made.
struct ShowWorldmapParameter {
    ShowWorldmapParameter() = default;
    ShowWorldmapParameter(ShowWorldMapType type, bool showInfo, int specificNodeId, bool enableInterstitialAds);

    ShowWorldMapType type = ShowWorldMapType::CurrentNode;
    bool showInfo = false;  // with the node's popup open
    int nodeTarget = 0;
    int specificNodeId = 0;
    bool enableInterstitialAds = false;

private:
    int GenerateNodeTarget();
};

}
