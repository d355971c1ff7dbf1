#pragma once
#include "engine/scene/scene.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/dungeon/layout/dungeon_layout.h"

namespace dungeon {
using namespace battle;

class Dungeon;

// The step of the set-up that places the gates, builds the dungeon and ties it to the battle. Afterwards the context
// knows Dungeon, SpawnedMonsterList and both spawners. Starting the dungeon is left to the last step.
class InitDungeonSystemCmd : public Command {
public:
    void Execute() override;

private:
    void PlaceGate(const Configs::Gate& config, const Ref<GameObject>& prefab);
    void InitDungeon();
    void AddIndicatorSystem(const Ref<Dungeon>& dungeon);

    Inject<InjectionBinder> injectionBinder;
    Inject<IBattleModeLogic> battleModeLogic;
    Inject<Configs::DungeonConfig> dungeonConfig;
    std::vector<Ref<GameObject>> gates;
    bool hasFailed = false;
};

class OnEnterDungeonStageCmd : public Command {
public:
    void Execute() override;

private:
    Inject<int> stageOrder;
    Inject<IBattleModeLogic> battleModeLogic;
    Inject<OnEnterDungeonStageSuccessSignal> success;
};

class OnDungeonStageClearCmd : public Command {
public:
    void Execute() override;
};

class ChangeDungeonWaveCmd : public Command {
public:
    void Execute() override;

private:
    Inject<int> wave;
    Inject<OnChangeDungeonWaveSignal> changed;
};

}
