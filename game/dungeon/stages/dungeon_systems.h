#pragma once
#include "game/app/system.h"
#include "game/app/time_engines.h"
#include "game/battle/world/entity_system.h"
#include "game/dungeon/stages/dungeon.h"

namespace battle {
class CameraComponent;
}

namespace dungeon {
using namespace battle;

class DungeonDataManager;
class SpawnedMonsterList;

// Steps the dungeon and the run's statistics with the battle, and has a boss announced when he comes.
class DungeonSystem : public EntitySystemWithTime {
public:
    explicit DungeonSystem(Ref<Dungeon> dungeon);
    bool enableUpdate = true;
    void DisableBossWarningEffect() { enableBossWarningFx = false; }

protected:
    void Process(float deltaTime) override;

private:
    void OnMonsterSpawned(const Ref<Entity>& monster);
    Ref<Dungeon> dungeon;
    Ref<DungeonDataManager> dungeonDataManager;
    bool enableBossWarningFx = true;
};

// Tells the battle what the dungeon does: its result once, and its stages, gates and waves as they come.
class DungeonStateMonitor : public EntitySystemWithTime {
public:
    DungeonStateMonitor(Ref<Dungeon> dungeon, Ref<CameraComponent> cameraComponent, Ref<SpawnedMonsterList> sml,
                        Ref<DefaultEnvironment> env);
    const Ref<DefaultEnvironment>& GetDefaultEnvironment() const { return env; }

protected:
    void Process(float deltaTime) override;

private:
    void OnStageCycle(int stageOrder, StageCycle cycle);
    void OnGateCycle(int gateOrder, GateCycle cycle);
    void OnDungeonEvent(DungeonEvent event);
    void StageWaveCycle(int stageOrder, int waveOrder, WaveCycle cycle);
    void ChangeCameraBoundaries(int stageNumber);
    void KillWhatIsLeftOf(int stageOrder);

    Ref<Dungeon> dungeon;
    Ref<CameraComponent> cameraComponent;
    Ref<SpawnedMonsterList> spawnedMonsterList;
    Ref<DefaultEnvironment> env;
    DungeonResult previousResult = DungeonResult::Undefined;
};

// These two drive a dungeon in test scenes, which have no battle.
class DungeonLoop : public Object, public app::SimTimeObserver {
public:
    explicit DungeonLoop(const Ref<Dungeon>& dungeon);
    void OnSimTime(std::uint32_t dt) override { dungeon->Update(float(dt) / 1000); }

private:
    Ref<Dungeon> dungeon;
};

class DungeonSubSystem : public app::SubSystem {
public:
    explicit DungeonSubSystem(const Ref<Dungeon>& dungeon);
    void StartUp() override { dungeon->StartUp(); }
    void ShutDown() override { dungeon->ShutDown(); }

private:
    Ref<Dungeon> dungeon;
};

}
