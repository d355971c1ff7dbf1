#pragma once
#include "game/fighters/templates/base_template.h"

namespace battle {

class ActionConfig;

// The player's hero, from a MainCharacterTemplateArgs with a HeroData. Auto play can take him over.
class MainCharacterTemplate : public BaseEntityTemplate {
public:
    static constexpr const char* Name = "MainChracter";
    static Ref<GameObject> CreateModelFromTemplate(const Ref<GameObject>& modelTemplate);  // below a root of its own

protected:
    using Record = Ref<player_data::MainCharacterData>;
    std::string GetGroup() const override;
    std::string GetTag(const Ref<EntityWorld>& world) const override;
    Ref<HeroStateMachine> GetHeroStateMachine(const Ref<Entity>& entity, FighterParts fighter) override;
    void OnBuild(const Ref<Entity>& entity) override;

    // The hero's mind: its table, whether it begins switched on, and whose equipped skills and ancients it knows.
    virtual std::string GetAITab() const;
    virtual bool EnableAI() const;
    virtual Record GetMainCharacterData() const;

    Record OwnRecord() const;                                 // of the arguments
    void LightOwnGround(const Ref<Entity>& entity) const;     // for a hero among other heroes
    void ShowAsOtherPlayer(const Ref<Entity>& entity) const;  // with rim light, hit flashes and his name

private:
    std::vector<Ref<ActionConfig>> AncientItemAction() const;
};

// A hero in a duel, whom its mode fits out. Whatever the tier, he has a champion's mind.
class ArenaFighterTemplate : public MainCharacterTemplate {
protected:
    std::string GetAITab() const override;
};

class ArenaEnemyTemplate : public ArenaFighterTemplate {
public:
    static constexpr const char* Name = "ArenaEnemy";

protected:
    std::string GetGroup() const override;
    std::string GetTag(const Ref<EntityWorld>&) const override { return {}; }
    void OnBuild(const Ref<Entity>& entity) override;
    bool EnableAI() const override { return true; }
    Record GetMainCharacterData() const override { return OwnRecord(); }
};

// The player's side of it.
class ArenaMainTemplate : public ArenaFighterTemplate {
public:
    static constexpr const char* Name = "ArenaCharacterTemplate";

protected:
    void OnBuild(const Ref<Entity>& entity) override;
    bool EnableAI() const override { return false; }
};

// The ghost of a fallen hero, who fights for the player and can't be hurt.
class PlayerCorpseTemplate : public MainCharacterTemplate {
public:
    static constexpr const char* Name = "PlayerCorpse";

protected:
    std::string GetTag(const Ref<EntityWorld>&) const override { return {}; }
    void OnBuild(const Ref<Entity>& entity) override;
    std::string GetAITab() const override;
    bool EnableAI() const override { return true; }
};

// Another player's hero in a raid. His entity outlasts his death.
class RaidCompanionTemplate : public MainCharacterTemplate {
public:
    static constexpr const char* Name = "RaidCompanion";

protected:
    std::string GetTag(const Ref<EntityWorld>&) const override { return {}; }
    void OnBuild(const Ref<Entity>& entity) override;
    bool EnableAI() const override { return true; }
    Record GetMainCharacterData() const override { return OwnRecord(); }
};

// The player's hero in a raid, whose mode gives his record as any other does.
class RaidMainTemplate : public MainCharacterTemplate {
public:
    static constexpr const char* Name = "RaidMainTemplate";

protected:
    void OnBuild(const Ref<Entity>& entity) override;
};

}
