#include "game/lobby/progress_data.h"

namespace lobby {

Ref<NodeProgress> WorldMapData::AddNode(int nodeId) {
    auto& node = nodeDict[std::to_string(nodeId)];
    if (!node) node = Make<NodeProgress>(nodeId);
    return node;
}

}
