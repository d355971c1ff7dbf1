/*
 * Answers the arena's questions about entries, rewards and ranks, mostly from the current hero's
 * record and the config table. Both are asked for anew on each call, so an answer follows a change
 * of hero at once. For the day's rewards, DuelsForDailyReward picks the one that counts and
 * HasDailyReward tells whether it can be claimed.
 */
#include "game/online/arena/arena_state.h"
#include "game/config/dungeons/arena_config.h"
#include "game/online/arena/arena_functions.h"
#include "game/online/backend/character_id.h"
#include "game/player_data/current_hero.h"

namespace online {

void DuelArenaStaticData::SetOpponent(Ref<ArenaOpponentInfo> info) {
    opponentInfo = std::move(info);
    // Runes go with one opponent, so they must be set after this call or they are lost.
    selectArenaRuneParameter = nullptr;
}

Ref<DuelArenaData> ArenaUtilities::GetDuelArenaData() { return player_data::CurrentHero()->duelArenaData; }

Ref<config::ArenaConfig> ArenaUtilities::GetArenaConfig() { return config::GetConfig<config::ArenaConfig>(); }
bool ArenaUtilities::IsValidArenaKey() { return GetDuelArenaData()->EntryRemaining() > 0; }
int ArenaUtilities::StaminaRequire() { return GetArenaConfig()->GetArenaConstantConfig().staminaRequire; }
int ArenaUtilities::LevelRequireToUnlock() { return GetArenaConfig()->GetArenaConstantConfig().levelUnlock; }

bool ArenaUtilities::HasSeasonalReward() {
    auto arena = GetDuelArenaData();
    return arena->previousRankdata && !arena->hasClaimEndSeasonReward;
}

bool ArenaUtilities::HasReward() { return GetDuelArenaData()->canClaimedPromotionReward || HasSeasonalReward(); }

int ArenaUtilities::DuelsForDailyReward() {
    const auto arena = GetDuelArenaData();
    if (!arena->unclaimedOfEarlierDays.empty()) return arena->unclaimedOfEarlierDays.front();
    int next = 1;
    // With 1 and 2 claimed and a table that ends at 3, next becomes 2, then 3. Once 3 is claimed
    // too, there is no entry for 4 and it stays at 3. The last claim in the list decides, so they
    // must stand in rising order.
    for (int claimed : arena->todayData.participateRewardClaimed)
        if (GetArenaConfig()->GetArenaDailyRewardInfo(claimed + 1)) next = claimed + 1;
    return next;
}

bool ArenaUtilities::HasDailyReward() {
    const auto arena = GetDuelArenaData();
    if (!arena->unclaimedOfEarlierDays.empty()) return true;
    const auto& today = arena->todayData;
    const int next = DuelsForDailyReward();
    // The count keeps the table's last reward from being offered twice, as next stays on it after
    // its claim.
    return today.participate >= next && std::ranges::count(today.participateRewardClaimed, next) == 0;
}

int ArenaUtilities::CurrentSeason() { return SeasonOfArena()->GetSeasonalCode(); }

void ArenaUtilities::GetUserCurrentSeasonMMRRank(const UserSeasonProgress& progress, Callback<int> callback) {
    constexpr int none = -1;
    // Below champion the callback runs before this method returns, otherwise once the server has
    // answered. A failed request gives -1 as well.
    if (StarRank::ParseFromRawStars(progress.s).tier != ArenaTier::CHAMPION) return callback(none);
    const std::string userId = GetCharacterId(*player_data::CurrentHero()).Obtain();
    Make<GetUserMmrRank>(ConstantConfigHttpEndPoints(), userId)
        ->Get([=](bool success, StatusCode, const std::string&, const Ref<GetUserMmrRankResult>& result) {
            callback(success ? result->rank : none);
        });
}

}
