#pragma once
#include "game/config/shop/package_tables.h"

// Packages for heroes who have bought none of them yet.
namespace shop {
using namespace engine;

// Those that are open to the current hero, by their levels; also as if he had another level.
config::FirstTimePurchaseConfig::Products GetFirstTimePurchaseProductInfos();
config::FirstTimePurchaseConfig::Products GetFirstTimePurchaseProductInfos(int level);
// The first of the greatest order; an empty one of an empty list.
Ref<config::FirstTimePurchaseProductInfo> GetPriorityProduct(const config::FirstTimePurchaseConfig::Products& products);

}
