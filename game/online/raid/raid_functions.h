#pragma once
#include "game/online/backend/http_request.h"
#include "game/records/raid_data.h"
#include <map>

// The raid's side of the backend, a small class for each function, used like the arena's:
//     Make<raid::JoinSeason>(raid::ConstantConfigHttpEndPoints(), userId, version)->Join(callback);
// Every answer is logged before it is handed on. Some functions have the names of the arena's, so the raid's have a
// name space of their own.
namespace online::raid {

template <class Result>
using Answer = Callback<bool, StatusCode, std::string, Ref<Result>>;  // the result is none after a failure

ENUM(Season, Current = 0, Previous)

// ---- Results. Times are milliseconds of the server's clock.

class GetSeasonDataResult : public Object {
public:
    int seasonId = 0;
    int previousSeasonId = 0;
    std::int64_t currentSeasonStartTime = 0;
    std::int64_t currentSeasonEndTime = 0;
    bool isCurrentSeasonUnderTransition = false;
    int seasonCount = 0;
    bool isFirstSeason = false;
    bool IsPreviousSeasonExisted() const { return previousSeasonId >= 0; }
};
class GetUserProgressResult : public Object {
public:
    Dictionary<Season, SeasonProgress> seasonProgressBySeason;
};
class FindPartyResult : public Object {
public:
    int power = 0;
    std::string userId;
};
class UserInfo : public Object {
    RECORD(UserInfo)
    FIELD(std::string, userId);
    FIELD(int, battleCount) = 0;
    FIELD(int, bossKill) = 0;
    FIELD(std::int64_t, totalPlayTime) = 0;
    FIELD(std::string, displayName);
    FIELD(int, groupId) = 0;  // the hero's class
    FIELD(int, level) = 0;
    FIELD(std::int64_t, power) = 0;
    FIELD(int, rank) = 0;
    FIELD(std::string, countryCode);
};
class GetLeaderboardResponse : public Object {
public:
    bool existed = false;
    std::vector<Ref<UserInfo>> leaderboard;  // the best first
};
struct Rank {
    bool isAvailable = false;
    int rank = 0;
    int kills = 0;
};
class GetRankingResponse : public Object {
public:
    int season = 0;  // 0 from a former server
    ByDifficulty<Rank> rankByDifficulty;
};
class UpdateBattleResultResponse : public Object {
public:
    int bossKill = 0;
    int battleCount = 0;
    std::int64_t totalPlayTime = 0;
    int rank = 0;
};

// ---- The functions' addresses

class HttpEndPoints : public EndPoints {
public:
    using EndPoints::EndPoints;
    std::string CurrentTimeInMillis() const { return At(table->config.arenaCurrentTimeInMillis); }
    std::string GetLeaderboard() const { return At(table->config.raidGetLeaderboard); }
    std::string GetRank() const { return At(table->config.raidGetRank); }
    std::string GetUpdateBattleResult() const { return At(table->config.raidGetUpdateBattleResult); }
    std::string GetSeasonData() const { return At(table->config.raidGetSeasonData); }
    std::string FindParty() const { return At(table->config.raidFindParty); }
    std::string GetUserProgress() const { return At(table->config.raidGetUserProgress); }
    std::string JoinSeason() const { return At(table->config.raidJoinSeason); }
};
Ref<HttpEndPoints> ConstantConfigHttpEndPoints();             // those of the game's table
Ref<HttpEndPoints> LocalHttpEndpoints(std::string serverIp);  // host and port of a developer's machine

// Both by name, for developers.
class HttpEndPointSelector {
public:
    enum class Name { Local, ConfigConstant };
    explicit HttpEndPointSelector(const std::string& serverIp)
        : all{{Name::Local, LocalHttpEndpoints(serverIp)}, {Name::ConfigConstant, ConstantConfigHttpEndPoints()}} {}
    bool Select(Name name, Ref<HttpEndPoints>& endPoints) const;  // false: there is none

private:
    std::map<Name, Ref<HttpEndPoints>> all;
};

// ---- The functions

class Function : public Object {
public:
    explicit Function(Ref<HttpEndPoints> endPoints) : endPoints(std::move(endPoints)) {}

protected:
    Ref<HttpEndPoints> endPoints;
};

class ServerCurrentTimeInMillis : public Function {
public:
    using Function::Function;
    void Request(Callback<bool, StatusCode, std::string, std::int64_t> callback);
};

class GetSeasonData : public Function {
public:
    using Function::Function;
    void Get(Answer<GetSeasonDataResult> callback);
};

class GetUserProgress : public Function {
public:
    GetUserProgress(Ref<HttpEndPoints> endPoints, const std::vector<Season>& seasons, std::string userId);
    void Get(Answer<GetUserProgressResult> callback);

private:
    std::vector<Season> seasons;  // in their order
    std::string userId;
};

class JoinSeason : public Function {
public:
    JoinSeason(Ref<HttpEndPoints> endPoints, std::string userId, std::string clientVersion)
        : Function(std::move(endPoints)), userId(std::move(userId)), clientVersion(std::move(clientVersion)) {}
    void Join(Callback<bool, StatusCode, std::string> callback);

private:
    std::string userId, clientVersion;
};

// Opens a battle, also one that is fought alone.
class FindParty : public Function {
public:
    FindParty(Ref<HttpEndPoints> endPoints, RaidDifficulty difficulty, int groupId, int power, std::string userId,
              bool isSingleMode, std::string clientVersion)
        : Function(std::move(endPoints)),
          difficulty(difficulty),
          groupId(groupId),
          power(power),
          userId(std::move(userId)),
          isSingleMode(isSingleMode),
          clientVersion(std::move(clientVersion)) {}
    void Find(Answer<FindPartyResult> callback);

private:
    RaidDifficulty difficulty;
    int groupId, power;
    std::string userId;
    bool isSingleMode;
    std::string clientVersion;
};

class GetLeaderboard : public Function {
public:
    GetLeaderboard(Ref<HttpEndPoints> endPoints, int difficulty)
        : Function(std::move(endPoints)), difficulty(difficulty) {}
    void Get(Answer<GetLeaderboardResponse> callback);

private:
    int difficulty;
};

// Here the previous season is the latest whose rewards the hero has still to claim; without any, it is the last.
class GetRanking : public Function {
public:
    GetRanking(Ref<HttpEndPoints> endPoints, Season season, std::string userId)
        : Function(std::move(endPoints)), season(season), userId(std::move(userId)) {}
    void Get(Answer<GetRankingResponse> callback);

private:
    Season season;
    std::string userId;
};

// Closes the battle that FindParty has opened.
class UpdateBattleResult : public Function {
public:
    UpdateBattleResult(Ref<HttpEndPoints> endPoints, RaidDifficulty difficulty, std::string userId, bool isBossDead)
        : Function(std::move(endPoints)), difficulty(difficulty), userId(std::move(userId)), isBossDead(isBossDead) {}
    void Update(Answer<UpdateBattleResultResponse> callback);

private:
    RaidDifficulty difficulty;
    std::string userId;
    bool isBossDead;
};

}
