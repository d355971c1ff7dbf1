#pragma once
#include "game/items/display/inventory_view.h"

// Which equipment a grid lists, and in which order.
namespace items {

IGetCollectDataRule GetEquipmentWithTypeRule(InventoryType type);  // what neither the current hero nor his pets wear
InventoryType InventoryTypeOf(EquipmentType type);                 // the tab that lists it; CONSUME for no type

// Strongest first. It never answers "equal", so only QuickSort may be given it.
int EquipmentPowerComparer(const Ref<ICollectData>& x, const Ref<ICollectData>& y);
CollectDataComparer EquipmentPowerComparerForOneSort();  // the same, but it weighs each item only once
// By tier, rarity, enhancement and type, each descending; then by collect id.
int EquipmentCollectDataComparer(const Ref<ICollectData>& x, const Ref<ICollectData>& y);

}
