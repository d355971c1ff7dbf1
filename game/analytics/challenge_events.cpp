/*
 * Builds the events of a challenge's start, its rounds and its end, and hands each to Metric::Send
 * as a function that makes the values. Each begins with Hero, the name and level without the
 * playing time, and the rest is chained on in the order in which it will be written. These
 * functions capture by reference, so they hold only while the send function runs.
 */
#include "game/analytics/challenge_events.h"
#include "game/analytics/metric.h"

namespace services {

static CustomEventData Hero(const BaseData& baseData) {
    return CustomEventData(baseData.CharacterName()).AddLevel(baseData.Level());
}

static void SendRound(MetricName name, const BaseData& baseData, ScenarioDifficulty difficulty, int round) {
    Metric::Send(name, [&] { return Hero(baseData).AddRound(round).AddDifficulty(ToText(difficulty)); });
}

void SendEventWarStartChallenge(const BaseData& baseData, ScenarioDifficulty difficulty, int battleCount) {
    Metric::Send(MetricName::FeatureEventWarStartChallenge,
                 [&] { return Hero(baseData).AddDifficulty(ToText(difficulty)).AddBattleCount(battleCount); });
}

void SendEventWarStartRound(const BaseData& baseData, ScenarioDifficulty difficulty, int round) {
    SendRound(MetricName::FeatureEventWarStartRound, baseData, difficulty, round);
}

void SendEventWarPassRound(const BaseData& baseData, ScenarioDifficulty difficulty, int round) {
    SendRound(MetricName::FeatureEventWarPassRound, baseData, difficulty, round);
}

void SendEventWarEndChallenge(const BaseData& baseData, ScenarioDifficulty difficulty, bool isWin, int battleCount,
                              const live::DailyChallengeRecord& record) {
    // The playing time here is that of the challenge's record, not the hero's total.
    Metric::Send(MetricName::FeatureEventWarEndChallenge, [&] {
        return Hero(baseData)
            .AddDifficulty(ToText(difficulty))
            .AddWin(isWin)
            .AddBattleCount(battleCount)
            .AddPlayingTime(float(record.battleTime))
            .AddRound(record.round)
            .AddKill(record.enemiesDefeated);
    });
}

}
