#pragma once
#include "game/fighters/templates/model_setup.h"
#include "game/records/items/skill_config_id.h"
#include "game/records/items/weapon_passives.h"

namespace config {
class HeroData;
}
namespace items {
class SkillEquippedData;
}

// What a hero brings into a battle, and how it changes the data of his skills.
namespace battle {

class IBattleModeLogic;

// An ancient with an active skill, at its level and enhancement.
struct EquippedAncient {
    std::string skillId, aiName;
    int level = 0, usedCharge = 0;
    double cooldown = 0;
};
std::string AncientSkillPath(int skillId, int level);
// The hero's ancients by slot, without those whose skill has no template: he can fight without them.
std::vector<EquippedAncient> EquippedAncients(const player_data::MainCharacterData& record);

struct HeroLoadout {
    HeroLoadout(const Ref<BaseHeroTemplateArgs>& args, const IBattleModeLogic& mode);

    // The skills of the hero's model, weapons and ancients, ascending by id. What is changed for this hero is a copy.
    SkillConfigs GatherSkills() const;
    // What is left of a cooldown after what his weapons and stats take off; never below 0.
    double ReducedCooldown(const items::SkillConfigId& id, double seconds, const AttackComponent& attack) const;

    Ref<MainCharacterTemplateArgs> args;
    Ref<config::HeroData> heroData;
    Ref<player_data::MainCharacterData> record;
    Ref<items::SkillEquippedData> levels;
    std::vector<int> activeSkills;  // by button
    std::vector<EquippedAncient> ancients;
};

// Writes the numbers of a weapon passive's level into its skill; those not given stay as authored.
using WeaponPassiveValues = std::vector<std::pair<items::WeaponPassiveSkillValueEnum, double>>;
void WriteWeaponPassiveValues(SkillConfig& skill, const WeaponPassiveValues& values);

// Gives a skill the effects that a cosmetic weapon has for it, frame by frame as far as both go.
void ReplaceSkillVfx(SkillConfig& skill, const SkillConfig& replacement);

}
