#pragma once
#include "game/battle/templates/template_args.h"
#include <any>

namespace battle {

// The templates of one battle: everything that fights, flies or lies about is made here.
class EntityTemplateManager : public RegionObject {
public:
    using Args = const Ref<BaseHeroTemplateArgs>&;

    void Init(const Ref<EntityWorld>& world);  // registers them all

    Ref<Entity> CreateEntity(std::string_view tag, Args args);  // logged and none before Init
    Ref<Entity> CreateMainCharacter(Args args);
    Ref<Entity> CreatePlayerCorpse(Args args);
    Ref<Entity> CreateArenaEnemy(Args args);
    Ref<Entity> CreateArenaCharacter(Args args);
    Ref<Entity> CreateRaidCompanion(Args args);
    Ref<Entity> CreateRaidMainCharacter(Args args);
    Ref<Entity> CreateNormalMob(Args args);
    Ref<Entity> CreateMobStatic(Args args);
    Ref<Entity> CreateMiniBoss(Args args);
    Ref<Entity> CreateBoss(Args args);
    Ref<Entity> CreatePet(Args args);
    Ref<Entity> CreateItemDropped(const DropItemTemplateArgs& dropItemArgs);
    Ref<Entity> CreateProjectile(const std::vector<std::any>& argumentList);  // a Ref<GameObject> template, a Vector3

private:
    Ref<EntityWorld> entityWorld;
};

}
