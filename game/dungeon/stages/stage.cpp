/*
 * Drives one stage step by step until it is won or lost. Each Update moves the challenges outside
 * the waves, then the current wave, the goals and the losing conditions, and only then decides, so
 * what happened in a step counts in that same step. The result then blocks further updates until
 * ResetResult clears it.
 */
#include "game/dungeon/stages/stage.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "game/dungeon/stages/goals.h"
#include "game/dungeon/stages/triggers.h"

namespace dungeon {

// True for an empty list, so a stage without challenges counts as having finished them all.
static bool AreFinished(const std::vector<Ref<Challenge>>& challenges) {
    return std::ranges::all_of(challenges, [](auto& challenge) { return challenge->IsFinished(); });
}

DefaultStage::DefaultStage(const Ref<Environment>& environment) : environment(Required(environment, "environment")) {}

void DefaultStage::AddGoal(const Ref<Goal>& goal) {
    goals.push_back(Required(goal, "goal"));
    goal->OnAddedToStage(this);
}

void DefaultStage::AddLosingCondition(const Ref<LosingCondition>& losingCondition) {
    losingConditions.push_back(Required(losingCondition, "losingCondition"));
}

void DefaultStage::AddChallenge(int waveOrder, const Ref<Challenge>& challenge) {
    challenges.push_back(Required(challenge, "challenge"));
    // Such a challenge is in the full list too, and so still counts for IsAllChallengesFinished.
    if (IsWaveOrderUnaffectedByWaveLogic(waveOrder)) return challengesUnaffectedByWave.push_back(challenge);
    auto wave = std::ranges::find(waves, waveOrder, &Wave::order);
    // Inserting may move the waves in memory, so the iterator is replaced by the one insert
    // returns.
    if (wave == waves.end()) wave = waves.insert(wave, Wave{waveOrder, {}});
    wave->challenges.push_back(challenge);
    // The first wave added sits at place 0, so this index is valid from then on. Adding 1, 2, 3
    // leaves it at 0.
    if (waveOrder < waves[currentWave].order) currentWave = std::size_t(wave - waves.begin());
}

void DefaultStage::ListenToWaveCycle(const WaveCycleDelegate& listener) {
    if (listener) waveCycleEvent.Add(listener);
}

void DefaultStage::Update(float dt) {
    if (stageResult != StageResult::Undefined) return;
    for (auto& challenge : challengesUnaffectedByWave) challenge->Update(dt, -1);
    UpdateWaves(dt);
    for (auto& goal : goals) goal->Update(dt);
    for (auto& condition : losingConditions) condition->Update(dt);
    stageResult = Decide();
}

void DefaultStage::UpdateWaves(float dt) {
    if (waves.empty()) return;
    const Wave& wave = waves[currentWave];
    for (auto& challenge : wave.challenges) challenge->Update(dt, wave.order);
    // The first wave is announced after its challenges' first update, later ones before theirs.
    if (!std::exchange(firstWaveStart, true)) AnnounceCurrentWave();
    if (!AreFinished(wave.challenges)) return;
    Log("Wave {} finish", wave.order);
    // The last wave stays current and goes on being updated until the stage is decided.
    if (currentWave + 1 == waves.size()) return;
    ++currentWave;
    AnnounceCurrentWave();
}

void DefaultStage::AnnounceCurrentWave() {
    Guard(LogLevel::Error, [&] { waveCycleEvent(int(currentWave) + 1, WaveCycle::Start); });
}

StageResult DefaultStage::Decide() const {
    // Losing is tested first, so a stage whose goals are met in the same step still fails. Without
    // goals it is never completed.
    if (IsAnyLosingConditionMet()) return StageResult::Failed;
    const bool isWon = environment->IsIdle() && !goals.empty() &&
                       std::ranges::all_of(goals, [](auto& goal) { return goal->IsAchieved(); });
    return isWon ? StageResult::Completed : StageResult::Undefined;
}

bool DefaultStage::IsAllChallengesFinished() const { return AreFinished(challenges); }

bool DefaultStage::IsAnyLosingConditionMet() const {
    return std::ranges::any_of(losingConditions, [](auto& condition) { return condition->IsMet(); });
}

std::string DefaultStage::ToString() const {
    return fmt::format("{}\n{}\n{}\n{}", TypeName(typeid(*this)), ListOf(goals, "\t\t"),
                       ListOf(losingConditions, "\t\t"), ListOf(challenges, "\t\t"));
}

}
