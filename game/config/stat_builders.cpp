/*
 * Sums up a fighter's stats in a fresh block from config rows and from what the fighter carries.
 * Each GetTotalStats makes the block, lets AddRows put in the rows that the subclass's own getters
 * find, and then lays the bonuses on top; a monster has none. Totals are not cached, so a setter
 * shows in the next call. The hero's skill lists are cached: SetListEquipment marks them stale,
 * and each is gathered again when it is next asked for.
 */
#include "game/config/stat_builders.h"
#include "engine/core/guard.h"
#include "game/config/heroes/mastery_config.h"
#include "game/config/items/generation_tables.h"
#include "game/config/items/pet_formulas.h"
#include "game/config/items/pet_tables.h"
#include "game/config/items/stat_aggregation.h"

namespace config {

// The getters are virtual, so these two adds serve heroes, pets and monsters alike. Both results
// are dereferenced unchecked, so a caller whose row may be missing has to test for it first, as
// PetData does.
void AbsHeroData::AddRows(EntityAbilities& block) {
    block.Add(*GetHeroLevelStats());
    block.Add(*GetHeroBasicStats());
}

// ---- Pets

PetData::PetData(int groupId, int subId, int level, Ref<items::PetCollectData> pet, Ref<ConfigManager> configManager)
    : AbsHeroData(groupId, subId, level), PetCollectData(std::move(pet)), configManager(std::move(configManager)) {}

// Needs no stale flag, unlike the hero's setter, because a pet's equipment is read only while its
// total is being built.
PetData& PetData::SetEquipment(items::Equipments list) {
    equipmentCollectDatas = std::move(list);
    return *this;
}

Ref<HeroBasicStats> PetData::GetHeroBasicStats() {
    return configManager->GetConfig<PetConfig>()->FindHeroAdvanceStats(groupId, subId);
}

// Builds the row in place instead of looking it up. Only the tag is filled, so group 7 gives
// "PET_7" and the numeric stats keep their default of 0.
Ref<HeroLevelStats> PetData::GetHeroLevelStats() {
    auto row = Make<HeroLevelStats>();
    row->aiTag = "PET_" + std::to_string(groupId);
    return row;
}

Ref<EntityAbilities> PetData::GetTotalStats() {
    auto cap = configManager->GetConfig<HeroConfig>()->FindStatsCap(groupId, subId);
    if (!cap) Log("Not found stats cap for hero of group id: '{}' subId '{}'", groupId, subId);  // no pet has one
    auto block = Make<CapEntityAbilities>(groupId, subId, cap);
    // The basic row alone needs this test, since the level row is made on the spot. Without a
    // basic row the pet still gets its equipment and its own abilities.
    if (GetHeroBasicStats()) AddRows(*block);  // a saved pet may be of a kind that the table no longer has
    for (auto& item : equipmentCollectDatas) EntityStatMapTool::BonusStatsFromEquipment(*item, *block);
    block->Add(*items::PetUtilities::GeneratePetAbilities(*PetCollectData));
    return block;
}

// ---- Heroes

HeroData::HeroData(int groupId, int subId, int level, Ref<config::ConfigManager> configManager)
    : AbsHeroData(groupId, subId, level), configManager(std::move(configManager)) {}
// Raises one flag per cached list, because each list is gathered separately and clears only its
// own flag. Changing an item in place raises none of them, so the list has to be set again for the
// skills to follow.
HeroData& HeroData::SetListEquipment(Equipments list) {
    equipments = std::move(list);
    shouldUpdatePassiveSkill = true;
    shouldUpdatePowerAndCooldown = true;
    shouldUpdateAncientSkill = true;
    return *this;
}
// Leaves the skill flags alone: those lists are drawn from the hero's equipment, and the pet
// counts only in GetTotalStats.
HeroData& HeroData::SetPetData(Ref<PetData> data) {
    petData = std::move(data);
    return *this;
}
Ref<HeroBasicStats> HeroData::GetHeroBasicStats() {
    return configManager->GetConfig<HeroConfig>()->FindHeroAdvanceStats(groupId, subId);
}
// The names cross here: the config's FindHeroBasicStats gives the row for a level, while the basic
// row above comes from FindHeroAdvanceStats, which takes no level.
Ref<HeroLevelStats> HeroData::GetHeroLevelStats() {
    return configManager->GetConfig<HeroConfig>()->FindHeroBasicStats(groupId, subId, level);
}
Ref<EntityAbilities> HeroData::GetTotalStats() {
    auto block = Make<CapEntityAbilities>(groupId, subId, *configManager->GetConfig<HeroConfig>());
    AddRows(*block);
    for (auto& item : equipments) {
        EntityStatMapTool::BonusStatsFromEquipment(*item, *block);
        EntityStatMapTool::BonusStatsFromPassiveSkills(*block, *item, groupId, subId);
    }
    // The mastery record starts out empty rather than null, so this test matters only after
    // SetMasteryData was given null. The pet is null until one is set.
    if (masteryData)
        EntityStatMapTool::BonusStatFromMastery(*block, *masteryData, *configManager->GetConfig<MasteryConfig>());
    if (petData) EntityStatMapTool::BonusStatFromPet(*block, *petData);
    return block;
}

const std::vector<WeaponActiveSkillData>& HeroData::ShowPowerAndCooldownReductionFromWeapon() {
    if (!shouldUpdatePowerAndCooldown) return weaponActiveSkillDatas;
    auto table = EquipmentGenerationConfig(configManager).GetEquipmentGenerationConfig(groupId, subId);
    // Cleared after the table was fetched, so a fetch that raises leaves the list still due at the
    // next call.
    shouldUpdatePowerAndCooldown = false;
    weaponActiveSkillDatas.clear();
    for (auto& item : equipments) {
        if (item->configId->EquipmentType != items::EquipmentType::WEAPON) continue;
        for (auto& skill : item->configId->GetAllActiveSkillsInfo())
            Guard(LogLevel::Error, [&] {
                // Parsing the id and finding the row sit inside one Guard per skill, not one
                // around the whole loop. A skill without a row is still listed, with 0 for both
                // power and cooldown reduction.
                const items::SkillConfigId id(skill.skillId);
                auto* row = table->FindWeaponActiveSkillStats(groupId, subId, id.skillId, skill.lv);
                weaponActiveSkillDatas.push_back(
                    {id, row ? float(row->power) : 0, row ? float(row->cooldownReduction) : 0});
            });
    }
    return weaponActiveSkillDatas;
}
// Null means that no worn weapon has the skill; a skill that merely lacks a row is found, with
// zeros. With duplicates the first worn wins. The pointer leads into the cached list, so don't
// keep it past the next SetListEquipment.
const WeaponActiveSkillData* HeroData::FindPowerAndCooldownOfSkill(const items::SkillConfigId& id) {
    for (auto& skill : ShowPowerAndCooldownReductionFromWeapon())
        if (skill.SkillConfigId == id) return &skill;
    return nullptr;
}

const std::vector<items::ChargedAncientSkill>& HeroData::GetAncientSkills() {
    // Reads and clears the flag in one step, so the gathering runs once per new equipment list.
    // Before any list is set the flag is down and the empty result is already right.
    if (std::exchange(shouldUpdateAncientSkill, false)) {
        ancientSkillsData.clear();
        // Takes the skills of all worn items, whereas the two weapon lists skip whatever is not a
        // weapon.
        for (auto& item : equipments)
            for (auto& skill : item->GetAncientSkillsWithCharge()) ancientSkillsData.push_back(skill);
    }
    return ancientSkillsData;
}

const std::vector<items::PassiveSkill>& HeroData::ShowPassiveSkillsFromWeapons() {
    if (std::exchange(shouldUpdatePassiveSkill, false)) {
        weaponPassiveSkillsData.clear();
        for (auto& item : equipments) {
            if (item->configId->EquipmentType != items::EquipmentType::WEAPON) continue;
            auto& skills = item->configId->passiveSkills;
            // The skills are copied, so the list doesn't depend on the config objects that they
            // came from.
            weaponPassiveSkillsData.insert(weaponPassiveSkillsData.end(), skills.begin(), skills.end());
        }
    }
    return weaponPassiveSkillsData;
}
// Returns the first skill of that name in the order of the equipment, or null. The pointer lasts
// as long as the cached list stays as it is.
const items::PassiveSkill* HeroData::FindPassiveSkillOf(std::string_view name) {
    for (auto& skill : ShowPassiveSkillsFromWeapons())
        if (skill.name == name) return &skill;
    return nullptr;
}

// ---- Monsters

Ref<EntityAbilities> MonsterData::GetTotalStats() {
    // A plain block, where heroes and pets get a CapEntityAbilities. AddRows asks the two finders
    // again at each call.
    auto block = Make<EntityAbilities>();
    AddRows(*block);
    return block;
}

}
