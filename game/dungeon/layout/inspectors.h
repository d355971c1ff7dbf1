#pragma once
#include "engine/scene/scene.h"

// The scene's side of a layout: who comes when and where. The build makes these templates of content/dungeons.
//     root (DungeonConfigInspector) / SpawnPos / stage0, stage1 … / [Wave0, Wave1 … /] spawners (TriggerComponent)
namespace dungeon {
using namespace engine;

ENUM(TriggerName, Undefined = 0, WaitForSeconds, SpawnOverTime, WaitForDistance)
ENUM(GateName, Default = 0)
ENUM(StageActivatorName, HeroPosition = 0, ChallengeTimer, ChallengeLevelUp)

class TriggerInspector : public Object {
    RECORD(TriggerInspector)
    FIELD(TriggerName, triggerName) = TriggerName::Undefined;
    FIELD(float, waitTime) = 0;
    FIELD(float, waitTimeAmplitude) = 0.5f;
    FIELD(int, waitTimeDensity) = 5;  // how many different waits lie in that spread
    FIELD(std::string, monsterId);
    FIELD(int, monsterCount) = 0;           // not read: each spawn brings one
    FIELD(Ref<GameObject>, spawnLocation);  // or the point that the hero must near
    FIELD(float, xAxisAmplitude) = 0;
    FIELD(int, xAxisDensity) = 1;  // how many places lie in that width
    FIELD(float, spawnInterval) = 0;
    FIELD(int, spawnCount) = 0;
    FIELD(float, radius) = 0;
};

class ChallengeInspector : public Object {
    RECORD(ChallengeInspector)
    FIELD(int, wave) = 0;  // below 0: beside the waves
    FIELD(Ref<TriggerInspector>, startTrigger) = Make<TriggerInspector>();
    FIELD(Ref<TriggerInspector>, mainTrigger) = Make<TriggerInspector>();
};

class StageInspector : public Object {
    RECORD(StageInspector)
    FIELD(std::vector<Ref<ChallengeInspector>>, challenges);
};

class GateInspector : public Object {
    RECORD(GateInspector)
    FIELD(int, gateId) = 0;
    FIELD(GateName, gateName) = GateName::Default;
    FIELD(Ref<GameObject>, location);
};

class StageActivatorInspector : public Object {
    RECORD(StageActivatorInspector)
    FIELD(int, stageActivatorId) = 0;
    FIELD(StageActivatorName, stageActivatorName) = StageActivatorName::HeroPosition;
    FIELD(Ref<GameObject>, location);
    float seconds = 0;  // of a pause
};

// On a spawner's node: the challenge that is collected from it.
class TriggerComponent : public Component {
    RECORD(TriggerComponent, Component)
    FIELD(int, wave) = 0;
    FIELD(Ref<TriggerInspector>, startTriggerInspector) = Make<TriggerInspector>();
    FIELD(Ref<TriggerInspector>, mainTriggerInspector) = Make<TriggerInspector>();
};

// Marks the nodes that group a wave, for an editor that reports their renaming to OnWaveChanged.
class WaveNameChangeDetector : public Component {
    RECORD(WaveNameChangeDetector, Component)
};

// On a layout's root. A run reads the stored template; only editing needs a copy in a scene.
class DungeonConfigInspector : public Component {
    RECORD(DungeonConfigInspector, Component)
    FIELD(int, dungeonId) = 0;  // whose row names the stages, whichever dungeon is entered
    FIELD(Ref<GameObject>, heroPosition);
    FIELD(std::vector<Ref<StageInspector>>, stages);
    FIELD(std::vector<Ref<GateInspector>>, gates);
    FIELD(std::vector<Ref<StageActivatorInspector>>, stageActivators);
    FIELD(bool, groupStageSpawnerByWave) = false;

    std::vector<int> GateIdList() const;
    std::vector<int> StageActivatorIdList() const;
    Ref<StageInspector> FindStageInspectorByIndex(int stageIndex) const;  // an empty one past the end
    Ref<GateInspector> FindGateInspectorById(int gateId) const;           // raises for an unknown id
    // Raises for an unknown id.
    Ref<StageActivatorInspector> FindStageActivatorInspectorById(int stageActivatorId) const;

    // ---- Editing

    using Nodes = std::vector<Ref<GameObject>>;
    using NodesByWave = std::vector<std::pair<int, Nodes>>;  // in the order in which the waves were met
    void FetchDataFromChildNodes();                          // regroups the spawners and makes `stages` of them
    bool IsTriggerActivated(const Ref<GameObject>& node) const;
    static NodesByWave FindGroupedTriggerByWave(const Ref<GameObject>& stage);
    static NodesByWave FindUngroupedTriggerByWave(const Ref<GameObject>& stage);
    static void CreateWaveTransforms(const Ref<GameObject>& stage, const NodesByWave& waves);
    static void AddWaveNameChangeDetector(const Nodes& nodes);

    void SwapWave(int wave1, int wave2, int stage);
    void SortWaveTransforms();
    void OnWaveChanged(int currentWave, int newWave);  // two calls swap the two new waves of the first stage
    void DrawOverlay(float seconds) const;             // a box over each band of spawns
    static constexpr int noWave = -1;
    int waveToSwap1 = noWave, waveToSwap2 = noWave;

protected:
    void OnFrame() override;

private:
    Ref<GameObject> SpawnPos() const;
    Ref<GameObject> StageNode(int index) const;
    void Regroup();
};

class ArenaConfigInspector : public DungeonConfigInspector {
    RECORD(ArenaConfigInspector, DungeonConfigInspector)
    FIELD(Ref<GameObject>, EnemySpawnPosition);
};

class RaidConfigInspector : public DungeonConfigInspector {
    RECORD(RaidConfigInspector, DungeonConfigInspector)
    FIELD(std::vector<Ref<GameObject>>, CompanionSpawnPositions);
    void FreeSpawnPositions() { spawnPositions.clear(); }  // for a new battle in the same room
    Vector3 GetSpawnPosition();  // deals the hero's and the companions' places, each once, then all again

private:
    std::vector<Vector3> spawnPositions;
};

}
