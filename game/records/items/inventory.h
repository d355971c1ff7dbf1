#pragma once
#include "game/records/items/equipment.h"
#include "game/records/items/pet.h"

namespace items {

// Potions and tickets.
struct BoostItemCollectData {
    RECORD(BoostItemCollectData)
    FIELD(int, collectID) = 0;
    PROPERTY(CollectType, collectType) { return CollectType::CONSUME; }
    FIELD(items::BoostItemType, BoostItemType) = items::BoostItemType::HpPotion;
    FIELD(int, quantity) = 0;
};

struct MemoryShardCollectData {
    RECORD(MemoryShardCollectData)
    PROPERTY(int, collectID) { return mirrorId * 1000 + shardId; }
    PROPERTY(CollectType, collectType) { return CollectType::MEMORY_SHARD; }
    FIELD(int, mirrorId) = 0;
    FIELD(int, shardId) = 0;
};

// All runes of one type and rarity.
class Rune : public Object {
    RECORD(Rune)
    Rune() = default;
    Rune(int collectId, int count, RuneType type, RuneRarity rarity)
        : collectId(collectId), type(type), rarity(rarity), mCount(count) {}

    FIELD(int, collectId) = 0;
    FIELD(RuneType, type) = RuneType(0);
    FIELD(RuneRarity, rarity) = RuneRarity(0);
    FIELD(int, mCount) = 0;
    PROPERTY(int, count) { return mCount; }
    void Setcount(int value) { mCount = value; }

    bool IsIncreasableBy(int number) const { return number <= 0 || mCount <= INT32_MAX - number; }
    bool IsDecreasableBy(int number) const { return mCount >= number; }
    bool IncreaseBy(int number);  // false: refused, and the count stays
    bool DecreaseBy(int number);
};

class CraftingMaterial : public Object {
    RECORD(CraftingMaterial)
    CraftingMaterial() = default;
    CraftingMaterial(int collectId, int quantity, CraftingMaterialType type, Rarity rarity)
        : collectID(collectId), type(type), rarity(rarity), quantity(quantity) {}

    FIELD(int, collectID) = 0;
    FIELD(CraftingMaterialType, type) = CraftingMaterialType::POWDER;
    FIELD(Rarity, rarity) = Rarity::DAMAGED;
    FIELD(int, quantity) = 0;
};

// Everything that a hero owns. The keys are collect ids in decimal, those of boost items the names of their types.
class InventoryData : public Object {
    RECORD(InventoryData)
    InventoryData();

    FIELD(OrderedMap<Ref<EquipmentCollectData>>, equipmentCollectDatas);
    FIELD(OrderedMap<BoostItemCollectData>, boostItemCollectDatas);
    FIELD(OrderedMap<MemoryShardCollectData>, memoryShardCollectDatas);
    FIELD(OrderedMap<Ref<PetCollectData>>, petCollectDatas);
    FIELD(std::vector<Ref<Rune>>, runes);
    FIELD(std::vector<Ref<CraftingMaterial>>, materials);
    FIELD(int, expandLevel) = 0;  // how often the storage was enlarged

    void IncreaseInventoryExpandLevel(int value) { expandLevel += std::abs(value); }
    BoostItemCollectData& GetBoostItemCollectData(BoostItemType type);
    void AddQuantityOfBoostItem(BoostItemType type, int quantity);
};

}
