#pragma once
#include "game/records/items/item_types.h"
#include <set>

namespace dungeon {
using namespace engine;

// What is known about the current run.
// TODO(dungeon): its statistics and rewards
class DungeonDataManager : public RegionObject {
public:
    float GetMaxHp() const { return maxHp; }  // the hero's
    void SetMaxHp(float value) { maxHp = value; }

    bool IsUsedBoostItem(items::BoostItemType type) const { return usedBoostItems.contains(type); }
    void SetUseBoostItem(items::BoostItemType type, bool used) {
        if (used) usedBoostItems.insert(type);
        else usedBoostItems.erase(type);
    }

private:
    float maxHp = 0;
    std::set<items::BoostItemType> usedBoostItems;
};

}
