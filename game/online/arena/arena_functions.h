#pragma once
#include "game/online/backend/http_request.h"
#include "game/online/backend/open_claims.h"
#include "game/records/arena_data.h"

// The arena's side of the backend, a small class for each function. One is built with its arguments, asked once and
// dropped:
//     Make<JoinSeason>(ConstantConfigHttpEndPoints(), userId, level, power, version)->Join(callback);
// A callback gets success, status, the server's message and the result, which is none after a failure.
namespace online {

template <class Result>
using ArenaAnswer = Callback<bool, StatusCode, std::string, Ref<Result>>;

ENUM(DuelResult, Win = 1, Lose = -1)
ENUM(Seasons, current = 0, previous)
ENUM(SeasonsAndReward, current = 0, previous, reward)
ENUM(TierName, Undefined = -1, Bronze, Silver, Gold, Platinum, Diamond, GrandChampion)  // of ArenaTier's order

// ---- Results, whose members are named as the server does

class FindOpponentResult : public UserSeasonProgress {
    RECORD(FindOpponentResult, UserSeasonProgress)
    FIELD(std::string, userId);
    FIELD(std::optional<std::int64_t>, p);  // his power; none from an old server
    std::string duelId;                     // the duel's result carries it
};
class UpdateDuelResultData : public UserSeasonProgress {
    RECORD(UpdateDuelResultData, UserSeasonProgress)
    FIELD(int, rank) = 0;         // among the champions
    FIELD(std::int64_t, sb) = 0;  // stars before the duel; 0 from a server that doesn't tell
};
class GetUserSeasonProgressResult : public Object {
    RECORD(GetUserSeasonProgressResult)
    FIELD(bool, joined) = false;
    FIELD(int, season) = 0;  // not from a former server
    FIELD(Ref<UserSeasonProgress>, data);
};
struct MmrRank {
    RECORD(MmrRank)
    FIELD(bool, existed) = false;
    FIELD(std::string, message);
    FIELD(int, statusCode) = 0;
    FIELD(int, rank) = 0;
};
class GetUserSeasonProgressesAndRewardStatusResult : public Object {
public:
    Ref<GetUserSeasonProgressResult> currentSeason = Make<GetUserSeasonProgressResult>();
    Ref<GetUserSeasonProgressResult> previousSeason = Make<GetUserSeasonProgressResult>();
    bool rewardClaimStatus = false;
    MmrRank mmrRankOfCurrentSeason, mmrRankOfPreviousSeason;
};
class GetCurrentSeasonInfoResult : public Object {
    RECORD(GetCurrentSeasonInfoResult)
    FIELD(int, seasonId) = 0;
    FIELD(std::int64_t, currentSeasonStartTime) = 0;  // these in milliseconds of the server's clock
    FIELD(std::int64_t, currentSeasonEndTime) = 0;
    FIELD(int, seasonCount) = 0;
};
struct CurrentSeasonInfo {
    RECORD(CurrentSeasonInfo)
    FIELD(int, seasonCount) = 0;
    FIELD(int, seasonId) = 0;
    FIELD(std::int64_t, currentSeasonStartTime) = 0;
    FIELD(std::int64_t, previousSeasonStartTime) = 0;
};
class JoinSeasonResult : public Object {
    RECORD(JoinSeasonResult)
    FIELD(CurrentSeasonInfo, currentSeasonInfo);
    FIELD(Ref<UserSeasonProgress>, newSeasonProgress);
};
class GetPreviousSeasonIdResult : public Object {
    RECORD(GetPreviousSeasonIdResult)
    FIELD(int, id) = 0;
};
class GetUserMmrRankResult : public Object {
    RECORD(GetUserMmrRankResult)
    FIELD(int, rank) = 0;
};
class UserAndRank : public Object {
    RECORD(UserAndRank)
    FIELD(std::string, userId);
    FIELD(int, rank) = 0;
    FIELD(std::string, displayName);
    FIELD(int, level) = 0;
    FIELD(std::int64_t, power) = 0;
    FIELD(int, stars) = 0;
    FIELD(int, groupId) = 0;  // the hero's class
    FIELD(std::string, countryCode);
};
class Leaderboard : public Object {
    RECORD(Leaderboard)
    FIELD(bool, existed) = false;
    FIELD(std::vector<Ref<UserAndRank>>, userAndRankList);  // the best first
};
class GetLeaderboardResult : public Object {
public:
    std::vector<online::Seasons> seasons;  // as asked for
    std::vector<Ref<Leaderboard>> leaderboards;
    Ref<Leaderboard> Current() const { return Of(online::Seasons::current); }
    Ref<Leaderboard> Previous() const { return Of(online::Seasons::previous); }

private:
    Ref<Leaderboard> Of(online::Seasons season) const;  // an empty one where there is none
};
class GetDivisionLeaderboardResult : public Object {
public:
    Ref<Leaderboard> leaderboard = Make<Leaderboard>();
};
class ClaimRewardResult : public Object {};

// ---- The functions

class ArenaFunction : public Object {
public:
    explicit ArenaFunction(Ref<HttpEndPoints> endPoints) : endPoints(std::move(endPoints)) {}

protected:
    Ref<HttpEndPoints> endPoints;
};

class ServerCurrentTimeInMillis : public ArenaFunction {
public:
    using ArenaFunction::ArenaFunction;
    void Request(Callback<bool, StatusCode, std::string, std::int64_t> callback);
};

class GetCurrentSeasonInfo : public ArenaFunction {
public:
    using ArenaFunction::ArenaFunction;
    void Get(ArenaAnswer<GetCurrentSeasonInfoResult> callback);
};

class GetUserSeasonProgress : public ArenaFunction {
public:
    GetUserSeasonProgress(Ref<HttpEndPoints> endPoints, int seasonId, std::string userId)
        : ArenaFunction(std::move(endPoints)), seasonId(seasonId), userId(std::move(userId)) {}
    void Get(ArenaAnswer<GetUserSeasonProgressResult> callback);

private:
    int seasonId;
    std::string userId;
};

// The previous season is the latest whose reward the hero has still to claim; without any, it is the last.
class GetUserSeasonProgressesAndRewardStatus : public ArenaFunction {
public:
    using Result = GetUserSeasonProgressesAndRewardStatusResult;
    GetUserSeasonProgressesAndRewardStatus(Ref<HttpEndPoints> endPoints,
                                           std::vector<SeasonsAndReward> seasonsAndRewards, std::string userId)
        : ArenaFunction(std::move(endPoints)),
          seasonsAndRewards(std::move(seasonsAndRewards)),
          userId(std::move(userId)) {}
    void Get(ArenaAnswer<Result> callback);

private:
    void ReadProgresses(const Document& answer);  // raises for what makes no sense
    void ReadClaim();
    void Finish(bool isClaimed);
    void Fail(StatusCode status, const std::string& message) { callback(false, status, message, nullptr); }

