#pragma once
#include "game/records/key_data.h"
#include "game/records/saturated.h"

namespace online {
using namespace engine;

ENUM(ArenaTier, UNDIFINED = -1, BRONZE, SILVER, GOLD, PLATINUM, DIAMOND, CHAMPION)
ENUM(ArenaDivision, ONE = 1, TWO, THREE, FOUR, FIVE)  // FIVE is the lowest

class UserSeasonProgress;

// Where so many stars of a season stand: five make a division, five divisions a tier. None is below all tiers.
struct StarRank {
    static StarRank ParseFromRawStars(std::int64_t stars);
    bool operator==(const StarRank&) const = default;

    ArenaTier tier;
    ArenaDivision division;
    int star;  // 1 to 5
};

class RankData : public Object {
    RECORD(RankData)
    FIELD(online::ArenaTier, ArenaTier) = online::ArenaTier::BRONZE;
    FIELD(ArenaDivision, Division) = ArenaDivision(0);
    FIELD(int, rank) = 0;    // among the champions; 0: none
    FIELD(int, season) = 0;  // that ended with this rank

    static Ref<RankData> ParseToRankData(const UserSeasonProgress& progress, int mmrRank);
    int ConvertToRankID() const;  // the key of promotion rewards
    int ConvertToValue() const;
    int CompareTo(const RankData& other) const;  // 1 for the better one, 0, -1
};

// A season's results as the arena server counts them; it names the members.
class UserSeasonProgress : public Object {
    RECORD(UserSeasonProgress)
    FIELD(std::int64_t, l) = 0;   // lost
    FIELD(std::int64_t, ls) = 0;  // lost in a row
    FIELD(std::int64_t, m) = 0;   // match-making rank
    FIELD(std::int64_t, m_wr) = 0;
    FIELD(std::int64_t, s) = 0;  // stars
    FIELD(std::int64_t, s_wr) = 0;
    FIELD(std::string, t);  // tier
    FIELD(std::int64_t, t_m_wr) = 0;
    FIELD(std::int64_t, t_wr) = 0;
    FIELD(std::int64_t, w) = 0;   // won
    FIELD(std::int64_t, wr) = 0;  // per cent
    FIELD(std::int64_t, ws) = 0;  // won in a row
};

struct DuelArenaTodayData {
    RECORD(DuelArenaTodayData)
    FIELD(int, participate) = 0;
    FIELD(std::vector<int>, participateRewardClaimed);

    void Participate() { ++participate; }
    void ClaimedReward(int ofParticipations) { participateRewardClaimed.push_back(ofParticipations); }
};

class DuelArenaData : public Object {
    RECORD(DuelArenaData)
    FIELD(DuelArenaTodayData, todayData);
    FIELD(bool, hasEndSeasonReward) = false;
    FIELD(bool, hasClaimEndSeasonReward) = true;
    FIELD(Ref<UserSeasonProgress>, newSeasonProgress);
    FIELD(bool, hasLoadSeasonProgress) = false;
    FIELD(int, mmrRank) = -1;
    FIELD(Ref<RankData>, previousRankdata);
    FIELD(int, playTimeOfCurrentSeason) = 0;
    FIELD(int, playTimeOfTotal) = 0;
    FIELD(int, highestRankID) = 1;
    FIELD(int, currentRankID) = 1;
    FIELD(bool, canClaimedPromotionReward) = true;
    FIELD(OrderedMap<bool>, PromotionRewardDataDict);
    FIELD(player_data::BaseKeyData, entryData);  // the arena keys
    FIELD(int, lastTimePlay) = 0;
    FIELD(Ref<RankData>, highestRankData);
    FIELD(int, totalBattle) = 0;
    FIELD(std::vector<int>, unclaimedOfEarlierDays);  // rewards, by the duels that each took
    FIELD(std::vector<std::string>, openClaims);      // of rewards that the server may have marked (online/backend)

    // ---- The keys, which arena, tower and raid all spend
    int EntryRemaining() { return player_data::Whole(entryData.CurrentKeyNow()); }
    int MaxEntry() const { return entryData.maxKey; }
    int TimeToRecoveryEntry() { return entryData.GetTimeToRecoveryNewKey(); }
    void AddKey(int count) { entryData.AddKey(count); }
    void SetEntryConfig(int max, int intervalInSeconds) { entryData.SetupConfig(max, intervalInSeconds); }
    void OnEnterArena();
    void OnEnterTower() { SpendKey(); }
    void OnEnterRaid() { SpendKey(); }

    // ---- The season
    void LoadSeasonProgress(const Ref<UserSeasonProgress>& progress, int mmrRank);  // also notes a new best rank
    void UpdateUserSeasonProgress(const Ref<UserSeasonProgress>& progress, int mmrRank);
    bool TrySetHighestRankData(const Ref<RankData>& rank);
    void AddToPlayTime(int seconds);
    void ResetPlayTimeOfCurrentSeason() { playTimeOfCurrentSeason = 0; }
    void ThroughNewDay(int rewardsPerDay);  // what the day's duels have earned still waits
    void ClaimedDailyReward(int duels);     // that of the earliest day first

    // ---- Whether the promotion reward of a rank id is claimed
    void AddToPromotionRewardDataDict(const std::string& key, bool value);  // raises for a key that is there
    void SetValueToKeyToPromotionRewardDataDict(const std::string& key, bool value);
    bool GetValueFromPromotionRewardDataDict(int rankId) const;

private:
    void SpendKey();
};

}
