/*
 * Holds the behaviour of equipment: the rolled definition with its stats and skills, the owned
 * item with its rune slots, the locks, and what a hero wears. EquipmentConfigId keeps its first
 * active skill in fields of its own and the rest in a list, and its methods present both as one
 * sequence. An owned item reads its slot count and ancient skills from that definition. A hero's
 * slots map a text key, made from equipment type and slot, to a collect id, with -1 for an empty
 * slot.
 */
#include "game/records/items/equipment.h"
#include "engine/core/log.h"
#include "engine/core/lists.h"
#include "engine/core/text.h"
#include "game/records/items/skill_config_id.h"
#include <algorithm>

namespace items {
namespace {

// A bad index is logged and reported as false rather than raised, so the level setters below leave
// the item unchanged.
bool IsIndexBelow(int index, std::size_t count) {
    if (index >= 0 && index < int(count)) return true;
    LogError("Invalid index of {}", index);
    return false;
}

std::string StatText(const EquipmentStat& stat) { return ToText(stat.type) + " " + ToText(stat.value); }

}

// ---- A rolled item

Ref<EquipmentConfigId> EquipmentConfigId::FakeData(items::EquipmentType type, EquipmentTier tier, items::Rarity rarity,
                                                   std::optional<EquipmentStat> mainStat,
                                                   const std::vector<EquipmentStat>& stats) {
    // Fills this very object and returns it, so the call can be chained onto a new one. Without a
    // main stat the present one stays.
    EquipmentType = type;
    Tier = tier;
    Rarity = rarity;
    Stats = EquipmentTools::SortEquipmentStats(stats);
    if (mainStat) MainStat = *mainStat;
    return this;
}

void EquipmentConfigId::AddActiveSkill(std::string id, int level) {
    // The first skill takes the single pair of fields and later ones go to the list. Index 0 in
    // AdjustActiveSkillLevel relies on this order.
    if (skillId.empty()) {
        skillId = std::move(id);
        skillLevel = level;
    } else activeSkills.push_back({std::move(id), level});
}

void EquipmentConfigId::AddPassiveSkill(std::string name, int level) {
    passiveSkills.push_back({std::move(name), level});
}

void EquipmentConfigId::AddAncientSkill(int id, int level) { ancientSkills.push_back({id, level}); }

void EquipmentConfigId::SetAncientSkillId(int id) {
    // A skill created here takes the item's tier as its level; replacing the id of an existing one
    // keeps its level.
    if (ancientSkills.empty()) AddAncientSkill(id, int(Tier));
    else ancientSkills.front().id = id;
}

int EquipmentConfigId::AncientSkillId() const { return ancientSkills.empty() ? -1 : ancientSkills.front().id; }

std::optional<EquipmentSkillInfo> EquipmentConfigId::GetActiveSkillInfo() const {
    // Only a weapon whose first skill has a positive level reports it here. GetAllActiveSkillsInfo
    // applies neither the type nor the level test.
    if (EquipmentType != items::EquipmentType::WEAPON || skillId.empty() || skillLevel <= 0) return {};
    return EquipmentSkillInfo{skillId, skillLevel};
}

std::vector<EquipmentSkillInfo> EquipmentConfigId::GetAllActiveSkillsInfo() const {
    std::vector<EquipmentSkillInfo> all;
    if (!skillId.empty()) all.push_back({skillId, skillLevel});
    for (auto& skill : activeSkills) all.push_back({skill.id, skill.level});
    return all;
}

std::optional<EquipmentSkillInfo> EquipmentConfigId::GetPassiveSkillInfo() const {
    if (passiveSkills.empty()) return {};
    return EquipmentSkillInfo{passiveSkills.front().name, passiveSkills.front().level,
                              EquipmentSkillType::PassiveSkill};
}

std::vector<EquipmentSkillInfo> EquipmentConfigId::GetAllAncientSkillInfos() const {
    std::vector<EquipmentSkillInfo> all;
    for (auto& skill : ancientSkills)
        all.push_back({AncientSkillConfigId(skill.id).ParseConfigId(), skill.level, EquipmentSkillType::AncientSkill});
    return all;
}

bool EquipmentConfigId::AdjustActiveSkillLevel(int index, int level) {
    // The count includes the first skill, which lives outside the list, so index 1 means
    // activeSkills[0].
    if (!IsIndexBelow(index, GetAllActiveSkillsInfo().size())) return false;
    if (index == 0) skillLevel = level;
    else activeSkills[index - 1].level = level;
    return true;
}

bool EquipmentConfigId::AdjustPassiveSkillLevel(int index, int level) {
    if (!IsIndexBelow(index, passiveSkills.size())) return false;
    passiveSkills[index].level = level;
    return true;
}

void EquipmentConfigId::ClearAllActiveSkills() {
    skillId.clear();
    skillLevel = 0;
    activeSkills.clear();
}

std::string EquipmentConfigId::ToString() const {
    std::vector<std::string> bonusStats;
    for (auto& stat : Stats) bonusStats.push_back(StatText(stat));
    return fmt::format("Type {}, grade {}, rarity {}, main stats {}, bonus stats {}", ToText(EquipmentType),
                       ToText(Tier), ToText(Rarity), StatText(MainStat), Join(bonusStats, "; "));
}

std::vector<EquipmentStat> EquipmentTools::SortEquipmentStats(const std::vector<EquipmentStat>& stats) {
    std::vector<EquipmentStat> sorted;
    for (auto& stat : stats) {
        // Finds the first entry whose type is not lower, which is either the one to add to or the
        // place to insert before. Types 3, 1, 3 with values 10, 5, 4 become type 1 with 5 and type
        // 3 with 14. When nothing is found, the insertion goes to the end.
        auto place = std::find_if(sorted.begin(), sorted.end(), [&](auto& other) { return other.type >= stat.type; });
        if (place != sorted.end() && place->type == stat.type) place->value += stat.value;
        else sorted.insert(place, {stat.value, stat.type});
    }
    return sorted;
}

Ref<EquipmentConfigId> EquipmentTools::ValidateEquipmentStatsHasGenerated(const Ref<EquipmentConfigId>& definition) {
    // Changes the definition passed in and returns the same one. Sorting again is harmless, as
    // types are already merged.
    definition->Stats = SortEquipmentStats(definition->Stats);
    return definition;
}

// ---- An owned item

void RuneSlot::Equip(RuneType type, RuneRarity rarity) {
    // Equip refuses a filled slot so that a rune isn't overwritten unnoticed; Replace overwrites
    // without asking.
    if (!isEmpty) Raise(ErrorKind::InvalidOperation, "Rune slot is not empty. Cannot equip new rune");
    Replace(type, rarity);
}

void RuneSlot::Replace(RuneType type, RuneRarity rarity) {
    runeType = type;
    runeRarity = rarity;
    isEmpty = false;
}

RuneType RuneSlot::CurrentEquippedRuneType() const {
    // An empty slot still has some value in runeType, so it raises instead of passing that off as
    // a rune.
    if (isEmpty) Raise(ErrorKind::InvalidOperation, "Rune slot is empty");
    return runeType;
}

RuneRarity RuneSlot::CurrentEquippedRuneRarity() const {
    if (isEmpty) Raise(ErrorKind::InvalidOperation, "Rune slot is empty");
    return runeRarity;
}

int EquipmentCollectData::AddRuneSlot() {
    runeSlots.emplace_back();
    // The returned index is the one that FindRuneSlot takes.
    return int(runeSlots.size()) - 1;
}

RuneSlot* EquipmentCollectData::FindRuneSlot(int slotIndex) {
    // The pointer leads into the item's own list, so edits through it change the item. Don't keep
    // it across ResetRuneSlots, which replaces the slots.
    return slotIndex >= 0 && slotIndex < int(runeSlots.size()) ? &runeSlots[slotIndex] : nullptr;
}

std::vector<RuneSlot*> EquipmentCollectData::FindRuneSlotsContain(RuneType type, RuneRarity rarity) {
    // Starting from filled slots keeps an empty one from matching by the type and rarity it
    // happens to hold.
    auto slots = FindNotEmptyRuneSlots();
    std::erase_if(slots, [&](RuneSlot* slot) { return slot->runeType != type || slot->runeRarity != rarity; });
    return slots;
}

std::vector<RuneSlot*> EquipmentCollectData::FindNotEmptyRuneSlots() {
    std::vector<RuneSlot*> filled;
    for (auto& slot : runeSlots)
        if (!slot.isEmpty) filled.push_back(&slot);
    return filled;
}

bool EquipmentCollectData::HasNotEmptyRuneSlot() const {
    return std::any_of(runeSlots.begin(), runeSlots.end(), [](auto& slot) { return !slot.isEmpty; });
}

// Drops every rune along with its slot. A negative count is raised to 0, since it would otherwise
// turn into a huge size.
void EquipmentCollectData::ResetRuneSlots() { runeSlots.assign(std::max(configId->runeSlotCount, 0), RuneSlot()); }

std::vector<ChargedAncientSkill> EquipmentCollectData::GetAncientSkillsWithCharge() const {
    std::vector<ChargedAncientSkill> skills;
    // Charge, experience and rarity belong to the item, so each of its skills is given the same
    // ones.
    for (auto& skill : configId->ancientSkills) skills.push_back({skill, usedCharge, ancientExp(), Rarity()});
    return skills;
}

// ---- Locks

void ItemLockData::LockIEquipment(int collectId) { AddOnce(listCollectId, collectId); }
// Equipment and pets have separate lists, so locking equipment 7 says nothing about pet 7.
// Unlocking an id that isn't locked does nothing.
void ItemLockData::UnlockEquipment(int collectId) { std::erase(listCollectId, collectId); }
bool ItemLockData::IsLocked(int collectId) const { return Holds(listCollectId, collectId); }
void ItemLockData::LockPet(int collectId) { AddOnce(petCollectId, collectId); }
void ItemLockData::UnlockPet(int collectId) { std::erase(petCollectId, collectId); }
bool ItemLockData::IsLockedPet(int collectId) const { return Holds(petCollectId, collectId); }

// ---- A hero's slots

std::string CharacterEquippedEquipmentData::ParseToKey(EquipmentType type, SlotType slotType) {
    // The default slot uses the type's text alone; another adds its number, so WEAPON in slot 2
    // gives WEAPON-2. ParseToSlotType reads this form back, and both must change together.
    return slotType == SlotType::DEFAULT ? ToText(type) : fmt::format("{}-{}", ToText(type), int(slotType));
}

SlotType CharacterEquippedEquipmentData::ParseToSlotType(std::string_view key) {
    auto parts = Split(key, "-");
    return parts.size() < 2 ? SlotType::DEFAULT : SlotType(ToNumber<int>(parts[1]));
}

void CharacterEquippedEquipmentData::EquipEquipment(EquipmentType type, int collectId, SlotType slotType) {
    Equip(ParseToKey(type, slotType), collectId);
}

void CharacterEquippedEquipmentData::UnEquipEquipment(EquipmentType type, SlotType slotType) {
    // The slot's key stays and only its id becomes -1.
    EquipEquipment(type, -1, slotType);
}

int CharacterEquippedEquipmentData::GetEquipped(std::string_view key) {
    // Asking for a slot not yet known enters it as empty, which is why this lookup can't be const.
    if (!equippedEquipmentData.Contains(key)) Equip(key, -1);
    return equippedEquipmentData.At(key);
}

int CharacterEquippedEquipmentData::GetEquippedEquipmentCollectId(EquipmentType type, SlotType slotType) {
    return GetEquipped(ParseToKey(type, slotType));
}

// Pass the id of a real item: -1 would match an emptied slot.
bool CharacterEquippedEquipmentData::IsEquippedEquipment(int collectId) const {
    for (auto& [key, worn] : equippedEquipmentData)
        if (worn == collectId) return true;
    return false;
}

SlotType CharacterEquippedEquipmentData::GetEquippedEquipmentSlotType(int collectId) const {
    for (auto& [key, worn] : equippedEquipmentData)
        if (worn == collectId) return ParseToSlotType(key);
    return SlotType::UNDEFINED;
}

std::vector<int> CharacterEquippedEquipmentData::GetAllEquippedEquipmentOfType(EquipmentType type) const {
    std::vector<int> ids;
    for (auto& [key, worn] : equippedEquipmentData)
        if (key.find(ToText(type)) != key.npos) AddOnce(ids, worn);
    return ids;
}

void CharacterEquippedEquipmentData::SetEnableVisual(EquipmentType type, bool isEnable) {
    // The key leaves out the slot, so one switch covers all slots of a type.
    visualEnableData[ToText(type)] = isEnable;
}

bool CharacterEquippedEquipmentData::IsEnableVisual(EquipmentType type) const {
    // These two types answer false whatever SetEnableVisual stored. Others count as shown until
    // they are switched off.
    if (type == EquipmentType::CHEST_ARMOR || type == EquipmentType::HELMET) return false;
    const bool* shown = visualEnableData.Find(ToText(type));
    return !shown || *shown;
}

}
