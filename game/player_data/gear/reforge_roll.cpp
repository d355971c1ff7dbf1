/*
 * Rerolls one side of an existing item on a deep copy, so the item passed in keeps its old values.
 * ReforgeGenerate sets up the logic with the hero's tables and the tier rates of the
 * REFORGE_RANDOM_ID row, Reforge picks the step by type, and the result goes through
 * ValidateEquipmentStatsHasGenerated before it is returned. The steps work from the type, rarity
 * and tier the copy already has.
 */
#include "game/player_data/gear/reforge_roll.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/ui_services/pick_by_rate.h"
#include "game/ui_services/utils.h"

namespace items {

Ref<EquipmentConfigId> AbsCharacterGenerateEquipmentLogic::ReforgeGenerate(ReforgeType type,
                                                                           const Ref<EquipmentConfigId>& base) const {
    ReforgeEquipmentDropLogic logic(tables, hero, Convert(Row(REFORGE_RANDOM_ID).GradeDropPercentages()));
    return EquipmentTools::ValidateEquipmentStatsHasGenerated(logic.Reforge(type, base));
}

Ref<EquipmentConfigId> ReforgeEquipmentDropLogic::Reforge(ReforgeType type, const Ref<EquipmentConfigId>& base) const {
    auto item = DeepCopy(base);
    switch (type) {
        case ReforgeType::REFORGE_SOCKET: ReforgeSocket(*item); break;
        case ReforgeType::REFORGE_STAT_TYPE: ReforgeOptions(*item); break;
        case ReforgeType::REFORGE_STAT_VALUE: ReforgeOptionValues(*item); break;
        case ReforgeType::REFORGE_TIER: ReforgeTier(*item); break;
        case ReforgeType::REFORGE_SKILL_TYPE: ReforgeActiveSkill(*item); break;
        case ReforgeType::REFORGE_SKILL_LEVEL: ReforgeLevelActiveSkill(*item); break;
        case ReforgeType::Undefined: break;
    }
    return item;
}

// A skill without a row counts as being at its highest level, so ReforgeLevelActiveSkill passes
// over it.
bool ReforgeEquipmentDropLogic::IsMaxLevel(const EquipmentDropConfig& tables, const EquipmentSkillInfo& activeSkill) {
    auto* highest = tables.TableOf(EquipmentType::WEAPON).FindMaxLevelWeaponActiveSkillStats(activeSkill);
    return !highest || activeSkill.lv >= highest->skillLevel;
}

void ReforgeEquipmentDropLogic::ReforgeSocket(EquipmentConfigId& item) const {
    item.runeSlotCount = tables.GetRuneSlotCount(item.EquipmentType, item.Rarity);
}

void ReforgeEquipmentDropLogic::ReforgeOptions(EquipmentConfigId& item) const { item.Stats = RollBonusStats(item); }

// Each stat keeps its type and place, and only its value is drawn again. One for which no range is
// found keeps its old value.
void ReforgeEquipmentDropLogic::ReforgeOptionValues(EquipmentConfigId& item) const {
    for (auto& stat : item.Stats)
        if (auto range = tables.FindStatsConfigOfBonusStats(item.EquipmentType, stat.type, item.Rarity))
            stat.value = range->Roll().value;
}

// The tier has to be set first, because RollMainStat reads it from the item. The draw may give the
// old tier again, but the main stat is rolled anew all the same.
void ReforgeEquipmentDropLogic::ReforgeTier(EquipmentConfigId& item) const {
    item.Tier = ui_services::Utils::PickByRate(grades, &GradeDropConfig::DropRate).value;
    item.MainStat = RollMainStat(item);
}

// Rolls on a second copy because a skill that can't be rolled is left out. If none comes back, the
// item keeps its old skills instead of ending up with none.
void ReforgeEquipmentDropLogic::ReforgeActiveSkill(EquipmentConfigId& item) const {
    if (item.EquipmentType != EquipmentType::WEAPON) return;
    auto rolled = DeepCopy(Ref(&item));
    rolled->ClearAllActiveSkills();
    RollActiveSkills(characterId, *rolled);
    auto skills = rolled->GetAllActiveSkillsInfo();
    if (skills.empty()) return;
    item.ClearAllActiveSkills();
    for (auto& skill : skills) item.AddActiveSkill(skill.skillId, skill.lv);
}

// Starts at a random skill and goes round until one can be raised: with three skills and a start
// of 2 it tries 2, 0, 1. A skill at its highest level hands its chance to the next one, so if only
// skill 0 is full, starts 0 and 1 both raise skill 1. One skill gains one level, and if all are
// full nothing changes.
void ReforgeEquipmentDropLogic::ReforgeLevelActiveSkill(EquipmentConfigId& item) const {
    auto skills = item.GetAllActiveSkillsInfo();
    int count = int(skills.size());
    if (item.EquipmentType != EquipmentType::WEAPON || count == 0) return;
    int start = ui_services::Utils::RandomRange(0, count);
    for (int step = 0; step < count; ++step) {
        int index = (start + step) % count;
        auto& skill = skills[std::size_t(index)];
        if (IsMaxLevel(tables, skill)) continue;
        item.AdjustActiveSkillLevel(index, skill.lv + 1);
        return;
    }
}

}
