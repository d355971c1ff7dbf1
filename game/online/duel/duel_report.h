#pragma once
#include "game/online/arena/arena_functions.h"

namespace online {

class ArenaReplayData;
class ArenaResultData;

// Tells the server how the current hero's duel has ended. The interface stays covered until EndWaitForServer. What the
// server couldn't count is told again at the next visit to the arena.
void ReportDuel(const std::string& duelId, const std::string& opponentId, DuelResult result,
                Callback<bool, StatusCode, Ref<UpdateDuelResultData>> callback);
bool IsUncounted(StatusCode status);  // no answer, no room to store it, or something else than the server has answered
void TellThatDuelIsKept(bool isWon);  // then the player is led home
bool IsReplaced(StatusCode status);   // the hero has begun another duel since
std::string WhyDuelIsRefused(StatusCode status);

// What a duel has changed, but for its time.
Ref<ArenaResultData> Compare(bool isWon, const UserSeasonProgress& before, const UpdateDuelResultData& after);

// Keeps the new progress, and the duel among the hero's records.
void KeepDuel(const Ref<UpdateDuelResultData>& progress);
void KeepRecord(bool isWin, const Ref<ArenaReplayData>& replay);

}
