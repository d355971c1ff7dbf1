#pragma once
#include "engine/core/signal.h"
#include "engine/scene/scene.h"
#include "game/battle/world/entity_system.h"

namespace battle {

class DeathStatus;

// On a model: how long its death plays.
class CharacterDeathConfigData : public Component {
    RECORD(CharacterDeathConfigData, Component)
    FIELD(float, deathDuration) = 0;
};

// On a model: a setting that the battle doesn't read.
class AttackConfigData : public Component {
    RECORD(AttackConfigData, Component)
    FIELD(float, attackSpeed) = 0;
};

// Kills those whose countdown has run out.
class EntitySuicideSystem : public EntityProcessingSystemWithTime {
public:
    explicit EntitySuicideSystem(bool subscribeSimTime = true);

protected:
    void Process(const Ref<Entity>& entity, float deltaTime) override;
};

// Turns a death reason into the death status. When that has played, the body goes or stays as a corpse.
class EntityDeathSystem : public EntityProcessingSystemWithTime {
public:
    explicit EntityDeathSystem(bool subscribeSimTime = true);
    void ClearAllCorpse() { isClearAllCorpse = true; }  // in the next step

protected:
    void ProcessEntities(const MemberTable& entities) override;
    void Process(const Ref<Entity>& entity, float deltaTime) override;

private:
    void BeginDeath(const Ref<Entity>& entity);
    void EndDeath(const Ref<Entity>& entity, DeathStatus& status);
    void ClearCorpses();
    std::vector<Ref<GameObject>> corpses;
    bool isClearAllCorpse = false;
};

class ClearAllCorpseCmd : public Command {
public:
    void Execute() override;
};

}
