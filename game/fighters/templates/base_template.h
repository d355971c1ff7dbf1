#pragma once
#include "game/battle/states/fighter_parts.h"
#include "game/battle/templates/template_args.h"
#include "game/battle/world/entity_world.h"

namespace engine {
class Material;
class Renderer;
}

namespace battle {

class HeroStateMachine;

// Builds what all fighters have, in a fixed order, and leaves their skills, minds and looks to its subclasses.
// Its one argument is a Ref<BaseHeroTemplateArgs>.
class BaseEntityTemplate : public IEntityTemplate {
public:
    Ref<Entity> BuildEntity(const Ref<Entity>& entity, const Ref<EntityWorld>& world,
                            const TemplateArgs& argumentList) override;
    static int MaxJumpCharge(int groupId);

protected:
    // These stand in the order of the build.
    virtual std::string GetGroup() const = 0;
    virtual std::string GetTag(const Ref<EntityWorld>& world) const = 0;  // empty for none
    virtual Ref<CharacterInput> GetCharacterInput() const;
    // Adds the SkillComponent too. The parts still lack their character.
    virtual Ref<HeroStateMachine> GetHeroStateMachine(const Ref<Entity>& entity, FighterParts fighter) = 0;
    virtual void OnBuild(const Ref<Entity>&) {}
    virtual void FinishSetupBase(const Ref<Entity>&) {}
    virtual void OverrideSetupFromModel(const Ref<Entity>&) {}
    virtual void Final(const Ref<Entity>& entity);

    void ApplyIndividualMaterial(const Ref<Entity>& entity) const;  // a pooled model has it from its first life
    std::string GetIndividualMaterial(int groupId, int subId, const Ref<Renderer>& renderer) const;
    virtual std::string GetBaseMaterial(const Ref<Renderer>& renderer) const;
    struct MaterialScope {
        bool reApplyTexture, updateWeapon;
    };
    static void SetMaterial(const Ref<Entity>& entity, const Ref<Material>& material, MaterialScope scope);

    Ref<BaseHeroTemplateArgs> args;  // of the fighter being built

private:
    FighterParts CreateParts(const Ref<Entity>& entity) const;
    void AddBody(const Ref<Entity>& entity) const;
    void AddControls(const Ref<Entity>& entity, const FighterParts& fighter) const;
    void AddPresence(const Ref<Entity>& entity) const;
    void AddListeners(const Ref<Entity>& entity, const FighterParts& fighter) const;
};

}
