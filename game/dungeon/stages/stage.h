#pragma once
#include "engine/core/callback.h"
#include "engine/core/describe.h"

namespace dungeon {
using namespace engine;

class Challenge;
class Environment;
class Goal;
class LosingCondition;

ENUM(StageResult, Undefined = 0, Completed, Failed)
ENUM(WaveCycle, Start = 0)

// The fight between two gates. Its challenges run in waves: from the smallest order on, in the order in which the
// waves were first named. It fails with any losing condition, and else is completed with all its goals.
class DefaultStage : public RegionObject {
public:
    using WaveCycle = dungeon::WaveCycle;
    using WaveCycleDelegate = Callback<int, WaveCycle>;  // the wave's place among the stage's, from 1

    explicit DefaultStage(const Ref<Environment>& environment);
    void AddGoal(const Ref<Goal>& goal);
    void AddLosingCondition(const Ref<LosingCondition>& losingCondition);
    void AddChallenge(int waveOrder, const Ref<Challenge>& challenge);
    static bool IsWaveOrderUnaffectedByWaveLogic(int waveOrder) { return waveOrder < 0; }
    void ListenToWaveCycle(const WaveCycleDelegate& listener);
    void UnlistenToWaveCycle(const WaveCycleDelegate& listener) { waveCycleEvent.Remove(listener); }

    void Update(float dt);  // nothing, once it is decided
    StageResult EvaluationResult() const { return stageResult; }
    void ResetResult() { stageResult = StageResult::Undefined; }
    bool IsAllChallengesFinished() const;
    bool IsAnyLosingConditionMet() const;
    std::string ToString() const;

private:
    struct Wave {
        int order;
        std::vector<Ref<Challenge>> challenges;
    };
    void UpdateWaves(float dt);
    void AnnounceCurrentWave();
    StageResult Decide() const;

    Ref<Environment> environment;
    std::vector<Ref<Goal>> goals;
    std::vector<Ref<LosingCondition>> losingConditions;
    std::vector<Ref<Challenge>> challenges, challengesUnaffectedByWave;
    std::vector<Wave> waves;
    std::size_t currentWave = 0;  // its place in `waves`
    bool firstWaveStart = false;
    StageResult stageResult = StageResult::Undefined;
    CallbackList<int, WaveCycle> waveCycleEvent;
};

}
