#pragma once
#include "game/records/items/item.h"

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

    void CraftItem(int recipeId, int visualId, int startTime);  // one that is running goes on as it was
    std::optional<CraftItemProgress> GetCraftItemProgress(int recipeId, int visualId) const;
    bool IsCrafting(int recipeId, int visualId) const { return GetCraftItemProgress(recipeId, visualId).has_value(); }
    std::vector<CraftItemProgress> GetAllCraftItemProgresses() const { return items; }
    void ReceiveItem(int recipeId, int visualId);

    bool IsClaimedInitRewards(CraftFeature feature) const;
    void ClaimInitRewards(CraftFeature feature) { initRewardsClaimed.push_back(feature); }
};

// What a seed is asked for. The bonus keeps the seeds of different keys apart.
struct RandomSeedKey {
    std::string key;
    int initBonusValue = 0;
};
RandomSeedKey CraftRandomSeedKey(EquipmentType type, Rarity rarity);
RandomSeedKey ReforgeRandomSeedKey(int collectId, RuneType runeType);
RandomSeedKey SalvageItemRandomSeedKey(const IItem& item);
RandomSeedKey ShopTreasureRandomSeedKey(const std::string& categoryName, int category, int quantity);
template <class ShopTreasureType>
RandomSeedKey ShopTreasureRandomSeedKey(ShopTreasureType category, int quantity) {
    return ShopTreasureRandomSeedKey(ToText(category), int(category), quantity);
}

// Seeds kept in the save, so that a roll can't be repeated by loading the game again.
struct SeedStream {
    RECORD(SeedStream)
    FIELD(OrderedMap<std::vector<int>>, randomSeeds);  // the next two of each key
    FIELD(int, timeCreateCharacter) = 0;

    int GetRandomSeed(const RandomSeedKey& key);  // each call moves the key on by one
    void Init(const RandomSeedKey& key);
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
