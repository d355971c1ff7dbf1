#pragma once
#include "game/records/items/equipment.h"
#include "game/records/items/pet.h"
#include "game/records/items/rune_kinds.h"

namespace items {

// Potions and tickets.
struct BoostItemCollectData {
    RECORD(BoostItemCollectData)
    FIELD(int, collectID) = 0;
    PROPERTY(CollectType, collectType) { return CollectType::CONSUME; }
    FIELD(items::BoostItemType, BoostItemType) = items::BoostItemType::HpPotion;
    FIELD(int, quantity) = 0;
    void AddQuantity(int amount);  // only a positive one
    void Consume();                // one, if there is one
};

struct MemoryShardCollectData {
    RECORD(MemoryShardCollectData)
    PROPERTY(int, collectID) { return mirrorId * 1000 + shardId; }
    PROPERTY(CollectType, collectType) { return CollectType::MEMORY_SHARD; }
    FIELD(int, mirrorId) = 0;
    FIELD(int, shardId) = 0;
};

// All runes of one type and rarity.
class Rune : public ICollectData {
    RECORD(Rune)
    Rune() = default;
    Rune(int collectId, int count, RuneType type, RuneRarity rarity)
        : collectId(collectId), type(type), rarity(rarity), mCount(count) {}

    FIELD(int, collectId) = 0;
    FIELD(RuneType, type) = RuneType(0);
    FIELD(RuneRarity, rarity) = RuneRarity(0);
    FIELD(int, mCount) = 0;
    PROPERTY(int, count) { return mCount; }
    void SetCount(int value) { mCount = value; }

    int GetCollectID() const override { return collectId; }
    CollectType collectType() const override { return CollectType::RUNE; }
    bool IsIncreasableBy(int number) const;
    bool IncreaseBy(int number);  // false: unchanged
    bool IsDecreasableBy(int number) const { return mCount >= number; }
    bool DecreaseBy(int number);
};

class CraftingMaterial : public ICollectData {
    RECORD(CraftingMaterial)
    CraftingMaterial() = default;
    CraftingMaterial(int collectId, int quantity, CraftingMaterialType type, Rarity rarity)
        : collectID(collectId), type(type), rarity(rarity), quantity(quantity) {}

    FIELD(int, collectID) = 0;
    FIELD(CraftingMaterialType, type) = CraftingMaterialType::POWDER;
    FIELD(Rarity, rarity) = Rarity::DAMAGED;
    FIELD(int, quantity) = 0;

    int GetCollectID() const override { return collectID; }
    CollectType collectType() const override { return CollectType::MATERIAL; }
    bool IsIncreasableBy(int amount) const;
    bool Add(int amount);  // false: unchanged
    bool IsConsumable(int amount) const { return quantity >= amount; }
    bool Consume(int amount);
};

// What a reforge has made of a piece, until its owner takes it or keeps the old one.
class ReforgeChoice : public Object {
    RECORD(ReforgeChoice)
    ReforgeChoice() = default;
    ReforgeChoice(int collectId, ReforgeType type, const Ref<EquipmentConfigId>& reforged)
        : collectID(collectId), type(type), reforged(reforged) {}

    FIELD(int, collectID) = 0;
    FIELD(ReforgeType, type) = ReforgeType::Undefined;
    FIELD(Ref<EquipmentConfigId>, reforged);
};

using CollectDatas = std::vector<Ref<ICollectData>>;

// Everything that a hero owns. The keys are collect ids in decimal, those of boost items the names of their types.
// Something new gets the smallest free id of its kind, so ids come again. A list needs neither rule nor comparer.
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
    FIELD(Ref<ReforgeChoice>, reforgeChoice);
    FIELD(std::vector<int>, toldAsStronger);  // gear of which the last start has told, by collectID

    using Rule = IGetCollectDataRule;
    using Comparer = CollectDataComparer;

    // ---- Equipment
    Ref<EquipmentCollectData> AddNewEquipment(const Ref<EquipmentConfigId>& configId);
    Ref<EquipmentCollectData> AddEquipmentToCollect(const Ref<EquipmentConfigId>& configId, int collectID);
    int TotalEquipmentCount() const { return int(equipmentCollectDatas.size()); }
    Ref<EquipmentCollectData> GetEquipmentCollectData(int collectId) const;  // or none
    Equipments GetAllEquipmentCollectDatas() const;
    CollectDatas EquipmentList(const Rule& rule = {}, const Comparer& comparer = {}) const;
    CollectDatas ToList(CollectType collectType, const Comparer& comparer = {}, const Rule& rule = {}) const;
    void ReplaceEquipment(int collectID, const Ref<EquipmentCollectData>& item);
    // Its runes go back to their stacks and pets take it off; the hero's slots and locks are left as they are.
    void RemoveEquipment(const Ref<EquipmentCollectData>& item);

