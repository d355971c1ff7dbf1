#pragma once
#include "game/records/items/item_types.h"

namespace items {

// An item in the making.
struct CraftItemProgress {
    RECORD(CraftItemProgress)
    FIELD(int, recipeId) = 0;
    FIELD(int, visualId) = 0;
    FIELD(int, startTime) = 0;
};

ENUM(CraftFeature, CRAFT = 0, SALVAGE)

class CraftingData : public Object {
    RECORD(CraftingData)
    FIELD(std::vector<CraftItemProgress>, items);
    FIELD(std::vector<CraftFeature>, initRewardsClaimed);
};

// Seeds kept in the save, so that a roll can't be repeated by loading the game again.
struct SeedStream {
    RECORD(SeedStream)
    FIELD(OrderedMap<std::vector<int>>, randomSeeds);  // the next two of each key
    FIELD(int, timeCreateCharacter) = 0;
};

class RandomSeedData : public Object {
    RECORD(RandomSeedData)
    FIELD(SeedStream, craftRandomSeedData);
    FIELD(SeedStream, shopTreasureRandomSeedData);
    FIELD(SeedStream, reforgeRandomSeedData);
    FIELD(SeedStream, salvageItemRandomSeedData);
    void SetTimeCreateCharacter(int seconds) {
        for (auto* stream :
             {&craftRandomSeedData, &shopTreasureRandomSeedData, &reforgeRandomSeedData, &salvageItemRandomSeedData})
            stream->timeCreateCharacter = seconds;
    }
};

}
