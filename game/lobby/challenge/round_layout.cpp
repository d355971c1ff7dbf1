#include "game/lobby/challenge/round_layout.h"
#include "game/lobby/challenge/challenge_utils.h"

namespace live {
using namespace dungeon;

static const Registered<DailyChallengeConfigInspector> registered;

Ref<DailyChallengeConfigInspector> DailyChallengeConfigInspector::Of(const DungeonConfigInspector& field) {
    auto rounds = GameObject::New("Rounds")->Add<DailyChallengeConfigInspector>();
    rounds->dungeonId = field.dungeonId;
    rounds->heroPosition = field.heroPosition;
    rounds->stages = field.stages;
    rounds->gates = field.gates;
    rounds->stageActivators = field.stageActivators;
    return rounds;
}

void DailyChallengeConfigInspector::RebuildStageList(int stageCount) {
    if (stageCount < 1) return;
    stageIds.assign(std::size_t(stageCount), 0);
    std::vector<Ref<StageInspector>> rebuilt;
    for (int index = 0; index < stageCount; ++index) rebuilt.push_back(FindStageInspectorByIndex(index));
    stages = std::move(rebuilt);
}

void DailyChallengeConfigInspector::RebuildGates(int stageCount) {
    std::vector<Ref<GateInspector>> rebuilt;
    for (int index = 0; index < stageCount - 1; ++index) {
        if (gates.empty()) rebuilt.push_back(Make<GateInspector>());
        else rebuilt.push_back(gates[index < std::ssize(gates) ? std::size_t(index) : 0]);
    }
    gates = std::move(rebuilt);
}

void DailyChallengeConfigInspector::RebuildStageActivators(int stageCount) {
    stageActivators.clear();
    for (int stageOrder = 1; stageOrder < stageCount; ++stageOrder) {
        auto* round = DailyChallengeUtils::GetRoundByStageOrder(stageOrder);
        auto activator = stageActivators.emplace_back(Make<StageActivatorInspector>());
        activator->stageActivatorId = stageOrder;
        activator->seconds = DailyChallengeUtils::SecondsAfter(stageOrder);
        activator->stageActivatorName = round && round->IsLevelUpRound() ? StageActivatorName::ChallengeLevelUp
                                                                         : StageActivatorName::ChallengeTimer;
    }
}

void DailyChallengeConfigInspector::AddStageGoalId(int index, int stageId) {
    if (index >= 0 && index < std::ssize(stageIds)) stageIds[std::size_t(index)] = stageId;
}

void DailyChallengeConfigInspector::ImportStage(int index, const Ref<StageInspector>& stage) {
    if (index >= 0 && index < std::ssize(stages)) stages[std::size_t(index)] = stage;
}

DailyChallengeDungeonConfigAdapter::DailyChallengeDungeonConfigAdapter(
    Ref<RawDungeonConfig> rawDungeonConfig, const Ref<DailyChallengeConfigInspector>& inspector)
    : MixDungeonConfigAdapter(std::move(rawDungeonConfig), inspector, [&](const RawDungeon& dungeon) {
          return inspector->stageIds.empty() ? dungeon.stageIds : inspector->stageIds;
      }) {}

}
