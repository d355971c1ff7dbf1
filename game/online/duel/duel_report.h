#pragma once
#include "game/online/arena/arena_functions.h"

namespace online {

class ArenaReplayData;

// Tells the server how the current hero's duel has ended. The interface stays covered until EndWaitForArena.
void ReportDuel(const std::string& opponentId, DuelResult result,
                Callback<bool, StatusCode, Ref<UpdateDuelResultData>> callback);
// Keeps the new progress, and the duel among the hero's records.
void KeepDuel(const Ref<UpdateDuelResultData>& progress, int rank);
void KeepRecord(bool isWin, const Ref<ArenaReplayData>& replay);

}
