#include "game/records/progress_data.h"
#include "game/app/time_utils.h"

namespace lobby {

void NodeProgress::SetNodeStatus(NodeStatus to) {
    status = to;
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
    for (auto& [id, node] : nodeDict) stars += std::max(int(node->status), 0);
    return stars;
}

void WorldMapData::OpenStarChest(int chestId) {
    if (!IsStarChestOpened(chestId)) starChestOpened.push_back(chestId);
}
bool WorldMapData::IsStarChestOpened(int chestId) const { return std::ranges::count(starChestOpened, chestId) > 0; }

void WorldMapData::LoadDataSave(int startNode) {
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

}
