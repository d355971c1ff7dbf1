/*
 * Declares the four reports of a daily challenge, from its start through its rounds to its end;
 * the caller supplies the hero, the difficulty and the counts, and nothing here checks their
 * order.
 */
#pragma once
#include "game/analytics/base_data.h"
#include "game/records/event_data.h"

// What is reported of a daily challenge.
namespace services {
using config::ScenarioDifficulty;

void SendEventWarStartChallenge(const BaseData& baseData, ScenarioDifficulty difficulty, int battleCount);
void SendEventWarStartRound(const BaseData& baseData, ScenarioDifficulty difficulty, int round);
void SendEventWarPassRound(const BaseData& baseData, ScenarioDifficulty difficulty, int round);
void SendEventWarEndChallenge(const BaseData& baseData, ScenarioDifficulty difficulty, bool isWin, int battleCount,
                              const live::DailyChallengeRecord& record);

}
