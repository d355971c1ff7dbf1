#pragma once
#include "game/battle/states/hero_state_machine.h"
#include "game/fighters/templates/hero_loadout.h"

namespace battle {

struct EquippedSkill;

// Makes a fighting hero of a loadout: adds his SkillComponent, whose `extra` is a Ref<Character3Skill8Swap>, with the
// timing of each move and the cooldown of each skill, and answers with the state machine of his class.
Ref<HeroStateMachine> AssembleHero(const Ref<Entity>& entity, FighterParts fighter, const HeroLoadout& loadout);

// The timing of a skill that runs `timeScale` times as fast as authored; 0 counts as 1.
EquippedSkill CreateEquipSkill(const std::string& skillId, const SkillEventFrameConfig& skillData, float timeScale = 0);

}
