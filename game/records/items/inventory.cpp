/*
 * Stores what a player owns and moves runes between their stacks and the sockets of equipment.
 * Equipment, pets and shards sit in maps keyed by collect id in decimal, while runes and crafting
 * materials are lists with one stack for each type and rarity. Operations on sockets run their
 * checks first and raise on failure, then change stack and slot. Plain stack changes report
 * refusal through a bool instead. Removing an item also gives back its runes and clears the
 * references that pets and the pending reforge choice have to it.
 */
#include "game/records/items/inventory.h"
#include "engine/core/lists.h"
#include "game/app/collections.h"
#include "game/records/saturated.h"
#include <algorithm>

namespace items {
namespace {

std::string KeyOf(int collectId) { return std::to_string(collectId); }

// Fills gaps first: with 1, 2 and 4 taken it gives 3. The id of a removed entry is therefore
// handed out again, so references to it must be cleared on removal.
template <class T>
int SmallestFreeId(const OrderedMap<T>& owned) {
    int id = 1;
    while (owned.Contains(KeyOf(id))) ++id;
    return id;
}

// For lists, whose entries carry their id themselves instead of having it as a key.
template <class T>
int SmallestFreeId(const std::vector<Ref<T>>& stacks) {
    int id = 1;
    while (std::any_of(stacks.begin(), stacks.end(), [&](auto& stack) { return stack->GetCollectID() == id; })) ++id;
    return id;
}

// Raises rather than letting a new entry overwrite an owned one under the same key.
template <class T>
void CheckIsFree(const OrderedMap<T>& owned, int collectId) {
    if (owned.Contains(KeyOf(collectId)))
        Raise(ErrorKind::InvalidOperation, "collect id " + KeyOf(collectId) + " is taken");
}

// An empty rule lets everything through, and an empty comparer keeps the stored order. The list
// holds references to the owned entries themselves, so changing one changes the inventory.
template <class T>
CollectDatas Listed(const std::vector<Ref<T>>& all, const InventoryData::Rule& rule,
                    const InventoryData::Comparer& comparer) {
    CollectDatas list;
    for (Ref<ICollectData> entry : all)
        if (!rule || rule(entry)) list.push_back(entry);
    if (comparer) app::QuickSort(list, comparer);
    return list;
}

// Marked noreturn, so that SlotOf may end with it without returning a slot.
template <class... A>
[[noreturn]] void Refuse(fmt::format_string<A...> why, A&&... values) {
    Raise(ErrorKind::InvalidOperation, fmt::format(why, std::forward<A>(values)...));
}

// Turns the null pointer for an unknown index into an error, so callers may index runeSlots
// directly once this has passed.
RuneSlot& SlotOf(EquipmentCollectData& item, int slotIndex) {
    if (auto* slot = item.FindRuneSlot(slotIndex)) return *slot;
    Refuse("Equipment does not have rune slot of index '{}'", slotIndex);
}

// All or nothing: a negative amount or a sum too large for an int returns false and leaves the
// count as it was.
bool AddTo(int& count, int amount) {
    if (amount < 0 || app::IntMethods::IsSumOverflowWith(count, amount)) return false;
    count += amount;
    return true;
}

// Never takes a part: with 3 in stock, taking 3 leaves 0, while taking 4 returns false and leaves
// 3.
bool TakeFrom(int& count, int amount) {
    if (count < amount) return false;
    count = player_data::Saturated(std::int64_t(count) - amount);
    return true;
}

}

// Caps the sum where AddTo would refuse it, and ignores amounts of 0 or less.
void BoostItemCollectData::AddQuantity(int amount) {
    if (amount > 0) quantity = player_data::Saturated(std::int64_t(quantity) + amount);
}
// With none left this does nothing, and the caller isn't told.
void BoostItemCollectData::Consume() { TakeFrom(quantity, 1); }

bool Rune::IsIncreasableBy(int number) const { return !app::IntMethods::IsSumOverflowWith(mCount, number); }
bool Rune::IncreaseBy(int number) { return AddTo(mCount, number); }
bool Rune::DecreaseBy(int number) { return TakeFrom(mCount, number); }

bool CraftingMaterial::IsIncreasableBy(int amount) const {
    return !app::IntMethods::IsSumOverflowWith(quantity, amount);
}
bool CraftingMaterial::Add(int amount) { return AddTo(quantity, amount); }
bool CraftingMaterial::Consume(int amount) { return TakeFrom(quantity, amount); }

// Looking up a type creates its entry, so a new inventory has these three from the start, with no
// need to add any first.
InventoryData::InventoryData() {
    for (auto type : {BoostItemType::HpPotion, BoostItemType::BonusExpGainTicket, BoostItemType::BonusSoulGainTicket})
        GetBoostItemCollectData(type);
}

// ---- Equipment

Ref<EquipmentCollectData> InventoryData::AddNewEquipment(const Ref<EquipmentConfigId>& configId) {
    return AddEquipmentToCollect(configId, SmallestFreeId(equipmentCollectDatas));
}

Ref<EquipmentCollectData> InventoryData::AddEquipmentToCollect(const Ref<EquipmentConfigId>& configId, int collectID) {
    // Comes before the definition is touched, so a taken id leaves the caller's object unchanged.
    CheckIsFree(equipmentCollectDatas, collectID);
    // The definition is not copied: the caller's own object gets the id and is held by the new
    // item.
    configId->collectId = collectID;
    return equipmentCollectDatas[KeyOf(collectID)] = Make<EquipmentCollectData>(configId, collectID);
}

Ref<EquipmentCollectData> InventoryData::GetEquipmentCollectData(int collectId) const {
    // The quick way, which trusts the key only if the item under it carries the same id.
    if (auto* item = equipmentCollectDatas.Find(KeyOf(collectId)); item && (*item)->collectID == collectId)
        return *item;
    // An item can be stored under a key that differs from its collectID, so search by the field
    // before giving up.
    for (auto& [key, item] : equipmentCollectDatas)
        if (item->collectID == collectId) return item;
    return {};
}

Equipments InventoryData::GetAllEquipmentCollectDatas() const { return ValuesOf(equipmentCollectDatas); }

CollectDatas InventoryData::EquipmentList(const Rule& rule, const Comparer& comparer) const {
    return Listed(GetAllEquipmentCollectDatas(), rule, comparer);
}

// Only equipment can be listed this way; other types give an empty list.
CollectDatas InventoryData::ToList(CollectType collectType, const Comparer& comparer, const Rule& rule) const {
    return collectType == CollectType::EQUIPMENT ? EquipmentList(rule, comparer) : CollectDatas();
}

// The item takes the id in any case, but it is stored only where that id is already owned; nothing
// is added.
void InventoryData::ReplaceEquipment(int collectID, const Ref<EquipmentCollectData>& item) {
    item->collectID = collectID;
    if (auto* stored = equipmentCollectDatas.Find(KeyOf(collectID))) *stored = item;
}

void InventoryData::RemoveEquipment(const Ref<EquipmentCollectData>& item) {
    const std::string key = KeyOf(item->collectID);
    auto* stored = equipmentCollectDatas.Find(key);
    if (!stored) return;
    // Uses the stored item, since the caller's may be another object with the same id. This step
    // can raise when a stack has no room, so it comes before anything else is cleared, and the
    // item then stays owned.
    UnequipRuneSlotsOfEquipment(**stored);
    // Pets refer to equipment by id alone. A leftover id would make the pet wear whichever new
    // item gets that id next.
    for (auto& [petKey, pet] : petCollectDatas)
        if (auto& worn = pet->petEquippedEquipmentData; worn.IsEquippedEquipment(item->collectID))
            worn.UnEquipEquipment(item->configId->EquipmentType);
    // Compared by id, not by object, for the same reason.
    if (reforgeChoice && reforgeChoice->collectID == item->collectID) reforgeChoice = nullptr;
    // Comes last, because the pointer found above leads into this map.
    equipmentCollectDatas.Remove(key);
}

// ---- Potions and tickets

BoostItemCollectData& InventoryData::GetBoostItemCollectData(BoostItemType type) {
    auto& item = boostItemCollectDatas[ToText(type)];
    // A newly created entry has the default type, so the type is written on each lookup.
    item.BoostItemType = type;
    return item;
}

void InventoryData::AddQuantityOfBoostItem(BoostItemType type, int quantity) {
    GetBoostItemCollectData(type).AddQuantity(quantity);
}

// ---- Memory shards

const MemoryShardCollectData& InventoryData::AddMemoryShard(int mirrorId, int shardId) {
    const MemoryShardCollectData shard{mirrorId, shardId};
    // The key comes from the shard's own collectID, and HasCollectedShard builds a temporary shard
    // to arrive at the same one.
    const std::string key = KeyOf(shard.collectID());
    // Adding a shard twice keeps the first entry.
    if (!memoryShardCollectDatas.Contains(key)) memoryShardCollectDatas[key] = shard;
    return memoryShardCollectDatas.At(key);
}

bool InventoryData::HasCollectedShard(int mirrorId, int shardId) const {
    return memoryShardCollectDatas.Contains(KeyOf(MemoryShardCollectData{mirrorId, shardId}.collectID()));
}

std::vector<MemoryShardCollectData> InventoryData::GetListShardCollectedOfMirror(int mirrorId) const {
    // Works on a copy of the values, so erasing the other mirrors' shards doesn't touch the
    // inventory. The sort is needed because the map goes by its keys and not by shardId.
    auto shards = ValuesOf(memoryShardCollectDatas);
    std::erase_if(shards, [&](auto& shard) { return shard.mirrorId != mirrorId; });
    std::sort(shards.begin(), shards.end(), [](auto& x, auto& y) { return x.shardId < y.shardId; });
    return shards;
}

// ---- Pets

Ref<PetCollectData> InventoryData::AddNewPet(const Ref<PetConfigId>& petConfigId) {
    return AddPetToCollect(petConfigId, SmallestFreeId(petCollectDatas));
}

// Raises if the id is taken. Pets and equipment number their ids separately, so a pet and an item
// may both have id 1.
Ref<PetCollectData> InventoryData::AddPetToCollect(const Ref<PetConfigId>& petConfigId, int collectID) {
    CheckIsFree(petCollectDatas, collectID);
    return petCollectDatas[KeyOf(collectID)] = Make<PetCollectData>(petConfigId, collectID);
}

// Looks at the key alone, without the search that equipment has; empty if there is no such pet.
Ref<PetCollectData> InventoryData::GetPetCollectData(int collectId) const {
    auto* pet = petCollectDatas.Find(KeyOf(collectId));
    return pet ? *pet : nullptr;
}

std::vector<Ref<PetCollectData>> InventoryData::GetAllPetCollectDatas() const { return ValuesOf(petCollectDatas); }

CollectDatas InventoryData::GetPetList(const Rule& rule, const Comparer& comparer) const {
    return Listed(GetAllPetCollectDatas(), rule, comparer);
}

// Gives the first match in the map's order, or an empty reference if no pet wears the item.
Ref<PetCollectData> InventoryData::FindPetWearing(int equipmentCollectId) const {
    for (auto& [key, pet] : petCollectDatas)
        if (pet->petEquippedEquipmentData.IsEquippedEquipment(equipmentCollectId)) return pet;
    return {};
}

// Equipment that the pet wore remains owned, as it is stored in a map of its own.
void InventoryData::RemovePet(const Ref<PetCollectData>& pet) { petCollectDatas.Remove(KeyOf(pet->collectID)); }

// ---- Runes

Ref<Rune> InventoryData::FindRune(RuneType type, RuneRarity rarity) const {
    for (auto& rune : runes)
        if (rune->type == type && rune->rarity == rarity) return rune;
    return {};
}

// Makes a missing stack with a count of 0 and the smallest free id. Use FindRune where a mere
// question must not add a stack.
Ref<Rune> InventoryData::StackOf(RuneType type, RuneRarity rarity) {
    if (auto rune = FindRune(type, rarity)) return rune;
    return runes.emplace_back(Make<Rune>(FindAvailableCollectIdForRune(), 0, type, rarity));
}

int InventoryData::GetRuneCount(RuneType type, RuneRarity rarity) const {
    auto rune = FindRune(type, rarity);
    return rune ? rune->count() : 0;
}

// False if the stack can't take the number; a stack created for the call remains, at 0.
bool InventoryData::AddRune(RuneType type, RuneRarity rarity, int number) {
    return StackOf(type, rarity)->IncreaseBy(number);
}

// A rune never owned gets a stack of 0 here, so removing 1 returns false just as for a used-up
// stack.
bool InventoryData::RemoveRune(RuneType type, RuneRarity rarity, int number) {
    return StackOf(type, rarity)->DecreaseBy(number);
}

CollectDatas InventoryData::GetRuneList(const Rule& rule, const Comparer& comparer) const {
    return Listed(runes, rule, comparer);
}

int InventoryData::FindAvailableCollectIdForRune() const { return SmallestFreeId(runes); }

// ---- Runes in sockets

void InventoryData::CheckHasRune(RuneType type, RuneRarity rarity) const {
    // Searches without creating a stack, so a failed check leaves the inventory as it was. No
    // stack and an empty stack raise different messages.
    auto rune = FindRune(type, rarity);
    if (!rune) Refuse("Not found rune of type '{}' rarity '{}'", ToText(type), ToText(rarity));
    if (!rune->IsDecreasableBy(1)) Refuse("Insufficient rune of type '{}' rarity '{}'", ToText(type), ToText(rarity));
}

void InventoryData::CheckIfRuneIsSufficient(EquipmentCollectData& item, int slotIndex, RuneType type,
                                            RuneRarity rarity) const {
    if (!SlotOf(item, slotIndex).isEmpty)
        Refuse("Rune slot of index '{}' is not empty, cannot equip other rune", slotIndex);
    CheckHasRune(type, rarity);
}

// Not const, because the socketed rune may have no stack yet; StackOf then makes the one it will
// return to.
void InventoryData::CheckIfRunesHaveEnoughStorage(EquipmentCollectData& item, int slotIndex) {
    auto& slot = SlotOf(item, slotIndex);
    if (slot.isEmpty) Refuse("Rune slot of index '{}' is empty", slotIndex);
    if (!StackOf(slot.runeType, slot.runeRarity)->IsIncreasableBy(1))
        Refuse("Rune of type '{}' rarity '{}' cannot be increased by 1", ToText(slot.runeType),
               ToText(slot.runeRarity));
}

void InventoryData::CheckIfRunesHaveEnoughStorage(EquipmentCollectData& item) {
    // Skips empty slots, since the check of a single slot raises on them.
    for (int index = 0; index < int(item.runeSlots.size()); ++index)
        if (!item.runeSlots[index].isEmpty) CheckIfRunesHaveEnoughStorage(item, index);
}

Ref<Rune> InventoryData::EquipRuneSlotOfEquipment(EquipmentCollectData& item, int slotIndex, RuneType type,
                                                  RuneRarity rarity) {
    // Must come first: it proves that the slot exists and is empty and that a rune is in stock, so
    // the steps below can take one and index the slot directly.
    CheckIfRuneIsSufficient(item, slotIndex, type, rarity);
    RemoveRune(type, rarity, 1);
    item.runeSlots[slotIndex].Equip(type, rarity);
    // The stack that the rune came from, possibly now at 0.
    return FindRune(type, rarity);
}

Ref<Rune> InventoryData::UnequipRuneSlotOfEquipment(EquipmentCollectData& item, int slotIndex) {
    // Raises before the slot is emptied if the rune couldn't go back to its stack.
    CheckIfRunesHaveEnoughStorage(item, slotIndex);
    auto& slot = item.runeSlots[slotIndex];
    // Only sets the empty flag, so type and rarity can still be read from the slot below.
    slot.Unequip();
    AddRune(slot.runeType, slot.runeRarity, 1);
    return FindRune(slot.runeType, slot.runeRarity);
}

void InventoryData::UnequipRuneSlotsOfEquipment(EquipmentCollectData& item) {
    CheckIfRunesHaveEnoughStorage(item);
    // The pointers lead into runeSlots; they hold here because the loop adds no slot.
    for (auto* slot : item.FindNotEmptyRuneSlots()) {
        slot->Unequip();
        AddRune(slot->runeType, slot->runeRarity, 1);
    }
}

InventoryData::RuneExchange InventoryData::ReplaceRuneSlotOfEquipment(EquipmentCollectData& item, int slotIndex,
                                                                      RuneType type, RuneRarity rarity) {
    // Checked before the old rune comes out, or a missing new one would leave the slot empty. With
    // 4 of the old rune and 2 of the new in stock, the exchange ends at 5 and 1.
    CheckHasRune(type, rarity);
    // The slot has to be emptied first, as equipping raises on a filled one.
    auto returned = UnequipRuneSlotOfEquipment(item, slotIndex);
    return {returned, EquipRuneSlotOfEquipment(item, slotIndex, type, rarity)};
}

// ---- Crafting materials

Ref<CraftingMaterial> InventoryData::GetMaterial(CraftingMaterialType type, Rarity rarity) const {
    for (auto& material : materials)
        if (material->type == type && material->rarity == rarity) return material;
    return {};
}

// As for runes, creates a missing stack at 0, so adding and consuming work on materials never
// owned.
Ref<CraftingMaterial> InventoryData::StackOf(CraftingMaterialType type, Rarity rarity) {
    if (auto material = GetMaterial(type, rarity)) return material;
    return materials.emplace_back(Make<CraftingMaterial>(FindAvailableCollectIdForMaterial(), 0, type, rarity));
}

// Goes through GetMaterial, so asking for a count adds no stack.
int InventoryData::GetMaterialCount(CraftingMaterialType type, Rarity rarity) const {
    auto material = GetMaterial(type, rarity);
    return material ? material->quantity : 0;
}

// An amount that AddTo refuses leaves the stack unchanged, and the caller gets no sign of it.
void InventoryData::AddMaterial(CraftingMaterialType type, Rarity rarity, int amount) {
    StackOf(type, rarity)->Add(amount);
}

// False if there are fewer than the amount, and then nothing is taken.
bool InventoryData::ConsumeMaterial(CraftingMaterialType type, Rarity rarity, int amount) {
    return StackOf(type, rarity)->Consume(amount);
}

CollectDatas InventoryData::GetMaterialList(const Rule& rule, const Comparer& comparer) const {
    return Listed(materials, rule, comparer);
}

// Materials count their ids apart from runes, so the same id can occur in both lists.
int InventoryData::FindAvailableCollectIdForMaterial() const { return SmallestFreeId(materials); }

}
