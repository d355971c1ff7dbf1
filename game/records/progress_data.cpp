#include "game/records/progress_data.h"

namespace lobby {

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
