#pragma once
#include "engine/core/routine.h"
#include "game/dungeon/stages/dungeon.h"

namespace battle {
class CameraComponent;
class Entity;
class SpawnMonsterSignal;
}
namespace config {
class IDungeonInfo;
}

namespace dungeon {
using namespace battle;

class SpawnedMonsterList;

// Once in a run, shortly after a stage has begun, a node may drop a monster of its own into the middle of the view.
// No mode does so yet; one that wants to lets it listen to the stages:
//     dungeon->ListenToStageCycle({mimic, &MimicLogic::OnStageCycle});
class MimicLogic : public RegionObject {
public:
    static constexpr float WAIT_TIME = 4, NOTIFICATION_DURATION = 2;

    MimicLogic(Ref<config::IDungeonInfo> dungeonInfo, Ref<SpawnedMonsterList> spawnedMonsterList,
               Ref<SpawnMonsterSignal> spawnMonsterSignal, Ref<CameraComponent> cameraComponent);
    void OnStageCycle(int stageOrder, StageCycle cycle);
    void OnEntityDeath(Ref<Entity>) {}

    bool DecideMimicAppearance(int stageOrder, StageCycle cycle);
    void Notify();
    void SpawnMimic(int stageOrder);

private:
    Routine Lurk(int stageOrder, StageCycle cycle);
    Routine UpdateVfxPos();

    Ref<config::IDungeonInfo> dungeonInfo;
    Ref<SpawnedMonsterList> spawnedMonsterList;
    Ref<SpawnMonsterSignal> spawnMonsterSignal;
    Ref<CameraComponent> cameraComponent;
    int spawnCount = 0;
    Ref<GameObject> vfx;
    float vfxElapsed = 0;
};

}
