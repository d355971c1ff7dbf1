/*
 * Builds the entities of a battle that don't fight. Both templates get a game object, attach it
 * through a CharacterMediatorComponent at the given position and return the entity they were
 * handed; a dropped item copies its model, while a projectile obtains one from the effect pool.
 */
#include "game/battle/templates/object_templates.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/templates/template_args.h"

namespace battle {

Ref<Entity> DropItemTemplate::BuildEntity(const Ref<Entity>& entity, const Ref<EntityWorld>&,
                                          const TemplateArgs& argumentList) {
    auto& args = ArgumentOf<DropItemTemplateArgs>(argumentList, 0);
    auto root = GameObject::New("DropItem");
    // Without a template the root stays empty, but the item still exists. A copy is centred on the
    // root.
    if (args.modelTemplate) Copy(args.modelTemplate, root)->SetLocalPosition({});
    auto caching = CharacterObjectCaching::Of(root);
    entity->MakeComponent<CharacterMediatorComponent>(args.position, root, Layer::NormalEntity);
    entity->MakeComponent<MonsterNavigatorComponent>(false);
    entity->MakeComponent<CachingComponent>(caching);
    return entity;
}

Ref<Entity> ProjectileTemplate::BuildEntity(const Ref<Entity>& entity, const Ref<EntityWorld>&,
                                            const TemplateArgs& argumentList) {
    auto& modelTemplate = ArgumentOf<Ref<GameObject>>(argumentList, 0);
    // ArgumentOf demands the exact type at each index and raises InvalidCast otherwise, so model
    // and position can't trade places.
    auto& position = ArgumentOf<Vector3>(argumentList, 1);
    auto pool = DungeonService::GetEntry<EffectPool>(DungeonBlackBoardName::VFX_POOL);
    entity->MakeComponent<CharacterMediatorComponent>(position, pool->Obtain(modelTemplate), Layer::NormalEntity);
    entity->SetGroup(BattleUtils::PROJECTILE);
    return entity;
}

}
