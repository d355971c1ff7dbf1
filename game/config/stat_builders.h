#pragma once
#include "game/config/hero_config.h"
#include "game/records/items/equipment.h"
#include "game/records/items/hero_skills.h"
#include "game/records/items/pet.h"

namespace config {

// Gives the stat block of one fighter, new at each call.
class AbsHeroData : public Object {
public:
    AbsHeroData(int groupId, int subId, int level) : groupId(groupId), subId(subId), level(level) {}
    virtual Ref<EntityAbilities> GetTotalStats() = 0;
    virtual Ref<HeroBasicStats> GetHeroBasicStats() = 0;
    virtual Ref<HeroLevelStats> GetHeroLevelStats() = 0;
    int groupId, subId, level;

protected:
    void AddRows(EntityAbilities& block);  // raises when the tables lack one
};

// A pet with what it wears. It has no masteries, and weapons lend it no passive skills.
class PetData : public AbsHeroData {
public:
    PetData(int groupId, int subId, int level, Ref<items::PetCollectData> pet, Ref<ConfigManager> configManager);
    PetData& SetEquipment(items::Equipments list);

    Ref<EntityAbilities> GetTotalStats() override;
    Ref<HeroBasicStats> GetHeroBasicStats() override;
    Ref<HeroLevelStats> GetHeroLevelStats() override;  // pets don't grow by levels

    const Ref<items::PetCollectData> PetCollectData;

private:
    Ref<ConfigManager> configManager;
    items::Equipments equipmentCollectDatas;
};

// A hero with what he wears: Make<HeroData>(1, 1, 10, tables)->SetListEquipment(worn).GetTotalStats()
class HeroData : public AbsHeroData {
public:
    using Equipments = items::Equipments;
    HeroData(int groupId, int subId, int level, Ref<ConfigManager> configManager);
    HeroData& SetListEquipment(Equipments list);
    HeroData& SetPetData(Ref<PetData> data);
    HeroData& SetMasteryData(Ref<items::MasteryData> data) {
        masteryData = std::move(data);
        return *this;
    }
    HeroData& SetCharacterSkillData(Ref<items::CharacterSkillData> data) {
        characterSkillData = std::move(data);
        return *this;
    }

    Ref<EntityAbilities> GetTotalStats() override;  // held under the hero's caps
    Ref<HeroBasicStats> GetHeroBasicStats() override;
    Ref<HeroLevelStats> GetHeroLevelStats() override;

    // The skills of what the hero wears. Each list is gathered once after SetListEquipment.
    const std::vector<WeaponActiveSkillData>& ShowPowerAndCooldownReductionFromWeapon();
    const WeaponActiveSkillData* FindPowerAndCooldownOfSkill(const items::SkillConfigId& id);
    const std::vector<items::ChargedAncientSkill>& GetAncientSkills();
    const std::vector<items::PassiveSkill>& ShowPassiveSkillsFromWeapons();
    const items::PassiveSkill* FindPassiveSkillOf(std::string_view name);
    Ref<config::ConfigManager> ConfigManager() const { return configManager; }

private:
    Ref<config::ConfigManager> configManager;
    Equipments equipments;
    Ref<items::CharacterSkillData> characterSkillData = Make<items::CharacterSkillData>();
    Ref<items::MasteryData> masteryData = Make<items::MasteryData>();
    Ref<PetData> petData;
    std::vector<WeaponActiveSkillData> weaponActiveSkillDatas;
    std::vector<items::ChargedAncientSkill> ancientSkillsData;
    std::vector<items::PassiveSkill> weaponPassiveSkillsData;
    bool shouldUpdatePassiveSkill = false;
    bool shouldUpdatePowerAndCooldown = false;
    bool shouldUpdateAncientSkill = false;
};

// Where a battle mode finds the rows of its monsters; asked anew each time.
class IFindBasicStats : public Object {
public:
    virtual Ref<config::HeroBasicStats> HeroBasicStats() = 0;
};
class IFindLevelStats : public Object {
public:
    virtual Ref<config::HeroLevelStats> HeroLevelStats() = 0;
};

class MonsterData : public AbsHeroData {
public:
    MonsterData(int groupId, int subId, int level, Ref<IFindLevelStats> findLevelStats,
                Ref<IFindBasicStats> findBasicStats)
        : AbsHeroData(groupId, subId, level),
          findLevelStats(std::move(findLevelStats)),
          findBasicStats(std::move(findBasicStats)) {}
    Ref<EntityAbilities> GetTotalStats() override;  // never capped
    Ref<HeroBasicStats> GetHeroBasicStats() override { return findBasicStats->HeroBasicStats(); }
    Ref<HeroLevelStats> GetHeroLevelStats() override { return findLevelStats->HeroLevelStats(); }

private:
    Ref<IFindLevelStats> findLevelStats;
    Ref<IFindBasicStats> findBasicStats;
};

}