    int GetInventoryExpandLevel() const { return expandLevel; }
    void IncreaseInventoryExpandLevel(int value) { expandLevel += std::abs(value); }
    void SetExpandLevel(int level) { expandLevel = level; }

    // ---- Potions and tickets
    BoostItemCollectData& GetBoostItemCollectData(BoostItemType type);
    int GetQuantityOfBoostItem(BoostItemType type) { return GetBoostItemCollectData(type).quantity; }
    void AddQuantityOfBoostItem(BoostItemType type, int quantity);
    void ConsumeBoostItem(BoostItemType type) { GetBoostItemCollectData(type).Consume(); }

    // ---- Memory shards
    const MemoryShardCollectData& AddMemoryShard(int mirrorId, int shardId);
    bool HasCollectedShard(int mirrorId, int shardId) const;
    std::vector<MemoryShardCollectData> GetListShardCollectedOfMirror(int mirrorId) const;  // by shard

    // ---- Pets
    Ref<PetCollectData> AddNewPet(const Ref<PetConfigId>& petConfigId);
    Ref<PetCollectData> AddPetToCollect(const Ref<PetConfigId>& petConfigId, int collectID);
    int TotalPetCount() const { return int(petCollectDatas.size()); }
    Ref<PetCollectData> GetPetCollectData(int collectId) const;  // or none
    std::vector<Ref<PetCollectData>> GetAllPetCollectDatas() const;
    CollectDatas GetPetList(const Rule& rule = {}, const Comparer& comparer = {}) const;
    Ref<PetCollectData> FindPetWearing(int equipmentCollectId) const;  // or none
    void RemovePet(const Ref<PetCollectData>& pet);

    // ---- Runes. Adding or removing makes the stack if it is missing; false: its count is unchanged.
    Ref<Rune> FindRune(RuneType type, RuneRarity rarity) const;  // or none
    int GetRuneCount(RuneType type, RuneRarity rarity) const;
    bool AddRune(RuneType type, RuneRarity rarity, int number);
    bool RemoveRune(RuneType type, RuneRarity rarity, int number);
    std::vector<Ref<Rune>> GetAllRunes() const { return runes; }
    CollectDatas GetRuneList(const Rule& rule = {}, const Comparer& comparer = {}) const;
    int FindAvailableCollectIdForRune() const;

    // ---- Runes in sockets. What can't be done raises and changes no slot and no count; the result is the rune's
    // stack.
    void CheckIfRuneIsSufficient(EquipmentCollectData& item, int slotIndex, RuneType type, RuneRarity rarity) const;
    void CheckIfRunesHaveEnoughStorage(EquipmentCollectData& item, int slotIndex);
    void CheckIfRunesHaveEnoughStorage(EquipmentCollectData& item);
    Ref<Rune> EquipRuneSlotOfEquipment(EquipmentCollectData& item, int slotIndex, RuneType type, RuneRarity rarity);
    Ref<Rune> UnequipRuneSlotOfEquipment(EquipmentCollectData& item, int slotIndex);
    void UnequipRuneSlotsOfEquipment(EquipmentCollectData& item);
    struct RuneExchange {
        Ref<Rune> runeToReturn, runeToTake;
    };
    RuneExchange ReplaceRuneSlotOfEquipment(EquipmentCollectData& item, int slotIndex, RuneType type,
                                            RuneRarity rarity);

    // ---- Crafting materials, kept like runes. Without a type they are powder.
    Ref<CraftingMaterial> GetMaterial(CraftingMaterialType type, Rarity rarity) const;  // or none
    int GetMaterialCount(CraftingMaterialType type, Rarity rarity) const;
    void AddMaterial(CraftingMaterialType type, Rarity rarity, int amount);
    bool ConsumeMaterial(CraftingMaterialType type, Rarity rarity, int amount);
    Ref<CraftingMaterial> GetMaterial(Rarity rarity) const { return GetMaterial(CraftingMaterialType::POWDER, rarity); }
    int GetMaterialCount(Rarity rarity) const { return GetMaterialCount(CraftingMaterialType::POWDER, rarity); }
    void AddMaterial(Rarity rarity, int amount) { AddMaterial(CraftingMaterialType::POWDER, rarity, amount); }
    bool ConsumeMaterial(Rarity rarity, int amount) {
        return ConsumeMaterial(CraftingMaterialType::POWDER, rarity, amount);
    }
    std::vector<Ref<CraftingMaterial>> GetAllCraftingMaterials() const { return materials; }
    CollectDatas GetMaterialList(const Rule& rule = {}, const Comparer& comparer = {}) const;
    int FindAvailableCollectIdForMaterial() const;

private:
    Ref<Rune> StackOf(RuneType type, RuneRarity rarity);
    Ref<CraftingMaterial> StackOf(CraftingMaterialType type, Rarity rarity);
    void CheckHasRune(RuneType type, RuneRarity rarity) const;
};

}
