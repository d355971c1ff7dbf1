#pragma once
#include "game/dungeon/setup/finish_setup.h"
#include "game/dungeon/setup/preloading.h"
#include "game/dungeon/setup/spawn_commands.h"
#include "game/online/raid/raid_state.h"

// The steps that only a raid's set-up has.
namespace online {
using namespace engine;

// From here on the battle counts who deals how much.
class InitRaidBattleSystemCmd : public Command {
public:
    void Execute() override;
};

class SpawnRaidMainCharacterCmd : public dungeon::SpawnMainCharacterCmd {
protected:
    Vector3 PositionSpawn() override;
    Ref<battle::Entity> CreateEntityFromTemplate(const Ref<battle::MainCharacterTemplateArgs>& args) override;
    void CreateEntityFinish(const Ref<battle::Entity>& entity) override;
};

// Brings the companions in one after the other, each when all that he can need has been loaded.
class InitRaidCompanionsCmd : public Command {
public:
    void Execute() override;

private:
    void PrepareNext();
    void Spawn(const RaidTeamData::Companion& companion);

    Inject<InjectionBinder> injectionBinder;
    Ref<dungeon::PreloadSkillPrefab> worker;
    std::vector<RaidTeamData::Companion> companions;
    std::size_t companionCount = 0;
};

struct SpawnRaidCompanionParameter {
    Ref<player_data::MainCharacterData> mainCharacterData;
    int companionIndex = 0;
};
class SpawnRaidCompanionSignal : public Signal<SpawnRaidCompanionParameter> {};  // the run's

class RaidBossModeFinishSetupDungeonCmd : public dungeon::BaseFinishSetupDungeonCmd {
    void PlayBgm() override;
};

}
