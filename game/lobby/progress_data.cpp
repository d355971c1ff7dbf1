#include "game/lobby/progress_data.h"
#include "game/config/dungeon_config.h"

namespace lobby {

void WorldMapData::LoadDataSave() { AddNode(0)->status = NodeStatus::UNLOCKED; }
void WorldMapData::ValidateWithConfig(const config::DungeonConfig& config) {
    for (auto& [key, dungeon] : config.dungeons) AddNode(dungeon->id);
}
Ref<NodeProgress> WorldMapData::AddNode(int nodeId) {
    auto& node = nodeDict[std::to_string(nodeId)];
    if (!node) node = Make<NodeProgress>(nodeId);
    return node;
}

}
