/*
 * Works out what a hero's skills may be: the points to spend, the loadout of each preset, and what
 * a level opens. Nearly all of it starts from the hero's level and the config rows of his class,
 * which are filtered by their own IsUnlock. Slots have no table of their own; each opens at the
 * level of one fixed row of the active skills. Loadouts are reached through a shared Ref, so a
 * change made through it is a change to the hero.
 */
#include "game/player_data/skill_data_utils.h"
#include "game/config/dungeons/star_chests.h"
#include "game/config/game_constants.h"
#include "game/config/heroes/character_tables.h"
#include "game/player_data/user_data_utils.h"

namespace items {
namespace {

using player_data::CurrentHero;
using player_data::UserDataUtils;

Ref<config::HeroConfig> Heroes() { return config::GetConfig<config::HeroConfig>(); }

// Takes the rows by value, so that erasing leaves the config's table whole. Their order is kept,
// and none may be null.
template <class Row>
std::vector<Ref<Row>> UnlockedAt(int level, std::vector<Ref<Row>> rows) {
    std::erase_if(rows, [&](auto& row) { return !row->IsUnlock(level); });
    return rows;
}

// Excludes what levelBefore already had and includes levelAfter. A row that opens at 5 is reported
// for a step from 4 to 6 but not from 5 to 6, so level-ups in a row report it once.
SkillRows UnlockedBetween(int levelBefore, int levelAfter, const auto& rows) {
    SkillRows unlocked;
    for (auto& row : rows)
        if (row->IsUnlock(levelAfter) && !row->IsUnlock(levelBefore)) unlocked.push_back(row);
    return unlocked;
}

std::vector<int> IdsOf(const auto& rows) {
    std::vector<int> ids;
    for (auto& row : rows) ids.push_back(row->skillId);
    return ids;
}

}

// ---- Points

int SkillDataUtils::GetSkillPointTotal(const Hero& hero) {
    return GetSkillPointByPurchased(hero) + GetSkillPointByLevel(hero);
}

int SkillDataUtils::GetSkillPointRemaining(const Hero& hero, SkillPreset preset) {
    const int total = GetSkillPointTotal(hero);
    // Never below 0 and never above the total. With 10 points, 4 invested leave 6 and 12 invested
    // leave 0.
    return std::max(0, std::min(total - GetSkillEquippedData(hero, preset)->GetPointInvested(), total));
}

// An upper bound, so all star chests count, whether or not this hero has opened them, and the
// bonus is that of the paid start. A hero of level 10 has 9 points from levels; a chest of value 2
// and quantity 3 adds 6.
int SkillDataUtils::GetMostSkillPoints(const Hero& hero) {
    int points = UserDataUtils::GetCharacterLevel(hero) - 1;
    const auto classes = config::GetConfig<config::CharacterSelectionConfig>();
    // A class without a paid row simply gets no bonus.
    if (auto start = classes->GetCharacterInitPaidData(hero.groupId, hero.subId)) points += start->skillPointBonus;
    points += config::GetConfig<config::GameConfigConstant>()->config.maxSkillPointCanPurchase;
    for (auto& [key, chest] : config::GetConfig<config::ScenarioStarChestConfig>()->chests)
        if (chest->GetItemType() == player_data::ItemType::SkillPoint) points += chest->value * chest->quantity;
    return points;
}

// ---- Loadouts

Ref<SkillEquippedData> SkillDataUtils::GetSkillEquippedData(const Hero& hero, SkillPreset preset) {
    return hero.GetPreset(preset)->skillEquippedData;
}

std::vector<int> SkillDataUtils::GetListActiveSkillEquipped(const Hero& hero, SkillPreset preset) {
    auto rows = GetActiveSkillStatsEquipped(hero, preset);
    // The rows that the table lacks come as null and have to go first, as both of the next steps
    // dereference each row.
    std::erase_if(rows, [](auto& row) { return !row; });
    return IdsOf(UnlockedAt(UserDataUtils::GetCharacterLevel(hero), rows));
}

std::vector<Ref<config::CharacterActiveSkillStat>> SkillDataUtils::GetActiveSkillStatsEquipped(const Hero& hero,
                                                                                               SkillPreset preset) {
    std::vector<Ref<config::CharacterActiveSkillStat>> rows;
    for (int skillId : GetSkillEquippedData(hero, preset)->listActiveSkillEquipped) {
        auto* row =
            Heroes()->characterActiveSkillStats.Find(SkillConfigId(hero.groupId, hero.subId, skillId).ParseConfigId());
        // The null keeps the list in step with the equipped skills, so that an index means the
        // same slot in both.
        rows.push_back(row ? *row : nullptr);
    }
    return rows;
}

// Goes through the class's rows in table order and puts each skill that isn't equipped yet into
// the next slot. It stops when no slot is free or the next one is still locked.
void SkillDataUtils::AutoGenerateActiveSkillEquippedWithCurrentLevel(Hero& hero, SkillPreset preset) {
    auto loadout = GetSkillEquippedData(hero, preset);
    // A reference to the loadout's own list, so the slot worked out in the loop follows each
    // EquipSkill.
    const std::vector<int>& equipped = loadout->listActiveSkillEquipped;
    // With two skills equipped and the ultimate slot locked, 3 - 2 leaves one to fill, slot 3. It
    // can fall below 0, which the loop treats as full.
    int free = (IsUnlockedSkillSlot(hero, ultimateSlot) ? ultimateSlot : ultimateSlot - 1) - int(equipped.size());
    for (auto& row : Heroes()->GetAllCharacterActiveSkillStats(hero.groupId, hero.subId)) {
        const int slot = int(equipped.size()) + 1;
        if (free < 1 || !IsUnlockedSkillSlot(hero, slot)) return;
        // The last slot passes over other skills and goes on looking for an ultimate further down
        // the table.
        if (slot == ultimateSlot && !IsUltimateSkill(row->skillId)) continue;
        if (std::ranges::count(equipped, row->skillId)) continue;
        // Slots count from 1, but EquipSkill takes an index from 0.
        loadout->EquipSkill(row->skillId, slot - 1);
        --free;
    }
}

// Replaces any skill data the hero had. His experience must be set before, since both the points
// and the open slots come from his level, and the preset must exist. Level 5 gives 4 points; the
// lower bound keeps a level of 0 from giving -1.
void SkillDataUtils::GenerateSkillDataInit(int skillPointBonus, Hero& hero, SkillPreset preset) {
    hero.characterSkillData = Make<CharacterSkillData>();
    hero.characterSkillData->AddPointBonus(skillPointBonus);
    hero.characterSkillData->AddSkillPointByLevel(std::max(UserDataUtils::GetCharacterLevel(hero) - 1, 0));
    AutoGenerateActiveSkillEquippedWithCurrentLevel(hero, preset);
}

// Whatever isn't copied here keeps the default of a new record, so a field that code working on
// the copy starts to read has to be added. The hero must have skill data, as it is cloned without
// a check.
Ref<SkillDataUtils::Hero> SkillDataUtils::CloneMainCharacterData(const Hero& hero) {
    auto copy = Make<Hero>();
    copy->id = hero.id;
    copy->groupId = hero.groupId;
    copy->subId = hero.subId;
    copy->skillPointPurchased = hero.skillPointPurchased;
    copy->SetExp(hero.GetExp());
    copy->characterSkillData = hero.characterSkillData->Clone();
    copy->_characterEquippedEquipmentData = hero._characterEquippedEquipmentData;
    copy->inventoryData = hero.inventoryData;
    copy->petEquippedData = hero.petEquippedData;
    for (SkillPreset preset : EnumMembers<SkillPreset>()) copy->SetPreset(preset, hero.GetPreset(preset));
    return copy;
}

bool SkillDataUtils::HasModifyCharacterSkillData(const Hero& copy, SkillPreset preset) {
    auto hero = CurrentHero();
    // A copy of another class has nothing to be compared with and counts as unchanged.
    if (copy.groupId != hero->groupId || copy.subId != hero->subId) return false;
    return GetSkillEquippedData(*hero, preset)
        ->HasModifyData(*GetSkillEquippedData(copy, preset),
                        IdsOf(Heroes()->GetAllCharacterActiveSkillStats(copy.groupId, copy.subId)),
                        IdsOf(Heroes()->GetAllSignatureSkillStats(copy.groupId, copy.subId)),
                        IdsOf(Heroes()->GetAllPassiveSkillStats(copy.groupId, copy.subId)));
}

// ---- What a level opens

Ref<config::CharacterActiveSkillStat> SkillDataUtils::GetCharacterActiveSkillStatDefaultInSlot(const Hero& hero,
                                                                                               int slot) {
    constexpr int firstUltimate = 6;
    auto& all = Heroes()->GetAllCharacterActiveSkillStats(hero.groupId, hero.subId);
    // Slots 1 to 3 map to rows 0 to 2, and slot 4 to row 6, so the answer depends on the order of
    // the table. A class with fewer than seven rows gives none for slot 4, and slot 0 gives none
    // either.
    int index = slot == ultimateSlot ? firstUltimate : slot - 1;
    return index >= 0 && index < int(all.size()) ? all[index] : nullptr;
}

int SkillDataUtils::GetLevelRequireToUnlockSkillSlot(const Hero& hero, int slot) {
    auto row = GetCharacterActiveSkillStatDefaultInSlot(hero, slot);
    // A slot without a row gets a level that no hero reaches, which keeps it locked in
    // IsUnlockedSkillSlot.
    return row ? row->unlockLevel : std::numeric_limits<int>::max();
}

bool SkillDataUtils::IsUnlockedSkillSlot(const Hero& hero, int slot) {
    return UserDataUtils::GetCharacterLevel(hero) >= GetLevelRequireToUnlockSkillSlot(hero, slot);
}

std::vector<Ref<config::CharacterActiveSkillStat>> SkillDataUtils::GetListActiveSkillAvailableWithLevel(int groupId,
                                                                                                        int subId,
                                                                                                        int level) {
    return UnlockedAt(level, Heroes()->GetAllCharacterActiveSkillStats(groupId, subId));
}

std::vector<int> SkillDataUtils::GetListActiveSkillAvailableWithLevel(const Hero& hero) {
    return IdsOf(
        GetListActiveSkillAvailableWithLevel(hero.groupId, hero.subId, UserDataUtils::GetCharacterLevel(hero)));
}

std::vector<Ref<config::CharacterSignatureSkillStat>> SkillDataUtils::GetListSignatureSkillStatsAvailableWithLevel(
    int groupId, int subId, int level) {
    return UnlockedAt(level, Heroes()->GetAllSignatureSkillStats(groupId, subId));
}

std::vector<Ref<config::CharacterPassiveSkillStat>> SkillDataUtils::GetListPassiveSkillAvailableWithLevel(int groupId,
                                                                                                          int subId,
                                                                                                          int level) {
    return UnlockedAt(level, Heroes()->GetAllPassiveSkillStats(groupId, subId));
}

UnlockedSkills SkillDataUtils::GetNewSkillUnlocked(int groupId, int subId, int levelBefore, int levelAfter) {
    // The order here must match the fields of UnlockedSkills; all three have the same type, so a
    // swap would still compile.
    return {UnlockedBetween(levelBefore, levelAfter, Heroes()->GetAllCharacterActiveSkillStats(groupId, subId)),
            UnlockedBetween(levelBefore, levelAfter, Heroes()->GetAllSignatureSkillStats(groupId, subId)),
            UnlockedBetween(levelBefore, levelAfter, Heroes()->GetAllPassiveSkillStats(groupId, subId))};
}

// ---- Values

double* SkillDataUtils::GainRaisedBy(const config::CharacterPassiveSkillStat& skill,
                                     config::EntityAbilities& abilities) {
    // The pointer leads into the abilities passed in and is valid only as long as they are.
    switch (skill.GetPassiveSkillCode()) {
        case config::PassiveSkillCode::BonusSoulGain: return &abilities.BonusSoulGain;
        case config::PassiveSkillCode::BonusExpGain: return &abilities.BonusExpGain;
        case config::PassiveSkillCode::BonusItemDropRate: return &abilities.BonusItemDropRate;
        case config::PassiveSkillCode::IncreaseDmgReduction: return &abilities.DamageReduction;
        default: return nullptr;
    }
}

// Adds to what the abilities already hold, so a second call on the same object counts the passives
// twice. Passives that the level hasn't opened are left out, even with points in them.
void SkillDataUtils::ApplyPassiveSkill(int groupId, int subId, int characterLevel, SkillEquippedData& skillData,
                                       config::EntityAbilities& abilities) {
    for (auto& skill : GetListPassiveSkillAvailableWithLevel(groupId, subId, characterLevel))
        if (double* gain = GainRaisedBy(*skill, abilities))
            *gain += std::max(0.0, skill->GetValue(skillData.GetPassiveSkillLevel(skill->skillId)));
}

}
