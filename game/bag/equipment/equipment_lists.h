#pragma once
#include "game/items/display/inventory_view.h"

// Which equipment a grid lists, and in which order.
namespace items {

IGetCollectDataRule GetEquipmentWithTypeRule(InventoryType type);  // what neither the current hero nor his pets wear
InventoryType InventoryTypeOf(EquipmentType type);                 // the tab that lists it; CONSUME for no type

// Strongest first, for one sort: it weighs each item once. It never answers "equal", so only QuickSort may be given it.
CollectDataComparer EquipmentPowerComparer();
// Sorts by tier, rarity, enhancement and type, each descending; then by collect id.
int EquipmentCollectDataComparer(const Ref<ICollectData>& x, const Ref<ICollectData>& y);

}
