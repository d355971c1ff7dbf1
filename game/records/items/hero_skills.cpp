/*
 * Keeps a hero's skill loadout: the equipped slots and the levels put into runes, signature skills
 * and passive skills. Levels sit in maps keyed by the skill id in decimal, and the lookups enter a
 * missing skill at 0, so reading a level can change the loadout. Presets take over a whole
 * loadout, either from the hero's older record or from another preset, and count as initialised
 * from then on. Skill points, the control layout and mastery experience are kept apart from the
 * loadout.
 */
#include "game/records/items/hero_skills.h"
#include "game/records/saturated.h"
#include "engine/core/text.h"
#include "engine/io/preferences.h"

namespace items {
namespace {

constexpr std::size_t ordinarySlots = 3;
constexpr SkillRuneType allRunes[] = {SkillRuneType::Power, SkillRuneType::Arcane, SkillRuneType::Tactic};

// Stops at 0, so taking a point back from an untrained skill changes nothing.
void Lower(int& level) {
    if (level > 0) --level;
}

// A template because SkillEquippedData and CharacterSkillData share these four fields but no base
// that has them. Whole containers are replaced, so entries that only the target had are gone
// afterwards.
template <class Loadout>
void CopyLoadout(SkillEquippedData& to, const Loadout& from) {
    to.listActiveSkillEquipped = from.listActiveSkillEquipped;
    to.activeSkillRuneData = from.activeSkillRuneData;
    to.signatureSkillLevelDatas = from.signatureSkillLevelDatas;
    to.passiveSkillLevelDatas = from.passiveSkillLevelDatas;
}

}

int ActiveSkillRuneData::GetRuneLevel(SkillRuneType rune) const {
    switch (rune) {
        case SkillRuneType::Power: return powerRuneLevel;
        case SkillRuneType::Arcane: return arcaneRuneLevel;
        case SkillRuneType::Tactic: return tacticRuneLevel;
    }
    // Reached only by a value outside the three runes.
    return 0;
}

void ActiveSkillRuneData::SetRunLevel(SkillRuneType rune, int level) {
    switch (rune) {
        case SkillRuneType::Power: powerRuneLevel = level; break;
        case SkillRuneType::Arcane: arcaneRuneLevel = level; break;
        case SkillRuneType::Tactic: tacticRuneLevel = level; break;
    }
}

// Newer tables may have others, such as 11007.
bool IsUltimateSkill(int skillId) {
    // The digits may stand anywhere in the id: 11007 counts because it contains 1007.
    const std::string digits = std::to_string(skillId);
    return digits.find("1007") != digits.npos || digits.find("1008") != digits.npos;
}

// An ordinary skill overwrites the slot at its index if that is filled. Otherwise it is appended
// at the next free place, not at the index: with one skill equipped, index 2 fills the second
// slot. A skill already listed isn't appended again.
void SkillEquippedData::EquipSkill(int skillId, int index) {
    auto& slots = listActiveSkillEquipped;
    if (IsUltimateSkill(skillId)) {
        // With fewer than three skills the ultimate is dropped silently, since appending it would
        // put it in an ordinary slot.
        if (slots.size() == ordinarySlots) slots.push_back(skillId);
        else if (slots.size() == ordinarySlots + 1) slots.back() = skillId;
        return;
    }
    // Without this a negative index would pass the size test below and turn into a huge offset.
    if (index < 0) Raise(ErrorKind::Index, "there is no skill slot " + std::to_string(index));
    if (index < int(slots.size())) slots[std::size_t(index)] = skillId;
    else if (slots.size() < ordinarySlots && !std::ranges::count(slots, skillId)) slots.push_back(skillId);
}

void SkillEquippedData::SetRuneLevel(int skillId, SkillRuneType rune, int level) {
    GetActiveSkillRuneData(skillId).SetRunLevel(rune, level);
}

// A negative value takes points back; this has no floor of its own, which is why DivestRuneOfSkill
// tests the level first.
void SkillEquippedData::InvestToRuneOfSkill(int skillId, SkillRuneType rune, int value) {
    SetRuneLevel(skillId, rune, GetRuneLevel(skillId, rune) + value);
}

void SkillEquippedData::DivestRuneOfSkill(int skillId, SkillRuneType rune) {
    if (GetRuneLevel(skillId, rune) > 0) InvestToRuneOfSkill(skillId, rune, -1);
}

SignatureSkillLevelData& SkillEquippedData::GetSignatureSkillLevelData(int skillId) {
    return signatureSkillLevelDatas[std::to_string(skillId)];
}

void SkillEquippedData::DivestSignatureSkill(int skillId) { Lower(GetSignatureSkillLevelData(skillId).level); }

PassiveSkillLevelData& SkillEquippedData::GetPassiveSkillLevelData(int skillId) {
    return passiveSkillLevelDatas[std::to_string(skillId)];
}

void SkillEquippedData::DivestPassiveSkill(int skillId) { Lower(GetPassiveSkillLevelData(skillId).level); }

// Runes at 2 and 1, a signature skill at 3 and a passive one at 1 give 7. Entries that a mere
// lookup added count 0.
int SkillEquippedData::GetPointInvested() const {
    int points = 0;
    for (auto& [id, runes] : activeSkillRuneData)
        for (SkillRuneType rune : allRunes) points = WrappedSum(points, runes.GetRuneLevel(rune));
    for (auto& [id, signature] : signatureSkillLevelDatas) points = WrappedSum(points, signature.level);
    for (auto& [id, passive] : passiveSkillLevelDatas) points = WrappedSum(points, passive.level);
    return points;
}

// The entries stay, with their levels back at the default of 0.
void SkillEquippedData::Reset() {
    for (auto& [id, runes] : activeSkillRuneData) runes = {};
    for (auto& [id, signature] : signatureSkillLevelDatas) signature = {};
    for (auto& [id, passive] : passiveSkillLevelDatas) passive = {};
}

Ref<SkillEquippedData> SkillEquippedData::Clone() const {
    auto copy = Make<SkillEquippedData>();
    int position = 0;
    // Replays the slots in order through EquipSkill, so its rules apply again: three ordinary
    // skills fill positions 0 to 2, and an ultimate is accepted after them as the fourth.
    for (int skillId : listActiveSkillEquipped) copy->EquipSkill(skillId, position++);
    for (auto& [id, runes] : activeSkillRuneData) copy->GetActiveSkillRuneData(ToNumber<int>(id)) = runes;
    for (auto& [id, skill] : signatureSkillLevelDatas) copy->SetSignatureSkillLevel(ToNumber<int>(id), skill.level);
    for (auto& [id, skill] : passiveSkillLevelDatas) copy->SetPassiveSkillLevel(ToNumber<int>(id), skill.level);
    return copy;
}

void SkillEquippedData::UpdateData(const SkillEquippedData& other) { CopyLoadout(*this, other); }

// Not const, because comparing levels enters missing skills at 0 in both loadouts. The order of
// the slots matters: the same skills in other places count as a difference.
bool SkillEquippedData::HasModifyData(SkillEquippedData& other, const std::vector<int>& activeSkills,
                                      const std::vector<int>& signatureSkills, const std::vector<int>& passiveSkills) {
    if (listActiveSkillEquipped != other.listActiveSkillEquipped) return true;
    for (int id : activeSkills)
        for (SkillRuneType rune : allRunes)
            if (GetRuneLevel(id, rune) != other.GetRuneLevel(id, rune)) return true;
    for (int id : signatureSkills)
        if (GetSignatureSkillLevel(id) != other.GetSignatureSkillLevel(id)) return true;
    for (int id : passiveSkills)
        if (GetPassiveSkillLevel(id) != other.GetPassiveSkillLevel(id)) return true;
    return false;
}

void SkillAndEquipmentPresetData::TransferData(const CharacterSkillData& old) {
    // Writes into the existing loadout object, so whoever already holds a reference to it sees the
    // new skills.
    CopyLoadout(*skillEquippedData, old);
    Init();
}

void SkillAndEquipmentPresetData::TransferData(const SkillAndEquipmentPresetData& other) {
    CopyLoadout(*skillEquippedData, *other.skillEquippedData);
    Init();
    Log("transfer {}", json::From(skillEquippedData->listActiveSkillEquipped));
}

Ref<CharacterSkillData> CharacterSkillData::Clone() const {
    auto copy = Make<CharacterSkillData>();
    copy->pointBylevel = pointBylevel;
    copy->pointBonus = pointBonus;
    return copy;
}

// An id below 1, such as the initial -1, means that no layout was chosen.
int CharacterSkillData::GetControllerLayoutId() const {
    return controllerLayoutId >= 1 ? controllerLayoutId : Preferences::GetInt("default_control_layout", 0);
}

// Adds in 64 bits, so 2000000000 + 500000000 is still exact when Saturated brings it back to an
// int.
void MasteryLevelData::AddExp(int exp) { expObscuredInt = player_data::Saturated(std::int64_t(expObscuredInt) + exp); }

Ref<MasteryLevelData> MasteryData::GetMasteryLevelData(int masteryId) {
    for (auto& record : masteryLevelDatas)
        if (record->masteryId == masteryId) return record;
    auto record = Make<MasteryLevelData>();
    record->masteryId = masteryId;
    masteryLevelDatas.push_back(record);
    // Restores the order by id after the append. The local reference still names the new record,
    // wherever the sort has moved it.
    std::ranges::stable_sort(masteryLevelDatas, {}, [](auto& each) { return each->masteryId; });
    return record;
}

}
