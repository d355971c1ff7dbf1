#pragma once
#include "game/fighters/templates/base_template.h"

namespace config {
class AbsHeroConfig;
}

namespace battle {

class NewMonsterAIComponent;

// A monster with the mind that its level row names and all the skills that its table lists. It begins facing left.
class BaseMonsterTemplate : public BaseEntityTemplate {
public:
    static Ref<GameObject> CreateModelFromTemplate(const Ref<GameObject>& modelTemplate);  // pooled, if it is marked so
    static Ref<NewMonsterAIComponent> GetNewMonsterAiComponent(const Ref<Entity>& entity, const std::string& mobType);

protected:
    std::string GetGroup() const override;
    std::string GetTag(const Ref<EntityWorld>&) const override { return {}; }
    Ref<HeroStateMachine> GetHeroStateMachine(const Ref<Entity>& entity, FighterParts fighter) override;
    void OnBuild(const Ref<Entity>& entity) override;
    void OverrideSetupFromModel(const Ref<Entity>& entity) override;

    virtual Ref<config::AbsHeroConfig> GetFactoryMonsterConfig() const;  // the table of the monster's skills
    virtual float ShowSkillCooldown(const std::string& /*skillId*/) const { return 1; }
    virtual bool CountCooldown() const { return false; }  // whether buttons can read the cooldowns
};

// A monster of a dungeon: goals count him, and a pointer shows the way to him.
class DungeonMonsterTemplate : public BaseMonsterTemplate {
protected:
    void OnBuild(const Ref<Entity>& entity) override;
    virtual bool HasIndicator() const { return false; }  // a goal may put its mark over the monster
};

class NormalMonsterTemplate : public DungeonMonsterTemplate {
public:
    static constexpr const char* Name = "NormalMob";

protected:
    bool HasIndicator() const override { return true; }
    void Final(const Ref<Entity>& entity) override;  // the monster flashes as it appears
};

// A monster with which nothing collides.
class MobStaticTemplate : public DungeonMonsterTemplate {
public:
    static constexpr const char* Name = "mob_static";

protected:
    void Final(const Ref<Entity>& entity) override;
};

class MasterTemplate : public DungeonMonsterTemplate {
protected:
    void Final(const Ref<Entity>& entity) override;
};

class MiniBossTemplate : public MasterTemplate {
public:
    static constexpr const char* Name = "miniBoss";

protected:
    std::string GetTag(const Ref<EntityWorld>& world) const override;  // by the monster's type, unless another has it
    bool HasIndicator() const override { return true; }
};

class BossTemplate : public MasterTemplate {
public:
    static constexpr const char* Name = "Boss";

protected:
    std::string GetTag(const Ref<EntityWorld>& world) const override;
};

// On its owner's side, and never hurt.
class PetTemplate : public BaseMonsterTemplate {
public:
    static constexpr const char* Name = "pet";

protected:
    std::string GetGroup() const override { return args->groupOverride; }
    Ref<CharacterInput> GetCharacterInput() const override;
    void OnBuild(const Ref<Entity>& entity) override;
    Ref<config::AbsHeroConfig> GetFactoryMonsterConfig() const override;
    float ShowSkillCooldown(const std::string& skillId) const override;
    bool CountCooldown() const override { return true; }
};

}
