/*
 * Answers queries about a layout's stages, gates and activators, and rebuilds its stage list from
 * the node tree during editing. FetchDataFromChildNodes moves the spawners of each stage into or
 * out of wave groups, as groupStageSpawnerByWave says, and turns the activated ones into
 * challenges. The wave number in a spawner's TriggerComponent decides where it belongs, so
 * SwapWave changes those numbers and has Regroup move the nodes. OnWaveChanged gathers two
 * renamings before it swaps.
 */
#include "game/dungeon/layout/inspectors.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/app/battle_random.h"
#include "game/battle/effects/gizmos.h"
#include "game/dungeon/layout/dungeon_layout.h"

namespace dungeon {
using namespace battle;

static Registered<TriggerComponent> triggerComponent;
static Registered<WaveNameChangeDetector> waveNameChangeDetector;
static Registered<DungeonConfigInspector> dungeonConfigInspector;
static Registered<ArenaConfigInspector> arenaConfigInspector;
static Registered<RaidConfigInspector> raidConfigInspector;

std::vector<int> DungeonConfigInspector::GateIdList() const {
    std::vector<int> ids;
    for (auto& gate : gates) ids.push_back(gate->gateId);
    return ids;
}

std::vector<int> DungeonConfigInspector::StageActivatorIdList() const {
    std::vector<int> ids;
    for (auto& activator : stageActivators) ids.push_back(activator->stageActivatorId);
    return ids;
}

// Past the end the caller gets a new stage that isn't added to `stages`: with two stages, index 1
// gives the second and index 2 an empty one, and changes to the latter are not kept in the layout.
Ref<StageInspector> DungeonConfigInspector::FindStageInspectorByIndex(int stageIndex) const {
    if (stageIndex < 0) Raise(ErrorKind::Index, fmt::format("There is no stage at {}", stageIndex));
    return stageIndex < std::ssize(stages) ? stages[std::size_t(stageIndex)] : Make<StageInspector>();
}

Ref<GateInspector> DungeonConfigInspector::FindGateInspectorById(int gateId) const {
    for (auto& gate : gates)
        if (gate->gateId == gateId) return gate;
    Configs::CannotFind("gate inspector", gateId);
}

Ref<StageActivatorInspector> DungeonConfigInspector::FindStageActivatorInspectorById(int stageActivatorId) const {
    for (auto& activator : stageActivators)
        if (activator->stageActivatorId == stageActivatorId) return activator;
    Configs::CannotFind("stage activator", stageActivatorId);
}

// Positions are read from the nodes when the list is refilled, not at each draw. With a hero and
// two companions, three calls use up the list and the fourth refills it.
Vector3 RaidConfigInspector::GetSpawnPosition() {
    if (spawnPositions.empty()) {
        spawnPositions.push_back(heroPosition->Position());
        for (auto& node : CompanionSpawnPositions) spawnPositions.push_back(node->Position());
    }
    // The draw must stay below the size, as the end of a vector can be neither read nor erased.
    // The position is copied first because erase invalidates the iterator.
    auto drawn = spawnPositions.begin() + app::BattleRandom::RandomRange(0, int(spawnPositions.size()));
    Vector3 position = *drawn;
    spawnPositions.erase(drawn);
    return position;
}

// ---- Editing

namespace {

using Nodes = DungeonConfigInspector::Nodes;
using NodesByWave = DungeonConfigInspector::NodesByWave;

// The name alone decides, so a spawner called wave_boss would be taken for a group and its
// children for spawners.
bool IsWaveGroup(const Ref<GameObject>& node) { return ToLower(node->name).starts_with("wave"); }

Nodes WaveGroupsOf(const Ref<GameObject>& stage) {
    Nodes groups;
    std::ranges::copy_if(stage->Children(), std::back_inserter(groups), IsWaveGroup);
    return groups;
}

auto FindWave(auto& waves, int wave) { return std::ranges::find(waves, wave, &NodesByWave::value_type::first); }

void FileUnderWave(NodesByWave& waves, const Ref<GameObject>& spawner) {
    int wave = spawner->Get<TriggerComponent>()->wave;
    auto known = FindWave(waves, wave);
    if (known == waves.end()) waves.push_back({wave, {spawner}});
    else known->second.push_back(spawner);
}

const Nodes& SpawnersOfWave(const NodesByWave& waves, int wave) {
    auto found = FindWave(waves, wave);
    if (found == waves.end()) Raise(ErrorKind::MissingKey, fmt::format("There is no wave {}", wave));
    return found->second;
}

Ref<GameObject> GroupOfWave(const Ref<GameObject>& stage, int wave) {
    std::string name = fmt::format("Wave{}", wave);
    for (auto& child : stage->Children())
        if (SameIgnoringCase(child->name, name)) return child;
    return GameObject::New(name, stage);
}

// Loose spawners are moved into groups first, since only the children of groups are collected
// afterwards, wave by wave.
Nodes GroupSpawners(const Ref<GameObject>& stage) {
    DungeonConfigInspector::AddWaveNameChangeDetector(WaveGroupsOf(stage));
    DungeonConfigInspector::CreateWaveTransforms(stage, DungeonConfigInspector::FindUngroupedTriggerByWave(stage));
    Nodes spawners;
    for (auto& [wave, nodes] : DungeonConfigInspector::FindGroupedTriggerByWave(stage))
        std::ranges::copy(nodes, std::back_inserter(spawners));
    return spawners;
}

// Spawners are gathered before one is moved, so that no child list changes while it is walked.
// Emptied groups stay under the stage, and nodes without a TriggerComponent are passed over.
Nodes UngroupSpawners(const Ref<GameObject>& stage) {
    Nodes spawners;
    for (auto& child : stage->Children())
        for (auto& node : IsWaveGroup(child) ? child->Children() : Nodes{child})
            if (node->Get<TriggerComponent>()) spawners.push_back(node);
    DungeonConfigInspector::AddWaveNameChangeDetector(WaveGroupsOf(stage));
    for (auto& spawner : spawners)
        if (spawner->Parent() != stage) spawner->SetParent(stage);
    return spawners;
}

// The challenge shares the component's trigger objects, so a location set here also lands in the
// spawner's own settings. SpawnOverTime takes the spawner's node every time; other triggers keep a
// location already chosen, such as the point of WaitForDistance.
Ref<ChallengeInspector> ChallengeOf(const Ref<GameObject>& spawner) {
    auto settings = spawner->Get<TriggerComponent>();
    auto challenge = Make<ChallengeInspector>();
    challenge->wave = settings->wave;
    challenge->startTrigger = settings->startTriggerInspector;
    challenge->mainTrigger = settings->mainTriggerInspector;
    TriggerInspector& main = *challenge->mainTrigger;
    if (!main.spawnLocation || main.triggerName == TriggerName::SpawnOverTime) main.spawnLocation = spawner;
    return challenge;
}

}

Ref<GameObject> DungeonConfigInspector::SpawnPos() const {
    auto spawnPos = gameObject->Find("SpawnPos");
    if (!spawnPos) Raise(ErrorKind::BadData, "Missing SpawnPos game object");
    return spawnPos;
}

// Stages are found by name, so their numbers must run from 0 without a gap: with children stage0
// and stage2, index 1 raises.
Ref<GameObject> DungeonConfigInspector::StageNode(int index) const {
    auto stage = SpawnPos()->Find(fmt::format("stage{}", index));
    if (!stage)
        Raise(ErrorKind::BadData, fmt::format("SpawnPos game object has {} children, all of them should only be stage",
                                              SpawnPos()->Children().size()));
    return stage;
}

void DungeonConfigInspector::FetchDataFromChildNodes() {
    stages.assign(SpawnPos()->Children().size(), {});
    for (std::size_t i = 0; i < stages.size(); ++i) {
        auto node = StageNode(int(i));
        auto stage = Make<StageInspector>();
        for (auto& spawner : groupStageSpawnerByWave ? GroupSpawners(node) : UngroupSpawners(node))
            if (IsTriggerActivated(spawner)) stage->challenges.push_back(ChallengeOf(spawner));
        stages[i] = stage;
    }
}

// Under an inactive root only the node's own flag counts, so the spawners of a layout that is
// switched off can still be collected.
bool DungeonConfigInspector::IsTriggerActivated(const Ref<GameObject>& node) const {
    return gameObject->Active() ? node->Active() : node->ActiveSelf();
}

NodesByWave DungeonConfigInspector::FindGroupedTriggerByWave(const Ref<GameObject>& stage) {
    NodesByWave waves;
    for (auto& group : WaveGroupsOf(stage))
        for (auto& spawner : group->Children()) FileUnderWave(waves, spawner);
    return waves;
}

NodesByWave DungeonConfigInspector::FindUngroupedTriggerByWave(const Ref<GameObject>& stage) {
    NodesByWave waves;
    for (auto& child : stage->Children())
        if (!IsWaveGroup(child)) FileUnderWave(waves, child);
    return waves;
}

// Only the wave numbers of `waves` are used. The inner loop runs over a copy, as SetParent changes
// the stage's children. Loose spawners of waves 2, 2 and 5 end up in Wave2 and Wave5.
void DungeonConfigInspector::CreateWaveTransforms(const Ref<GameObject>& stage, const NodesByWave& waves) {
    for (auto& entry : waves) {
        auto group = GroupOfWave(stage, entry.first);
        for (auto& child : Nodes(stage->Children()))
            if (!IsWaveGroup(child) && child->Get<TriggerComponent>()->wave == entry.first) child->SetParent(group);
    }
}

void DungeonConfigInspector::AddWaveNameChangeDetector(const Nodes& nodes) {
    for (auto& node : nodes) node->GetOrAdd<WaveNameChangeDetector>();
}

// Both lists are found before a number changes, so an unknown wave raises with nothing altered,
// and spawners just given wave2 aren't sent back by the second loop.
void DungeonConfigInspector::SwapWave(int wave1, int wave2, int stage) {
    auto waves = FindGroupedTriggerByWave(StageNode(stage));
    auto& first = SpawnersOfWave(waves, wave1);
    auto& second = SpawnersOfWave(waves, wave2);
    for (auto& spawner : first) spawner->Get<TriggerComponent>()->wave = wave2;
    for (auto& spawner : second) spawner->Get<TriggerComponent>()->wave = wave1;
    Regroup();
}

// Out of their groups and back, spawners land in those of their present waves.
void DungeonConfigInspector::Regroup() {
    // Grouping moves only loose spawners, so one in the wrong group has to be taken out first. Two
    // flips leave the flag as it was: from true, the first pass ungroups and the second groups.
    for (int turn = 0; turn < 2; ++turn) {
        groupStageSpawnerByWave = !groupStageSpawnerByWave;
        FetchDataFromChildNodes();
    }
}

void DungeonConfigInspector::SortWaveTransforms() {
    for (int i = 0; i < std::ssize(stages); ++i) {
        auto groups = WaveGroupsOf(StageNode(i));
        std::ranges::stable_sort(groups, {}, [](const auto& group) { return ToLower(group->name); });
        int place = 0;
        for (auto& group : groups) group->SetSiblingIndex(place++);
    }
}

// The first call only stores its new wave. Renaming wave 1 to 2 stores 2; renaming the other from
// 2 to 1 stores 1, and SwapWave(2, 1, 0) runs.
void DungeonConfigInspector::OnWaveChanged(int currentWave, int newWave) {
    Log("on wave changed from {} to {}", currentWave, newWave);
    if (waveToSwap1 == noWave) waveToSwap1 = newWave;
    else if (waveToSwap2 == noWave) waveToSwap2 = newWave;
    if (waveToSwap1 == noWave || waveToSwap2 == noWave) return;
    SwapWave(waveToSwap1, waveToSwap2, 0);
    SortWaveTransforms();
    waveToSwap1 = waveToSwap2 = noWave;
}

// OnWaveChanged clears both numbers when it finishes, so a full pair here means that its work
// raised or that they were set from outside. Clearing them before Regroup keeps a raise there from
// recurring at the next frame.
void DungeonConfigInspector::OnFrame() {
    if (waveToSwap1 == noWave || waveToSwap2 == noWave) return;
    waveToSwap1 = waveToSwap2 = noWave;
    Regroup();
}

void DungeonConfigInspector::DrawOverlay(float seconds) const {
    const Color green{0, 1, 0, 1};
    for (auto& stage : stages)
        for (auto& challenge : stage->challenges) {
            const TriggerInspector& main = *challenge->mainTrigger;
            if (!main.spawnLocation) continue;
            Vector3 size{main.xAxisAmplitude, 0.5f, 0};
            ShowGizmo(Make<CubeShape>(main.spawnLocation->Position(), size, green), seconds);
        }
}

}
