#pragma once
#include "game/online/backend/open_claims.h"
#include "game/online/raid/raid_functions.h"

// What the server's tree keeps of a season: claimed rewards, and the kills of all players. Each operation asks for the
// season first, and answers once.
namespace online {
using namespace engine;

class SeasonRecord : public Object {
public:
    SeasonRecord(Ref<RealtimeDatabase> database, Ref<raid::HttpEndPoints> endPoints)
        : database(std::move(database)), endPoints(std::move(endPoints)) {}

protected:
    using OnSeason = Callback<int>;
    using OnFailure = Callback<std::string>;
    void WithCurrentSeason(OnSeason then, OnFailure fail);

    Ref<RealtimeDatabase> database;

private:
    Ref<raid::HttpEndPoints> endPoints;
};

// The reward of a past season.
class EndSeasonReward : public Object {
public:
    explicit EndSeasonReward(Ref<RealtimeDatabase> database) : database(std::move(database)) {}
    static constexpr const char* PATH = "raid/seasons/{}/{}/usersWhoClaimRewardStatus/{}";
    using Status = claims::Status;
    using OnStatus = Callback<bool, std::string, Status>;
    using OnClaimed = Callback<bool, std::string>;

    void ReadStatus(int seasonId, RaidDifficulty difficulty, const std::string& userId, OnStatus callback);
    void Claim(int seasonId, RaidDifficulty difficulty, const std::string& userId, OnClaimed callback);

private:
    Ref<RealtimeDatabase> database;
};

// The kills of all players, which the server counts.
class GlobalProgress : public SeasonRecord {
public:
    using SeasonRecord::SeasonRecord;
    static constexpr const char* PATH = "raid/seasons/{}/{}/globalProgress/bk";
    using OnKills = Callback<bool, std::string, int>;

    void ReadCurrentSeasonKill(RaidDifficulty difficulty, OnKills callback);
    void ReadKill(int seasonId, RaidDifficulty difficulty, OnKills callback);
};

struct GlobalRewardStatus {
    bool isAvailable = false;   // it could be read
    std::vector<int> progress;  // the milestones claimed
    static std::vector<int> ReadProgressData(const std::string& stored);
};

// The milestones that a hero has claimed, in the current season unless another is named.
class GlobalReward : public SeasonRecord {
public:
    using SeasonRecord::SeasonRecord;
    static constexpr const char* PATH = "raid/seasons/{}/{}/usersClaimGlobalRewardStatus/{}";
    using OnStatus = Callback<bool, std::string, GlobalRewardStatus>;
    static std::string ConvertToRawData(const std::vector<int>& rewardIds);

    void ReadStatus(RaidDifficulty difficulty, const std::string& userId, OnStatus callback);
    void ReadStatus(int seasonId, RaidDifficulty difficulty, const std::string& userId, OnStatus callback);
    void Claim(RaidDifficulty difficulty, const std::string& userId, int rewardId, OnStatus callback);
    void Claim(int seasonId, RaidDifficulty difficulty, const std::string& userId, const std::vector<int>& rewardIds,
               OnStatus callback);

private:
    void ReadMarked(const std::string& path, OnStatus callback);
};

// How a bot fares, which the server reads.
class RaidBotProgressStorage : public Object {
public:
    explicit RaidBotProgressStorage(Ref<RealtimeDatabase> database) : database(std::move(database)) {}
    void Save(RaidDifficulty difficulty, const std::string& botId, const std::string& json, const std::string& charId,
              Callback<bool, std::string> callback);

private:
    Ref<RealtimeDatabase> database;
};

}
