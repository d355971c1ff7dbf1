#pragma once
#include "game/records/key_data.h"

namespace online {
using namespace engine;

ENUM(RaidDifficulty, Normal = 1, Hard, Hell, Insane)
template <class V>
using ByDifficulty = Dictionary<RaidDifficulty, V>;

struct RaidProgress {
    RECORD(RaidProgress)
    FIELD(int, bossKilled) = 0;
    FIELD(int, battleCount) = 0;
    FIELD(std::int64_t, totalPlayTime) = 0;  // milliseconds
    FIELD(int, rank) = -1;
};

struct RaidLeagueRankData {
    RECORD(RaidLeagueRankData)
    FIELD(RaidDifficulty, difficulty) = RaidDifficulty::Normal;
    FIELD(int, rank) = -1;
};
class RaidSeasonRankData : public Object {
    RECORD(RaidSeasonRankData)
    FIELD(ByDifficulty<RaidLeagueRankData>, ranks);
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

    void AddEntry(int count);  // to the day's counter and that of the last difficulty
};

}
