#include "game/records/progress_data.h"
#include "game/app/time_utils.h"

namespace lobby {

void NodeProgress::SetNodeStatus(NodeStatus to) {
    status = to;
    if (to > NodeStatus::UNLOCKED && firstTimeClear.empty()) firstTimeClear = app::TimeUtils::CurrentTime().Text();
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

// TODO(dungeon): begin at the node that highestDungeonUnlockWhenInit names, with one star on all before it
void WorldMapData::LoadDataSave() { AddNode(0)->status = NodeStatus::UNLOCKED; }
void WorldMapData::ValidateWithConfig(const std::vector<int>& dungeonIds) {
    for (int id : dungeonIds) AddNode(id);
}
Ref<NodeProgress> WorldMapData::AddNode(int nodeId) {
    auto& node = nodeDict[std::to_string(nodeId)];
    if (!node) node = Make<NodeProgress>(nodeId);
    return node;
}

}
