/*
 * Builds the battle's entities by template name. Init keeps the world and registers one instance
 * of each template there; the Create methods then ask that world for an entity under the matching
 * Name, so Init has to come first. Fighters and corpses go through CreateEntity, which checks for
 * the world, while pets, dropped items and projectiles are asked of the world directly.
 */
#include "game/fighters/templates/template_manager.h"
#include "game/battle/templates/object_templates.h"
#include "game/fighters/templates/hero_templates.h"
#include "game/fighters/templates/monster_templates.h"

namespace battle {

// The fold over the comma registers the templates from left to right. To join the list, a type
// needs a static Name and a constructor without arguments.
template <class... Template>
static void Register(EntityWorld& world) {
    (world.SetEntityTemplate(Template::Name, Make<Template>()), ...);
}

void EntityTemplateManager::Init(const Ref<EntityWorld>& world) {
    entityWorld = world;
    Register<MainCharacterTemplate, NormalMonsterTemplate, MobStaticTemplate, MiniBossTemplate, BossTemplate,
             ProjectileTemplate, DropItemTemplate, PlayerCorpseTemplate, ArenaEnemyTemplate, ArenaMainTemplate,
             PetTemplate, RaidMainTemplate, RaidCompanionTemplate>(*world);
}

Ref<Entity> EntityTemplateManager::CreateEntity(std::string_view tag, Args args) {
    // The arguments travel as a list, here with the shared reference as its single entry; the
    // template has to read it back as that.
    if (entityWorld) return entityWorld->CreateEntityFromTemplate(tag, {args});
    LogError("Entity world null!!!");
    return {};
}

Ref<Entity> EntityTemplateManager::CreateMainCharacter(Args args) {
    return CreateEntity(MainCharacterTemplate::Name, args);
}

Ref<Entity> EntityTemplateManager::CreatePlayerCorpse(Args args) {
    return CreateEntity(PlayerCorpseTemplate::Name, args);
}

Ref<Entity> EntityTemplateManager::CreateArenaEnemy(Args args) { return CreateEntity(ArenaEnemyTemplate::Name, args); }

Ref<Entity> EntityTemplateManager::CreateArenaCharacter(Args args) {
    return CreateEntity(ArenaMainTemplate::Name, args);
}

Ref<Entity> EntityTemplateManager::CreateRaidCompanion(Args args) {
    return CreateEntity(RaidCompanionTemplate::Name, args);
}

Ref<Entity> EntityTemplateManager::CreateRaidMainCharacter(Args args) {
    return CreateEntity(RaidMainTemplate::Name, args);
}

Ref<Entity> EntityTemplateManager::CreateNormalMob(Args args) {
    return CreateEntity(NormalMonsterTemplate::Name, args);
}

Ref<Entity> EntityTemplateManager::CreateMobStatic(Args args) { return CreateEntity(MobStaticTemplate::Name, args); }

Ref<Entity> EntityTemplateManager::CreateMiniBoss(Args args) { return CreateEntity(MiniBossTemplate::Name, args); }

Ref<Entity> EntityTemplateManager::CreateBoss(Args args) { return CreateEntity(BossTemplate::Name, args); }

Ref<Entity> EntityTemplateManager::CreatePet(Args args) {
    return entityWorld->CreateEntityFromTemplate(PetTemplate::Name, {args});
}

Ref<Entity> EntityTemplateManager::CreateItemDropped(const DropItemTemplateArgs& dropItemArgs) {
    return entityWorld->CreateEntityFromTemplate(DropItemTemplate::Name, {dropItemArgs});
}

// The list is handed on as it is, so the order and types of its entries are up to the caller.
Ref<Entity> EntityTemplateManager::CreateProjectile(const std::vector<std::any>& argumentList) {
    return entityWorld->CreateEntityFromTemplate(ProjectileTemplate::Name, argumentList);
}

}
