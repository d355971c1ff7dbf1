#pragma once
#include "game/battle/world/entity_world.h"

// The entities that don't fight.
namespace battle {

// Makes equipment that lies on the ground, from a DropItemTemplateArgs.
class DropItemTemplate : public IEntityTemplate {
public:
    static constexpr const char* Name = "Hero";
    Ref<Entity> BuildEntity(const Ref<Entity>& entity, const Ref<EntityWorld>& world,
                            const TemplateArgs& argumentList) override;
};

// Makes a shot, from a Ref<GameObject> that the effect pool knows, and a Vector3.
class ProjectileTemplate : public IEntityTemplate {
public:
    static constexpr const char* Name = "Projectile";
    Ref<Entity> BuildEntity(const Ref<Entity>& entity, const Ref<EntityWorld>& world,
                            const TemplateArgs& argumentList) override;
};

}
