#pragma once
#include "game/services/analytics/coreloop_data.h"

// What is reported of duels, beside their beginnings and ends (arena_events.h).
namespace services {

void SendCoreLoopArenaRankup(const CoreloopData& data);  // a new best rank
void SendCoreLoopChooseRune(const std::string& runeName, int seasonalCode);
void SendAncientsEnterPvP(const Ref<player_data::MainCharacterData>& hero);  // with those that he bears

// Which of two classes won. Those of one class aren't told, nor is a pair without a name.
void SendCoreLoopMatchup(int mainGroupId, int opponentGroupId, bool isMainWinner, int seasonalCode);

}
