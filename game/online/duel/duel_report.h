#pragma once
#include "game/online/arena/arena_functions.h"

namespace online {

class ArenaReplayData;

// Tells the server how the current hero's duel has ended. The interface stays covered until EndWaitForArena. What the
// server doesn't answer is told again at the next visit to the arena.
void ReportDuel(const std::string& opponentId, DuelResult result,
                Callback<bool, StatusCode, Ref<UpdateDuelResultData>> callback);
inline bool IsUnanswered(StatusCode status) { return status == StatusCode::ERROR; }

// Keeps the new progress, and the duel among the hero's records.
void KeepDuel(const Ref<UpdateDuelResultData>& progress);
void KeepRecord(bool isWin, const Ref<ArenaReplayData>& replay);

}
