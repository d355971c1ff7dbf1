/*
 * Decides which nodes of the world map are in play, how far a hero has come and which node
 * follows, from the dungeon config and the hero's WorldMapData. The functions keep no state of
 * their own. NodeIsValid is the central test: NextNodeIsValid and the search for the highest node
 * of one difficulty rest on it, and GetHighestDifficultyPlayable caps both it and
 * IsLockedByConfigConstant. Node ids are compared as plain numbers, so the results make sense only
 * while ids grow in the order of play.
 */
#include "game/player_data/world_map_utils.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/app/service.h"
#include "game/config/dungeon_config.h"
#include "game/config/dungeons/star_chests.h"
#include "game/config/game_constants.h"
#include "game/player_data/user_data_utils.h"

namespace lobby {

using config::ScenarioDifficulty;
using player_data::UserDataUtils;

static constexpr std::size_t nodesOfMap = 10;

bool WorldMapUtils::IsTutorial(int nodeId, const Dungeons& dungeons) {
    auto tutorial = dungeons.GetTutorialDungeon();
    return tutorial && tutorial->id == nodeId;
}

bool WorldMapUtils::ParseToNodeId(std::string_view text, int& nodeId) {
    const auto found = config::GetConfig<Dungeons>()->ParseNodeId(text);
    nodeId = found.value_or(0);
    return found.has_value();
}

// Joins map, order and difficulty, as in 3_10_HARD. The node must be in the config, since its
// dungeon is used without a null check.
std::string WorldMapUtils::ParseNodeIdToString(int nodeId, const Dungeons& dungeons) {
    auto dungeon = dungeons.GetDungeonInfo(nodeId);
    return Format("{0}_{1}_{2}", dungeon->mapId, dungeon->nodeOrder, ToText(dungeon->GetDifficulty()));
}

int WorldMapUtils::GetNodeStart() { return UserDataUtils::GetNodeStart(); }

int WorldMapUtils::GetStaminaRequireToEnterNode(int nodeId, const Dungeons& dungeons) {
    return dungeons.GetDungeonInfo(nodeId)->staminaRequire;
}

int WorldMapUtils::GetStarCollectedOfMap(const WorldMapData& map, const Dungeons& dungeons, int mapId,
                                         Difficulty difficulty) {
    // A status serves as a number of stars here. One below zero counts as 0, so that it takes
    // nothing off the sum of the other nodes.
    int stars = 0;
    for (auto& dungeon : dungeons.GetListDungeons(mapId, difficulty))
        stars += std::max(int(map.GetNodeProgress(dungeon->id)->status), 0);
    return stars;
}

StarChestStatus WorldMapUtils::GetStarChestStatus(const WorldMapData& map, const Dungeons& dungeons,
                                                  const config::ScenarioStarChestRewardInfo& chest) {
    // Asked before the stars are counted, so an opened chest stays Opened even if requireStar is
    // raised later.
    if (map.IsStarChestOpened(chest.id)) return StarChestStatus::Opened;
    const int stars = GetStarCollectedOfMap(map, dungeons, chest.mapId, chest.GetDifficulty());
    return stars >= chest.requireStar ? StarChestStatus::Available : StarChestStatus::Locked;
}

// Only 2 and 3 pass through; 0, 1 or 4 all become ONE_STAR.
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
        // Nodes that cannot beat the best one so far are dropped before the config is asked. The
        // highest id wins, whatever order the dictionary has.
        if (node->status < status || (highest && highest->nodeId >= node->nodeId)) continue;
        auto dungeon = dungeons.GetDungeonInfo(node->nodeId);
        // A saved node that the config no longer knows is passed over. Without a wanted difficulty
        // any known dungeon will do, the tutorial included.
        if (dungeon && (!of || dungeon->GetDifficulty() == *of)) highest = node;
    }
    return highest;
}

Ref<NodeProgress> WorldMapUtils::GetHighestPlayableNode(const WorldMapData& map, const Dungeons& dungeons) {
    return GetHighestNodeWithHigherOrSameStatus(map, dungeons, NodeStatus::UNLOCKED);
}

Ref<NodeProgress> WorldMapUtils::GetHighestPlayableNode(const WorldMapData& map, const Dungeons& dungeons,
                                                        Difficulty of) {
    // Both are gathered in one pass: the open node with the highest id is preferred, the valid
    // node with the lowest id is the fallback. The result is null if no node of this difficulty is
    // valid.
    Ref<NodeProgress> lowest, highestOpen;
    for (auto& [key, node] : map.nodeDict) {
        auto dungeon = dungeons.GetDungeonInfo(node->nodeId);
        if (!dungeon) LogWarning("The map knows no node {}", node->nodeId);
        if (!dungeon || dungeon->GetDifficulty() != of || !NodeIsValid(node->nodeId, map, dungeons)) continue;
        if (!lowest || node->nodeId < lowest->nodeId) lowest = node;
        const bool isOpen = node->status >= NodeStatus::UNLOCKED;
        if (isOpen && (!highestOpen || node->nodeId > highestOpen->nodeId)) highestOpen = node;
    }
    return highestOpen ? highestOpen : lowest;
}

