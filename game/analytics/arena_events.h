#pragma once
#include "game/analytics/coreloop_data.h"
#include "game/analytics/metric_name.h"

// The arena's seasons and duels.
namespace services {

// Joining a season, claiming its reward; entering, winning or losing a duel.
void SendCoreLoopArena(MetricName name, const CoreloopData& data, int seasonalCode);
void SendCoreLoopArenaRankup(const CoreloopData& data);  // a new best rank

void SendAncientsEnterPvP(const Ref<player_data::MainCharacterData>& hero);  // with those that he bears
void SendCoreLoopChooseRune(const std::string& runeName, int seasonalCode);

// Which of two classes won. Those of one class aren't told, nor is a pair without a name.
void SendCoreLoopMatchup(int mainGroupId, int opponentGroupId, bool isMainWinner, int seasonalCode);

}
