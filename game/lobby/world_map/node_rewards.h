#pragma once
#include "game/records/items/equipment.h"

namespace lobby {
using namespace engine;

// Samples of what can drop in a node's dungeon, the best first. They are rolled once, for the hero who asks first.
const std::vector<Ref<items::EquipmentConfigId>>& GetListRewardCanReceive(int nodeId);

}
