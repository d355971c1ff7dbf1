/*
 * Holds a hero's raid state: entries, progress by difficulty, ranks and claimed rewards. Server
 * reports are copied in by the Load and Set methods, and the flags and lists named "loaded" tell
 * what has arrived from what is merely a default. Progress has to be loaded before the current
 * ranks, because a rank is stored inside its progress record.
 */
#include "game/records/raid_data.h"
#include "engine/core/lists.h"
#include "game/app/time_utils.h"
#include <algorithm>

namespace online {
using app::TimeUtils;

// ---- Entries

// Asking a counter that isn't set up would make it an empty one.
int RaidData::DailyEntryRemaining() { return dailyEntry.curKey < 0 ? 0 : int(dailyEntry.CurrentKeyNow()); }

void RaidData::ResetEntry() {
    if (!TimeUtils::IsThroughNewDay(lastTimePlay, TimeUtils::CurrentTimeInSecond())) return;
    // This puts curKey back to -1, so DailyEntryRemaining gives 0 until the counter is set up.
    dailyEntry = {};
    entries = {};
}

// ---- Progress

void RaidData::AddLocalBattleTime(int seasonId, const std::string& difficulty, int battleTime) {
    totalLocalPlayedTime += battleTime;
    localPlayedTime += battleTime;
    // Difficulty "Hard" in season 3 adds to the key "Hard_3", so this sum outlives JoinSeason,
    // which zeroes localPlayedTime.
    seasonalPlayedTime[fmt::format("{}_{}", difficulty, seasonId)] += battleTime;
}

void RaidData::JoinSeason() {
    hasJoinedSeason = true;
    progressSeasons = {};
    localPlayedTime = 0;
    isInBattle = false;
    // Entries used earlier the same day stay used after joining.
    ResetEntry();
}

static void Load(const SeasonProgress& reported, ByDifficulty<RaidProgress>& season) {
    // The whole record is replaced, which sets its rank back to -1. Difficulties that aren't
    // reported keep their old record.
    for (auto& [difficulty, progress] : reported.progressByDifficulty) season[difficulty] = RaidProgress(progress);
}

void RaidData::LoadCurrentSeasonProgress(const SeasonProgress& reported) {
    hasLoadSeasonProgress = true;
    hasJoinedSeason = reported.joined;
    Load(reported, progressSeasons);
}

void RaidData::LoadPreviousSeasonProgress(const SeasonProgress& reported) {
    hasLoadPreviousSeasonProgress = true;
    Load(reported, previousProgressSeasons);
}

// ---- Ranks

void RaidData::LoadCurrentRankData(RaidDifficulty difficulty, int rank) {
    if (progressSeasons.Contains(difficulty)) progressSeasons[difficulty].rank = rank;
}

RaidLeagueRankData RaidSeasonRankData::GetHighestRank() const {
    RaidLeagueRankData best;
    for (auto& [difficulty, league] : ranks)
        if (league.rank > 0 && (best.rank <= 0 || league.rank < best.rank)) best = league;
    return best;
}

Ref<RaidSeasonRankData> RaidData::GetCurrentSeasonRankData() const {
    auto season = Make<RaidSeasonRankData>();
    for (auto& [difficulty, progress] : progressSeasons) {
        RaidLeagueRankData& league = season->ranks[difficulty];
        league.difficulty = difficulty;
        league.rank = progress.rank;
    }
    return season;
}

void RaidData::SetPreviousSeasonRank(Ref<RaidSeasonRankData> ranks) {
    previousRankData = std::move(ranks);
    loadedPreviousRankData = true;
    // Both belong to the season before, and would pass for the new one's status.
    loadedRewardStatus.clear();
    claimedEndSeasonReward = {};
}

const RaidLeagueRankData* RaidData::GetPreviousRankData(RaidDifficulty difficulty) const {
    return previousRankData ? previousRankData->ranks.Find(difficulty) : nullptr;
}

// ---- Rewards

bool RaidData::IsLoadedRewardStatus(RaidDifficulty difficulty) const { return Holds(loadedRewardStatus, difficulty); }
void RaidData::SetLoadedRewardStatus(RaidDifficulty difficulty) { AddOnce(loadedRewardStatus, difficulty); }

bool RaidData::IsClaimedEndSeasonReward(RaidDifficulty difficulty) {
    // Indexing alone would add a missing entry as false, which reads as not yet claimed.
    if (!claimedEndSeasonReward.Contains(difficulty)) claimedEndSeasonReward[difficulty] = true;
    return claimedEndSeasonReward[difficulty];
}

void RaidData::SetClaimedEndSeasonReward(RaidDifficulty difficulty, bool claimed) {
    claimedEndSeasonReward[difficulty] = claimed;
}

void RaidData::SetGlobalRewardStatus(RaidDifficulty difficulty, std::vector<int> claimedIds) {
    globalRewardStatus[difficulty] = std::move(claimedIds);
    AddOnce(loadedGlobalRewardStatus, difficulty);
}

bool RaidData::IsLoadedGlobalRewardStatus(RaidDifficulty difficulty) const {
    return Holds(loadedGlobalRewardStatus, difficulty);
}

bool RaidData::IsGlobalRewardClaimed(RaidDifficulty difficulty, int rewardId) {
    // False means either unclaimed or not loaded yet.
    return IsLoadedGlobalRewardStatus(difficulty) && Holds(GetGlobalRewardStatus(difficulty), rewardId);
}

}
