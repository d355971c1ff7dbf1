/*
 * Keeps a leaderboard for each difficulty and fetches the chosen one from the server. Download
 * dispatches a signal, the command below turns it into a request, and the answer goes back into
 * the shared cache as rows or as a failure. Between request and answer the difficulty counts as
 * awaited, which tells a board under way from one not asked for. A board that arrives also leads
 * to the last raid being told and the hero's own rank being renewed.
 */
#include "game/online/raid/season/raid_leaderboards.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/config/reading/rows.h"
#include "game/online/raid/raid_functions.h"
#include "game/online/raid/raid_results.h"
#include "game/online/raid/raid_signals.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/request_notices.h"

namespace online {
using app::SignalManager;

RaidLeaderboardRowData::RaidLeaderboardRowData(const raid::UserInfo& user)
    : userId(user.userId),
      battleCount(user.battleCount),
      bossKill(user.bossKill),
      totalPlayTime(user.totalPlayTime),
      displayName(user.displayName),
      level(user.level),
      power(user.power),
      groupId(user.groupId),
      rank(user.rank),
      countryCode(user.countryCode) {
    // Comes after the copy, because it corrects the class that the server sent.
    ValidateData();
}

void RaidLeaderboardRowData::ValidateData() { groupId = KnownClass(groupId); }

// ---- The cache

RaidRows RaidLeaderboardCacheData::GetRowDatas(RaidDifficulty difficulty) const {
    return config::RowOf(leagueData, difficulty);
}

void RaidLeaderboardCacheData::Choose(RaidDifficulty difficulty) {
    // The base class works with one clock, due, which belongs to the chosen board. It is put away
    // before chosen changes and the new board's clock is taken out below. Choosing the same board
    // again puts its time away and takes it straight back.
    dues[chosen] = due;
    chosen = difficulty;
    // Must precede the next line: once an empty board is removed, its old time is ignored and due
    // becomes never.
    if (GetRowDatas(difficulty).empty()) leagueData.Remove(difficulty);
    due = leagueData.Contains(difficulty) ? dues[difficulty] : never;
}

// Replaces the whole board. The player may have switched while the answer was under way, so the
// new time goes to due only if this difficulty is still chosen, and otherwise to its place in
// dues.
void RaidLeaderboardCacheData::UpdateLeaderboard(RaidDifficulty difficulty,
                                                 const std::vector<Ref<raid::UserInfo>>& users) {
    RaidRows rows;
    for (auto& user : users) rows.push_back(Make<RaidLeaderboardRowData>(*user));
    leagueData[difficulty] = std::move(rows);
    awaited.erase(difficulty);
    (difficulty == chosen ? due : dues[difficulty]) = AfterCooldown();
    Arrive(int(difficulty));
}

// Drops boards with rows too, unlike ForgetDownloads, which keeps those.
void RaidLeaderboardCacheData::ResetLeaderboard() {
    leagueData = {};
    awaited.clear();
}

void RaidLeaderboardCacheData::ForgetDownloads() {
    LeaderboardCache::ForgetDownloads();
    awaited.clear();
    for (RaidDifficulty difficulty : EnumMembers<RaidDifficulty>())
        if (GetRowDatas(difficulty).empty()) leagueData.Remove(difficulty);
}

void RaidLeaderboardCacheData::Download() { SignalManager::Get<GetRaidLeaderboardDataSignal>()->Dispatch(chosen); }

// ---- The download

namespace {

class GetRaidLeaderboardDataCmd : public Command {
    Inject<RaidDifficulty> Difficulty;
    Inject<OnUpdateRaidLeaderboardSignal> onUpdate;

    void Execute() override {
        // Marked before the request goes out. Both outcomes in OnAnswer take the mark away again.
        RaidLeaderboards()->SetHasRequestedLeaderboard(Difficulty);
        Make<raid::GetLeaderboard>(RaidUtils::GetHttpEndPoints(), int(*Difficulty))
            ->Get({this, &GetRaidLeaderboardDataCmd::OnAnswer});
    }

    void OnAnswer(bool success, StatusCode status, const std::string&, const Ref<raid::GetLeaderboardResponse>& board) {
        if (success) {
            RaidLeaderboards()->UpdateLeaderboard(Difficulty, board->leaderboard);
            RaidState()->ForgetCharacterData();
            // RenewRank runs if the telling succeeds. A failure is passed over in silence, as the
            // board itself has arrived.
            TellLastRaid(RenewRank, [](StatusCode) {});  // the server may be back since the battle
        } else {
            RaidLeaderboards()->GiveUpLeaderboard(Difficulty);
            ShowRaidTooltip(status);
        }
        // Dispatched after a failure too, so that a view waiting for the board learns that the
        // wait is over.
        onUpdate->Dispatch();
    }

    // The hero's own rank, shown beside the board, is as old as the last one.
    static void RenewRank() {
        auto raid = RaidUtils::GetRaidData();
        if (!raid->loadedCurrentRankData || !raid->loadedPreviousRankData) return;  // somebody waits for both
        // Only the current rank is marked as missing, so the load leaves the previous season's
        // ranks alone.
        raid->loadedCurrentRankData = false;
        SignalManager::Get<LoadRaidRankDataSignal>()->Dispatch({});
    }
};

void BindLeaderboards(Context& context) {
    context.commandBinder->Bind<GetRaidLeaderboardDataSignal>().To<GetRaidLeaderboardDataCmd>();
}
const app::Feature feature("raid leaderboards", BindLeaderboards);

}
}
