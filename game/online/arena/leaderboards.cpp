// The download of the leaderboards: two seasons at once, and beside them the hero's tier, division by division.
#include "game/app/feature.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/online/arena/arena_cache.h"
#include "game/online/arena/arena_functions.h"
#include "game/online/arena/arena_heroes.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/arena/arena_state.h"
#include "game/online/request_notices.h"

namespace online {
namespace {

// Two parts run side by side: the request for both seasons, and the chain of requests for the
// tier's divisions. Each part ends in EndPart exactly once, directly or through GiveUp, and the
// last one to end settles the cache's state.
class GetArenaLeaderBoardDataCmd : public Command {
    static constexpr int divisions = 5;
    static constexpr std::size_t mostUsers = 50;
    Inject<OnUpdateArenaLeaderBoardSignal> onUpdate;

    void Execute() override {
        auto progress = arena->newSeasonProgress;
        if (!progress) return;  // the automatic download may meet a hero who never joined
        cache->ResetLeaderBoard();
        // This is set before the requests go out, so that an emptied list shows as awaited and not
        // as missing.
        cache->SetAwaited(true);
        tier = FindEnum<TierName>(progress->t).value_or(TierName::Undefined);
        // A champion's tier needs no request of its own. Were the part still counted, parts would
        // stop at 1 and the cache would stay awaited.
        if (tier != TierName::GrandChampion) AskDivision();
        else --parts;  // the season's list is theirs
        Make<GetLeaderboard>(endPoints, std::vector{Seasons::current, Seasons::previous})
            ->Get({this, &GetArenaLeaderBoardDataCmd::OnSeasons});
    }

    void OnSeasons(bool success, StatusCode status, const std::string&, const Ref<GetLeaderboardResult>& boards) {
        if (!success) return GiveUp(status);
        // Only the current season is searched, as the hero's stars of a past season would differ
        // from his progress anyway.
        FindOwn(boards->Current()->userAndRankList);
        if (tier == TierName::GrandChampion) cache->UpdateCurrentLeague(boards->Current()->userAndRankList);
        cache->UpdateCurrentSeasonLeaderBoard(boards->Current()->userAndRankList);
        cache->UpdatePreviousSeasonLeaderboard(boards->Previous()->userAndRankList);
        EndPart();
    }

    void AskDivision() {
        // The index starts at 0 and the server's divisions at 1, so 1 to 5 are asked for.
        Make<GetDivisionLeaderboard>(endPoints, tier, index + 1)->Get({this, &GetArenaLeaderBoardDataCmd::OnDivision});
    }

    void OnDivision(bool success, StatusCode status, const std::string&,
                    const Ref<GetDivisionLeaderboardResult>& division) {
        // A failure here drops the divisions gathered so far, as the league is stored only when
        // the chain is complete.
        if (!success) return GiveUp(status);
        FindOwn(division->leaderboard->userAndRankList);
        for (auto& user : division->leaderboard->userAndRankList)
            if (userAndRanks.size() < mostUsers) userAndRanks.push_back(user);
        // With 20 players in each division the list grows to 20, 40 and 50, and the chain stops
        // after the third. If the divisions are small, it ends after the fifth.
        if (++index < divisions && userAndRanks.size() < mostUsers) return AskDivision();
        cache->UpdateCurrentLeague(userAndRanks);
        EndPart();
    }

    // A champion also moves when others fight.
    void FindOwn(const std::vector<Ref<UserAndRank>>& users) {
        for (auto& user : users) {
            if (user->userId != userId) continue;
            // Below champion only the stars are compared. Either part may set isCardOld and
            // neither clears it, so the progress is fetched at most once, in EndPart.
            const bool hasMoved = tier == TierName::GrandChampion && user->rank != arena->mmrRank;
            if (hasMoved || user->stars != arena->newSeasonProgress->s) isCardOld = true;
        }
    }

    // The player has fought on another device or been overtaken, so the card beside the list is old.
    void RenewProgress() {
        auto onProgress = [this](bool success, StatusCode, const std::string&,
                                 const Ref<GetUserSeasonProgressesAndRewardStatusResult>& found) {
            // A failure here passes without a notice: the lists are already there, and the card
            // keeps its old values.
            if (!success || !found->currentSeason->joined) return;
            const MmrRank& rank = found->mmrRankOfCurrentSeason;
            // A rank of 0 stands for none.
            arena->LoadSeasonProgress(found->currentSeason->data, rank.existed ? rank.rank : 0);
            // EndPart doesn't wait for this answer, so the card needs an update of its own.
            onUpdate->Dispatch();
        };
        Make<GetUserSeasonProgressesAndRewardStatus>(endPoints, std::vector{SeasonsAndReward::current}, userId)
            ->Get({this, onProgress});
    }

    void GiveUp(StatusCode status) {
        ShowRequestTooltip(status);
        cache->Fail();
        // The other part goes on and is still stored, but the download as a whole no longer counts
        // as done.
        isWhole = false;
        EndPart();
    }

    // What has come is shown at once: the other part may take a minute.
    void EndPart() {
        // The cache's state is settled before the dispatch below, so that listeners find it
        // finished. The hero's card is renewed even if one part has failed; the kept characters
        // are forgotten only after a whole download.
        if (--parts == 0) {
            cache->SetHasGetArenaLeaderBoardDataFromServer(isWhole);
            cache->SetAwaited(false);
            if (isCardOld) RenewProgress();
            if (isWhole) {
                cache->Arrive();
                app::Service::Get<CacheMainCharacterDataManager>()->Forget();
            }
        }
        onUpdate->Dispatch();
    }

    const Ref<HttpEndPoints> endPoints = ConstantConfigHttpEndPoints();
    const Ref<ArenaLeaderBoardCacheData> cache = ArenaCache();
    // The hero's record is taken once, when the command is made, so late answers are compared with
    // and stored in the record it began with.
    const Ref<DuelArenaData> arena = ArenaUtilities::GetDuelArenaData();
    const std::string userId = ArenaLeaderBoardCacheData::UserId();
    TierName tier = TierName::Undefined;
    int parts = 2;  // still awaited: the seasons, and the tier
    bool isWhole = true, isCardOld = false;
    int index = 0;  // the divisions fetched, from the highest on
    std::vector<Ref<UserAndRank>> userAndRanks;
};

void BindLeaderboards(Context& context) {
    context.commandBinder->Bind<GetArenaLeaderBoardDataSignal>().To<GetArenaLeaderBoardDataCmd>();
}
// Nothing calls BindLeaderboards by name: it is handed over by this constant's constructor.
const app::Feature feature("arena leaderboards", BindLeaderboards);

}
}
