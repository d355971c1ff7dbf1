/*
 * Turns a season's stars into a rank and keeps a hero's arena record. LoadSeasonProgress takes the
 * server's counts, stores a copy, and raises the best rank id and best rank data when they are
 * beaten. Daily rewards move from todayData to unclaimedOfEarlierDays when the day changes, and
 * claims empty the older list first.
 */
#include "game/records/arena_data.h"
#include "engine/core/lists.h"
#include "game/app/time_utils.h"

namespace online {

// ---- Ranks

StarRank StarRank::ParseFromRawStars(std::int64_t stars) {
    constexpr int starsInDivision = 5, starsInTier = 25;
    // Counts from 0 within the tier. 37 stars give 11, so SILVER, THREE, star 2. The second
    // remainder keeps the result from going negative: 0 stars give 24, and thus tier -1.
    const int inTier = int(((stars - 1) % starsInTier + starsInTier) % starsInTier);
    return {ArenaTier((stars - 1 - inTier) / starsInTier),
            ArenaDivision(int(ArenaDivision::FIVE) - inTier / starsInDivision), inTier % starsInDivision + 1};
}

Ref<RankData> RankData::ParseToRankData(const UserSeasonProgress& progress, int mmrRank) {
    const StarRank stars = StarRank::ParseFromRawStars(progress.s);
    auto data = Make<RankData>();
    data->ArenaTier = stars.tier;
    data->Division = stars.division;
    data->rank = mmrRank;
    return data;
}

int RankData::ConvertToRankID() const {
    if (ArenaTier == online::ArenaTier::CHAMPION) return rank >= 1 && rank <= 3 ? 49 - rank : 45;
    const bool hasDivision = Division >= ArenaDivision::ONE && Division <= ArenaDivision::FIVE;
    // SILVER THREE gives 10 + 3 = 13, and BRONZE FIVE gives 1, where highestRankID starts. A
    // division outside ONE to FIVE adds nothing.
    return int(ArenaTier) * 10 + (hasDivision ? 6 - int(Division) : 0);
}

int RankData::ConvertToValue() const {
    // Tier outweighs division, and division outweighs rank while ranks stay below a million:
    // SILVER THREE at rank 5 gives 12,099,995.
    return int(std::int64_t(ArenaTier) * 10'000'000 + (5 - std::int64_t(Division)) * 1'000'000 + 100'000 - rank);
}

int RankData::CompareTo(const RankData& other) const {
    const int own = ConvertToValue(), others = other.ConvertToValue();
    return (own > others) - (own < others);
}

// ---- What a hero keeps

void DuelArenaData::SpendKey() {
    entryData.CurrentKeyNow();  // which refills it until now
    entryData.ConsumeKey(1);
}

void DuelArenaData::OnEnterArena() {
    SpendKey();
    // The later time wins, so a clock set back cannot move it backwards.
    lastTimePlay = std::max(lastTimePlay, app::TimeUtils::CurrentTimeInSecond());
    ++totalBattle;
}

void DuelArenaData::LoadSeasonProgress(const Ref<UserSeasonProgress>& progress, int rankByMmr) {
    UpdateUserSeasonProgress(progress, rankByMmr);
    hasLoadSeasonProgress = true;
    auto rank = RankData::ParseToRankData(*progress, rankByMmr);
    // Only a strictly higher id makes a promotion reward claimable, so loading the same rank again
    // changes nothing.
    if (const int id = rank->ConvertToRankID(); highestRankID < id) {
        highestRankID = id;
        canClaimedPromotionReward = true;
    }
    TrySetHighestRankData(rank);
}

void DuelArenaData::ThroughNewDay(int rewardsPerDay) {
    // Must run before the reset below. With 5 duels, 3 rewards a day and reward 1 claimed, 2 and 3
    // are carried over.
    for (int duels = 1; duels <= std::min(todayData.participate, rewardsPerDay); ++duels)
        if (!Holds(todayData.participateRewardClaimed, duels)) unclaimedOfEarlierDays.push_back(duels);
    todayData = {};
}

void DuelArenaData::ClaimedDailyReward(int duels) {
    // While older rewards wait, duels is ignored and the front entry, the oldest, goes.
    if (unclaimedOfEarlierDays.empty()) todayData.ClaimedReward(duels);
    else unclaimedOfEarlierDays.erase(unclaimedOfEarlierDays.begin());
}

// The server's answers say more than a save may hold.
void DuelArenaData::UpdateUserSeasonProgress(const Ref<UserSeasonProgress>& progress, int rankByMmr) {
    newSeasonProgress = Make<UserSeasonProgress>();
    CopyFields(*newSeasonProgress, *progress);
    mmrRank = rankByMmr;
}

bool DuelArenaData::TrySetHighestRankData(const Ref<RankData>& rank) {
    // A tie keeps the earlier record.
    if (highestRankData && highestRankData->CompareTo(*rank) >= 0) return false;
    highestRankData = rank;
    return true;
}

void DuelArenaData::AddToPlayTime(int seconds) {
    // Negative seconds count as 0, and the sum is made in 64 bits so that it cannot overflow
    // before Saturated gets it.
    for (int* time : {&playTimeOfCurrentSeason, &playTimeOfTotal})
        *time = player_data::Saturated(std::int64_t(*time) + std::max(seconds, 0));
}

void DuelArenaData::AddToPromotionRewardDataDict(const std::string& key, bool value) {
    if (PromotionRewardDataDict.Find(key))
        Raise(ErrorKind::InvalidOperation, "the promotion reward of rank " + key + " is already noted");
    SetValueToKeyToPromotionRewardDataDict(key, value);
}

void DuelArenaData::SetValueToKeyToPromotionRewardDataDict(const std::string& key, bool value) {
    PromotionRewardDataDict[key] = value;
}

bool DuelArenaData::GetValueFromPromotionRewardDataDict(int rankId) const {
    // Keys are rank ids in decimal text; a missing one reads as unclaimed.
    auto* isClaimed = PromotionRewardDataDict.Find(std::to_string(rankId));
    return isClaimed && *isClaimed;
}

}