    std::vector<SeasonsAndReward> seasonsAndRewards;
    std::string userId;
    ArenaAnswer<Result> callback;
    Ref<Result> result = Make<Result>();
};

class JoinSeason : public ArenaFunction {
public:
    JoinSeason(Ref<HttpEndPoints> endPoints, std::string userId, int level, std::int64_t power,
               std::string clientVersion)
        : ArenaFunction(std::move(endPoints)),
          userId(std::move(userId)),
          level(level),
          power(power),
          clientVersion(std::move(clientVersion)) {}
    void Join(ArenaAnswer<JoinSeasonResult> callback);

private:
    std::string userId;
    int level;
    std::int64_t power;
    std::string clientVersion;
};

class FindOpponent : public ArenaFunction {
public:
    FindOpponent(Ref<HttpEndPoints> endPoints, std::string userId, std::string clientVersion)
        : ArenaFunction(std::move(endPoints)), userId(std::move(userId)), clientVersion(std::move(clientVersion)) {}
    void Find(ArenaAnswer<FindOpponentResult> callback);

private:
    std::string userId, clientVersion;
};

class UpdateDuelResult : public ArenaFunction {
public:
    UpdateDuelResult(Ref<HttpEndPoints> endPoints, std::string userId, std::string duelId, std::string opponentId,
                     DuelResult result, int level, std::int64_t power)
        : ArenaFunction(std::move(endPoints)),
          userId(std::move(userId)),
          duelId(std::move(duelId)),
          opponentId(std::move(opponentId)),
          result(result),
          level(level),
          power(power) {}
    void Update(ArenaAnswer<UpdateDuelResultData> callback);

private:
    std::string userId, duelId, opponentId;
    DuelResult result;
    int level;
    std::int64_t power;
};

class GetUserMmrRank : public ArenaFunction {
public:
    GetUserMmrRank(Ref<HttpEndPoints> endPoints, std::string userId)
        : ArenaFunction(std::move(endPoints)), userId(std::move(userId)) {}
    void Get(ArenaAnswer<GetUserMmrRankResult> callback);

private:
    std::string userId;
};

class GetLeaderboard : public ArenaFunction {
public:
    GetLeaderboard(Ref<HttpEndPoints> endPoints, std::vector<Seasons> seasons)
        : ArenaFunction(std::move(endPoints)), seasons(std::move(seasons)) {}
    void Get(ArenaAnswer<GetLeaderboardResult> callback);

private:
    std::vector<Seasons> seasons;
};

class GetDivisionLeaderboard : public ArenaFunction {
public:
    GetDivisionLeaderboard(Ref<HttpEndPoints> endPoints, TierName tier, int division)
        : ArenaFunction(std::move(endPoints)), tier(tier), division(division) {}
    void Get(ArenaAnswer<GetDivisionLeaderboardResult> callback);

private:
    TierName tier;
    int division;  // 1 to 5
};

class GetPreviousSeasonId : public ArenaFunction {
public:
    using ArenaFunction::ArenaFunction;
    void Get(ArenaAnswer<GetPreviousSeasonIdResult> callback);
};

// The mark of a claimed season's reward. Claim answers true only once it stands.
class EndSeasonRewardStatus : public Object {
public:
    using Status = claims::Status;
    void Read(int seasonId, const std::string& userId, Callback<bool, std::string, Status> callback);
    void Claim(int seasonId, const std::string& userId, Callback<bool, std::string> callback);
};

// Marks a past season's reward as claimed; only after its success may the reward be granted.
class ClaimReward : public Object {
public:
    ClaimReward(int seasonId, std::string userId) : seasonId(seasonId), userId(std::move(userId)) {}
    void Claim(ArenaAnswer<ClaimRewardResult> callback);

private:
    int seasonId;
    std::string userId;
};

std::string Scramble(std::string text);  // hides a text on the wire; doing it twice gives it back

}
