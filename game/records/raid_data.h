#pragma once
#include "game/records/key_data.h"

namespace online {
using namespace engine;

ENUM(RaidDifficulty, Normal = 1, Hard, Hell, Insane)
template <class V>
using ByDifficulty = Dictionary<RaidDifficulty, V>;

// What the server knows of a hero in one season.
struct SeasonProgress {
    struct Progress {
        RECORD(Progress)
        FIELD(int, battleCount) = 0;
        FIELD(int, bossKill) = 0;
        FIELD(std::int64_t, totalPlayTime) = 0;
    };
    bool joined = false;
    ByDifficulty<Progress> progressByDifficulty;
};

struct RaidProgress {
    RECORD(RaidProgress)
    RaidProgress() = default;
    explicit RaidProgress(const SeasonProgress::Progress& reported)
        : bossKilled(reported.bossKill), battleCount(reported.battleCount), totalPlayTime(reported.totalPlayTime) {}
    FIELD(int, bossKilled) = 0;
    FIELD(int, battleCount) = 0;
    FIELD(std::int64_t, totalPlayTime) = 0;  // milliseconds
    FIELD(int, rank) = -1;                   // below 1: none, or not known
};

struct RaidLeagueRankData {
    RECORD(RaidLeagueRankData)
    FIELD(RaidDifficulty, difficulty) = RaidDifficulty::Normal;
    FIELD(int, rank) = -1;
    FIELD(int, season) = 0;  // that ended with this rank
    FIELD(int, kills) = 0;   // the hero's own in that season
};
class RaidSeasonRankData : public Object {
    RECORD(RaidSeasonRankData)
    FIELD(ByDifficulty<RaidLeagueRankData>, ranks);
    RaidLeagueRankData GetHighestRank() const;  // the easier difficulty's of two equals; without any rank -1
};

class RaidData : public Object {
    RECORD(RaidData)
    FIELD(std::int64_t, totalLocalPlayedTime) = 0;
    FIELD(std::int64_t, localPlayedTime) = 0;
    FIELD(bool, hasUnlock) = false;
    FIELD(bool, hasNotifyUnlock) = false;
    FIELD(RaidDifficulty, lastDifficulty) = RaidDifficulty::Normal;
    FIELD(OrderedMap<std::int64_t>, seasonalPlayedTime);
    FIELD(OrderedMap<player_data::BaseKeyData>, entries);  // by the difficulty's name
    FIELD(player_data::BaseKeyData, dailyEntry);
    FIELD(int, lastTimePlay) = 0;
    FIELD(bool, isInBattle) = false;  // the hero has paid for it, and it hasn't ended
    FIELD(ByDifficulty<RaidProgress>, progressSeasons);
    FIELD(ByDifficulty<RaidProgress>, previousProgressSeasons);
    FIELD(Ref<RaidSeasonRankData>, previousRankData);
    FIELD(bool, hasJoinedSeason) = false;
    FIELD(bool, hasLoadSeasonProgress) = false;
    FIELD(bool, hasLoadPreviousSeasonProgress) = false;
    FIELD(bool, loadedCurrentRankData) = false;
    FIELD(bool, loadedPreviousRankData) = false;
    FIELD(std::vector<RaidDifficulty>, loadedRewardStatus);
    FIELD(ByDifficulty<bool>, claimedEndSeasonReward);
    FIELD(ByDifficulty<int>, globalKillCount);
    FIELD(std::vector<RaidDifficulty>, loadedGlobalRewardStatus);
    FIELD(ByDifficulty<std::vector<int>>, globalRewardStatus);

    // ---- Entries, counted for the day and for each difficulty (online/raid/raid_entries.h)
    int DailyEntryRemaining();
    void ResetEntry();  // unless the hero has entered today; the counters must then be set up again

    // ---- Progress
    void AddLocalBattleTime(int seasonId, const std::string& difficulty, int battleTime);  // seconds
    void JoinSeason();
    void LoadCurrentSeasonProgress(const SeasonProgress& reported);
    void LoadPreviousSeasonProgress(const SeasonProgress& reported);
    RaidProgress& GetProgress(RaidDifficulty difficulty) { return progressSeasons[difficulty]; }
    RaidProgress& GetPreviousProgress(RaidDifficulty difficulty) { return previousProgressSeasons[difficulty]; }

    // ---- Ranks
    void LoadCurrentRankData(RaidDifficulty difficulty, int rank);  // of a difficulty whose progress is known
    Ref<RaidSeasonRankData> GetCurrentSeasonRankData() const;
    void SetPreviousSeasonRank(Ref<RaidSeasonRankData> ranks);  // or none; what is claimed of it isn't known yet
    const RaidLeagueRankData* GetPreviousRankData(RaidDifficulty difficulty) const;

    // ---- Rewards
    bool IsLoadedRewardStatus(RaidDifficulty difficulty) const;
    void SetLoadedRewardStatus(RaidDifficulty difficulty);
    bool IsClaimedEndSeasonReward(RaidDifficulty difficulty);  // as long as nothing is known, none can be claimed
    void SetClaimedEndSeasonReward(RaidDifficulty difficulty, bool claimed);
    int GetGlobalKill(RaidDifficulty difficulty) { return globalKillCount[difficulty]; }  // of all players
    void SetGlobalKill(RaidDifficulty difficulty, int kills) { globalKillCount[difficulty] = kills; }
    const std::vector<int>& GetGlobalRewardStatus(RaidDifficulty difficulty) { return globalRewardStatus[difficulty]; }
    void SetGlobalRewardStatus(RaidDifficulty difficulty, std::vector<int> claimedIds);
    bool IsLoadedGlobalRewardStatus(RaidDifficulty difficulty) const;
    bool IsGlobalRewardClaimed(RaidDifficulty difficulty, int rewardId);
};

}
