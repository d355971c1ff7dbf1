#include "game/config/stat_builders.h"

namespace config {

void AbsHeroData::AddRows(EntityAbilities& block) {
    block.Add(*GetHeroLevelStats());
    block.Add(*GetHeroBasicStats());
}

HeroData::HeroData(int groupId, int subId, int level, Ref<config::ConfigManager> configManager)
    : AbsHeroData(groupId, subId, level), configManager(std::move(configManager)) {}
HeroData& HeroData::SetListEquipment(Equipments list) {
    equipments = std::move(list);
    shouldUpdatePassiveSkill = true;
    return *this;
}
Ref<HeroBasicStats> HeroData::GetHeroBasicStats() {
    return configManager->GetConfig<HeroConfig>()->FindHeroAdvanceStats(groupId, subId);
}
Ref<HeroLevelStats> HeroData::GetHeroLevelStats() {
    return configManager->GetConfig<HeroConfig>()->FindHeroBasicStats(groupId, subId, level);
}
Ref<EntityAbilities> HeroData::GetTotalStats() {
    auto block = Make<CapEntityAbilities>(groupId, subId, *configManager->GetConfig<HeroConfig>());
    AddRows(*block);
    // TODO(items): add what is worn, with its runes and passive skills
    // TODO(heroes): add the masteries
    // TODO(pets): add the pet's shares
    return block;
}

const std::vector<items::PassiveSkill>& HeroData::ShowPassiveSkillsFromWeapons() {
    if (std::exchange(shouldUpdatePassiveSkill, false)) {
        weaponPassiveSkillsData.clear();
        for (auto& item : equipments) {
            if (item->configId->EquipmentType != items::EquipmentType::WEAPON) continue;
            auto& skills = item->configId->passiveSkills;
            weaponPassiveSkillsData.insert(weaponPassiveSkillsData.end(), skills.begin(), skills.end());
        }
    }
    return weaponPassiveSkillsData;
}
const items::PassiveSkill* HeroData::FindPassiveSkillOf(std::string_view name) {
    for (auto& skill : ShowPassiveSkillsFromWeapons())
        if (skill.name == name) return &skill;
    return nullptr;
}

Ref<EntityAbilities> MonsterData::GetTotalStats() {
    auto block = Make<EntityAbilities>();
    AddRows(*block);
    return block;
}

}
