#pragma once
#include "engine/scene/scene.h"

namespace player_data {
class MainCharacterData;
}
namespace battle {
class SkillConfig;
}

// The fighters that the game ships: those of the tables who have a template. The game must be running.
namespace runner {
using namespace engine;

struct ShippedFighter {
    enum Kind { Hero, Monster, Pet };
    Kind kind = Hero;
    int groupId = 0, subId = 0;
    std::vector<int> levels;  // at which his table has him, ascending
    bool isBoss = false;      // a battle holds one at most
    bool flies = false;
    std::vector<std::string> weaponPassives;  // of a hero, by name
    std::vector<Ref<battle::SkillConfig>> activeSkills, passiveSkills;

    std::string MonsterIdNear(int level) const;  // "1001_1_3"
    bool IsForm() const { return kind == Hero && subId != 1; }
    std::vector<int> EquippableSkills() const;  // of a hero: the numbers of those that take a button
};

// Each fails the run when a template with skills belongs to no table, so that nobody is passed over.
std::vector<ShippedFighter> ShippedHeroes();  // each form by itself
std::vector<ShippedFighter> ShippedMonsters();
std::vector<ShippedFighter> ShippedPets();

std::vector<Ref<battle::SkillConfig>> ShippedAncientSkills();

void GiveAncient(player_data::MainCharacterData& hero, int skillNumber);
void GiveWeaponWithPassive(player_data::MainCharacterData& hero, const std::string& passive);
void GivePetToTakeAlong(player_data::MainCharacterData& hero, const ShippedFighter& pet);

}
