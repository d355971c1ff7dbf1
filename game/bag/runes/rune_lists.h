#pragma once
#include "game/records/items/item.h"
#include "game/records/items/rune_kinds.h"

// Filter and orders for lists of runes.
namespace items {

bool IsOnRuneTab(RuneType type, RuneInventoryTabType tab);
IGetCollectDataRule GetRuneWithTypeRule(RuneInventoryTabType tab);  // leaves out empty stacks

int RuneComparer(const Ref<ICollectData>& x, const Ref<ICollectData>& y);       // the rarest first
int MixedRuneComparer(const Ref<ICollectData>& x, const Ref<ICollectData>& y);  // by type, then the rarest first

}
