#pragma once
#include "game/records/items/item.h"

// What an item of equipment is, and what its owner has made of it. All of it is saved.
namespace items {

struct EquipmentStat {
    RECORD(EquipmentStat)
    FIELD(float, value) = 0;  // fractions for percent stats
    FIELD(StatType, type) = StatType::BONUS_ATK;
    FIELD(float, cacheValueBeforeRebalance144) = 0;
};

struct ActiveSkill {
    RECORD(ActiveSkill)
    FIELD(std::string, id);
    FIELD(int, level) = 0;
    MIRROR(Id, id)
    MIRROR(Level, level)
};

struct PassiveSkill {
    RECORD(PassiveSkill)
    FIELD(std::string, name);
    FIELD(int, level) = 0;
    MIRROR(Name, name)
    MIRROR(Level, level)
};

struct AncientSkill {
    RECORD(AncientSkill)
    FIELD(int, id) = 0;
    FIELD(int, level) = 0;
    bool IsActiveSkill() const { return true; }
};

// The skill of an owned ancient, with what its owner has made of it.
struct ChargedAncientSkill : AncientSkill {
    int usedCharge = 0;
    int exp = 0;
    Rarity rarity = Rarity::RARE;
};

// One skill of an item, as screens and stats read it.
struct EquipmentSkillInfo {
    std::string skillId;  // 1_1_1003, or the name of a passive skill
    int lv = 0;
    EquipmentSkillType SkillType = EquipmentSkillType::ActiveSkill;
};

// One rolled item, as rewards, drops and the inventory hand it around.
class EquipmentConfigId : public Object {
    RECORD(EquipmentConfigId)
    FIELD(std::string, skillId);  // the first active skill; empty: its place is free
    FIELD(int, skillLevel) = 0;
    FIELD(int, runeSlotCount) = 0;
    FIELD(std::vector<PassiveSkill>, passiveSkills);
    FIELD(std::vector<ActiveSkill>, activeSkills);  // those after the first
    FIELD(std::vector<AncientSkill>, ancientSkills);
    FIELD(int, collectId) = -1;                // of the owned item that holds it
    FIELD(std::vector<EquipmentStat>, Stats);  // the bonus stats
    FIELD(items::EquipmentType, EquipmentType) = items::EquipmentType::WEAPON;
    FIELD(EquipmentTier, Tier) = EquipmentTier(0);
    FIELD(items::Rarity, Rarity) = items::Rarity::DAMAGED;
    FIELD(EquipmentStat, MainStat);  // neither enhanced nor awakened
    FIELD(int, visualId) = 0;
    FIELD(std::optional<std::string>, visualCategory);

    // An item that wasn't rolled: for previews, the tutorial and made-up opponents.
    Ref<EquipmentConfigId> FakeData(items::EquipmentType type, EquipmentTier tier, items::Rarity rarity,
                                    std::optional<EquipmentStat> mainStat = {},
                                    const std::vector<EquipmentStat>& stats = {});
    void SetVisualId(int id) { visualId = id; }
    std::string GetVisualCategory() const { return visualCategory.value_or(""); }

    void AddActiveSkill(std::string id, int level);
    void AddPassiveSkill(std::string name, int level);
    void AddAncientSkill(int id, int level);
    void SetAncientSkillId(int id);  // of the first, which is added at the level of the tier if there is none
    int AncientSkillId() const;      // -1: none

    std::optional<EquipmentSkillInfo> GetActiveSkillInfo() const;  // the first, of a weapon only
    std::vector<EquipmentSkillInfo> GetAllActiveSkillsInfo() const;
    std::optional<EquipmentSkillInfo> GetPassiveSkillInfo() const;  // the first
    std::vector<EquipmentSkillInfo> GetAllAncientSkillInfos() const;

    bool AdjustActiveSkillLevel(int index, int level);  // counts as GetAllActiveSkillsInfo does; a bad index is logged
    bool AdjustPassiveSkillLevel(int index, int level);
    void ClearAllActiveSkills();
    void ClearAllPassiveSkills() { passiveSkills.clear(); }
    void ClearAncientSkills() { ancientSkills.clear(); }

    std::string ToString() const;  // for logs
};

namespace EquipmentTools {
// One stat of each type, with the sum of its values, ascending by type.
std::vector<EquipmentStat> SortEquipmentStats(const std::vector<EquipmentStat>& stats);
Ref<EquipmentConfigId> ValidateEquipmentStatsHasGenerated(const Ref<EquipmentConfigId>& definition);  // sorts its stats
}

struct RuneSlot {
    RECORD(RuneSlot)
    FIELD(bool, isEmpty) = true;
    FIELD(RuneType, runeType) = RuneType(0);
    FIELD(RuneRarity, runeRarity) = RuneRarity(0);

    bool IsEmpty() const { return isEmpty; }
    void Equip(RuneType type, RuneRarity rarity);  // raises when it holds one
    void Replace(RuneType type, RuneRarity rarity);
    void Unequip() { isEmpty = true; }
    RuneType CurrentEquippedRuneType() const;      // raises when it is empty
    RuneRarity CurrentEquippedRuneRarity() const;  // raises when it is empty
};

// An item that a hero owns.
class EquipmentCollectData : public IItem {
    RECORD(EquipmentCollectData)
    EquipmentCollectData() = default;
    EquipmentCollectData(Ref<EquipmentConfigId> definition, int collectId)
        : runeSlots(std::size_t(std::max(definition->runeSlotCount, 0))),
          collectID(collectId),
          configId(std::move(definition)) {}

