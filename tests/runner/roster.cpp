#include "tests/runner/roster.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/templates/model_setup.h"
#include "game/config/monster_config.h"
#include "game/records/character_data.h"
#include "game/records/items/inventory.h"
#include "game/skills/data/skill_config.h"
#include "tests/runner/game.h"

namespace runner {

using config::GetConfig;
using config::HeroConfig;
using config::MonsterConfig;

static std::vector<ShippedFighter> FightersOf(const config::AbsHeroConfig& table) {
    std::vector<ShippedFighter> found;
    for (auto& path : Assets::Folder("Characters")) {
        int group = 0, sub = 0;
        if (std::sscanf(path.c_str(), "Characters/Group_%d/%d/", &group, &sub) != 2) continue;
        if (path != battle::GetCharacterPrefabPath(group, sub)) continue;
        auto prefab = Assets::Load<GameObject>(path);
        ShippedFighter fighter{.groupId = group,
                               .subId = sub,
                               .activeSkills = battle::ActiveSkillsOn(prefab),
                               .passiveSkills = battle::PassiveSkillsOn(prefab)};
        bool isKnown = GetConfig<HeroConfig>()->FindHeroAdvanceStats(group, sub) ||
                       GetConfig<MonsterConfig>()->FindHeroAdvanceStats(group, sub);
        if (!isKnown && !fighter.activeSkills.empty()) Fail(path + " has skills, but is neither hero nor monster");
        if (table.FindHeroAdvanceStats(group, sub) && !fighter.activeSkills.empty())
            found.push_back(std::move(fighter));
    }
    std::ranges::sort(found, {}, [](auto& fighter) { return std::pair(fighter.groupId, fighter.subId); });
    if (found.empty()) Fail("a table has no fighter with a template");
    return found;
}

std::vector<ShippedFighter> ShippedHeroes() {
    auto heroes = FightersOf(*GetConfig<HeroConfig>());
    for (auto& hero : heroes) {
        for (auto& row : GetConfig<HeroConfig>()->GetListUserExp(hero.groupId, 1)) hero.levels.push_back(row->level);
        for (auto& path : Assets::Folder(fmt::format("Skills/Equipments/{}_{}", hero.groupId, hero.subId)))
            hero.weaponPassives.push_back(path.substr(path.rfind('/') + 1));
    }
    return heroes;
}

std::vector<ShippedFighter> ShippedMonsters() {
    auto monsters = FightersOf(*GetConfig<MonsterConfig>());
    for (auto& monster : monsters) {
        monster.flies =
            !GetConfig<MonsterConfig>()->FindHeroAdvanceStats(monster.groupId, monster.subId)->clampPositionToGround;
        for (auto& [key, row] : GetConfig<MonsterConfig>()->level_1_3_NORMAL) {
            if (row->groupId != monster.groupId || row->id != monster.subId) continue;
            monster.levels.push_back(row->level);
            monster.isBoss |= row->type == "boss";
        }
        if (monster.levels.empty()) Fail(fmt::format("monster {}_{} has no level", monster.groupId, monster.subId));
        std::ranges::sort(monster.levels);
    }
    return monsters;
}

std::string ShippedFighter::MonsterIdNear(int level) const {
    int nearest = std::ranges::min(levels, {}, [level](int own) { return std::abs(own - level); });
    return config::MonsterId(groupId, subId, nearest).RawValue;
}

std::vector<int> ShippedFighter::EquippableSkills() const {
    std::vector<int> numbers;
    for (auto& skill : activeSkills)
        if (GetConfig<HeroConfig>()->IsActiveSkill(skill->skillStatsId))
            numbers.push_back(items::SkillConfigId(skill->skillStatsId).skillId);
    return numbers;
}

void GiveWeaponWithPassive(player_data::MainCharacterData& hero, const std::string& passive) {
    using namespace items;
    auto weapon = Make<EquipmentConfigId>()->FakeData(EquipmentType::WEAPON, EquipmentTier::ONE, Rarity::LEGENDARY);
    weapon->AddPassiveSkill(passive, 1);
    if (!hero.inventoryData) hero.inventoryData = Make<InventoryData>();
    if (!hero._characterEquippedEquipmentData)
        hero._characterEquippedEquipmentData = Make<CharacterEquippedEquipmentData>();
    auto owned = hero.inventoryData->AddNewEquipment(weapon);
    hero._characterEquippedEquipmentData->EquipEquipment(EquipmentType::WEAPON, owned->collectID);
}

}
