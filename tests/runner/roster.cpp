/*
 * Lists the heroes, monsters and pets that have both a template among the assets and a row in a
 * config table, and equips a hero with chosen gear or a pet. FightersOf does the search for all
 * three kinds, and the Shipped functions add what is particular to each, such as levels, flight or
 * weapon passives. The Give functions first store the new item in the hero's inventory and then
 * equip it by the collect id it got there.
 */
#include "tests/runner/roster.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/config/monster_config.h"
#include "game/fighters/templates/model_setup.h"
#include "game/items/ancients/ancient_utils.h"
#include "game/player_data/gear/pet_generation.h"
#include "game/records/character_data.h"
#include "game/records/items/inventory.h"
#include "tests/runner/game.h"

namespace runner {

using config::GetConfig;
using config::HeroConfig;
using config::MonsterConfig;
using config::PetConfig;

// The tables are asked in a fixed order, so a pair that stood in two would take the kind of the
// first. No value follows Fail, so it must not return.
static ShippedFighter::Kind KindOf(int group, int sub, const std::string& path) {
    if (GetConfig<HeroConfig>()->FindHeroAdvanceStats(group, sub)) return ShippedFighter::Hero;
    if (GetConfig<MonsterConfig>()->FindHeroAdvanceStats(group, sub)) return ShippedFighter::Monster;
    if (GetConfig<PetConfig>()->FindHeroAdvanceStats(group, sub)) return ShippedFighter::Pet;
    Fail(path + " has skills, but stands in no table");
}

// Walks through all characters whatever kind is wanted, so a template with skills but no table
// fails the run even when only pets are asked for.
static std::vector<ShippedFighter> FightersOf(ShippedFighter::Kind kind) {
    std::vector<ShippedFighter> found;
    for (auto& path : Assets::Folder("Characters")) {
        int group = 0, sub = 0;
        // Both numbers must be read: a path beginning "Characters/Group_1001/1/" gives 1001 and 1,
        // and a path of another shape is passed over.
        if (std::sscanf(path.c_str(), "Characters/Group_%d/%d/", &group, &sub) != 2) continue;
        // Only the path the game itself forms for this pair is its template; other assets in the
        // folder are left out.
        if (path != battle::GetCharacterPrefabPath(group, sub)) continue;
        auto prefab = Assets::Load<GameObject>(path);
        ShippedFighter fighter{.kind = kind,
                               .groupId = group,
                               .subId = sub,
                               .activeSkills = battle::ActiveSkillsOn(prefab),
                               .passiveSkills = battle::PassiveSkillsOn(prefab)};
        bool hasSkills = !fighter.activeSkills.empty() || !fighter.passiveSkills.empty();
        // The skills are checked first because KindOf fails on a pair without a table, and a
        // template without skills is allowed to have none.
        if (hasSkills && KindOf(group, sub, path) == kind) found.push_back(std::move(fighter));
    }
    // Makes the order independent of how the asset folder lists its paths.
    std::ranges::sort(found, {}, [](auto& fighter) { return std::pair(fighter.groupId, fighter.subId); });
    // An empty list would let a caller's loop succeed without having tried anyone.
    if (found.empty()) Fail("a table has no fighter with a template");
    return found;
}

std::vector<ShippedFighter> ShippedHeroes() {
    auto heroes = FightersOf(ShippedFighter::Hero);
    for (auto& hero : heroes) {
        // The rows are fetched by group alone, so all forms of a hero get the same levels.
        for (auto& row : GetConfig<HeroConfig>()->GetListUserExp(hero.groupId, 1)) hero.levels.push_back(row->level);
        // Form 1 of group 1001 looks in "Skills/Equipments/1001_1", and only the part after the
        // last slash is kept as the passive's name.
        for (auto& path : Assets::Folder(fmt::format("Skills/Equipments/{}_{}", hero.groupId, hero.subId)))
            hero.weaponPassives.push_back(path.substr(path.rfind('/') + 1));
    }
    return heroes;
}

std::vector<ShippedFighter> ShippedMonsters() {
    auto monsters = FightersOf(ShippedFighter::Monster);
    for (auto& monster : monsters) {
        // The row is there without a check, since KindOf found this same one when it sorted the
        // monster into the list.
        monster.flies =
            !GetConfig<MonsterConfig>()->FindHeroAdvanceStats(monster.groupId, monster.subId)->clampPositionToGround;
        for (auto& [key, row] : GetConfig<MonsterConfig>()->level_1_3_NORMAL) {
            if (row->groupId != monster.groupId || row->id != monster.subId) continue;
            monster.levels.push_back(row->level);
            // One boss row is enough to mark the monster, whatever its rows for other levels say.
            monster.isBoss |= row->type == "boss";
        }
        // MonsterIdNear takes the minimum over the levels and needs at least one.
        if (monster.levels.empty()) Fail(fmt::format("monster {}_{} has no level", monster.groupId, monster.subId));
        std::ranges::sort(monster.levels);
    }
    return monsters;
}

std::vector<ShippedFighter> ShippedPets() {
    auto pets = FightersOf(ShippedFighter::Pet);
    for (auto& pet : pets)
        pet.flies = !GetConfig<PetConfig>()->FindHeroAdvanceStats(pet.groupId, pet.subId)->clampPositionToGround;
    return pets;
}

// With levels 1, 10 and 20, a wish for 14 gives 10. A wish for 15 is a tie, and the first in the
// list wins, so again 10. The levels must not be empty.
std::string ShippedFighter::MonsterIdNear(int level) const {
    int nearest = std::ranges::min(levels, {}, [level](int own) { return std::abs(own - level); });
    return config::MonsterId(groupId, subId, nearest).RawValue;
}

// A skill that the hero table doesn't know as active is left out; the number is read out of the
// stats id.
std::vector<int> ShippedFighter::EquippableSkills() const {
    std::vector<int> numbers;
    for (auto& skill : activeSkills)
        if (GetConfig<HeroConfig>()->IsActiveSkill(skill->skillStatsId))
            numbers.push_back(items::SkillConfigId(skill->skillStatsId).skillId);
    return numbers;
}

std::vector<Ref<battle::SkillConfig>> ShippedAncientSkills() {
    std::vector<Ref<battle::SkillConfig>> all;
    // Takes one template of each numbered series: a name ending in "_1" counts, one in "_2" or
    // "_11" doesn't. Each must carry at least one active skill, since the first is taken unasked.
    for (auto& path : Assets::Folder("Skills/Equipments/Ancients"))
        if (path.ends_with("_1")) all.push_back(battle::ActiveSkillsOn(Assets::Load<GameObject>(path)).front());
    return all;
}

void GiveAncient(player_data::MainCharacterData& hero, int skillNumber) {
    using namespace items;
    auto ancient = Make<EquipmentConfigId>()->FakeData(EquipmentType::ANCIENT, EquipmentTier::ONE, Rarity::LEGENDARY);
    // The number is set twice, as the look and as the skill, so the two agree.
    ancient->visualId = skillNumber;
    ancient->SetAncientSkillId(skillNumber);
    auto owned = hero.inventoryData->AddNewEquipment(ancient);
    // The hero must still have an empty ancient slot; the first one is used.
    hero._characterEquippedEquipmentData->EquipEquipment(EquipmentType::ANCIENT, owned->collectID,
                                                         AncientUtils::GetEmptyAncientSlot(hero).front());
}

void GiveWeaponWithPassive(player_data::MainCharacterData& hero, const std::string& passive) {
    using namespace items;
    auto weapon = Make<EquipmentConfigId>()->FakeData(EquipmentType::WEAPON, EquipmentTier::ONE, Rarity::LEGENDARY);
    weapon->AddPassiveSkill(passive, 1);
    auto owned = hero.inventoryData->AddNewEquipment(weapon);
    hero._characterEquippedEquipmentData->EquipEquipment(EquipmentType::WEAPON, owned->collectID);
}

void GivePetToTakeAlong(player_data::MainCharacterData& hero, const ShippedFighter& pet) {
    using namespace items;
    auto& look = GetConfig<config::PetVisualConfig>()->GetPetVisualAvailableInfoFromId(pet.groupId, pet.subId);
    if (look.visualCategory.empty()) Fail(fmt::format("pet {}_{} has no look", pet.groupId, pet.subId));
    // Rarity and tier are lists with a single entry, and the look is given by category and id, so
    // the roll cannot choose another.
    auto rolled = GeneratePetLogic().Generate({{look.Rarity()}}, {{EquipmentTier::ONE}}, look.visualCategory.front(),
                                              look.visualId);
    hero.petEquippedData->EquipPet(hero.inventoryData->AddNewPet(rolled)->GetCollectID());
}

}