ScenarioDifficulty WorldMapUtils::GetHighestDifficultyPlayable(const Dungeons& dungeons) {
    auto isEnabled = [&](ScenarioDifficulty difficulty) {
        auto info = dungeons.GetDifficultyInfo(difficulty);
        return info && info->enable;
    };
    auto highest = ScenarioDifficulty::NORMAL;
    // A difficulty counts only if it and the one just below it are enabled. NORMAL is skipped
    // because it has none below, and it stays the answer when nothing else qualifies.
    for (auto each : EnumMembers<ScenarioDifficulty>())
        if (each != ScenarioDifficulty::NORMAL && isEnabled(each) && isEnabled(ScenarioDifficulty(int(each) - 1)))
            highest = each;
    return highest;
}

bool WorldMapUtils::IsLockedByConfigConstant(int nodeId) {
    auto dungeons = config::GetConfig<Dungeons>();
    if (dungeons->GetDungeonInfo(nodeId)->GetDifficulty() > GetHighestDifficultyPlayable(*dungeons)) return true;
    // The limit is optional text: 3_10 means map 3, node 10 on NORMAL, and a third part such as
    // HARD picks another difficulty. That node itself stays open; only higher ids are locked.
    // Without a limit, or with one that names no dungeon, nothing more is locked here.
    auto& limit = config::GetConfig<config::GameConfigConstant>()->config.highestDungeonPlayable;
    if (!limit) return false;
    const auto parts = Split(*limit, "_");
    const auto difficulty = parts.size() > 2 ? ToEnum(parts[2], Difficulty::NORMAL) : Difficulty::NORMAL;
    auto last = dungeons->GetDungeonInfo(ToNumber<int>(parts.at(0)), ToNumber<int>(parts.at(1)), difficulty);
    return last && nodeId > last->id;
}

// Too few dungeons at this difficulty make a map invalid, so a half-configured region cannot be
// travelled to.
bool WorldMapUtils::MapIsValid(int mapId, Difficulty difficulty, const Dungeons& dungeons) {
    return dungeons.GetListDungeons(mapId, difficulty).size() >= nodesOfMap && dungeons.GetMapInfo(mapId);
}
bool WorldMapUtils::CanMoveNextRegion(int mapId, Difficulty difficulty, const Dungeons& dungeons) {
    return MapIsValid(mapId + 1, difficulty, dungeons);
}
bool WorldMapUtils::CanMovePreviousRegion(int mapId, Difficulty difficulty, const Dungeons& dungeons) {
    return MapIsValid(mapId - 1, difficulty, dungeons);
}

bool WorldMapUtils::NextNodeIsValid(int nodeId, const WorldMapData& map, const Dungeons& dungeons) {
    return NodeIsValid(GetNextNodeId(nodeId, dungeons), map, dungeons);
}

// The tutorial is never valid, nor is an id without a dungeon. The stars are those of the whole
// account, not of one map or difficulty, and reaching requireStar exactly is enough.
bool WorldMapUtils::NodeIsValid(int nodeId, const WorldMapData& map, const Dungeons& dungeons) {
    auto dungeon = dungeons.GetDungeonInfo(nodeId);
    if (!dungeon || IsTutorial(nodeId, dungeons)) return false;
    if (dungeon->GetDifficulty() > GetHighestDifficultyPlayable(dungeons)) return false;
    return map.GetTotalStarCollected() >= dungeons.GetDifficultyInfo(dungeon->GetDifficulty())->requireStar;
}

int WorldMapUtils::GetNextNodeId(int nodeId, const Dungeons& dungeons) {
    auto dungeon = dungeons.GetDungeonInfo(nodeId);
    const auto difficulty = dungeon->GetDifficulty();
    // Inside a map the ids run on by one. After its last node comes the first node of the next
    // map, or, from the highest map, that of the first map one difficulty up.
    if (nodeId != dungeons.GetDungeonIdOfLastDungeonOfMap(dungeon->mapId, difficulty)) return nodeId + 1;
    auto& following =
        dungeon->mapId == dungeons.GetHighestMap()->id
            ? dungeons.GetListDungeons(dungeons.GetFirstMap()->id, ScenarioDifficulty(int(difficulty) + 1))
            : dungeons.GetListDungeons(dungeon->mapId + 1, difficulty);
    // With nothing configured to follow, the result is merely the next number and may name no
    // dungeon; NodeIsValid then turns it down.
    return following.empty() ? nodeId + 1 : following.front()->id;
}

}
