#pragma once
#include "game/dungeon/setup/preloading.h"
#include "game/dungeon/setup/spawn_commands.h"

// The steps that only a duel's set-up has.
namespace online {
using namespace engine;
using player_data::MainCharacterData;

class SpawnArenaMainCharacterCmd : public dungeon::AbsSpawnCharacterCmd {
protected:
    void BeforeSpawn() override;
    Ref<player_data::MainCharacterData> MainCharacterData() override;
    Vector3 PositionSpawn() override;
    Ref<battle::Entity> CreateEntityFromTemplate(const Ref<battle::MainCharacterTemplateArgs>& args) override;
    void CreateEntityFinish(const Ref<battle::Entity>& entity) override;
};

class SpawnArenaEnemyCmd : public dungeon::AbsSpawnCharacterCmd {
protected:
    Ref<player_data::MainCharacterData> MainCharacterData() override;
    Vector3 PositionSpawn() override;
    Ref<battle::Entity> CreateEntityFromTemplate(const Ref<battle::MainCharacterTemplateArgs>& args) override;
    void CreateEntityFinish(const Ref<battle::Entity>& entity) override;
};

// Loads what the opponent can need; the player's own was loaded by the shared step.
class ArenaPreloadSkillPrefabCommand : public Command {
public:
    void Execute() override;

private:
    void OnComplete();
    Inject<InjectionBinder> injectionBinder;
    Ref<dungeon::PreloadSkillPrefab> worker;
};

// The duel is won when the opponent falls: no stage has brought him.
class ArenaEnemyDeathListenerCmd : public Command {
public:
    void Execute() override;
};

// A replay has no controls, and says what it is.
class InitArenaReplayUICmd : public Command {
public:
    void Execute() override;
};

}
