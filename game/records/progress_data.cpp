/*
 * Records how far a hero has come on the world map and in the tower. Map nodes are held in a
 * dictionary by id and have to be added, by LoadDataSave or ValidateWithConfig, before a change to
 * them can last. Tower floors are a list in ascending order, which its ValidateWithConfig extends
 * and the searches for the highest floor rely on. Clearing a floor raises its status and opens the
 * one above.
 */
#include "game/records/progress_data.h"
#include "engine/core/log.h"
#include "game/app/time_utils.h"

namespace lobby {

void NodeProgress::SetNodeStatus(NodeStatus to) {
    status = to;
    // An empty text means never cleared, so a later clear with more stars keeps the first stamp.
    if (to > NodeStatus::UNLOCKED && firstTimeClear.empty()) firstTimeClear = app::TimeUtils::CurrentTime().Text();
}

void NodeProgress::UpdateLose() {
    if (!IsCleared()) ++loseBeforeClear;
}

Ref<NodeProgress> WorldMapData::GetNodeProgress(int nodeId) const {
    auto* node = nodeDict.Find(std::to_string(nodeId));
    return node ? *node : Make<NodeProgress>(nodeId);
}
int WorldMapData::GetTotalStarCollected() const {
    int stars = 0;
    // LOCKED is -1 and would take a star off the sum. Nodes at THREE_STAR, UNLOCKED and LOCKED
    // give 3 + 0 + 0 = 3.
    for (auto& [id, node] : nodeDict) stars += std::max(int(node->status), 0);
    return stars;
}

void WorldMapData::OpenStarChest(int chestId) {
    if (!IsStarChestOpened(chestId)) starChestOpened.push_back(chestId);
}
bool WorldMapData::IsStarChestOpened(int chestId) const { return std::ranges::count(starChestOpened, chestId) > 0; }

void WorldMapData::LoadDataSave(int startNode) {
    // With startNode 3, nodes 0, 1 and 2 get one star and node 3 is unlocked; with 0 or less, only
    // node 0 is unlocked.
    for (int id = 0; id < startNode; ++id) AddNode(id)->SetNodeStatus(NodeStatus::ONE_STAR);
    AddNode(std::max(startNode, 0))->SetNodeStatus(NodeStatus::UNLOCKED);
}
void WorldMapData::ValidateWithConfig(const std::vector<int>& dungeonIds) {
    for (int id : dungeonIds) AddNode(id);
}
Ref<NodeProgress> WorldMapData::AddNode(int nodeId) {
    auto& node = nodeDict[std::to_string(nodeId)];
    if (!node) node = Make<NodeProgress>(nodeId);
    return node;
}

// ---- The tower

void BloodyTowerFloorData::UpdateStatus(FloorStatus status) {
    Log("{}", ToText(status));
    // This needs the enum to stay in ascending order. A replay with fewer stars keeps the better
    // result.
    floorStatus = std::max(floorStatus, status);
}

void BloodyTowerProgressData::ValidateWithConfig(int highestFloor) {
    auto& floors = bloodyTowerFloorDatas;
    // Floors are added only behind the last one: if that is 5 and highestFloor is 7, then 6 and 7
    // follow.
    for (int floor = floors.empty() ? 1 : floors.back()->floor + 1; floor <= highestFloor; ++floor)
        floors.emplace_back(Make<BloodyTowerFloorData>())->floor = floor;
    // The first floor has none below it, so it counts as reached.
    bool isReached = true;
    for (auto& floor : floors) {
        if (isReached && floor->floorStatus == FloorStatus::Locked) floor->UpdateStatus(FloorStatus::Unlocked);
        isReached = floor->Stars() > 0;
    }
}

Ref<BloodyTowerFloorData> BloodyTowerProgressData::GetBloodyTowerFloorData(int floor) const {
    for (auto& data : bloodyTowerFloorDatas)
        if (data->floor == floor) return data;
    return {};
}

int BloodyTowerProgressData::GetHighestFloorUnlocked() const { return HighestFloorAbove(FloorStatus::Locked, 1); }
int BloodyTowerProgressData::GetHighestClearedFloor() const { return HighestFloorAbove(FloorStatus::Unlocked, 0); }

int BloodyTowerProgressData::HighestFloorAbove(FloorStatus status, int otherwise) const {
    int highest = otherwise;
    // The last match wins, which is the highest floor only because the list ascends.
    for (auto& data : bloodyTowerFloorDatas)
        if (data->floorStatus > status) highest = data->floor;
    return highest;
}

void BloodyTowerProgressData::OnEnterTower() {
    ++entryCount;
    lastTimePlay = std::max(lastTimePlay, app::TimeUtils::CurrentTimeInSecond());
}

Ref<BloodyTowerFloorData> BloodyTowerProgressData::ClearFloor(int floor, int star) {
    auto cleared = GetBloodyTowerFloorData(floor);
    if (!cleared) return {};
    // Two stars give 2 + 2 = 4, Cleared2Star. A number outside 1 to 3 gives Unlocked, which can't
    // lower a cleared floor.
    cleared->UpdateStatus(FloorStatus(int(FloorStatus::Unlocked) + (star >= 1 && star <= 3 ? star : 0)));
    auto next = GetBloodyTowerFloorData(floor + 1);
    if (!next || next->floorStatus != FloorStatus::Locked) return {};
    next->UpdateStatus(FloorStatus::Unlocked);
    return next;
}

void BloodyTowerProgressData::UnlockAllFloor() {
    for (auto& floor : bloodyTowerFloorDatas)
        if (!floor->IsOpen()) floor->UpdateStatus(FloorStatus::Unlocked);
}

void BloodyTowerProgressData::ResetEntry() {
    if (app::TimeUtils::IsThroughNewDay(lastTimePlay, app::TimeUtils::CurrentTimeInSecond())) entryCount = 0;
}

}
