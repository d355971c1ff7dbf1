#pragma once
#include "game/records/items/equipment.h"

namespace lobby {
using namespace engine;

// Samples of what can drop in a node's dungeon, the best first. They are rolled once, for the hero who asks first.
const std::vector<Ref<items::EquipmentConfigId>>& GetListRewardCanReceive(int nodeId);
// So many of them, from both ends: the best alone would hide what is common.
std::vector<Ref<items::EquipmentConfigId>> PickRewards(int nodeId, std::size_t most);

}
