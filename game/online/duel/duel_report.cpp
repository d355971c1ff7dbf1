/*
 * Sends a duel's outcome to the server, sorts the answer, and turns a stored result into figures
 * to show and progress to keep. ReportDuel covers the interface, sends the request, settles what
 * ArenaCache remembers of the duel, and then calls its caller. After a success the old progress
 * has to go through Compare before KeepDuel replaces it.
 */
#include "game/online/duel/duel_report.h"
#include "engine/io/backend.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/doors/tower_signals.h"
#include "game/online/arena/arena_cache.h"
#include "game/online/arena/arena_state.h"
#include "game/online/arena/season_check.h"
#include "game/online/backend/character_id.h"
#include "game/online/request_notices.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/common_popups.h"

namespace online {

using app::LocalizationText;
using app::Service;
using app::SignalManager;
using player_data::CurrentHero;
using player_data::UserDataUtils;

// A duel that the server can never store would keep its hero out of the arena.
static constexpr int mostRefusals = 5;  // one an hour counts

// A status outside the enum's members is no verdict at all, so the duel counts as unheard. The two
// named errors are members themselves and have to be listed apart.
bool IsUncounted(StatusCode status) {
    const bool isVerdict = std::ranges::count(EnumMembers<StatusCode>(), status) > 0;
    return !isVerdict || status == StatusCode::ERROR || status == StatusCode::ERROR_INTERNAL;
}

void ReportDuel(const std::string& duelId, const std::string& opponentId, DuelResult result,
                Callback<bool, StatusCode, Ref<UpdateDuelResultData>> callback) {
    WaitForServer();
    auto hero = CurrentHero();
    auto onCounted = [callback, result](bool success, StatusCode status, const std::string&,
                                        const Ref<UpdateDuelResultData>& progress) {
        auto cache = ArenaCache();
        NoteRefusal(status);
        // The order of the && matters: CountRefusal runs for ERROR_INTERNAL alone, so other
        // failures use up no tries. Once it returns 5, the duel is given up and leaves the cache.
        const bool isHopeless = status == StatusCode::ERROR_INTERNAL && cache->CountRefusal() >= mostRefusals;
        if (IsUncounted(status) && !isHopeless) cache->KeepLastResult(result == DuelResult::Win);
        else cache->RemoveLastOpponent();
        // Called last, so that the caller finds the cache already settled.
        callback(success, status, progress);
    };
    Make<UpdateDuelResult>(ConstantConfigHttpEndPoints(), GetCharacterId(*hero).Obtain(), duelId, opponentId, result,
                           UserDataUtils::GetCharacterLevel(*hero), UserDataUtils::GetCharacterTotalPower(*hero))
        ->Update(onCounted);
}

void TellThatDuelIsKept(bool isWon) {
    std::string text = WordsForKept(isWon ? "DUEL_WON_KEPT" : "DUEL_LOST_KEPT");
    const std::string reason = backend::WhyRefused() ? GetArenaErrorMessage(StatusCode::ERROR) : text;
    if (reason != text) text += "\n" + reason;  // a full disk here is told already
    SignalManager::Get<ui_services::ShowErrorPopupSignal>()->Dispatch(
        {text, LocalizationText::BTN_OK, [] { SignalManager::Get<lobby::ShowChallengeMapPopupSignal>()->Dispatch(); }});
}

bool IsReplaced(StatusCode status) { return status == StatusCode::ERROR_INVALID_OR_MISSING_PARAM; }

std::string WhyDuelIsRefused(StatusCode status) {
    return IsReplaced(status) ? LocalizationText::GetString("DUEL_REPLACED") : GetArenaErrorMessage(status);
}

Ref<ArenaResultData> Compare(bool isWon, const UserSeasonProgress& before, const UpdateDuelResultData& after) {
    const bool isTold = after.sb > 0;  // by the server, which also knows of duels on the player's other devices
    // With before.s = 10, after.sb = 12 and after.s = 13, a win starts from 12 and shows a change
    // of 1. Without a positive after.sb it would start from 10 and show 3.
    const std::int64_t stars = isTold ? after.sb : before.s;
    const auto was = StarRank::ParseFromRawStars(stars), is = StarRank::ParseFromRawStars(after.s);
    auto result = Make<ArenaResultData>();
    result->TierBefore = isWon && !isTold && before.m != after.m ? ArenaTier::CHAMPION : was.tier;
    result->DivisionBefore = was.division;
    result->starBefore = was.star;
    // Turned round for a defeat, so that a loss from 12 to 11 also gives 1 and not -1.
    result->starChanged = int(isWon ? after.s - stars : stars - after.s);
    result->TierAfter = is.tier;
    result->DivisionAfter = is.division;
    result->rankAfter = after.rank;
    return result;
}

void KeepDuel(const Ref<UpdateDuelResultData>& progress) {
    auto arena = ArenaUtilities::GetDuelArenaData();
    // This replaces the progress that Compare needs as its "before", so the comparison has to be
    // made earlier.
    arena->UpdateUserSeasonProgress(progress, progress->rank);
    arena->todayData.Participate();
    ArenaCache()->SetHasGetArenaLeaderBoardDataFromServer(false);  // the hero stands elsewhere now
    player_data::SaveNow();                                        // the server counts it only once
}

void KeepRecord(bool isWin, const Ref<ArenaReplayData>& replay) {
    auto opponent = Service::Get<DuelArenaStaticData>()->GetArenaOpponentInfo();
    ArenaCache()->AddRecord(isWin, opponent, replay);
}

}
