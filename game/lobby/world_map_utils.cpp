/*
 * Decides which nodes of the world map a hero may enter and what a victory opens. A clear first
 * records the better star result, then looks up the following node and unlocks it if its
 * difficulty is in play and the star total suffices. The functions keep no state: progress comes
 * in as WorldMapData and the rules come from the dungeon config.
 */
#include "game/lobby/world_map_utils.h"
#include "game/config/dungeon_config.h"

namespace lobby {

using config::ScenarioDifficulty;

static bool IsTutorial(int nodeId, const config::DungeonConfig& dungeons) {
    auto tutorial = dungeons.GetTutorialDungeon();
    return tutorial && tutorial->id == nodeId;
}

bool WorldMapUtils::ParseToNodeId(std::string_view text, int& nodeId) {
    const auto found = config::GetConfig<Dungeons>()->ParseNodeId(text);
    nodeId = found.value_or(0);
    return found.has_value();
}

// Only 2 and 3 pass through; 0, 1 or 4 all give ONE_STAR.
NodeStatus WorldMapUtils::StarToStatus(int star) {
    return star == 2 || star == 3 ? NodeStatus(star) : NodeStatus::ONE_STAR;
}

int WorldMapUtils::StatusToStar(NodeStatus status) {
    return status >= NodeStatus::ONE_STAR && status <= NodeStatus::THREE_STAR ? int(status) : 0;
}

Ref<NodeProgress> WorldMapUtils::GetHighestNodeWithHigherOrSameStatus(const WorldMapData& map, const Dungeons& dungeons,
                                                                      NodeStatus status,
                                                                      std::optional<ScenarioDifficulty> of) {
    Ref<NodeProgress> highest;
    for (auto& [key, node] : map.nodeDict) {
        // Nodes compare by id, not by status. The dungeon is looked up afterwards, so a record
        // whose dungeon is gone can't become the highest.
        if (node->status < status || (highest && highest->nodeId >= node->nodeId)) continue;
        auto dungeon = dungeons.GetDungeonInfo(node->nodeId);
        if (dungeon && (!of || dungeon->GetDifficulty() == *of)) highest = node;
    }
    return highest;
}

ScenarioDifficulty WorldMapUtils::GetHighestDifficultyPlayable(const Dungeons& dungeons) {
    auto isEnabled = [&](ScenarioDifficulty difficulty) {
        auto info = dungeons.GetDifficultyInfo(difficulty);
        return info && info->enable;
    };
    // NORMAL is the answer when nothing higher qualifies. Any other difficulty needs both its own
    // flag and that of the one directly below, which relies on consecutive enum values.
    auto highest = ScenarioDifficulty::NORMAL;
    for (auto each : EnumMembers<ScenarioDifficulty>())
        if (each != ScenarioDifficulty::NORMAL && isEnabled(each) && isEnabled(ScenarioDifficulty(int(each) - 1)))
            highest = each;
    return highest;
}

bool WorldMapUtils::NodeIsValid(int nodeId, const WorldMapData& map, const Dungeons& dungeons) {
    auto dungeon = dungeons.GetDungeonInfo(nodeId);
    if (!dungeon || IsTutorial(nodeId, dungeons)) return false;
    if (dungeon->GetDifficulty() > GetHighestDifficultyPlayable(dungeons)) return false;
    return map.GetTotalStarCollected() >= dungeons.GetDifficultyInfo(dungeon->GetDifficulty())->requireStar;
}

// The id must belong to a dungeon. Within a map the next id is one higher; after a map's last
// dungeon comes the first of the next map, and after the highest map the first map of the next
// difficulty. Where that list is empty the result is only nodeId + 1, so callers must check it, as
// the unlocking does with NodeIsValid.
int WorldMapUtils::GetNextNodeId(int nodeId, const Dungeons& dungeons) {
    auto dungeon = dungeons.GetDungeonInfo(nodeId);
    const auto difficulty = dungeon->GetDifficulty();
    if (nodeId != dungeons.GetDungeonIdOfLastDungeonOfMap(dungeon->mapId, difficulty)) return nodeId + 1;
    auto& following =
        dungeon->mapId == dungeons.GetHighestMap()->id
            ? dungeons.GetListDungeons(dungeons.GetFirstMap()->id, ScenarioDifficulty(int(difficulty) + 1))
            : dungeons.GetListDungeons(dungeon->mapId + 1, difficulty);
    return following.empty() ? nodeId + 1 : following.front()->id;
}

void WorldMapUtils::ClearDungeonAndUnLockNextDungeon(int nodeId, int star, WorldMapData& map,
                                                     const Dungeons& dungeons) {
    if (IsTutorial(nodeId, dungeons)) return;
    // A worse repeat changes nothing: one star after three leaves three.
    if (map.GetNodeProgress(nodeId)->status < StarToStatus(star)) {
        // TODO(dungeon): report a first clear with the losses before it
        map.UpdateNodeProgress(nodeId, StarToStatus(star));
    }
    const int next = GetNextNodeId(nodeId, dungeons);
    // Comes after the clear is recorded because NodeIsValid reads the star total of the same map.
    // The LOCKED test keeps a node that already has stars from falling back to UNLOCKED.
    if (!NodeIsValid(next, map, dungeons) || map.GetNodeProgress(next)->status != NodeStatus::LOCKED) return;
    map.UpdateNodeProgress(next, NodeStatus::UNLOCKED);
    // TODO(dungeon): report the unlocked node
}

}
