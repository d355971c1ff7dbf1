#pragma once
#include "game/battle/states/fighter_parts.h"
#include "game/fighters/templates/model_setup.h"

// What heroes and monsters share on their way to casting skills.
namespace battle {

class CharacterRenderer;
class DefaultSkillCharacter;
class SkillFactory;
struct SkillFactorySetup;

// All but the monster table, the spawner and the frame adjustment.
SkillFactorySetup CommonFactorySetup(const Ref<Entity>& entity, const FighterParts& fighter, SkillConfigs skillConfigs);

// The character's control states reach the fighter's events.
Ref<DefaultSkillCharacter> CreateSkillCharacter(const Ref<Entity>& entity, const FighterParts& fighter,
                                                const Ref<SkillFactory>& factory,
                                                const Ref<CharacterRenderer>& renderer);

}
