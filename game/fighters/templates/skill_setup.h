#pragma once
#include "game/battle/states/fighter_parts.h"
#include "game/fighters/templates/model_setup.h"

namespace skills {
class CharacterRenderer;
class DefaultSkillCharacter;
class SkillFactory;
struct SkillFactorySetup;
}

// What heroes and monsters share on their way to casting skills.
namespace battle {

// All but the monster table, the spawner and the frame adjustment.
skills::SkillFactorySetup CommonFactorySetup(const Ref<Entity>& entity, const FighterParts& fighter,
                                             SkillConfigs skillConfigs);

// His control states reach his events.
Ref<skills::DefaultSkillCharacter> CreateSkillCharacter(const Ref<Entity>& entity, const FighterParts& fighter,
                                                        const Ref<skills::SkillFactory>& factory,
                                                        const Ref<skills::CharacterRenderer>& renderer);

}
