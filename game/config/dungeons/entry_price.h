#pragma once
#include "engine/core/describe.h"

namespace config {
using namespace engine;

// What entering a mode costs from the day's `entry`-th time on, in crystals.
struct EntryPrice {
    RECORD(EntryPrice)
    FIELD(int, entry) = 1;
    FIELD(int, cost) = 0;
};

// For the day's entry of this number. Before all rows it is free.
inline EntryPrice PriceOfEntry(const OrderedMap<EntryPrice>& prices, int entryCount) {
    EntryPrice best;
    for (auto& [key, price] : prices)
        if (price.entry <= entryCount && price.entry >= best.entry) best = price;
    return best;
}

}