    FIELD(std::vector<RuneSlot>, runeSlots);
    FIELD(int, collectID) = 0;
    FIELD(Ref<EquipmentConfigId>, configId);
    FIELD(int, reforgeCount) = 0;
    FIELD(std::optional<std::string>, ownerName);  // of the hero who crafted it
    FIELD(int, usedCharge) = 0;                    // of its ancient skills
    FIELD(int, enhanceLevelSaved) = 0;
    FIELD(int, awakenExpSaved) = 0;
    FIELD(int, ancientExpSaved) = 0;

    int GetCollectID() const override { return collectID; }
    CollectType collectType() const override { return CollectType::EQUIPMENT; }
    items::EnhanceItemType EnhanceItemType() const override { return items::EnhanceItemType::EQUIPMENT; }
    items::Rarity Rarity() const override { return configId->Rarity; }
    EquipmentTier Tier() const override { return configId->Tier; }
    int enhanceLevel() const override { return enhanceLevelSaved; }
    void SetEnhanceLevel(int level) override { enhanceLevelSaved = level; }
    int awakenExp() const override { return awakenExpSaved; }
    void SetAwakenExp(int exp) override { awakenExpSaved = exp; }
    int ancientExp() const { return ancientExpSaved; }
    void SetAncientExp(int exp) { ancientExpSaved = exp; }

    // The pointers hold until a slot is added.
    bool HasRuneSlot() const { return !runeSlots.empty(); }
    int AddRuneSlot();                      // its index
    RuneSlot* FindRuneSlot(int slotIndex);  // or none
    std::vector<RuneSlot*> FindRuneSlotsContain(RuneType type, RuneRarity rarity);
    std::vector<RuneSlot*> FindNotEmptyRuneSlots();
    bool HasNotEmptyRuneSlot() const;
    void ResetRuneSlots();  // as many empty ones as the definition has; runes in the old ones are lost

    void AddReforgeCount() { ++reforgeCount; }
    bool HasOwnerName() const { return ownerName && !ownerName->empty(); }
    void AddUsedCharge() { ++usedCharge; }
    std::vector<ChargedAncientSkill> GetAncientSkillsWithCharge() const;
};

using Equipments = std::vector<Ref<EquipmentCollectData>>;

struct EquipmentData {
    Ref<EquipmentConfigId> equipmentConfigId;
    int enhanceLevel = 0;
};

struct SimpleEquipmentInfo {
    items::Rarity Rarity = items::Rarity::DAMAGED;
    std::string icon;
    items::EquipmentType EquipmentType = items::EquipmentType::WEAPON;
};

// How one slot of a hero looks.
struct CharacterVisualInfo {
    int visualId = 0;
    items::Rarity Rarity = items::Rarity::DAMAGED;
    bool available = false;  // the slot shows an item
};

// Looks that a roll should prefer for one type.
struct VisualId {
    RECORD(VisualId)
    FIELD(items::EquipmentType, EquipmentType) = items::EquipmentType::WEAPON;
    FIELD(std::vector<int>, visualIds);
};

// What must not be sold.
class ItemLockData : public Object {
    RECORD(ItemLockData)
    FIELD(std::vector<int>, listCollectId);  // equipment
    FIELD(std::vector<int>, petCollectId);

    void LockIEquipment(int collectId);
    void UnlockEquipment(int collectId);
    bool IsLocked(int collectId) const;
    void LockPet(int collectId);
    void UnlockPet(int collectId);
    bool IsLockedPet(int collectId) const;
};

// Which item sits in which slot of a hero. A slot's key is its type's name; ancients have ANCIENT-0 and ANCIENT-1.
class CharacterEquippedEquipmentData : public Object {
    RECORD(CharacterEquippedEquipmentData)
    FIELD(OrderedMap<int>, equippedEquipmentData);  // collect ids, -1: empty
    FIELD(OrderedMap<bool>, visualEnableData);

    static std::string ParseToKey(EquipmentType type, SlotType slotType);
    static SlotType ParseToSlotType(std::string_view key);

    void Equip(std::string_view key, int collectId) { equippedEquipmentData[key] = collectId; }
    void EquipEquipment(EquipmentType type, int collectId, SlotType slotType = SlotType::DEFAULT);
    void UnEquipEquipment(EquipmentType type, SlotType slotType = SlotType::DEFAULT);

    int GetEquipped(std::string_view key);  // asking for a slot enters it as empty
    int GetEquippedEquipmentCollectId(EquipmentType type, SlotType slotType = SlotType::DEFAULT);
    bool IsEquippedEquipment(int collectId) const;
    SlotType GetEquippedEquipmentSlotType(int collectId) const;                // UNDEFINED: it isn't worn
    std::vector<int> GetAllEquippedEquipmentOfType(EquipmentType type) const;  // with its cosmetic, and -1 if empty

    void SetEnableVisual(EquipmentType type, bool isEnable);
    bool IsEnableVisual(EquipmentType type) const;  // never for plain helmets and chest armour
};

}
