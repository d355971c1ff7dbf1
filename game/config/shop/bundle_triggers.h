#pragma once
#include "engine/core/describe.h"

namespace config {
using namespace engine;

// When a category of bundles offers itself. Those without a remark ask for the screen of their name.
ENUM(BundleTriggerType, DEFAULT = 0,  // never
     LOSE,                            // a dungeon between these two was lost: 1_1_NORMAL;1_10_NORMAL
     OUT_OF_STOCK,                    // of SoulTicket, ExpTicket or HpPotion
     LOGIN,                           // never
     MAIN, WORLDMAP, SHOP_RESOURCES, SHOP_TREASURE, SHOP_VENDOR,
     INTERVAL,  // so many seconds since the category was shown
     INVENTORY,
     RATE,            // by chance, in per cent
     AVAILABLE_TIME,  // between two days: 1/3/2021;15/3/2021
     CHEST,
     LEVEL,            // at most
     GLOBAL_INTERVAL,  // so many seconds since any category was shown on the screen
     PET_LIST)

// One entry of a list, such as RATE=30.
struct BundleTriggerInfo {
    explicit BundleTriggerInfo(std::string_view entry);
    BundleTriggerType GetBundleTriggerType() const { return ToEnum(type, BundleTriggerType::DEFAULT); }
    std::string type, cookies;
};
using BundleTriggers = std::vector<BundleTriggerInfo>;  // all must hold

}
