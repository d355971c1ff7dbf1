/*
 * Gathers from an entity and its fighter parts what skills need in order to run.
 * CommonFactorySetup fills the part of a skill factory's setup that doesn't depend on the kind of
 * fighter, and CreateSkillCharacter then makes the character that uses the finished factory. Both
 * read components from the entity, so these must be added before, and both should get the same
 * parts, so that skills and character share one animation, input and event.
 */
#include "game/fighters/templates/skill_setup.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/factory/skill_factory.h"
#include "game/battle/skills/fighter/model_renderers.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/projectiles/projectile_factory.h"
#include "game/battle/status/character_events.h"
#include "game/config/stat_builders.h"

namespace battle {

// The caller may add fields of its own before it makes the factory, as monsters do with their
// table and spawner.
SkillFactorySetup CommonFactorySetup(const Ref<Entity>& entity, const FighterParts& fighter,
                                     SkillConfigs skillConfigs) {
    // The factory reads its skills from a config object, so the list, which may be joined from
    // several on the model, is wrapped in a new one. The model's own configs aren't changed.
    auto skillData = Make<SkillEventFrameConfig>();
    skillData->skillConfigs = std::move(skillConfigs);
    // Fetched once, so that projectiles and the skills' other effects draw on the same pool.
    auto effectPool = DungeonService::GetEntry<EffectPool>(DungeonBlackBoardName::VFX_POOL);
    return {
        .projectileFactory = Make<ProjectileFactory>(Make<DefaultCollision>(), effectPool),
        .projectileEntityFactory = Make<ProjectileEntityFactory>(BattleUtils::IsHelper(entity)),
        .entityWorld = entity->entityWorld,
        .skillEventFrameConfig = skillData,
        .preloadPool = DungeonService::GetEntry<PreloadPool>(DungeonBlackBoardName::SKILL_PREFAB_POOL),
        .effectPool = effectPool,
        .characterEvent = fighter.event,
        .animation = fighter.animation,
        .attackComponent = entity->GetComponent<AttackComponent>(),
        .heroConfig = config::GetConfig<config::HeroConfig>(),
        .heroData = entity->GetComponent<CacheTemplateArgsComponent>()->args->heroData,
        .hero = fighter.hero,
        .userInput = fighter.userInput,
        .areEffectsFaint = BattleUtils::IsHelper(entity),
    };
}

Ref<DefaultSkillCharacter> CreateSkillCharacter(const Ref<Entity>& entity, const FighterParts& fighter,
                                                const Ref<SkillFactory>& factory,
                                                const Ref<CharacterRenderer>& renderer) {
    // The hero data comes from the arguments cached on the entity, the same source that the
    // factory setup uses, so the two can't differ.
    DefaultSkillCharacter::Body body{
        .animation = fighter.animation,
        .movementComponent = entity->GetComponent<MovementComponent>(),
        .characterMediatorComponent = entity->GetComponent<CharacterMediatorComponent>(),
        .cachingComponent = entity->GetComponent<CachingComponent>(),
        .heroData = entity->GetComponent<CacheTemplateArgsComponent>()->args->heroData,
        .group = entity->Group(),
        .id = entity->Id,
        .characterInput = fighter.userInput,
        .renderer = renderer,
    };
    auto character = Make<DefaultSkillCharacter>(factory, std::move(body));
    // Ties the character to the event that the factory setup also receives as its characterEvent.
    Make<CharacterStateListener>(fighter.event)->ListenToCharacterState(character);
    return character;
}

}
