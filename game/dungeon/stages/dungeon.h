#pragma once
#include "game/dungeon/stages/stage.h"

namespace dungeon {

class DefaultEnvironment;
class Gate;
class StageActivator;

ENUM(DungeonResult, Undefined = 0, Completed, Failed)
ENUM(StageCycle, Start = 0, Clear, End)  // cleared when it is won, ended when the next begins
ENUM(GateCycle, Opened = 0, Closed)      // Closed is never told
ENUM(DungeonEvent, Restart = 0)

// Something that a dungeon drives.
class DungeonComponent : public RegionObject {
public:
    virtual void StartUp() {}
    virtual void Start() {}
    virtual void Update(float dt) = 0;
    virtual void Stop() {}
    virtual void ShutDown() {}
};

// Runs the dungeon's clock between Start and Stop.
class EnvironmentComponent : public DungeonComponent {
public:
    explicit EnvironmentComponent(Ref<DefaultEnvironment> environment) : defaultEnvironment(std::move(environment)) {}
    void Start() override { isRunning = true; }
    void Update(float dt) override;
    void Stop() override { isRunning = false; }

private:
    Ref<DefaultEnvironment> defaultEnvironment;
    bool isRunning = false;
};

// Plays its stages in turn. When one is won its gate opens; once the activator fires, the gate is sealed and the next
// begins. Stages, gates and waves are told by their places, from 1.
class Dungeon : public RegionObject {
public:
    using StageCycle = dungeon::StageCycle;
    using GateCycle = dungeon::GateCycle;
    using DungeonEvent = dungeon::DungeonEvent;
    using StageCycleDelegate = Callback<int, StageCycle>;
    using GateCycleDelegate = Callback<int, GateCycle>;
    using DungeonEventDelegate = Callback<DungeonEvent>;
    using StageWaveCycleDelegate = Callback<int, int, WaveCycle>;  // stage, wave

    // There is one gate and one activator less than there are stages.
    void AddComponent(const Ref<DungeonComponent>& component);
    void AddStage(const Ref<DefaultStage>& stage);
    void AddGate(const Ref<Gate>& gate);
    void AddStageActivator(const Ref<StageActivator>& stageActivator);

    void ListenToStageCycle(const StageCycleDelegate& listener) { stageCycleEvent.Add(listener); }
    void UnlistenToStageCycle(const StageCycleDelegate& listener) { stageCycleEvent.Remove(listener); }
    void ListenToGateCycle(const GateCycleDelegate& listener) { gateCycleEvent.Add(listener); }
    void UnlistenToGateCycle(const GateCycleDelegate& listener) { gateCycleEvent.Remove(listener); }
    void ListenToDungeonEvent(const DungeonEventDelegate& listener) { dungeonEvent.Add(listener); }
    void UnlistenToDungeonEvent(const DungeonEventDelegate& listener) { dungeonEvent.Remove(listener); }
    void ListenToStageWaveCycle(const StageWaveCycleDelegate& listener);
    void UnlistenToStageWaveCycle(const StageWaveCycleDelegate& listener) { stageWaveCycleEvent.Remove(listener); }

    void StartUp();
    void Start();
    void Update(float frameTimeInSeconds);
    DungeonResult Result() const { return dungeonResult; }
    bool IsLastStage() const { return activeStage && activeStage == stages.back(); }
    bool IsStageWon() const;  // until the next one begins
    void ResetResult();       // with Restart: after a resurrection the stage goes on from where it was
    void Restart();
    void Stop();
    void ShutDown();

    void NotifyStageCycle(int stageOrder, StageCycle cycle) { stageCycleEvent(stageOrder, cycle); }
    void NotifyGateCycle(int gateOrder, GateCycle cycle) { gateCycleEvent(gateOrder, cycle); }
    void NotifyDungeonEvent(DungeonEvent event) { dungeonEvent(event); }
    void NotifyStageWaveCycle(int stageOrder, int waveOrder, WaveCycle cycle);  // a listener's error is only logged
    std::string ToString() const;

private:
    void StartComponents();
    void Evaluate();
    bool IsBetweenStages() const;
    void OpenGate();
    void WatchGateOpening();
    void PassGate();
    void NextStage();
    void ForwardWave(int waveOrder, WaveCycle cycle) { NotifyStageWaveCycle(currentStageOrder, waveOrder, cycle); }
    int ActiveOrder() const { return int(active) + 1; }

    std::vector<Ref<DungeonComponent>> components;
    std::vector<Ref<DefaultStage>> stages;
    std::vector<Ref<Gate>> gates;
    std::vector<Ref<StageActivator>> stageActivators;

    std::size_t active = 0;  // the place of the stage being played, and of the gate and activator after it
    Ref<DefaultStage> activeStage;
    Ref<DungeonComponent> activeStageComponent, activeStageActivatorComponent;
    DungeonResult dungeonResult = DungeonResult::Undefined;
    int currentStageOrder = 0;
    bool isStart = false, isGateOpenedLastTimeCheck = false;

    CallbackList<int, StageCycle> stageCycleEvent;
    CallbackList<int, GateCycle> gateCycleEvent;
    CallbackList<DungeonEvent> dungeonEvent;
    CallbackList<int, int, WaveCycle> stageWaveCycleEvent;
};

}
