#pragma once
#include "engine/core/document.h"
#include "engine/core/callback.h"
#include "engine/core/routine.h"
#include "game/config/game_constants.h"

// How arena and raid ask the functions of the backend. Everything answers once, on the main thread, unless the scene
// changes first: then the request ends in silence.
namespace online {
using namespace engine;

ENUM(StatusCode, SUCCESS = 1, ERROR = 100, ERROR_INVALID_OR_MISSING_PARAM = 101,
     ERROR_ALREADY_JOIN_CURRENT_SEASON = 102, ERROR_INTERNAL = 103, ERROR_TIER_TOO_LOW_FOR_MMR_RANKING = 104,
     ERROR_NOT_JOIN_CURRENT_SEASON = 105, ERROR_PREVIOUS_SEASON_NOT_EXISTED = 106, ERROR_NOT_JOIN_PREVIOUS_SEASON = 107,
     ERROR_ALREADY_CLAIM_REWARD = 108, ERROR_MAIN_CHARACTER_DATA_NOT_EXISTED = 110, ERROR_SEASON_UNDER_TRANSITION = 111,
     ERROR_INVALID_GAME_VERSION = 112, ERROR_UNSUPPORTED_GAME_VERSION = 113)

// A text by GET or POST.
class HttpRequest : public Object {
public:
    using Answer = Callback<bool, std::string>;  // success, and the body; empty when it failed
    static constexpr int shortTimeout = 5;       // seconds, where a screen waits

    explicit HttpRequest(int timeout) : timeout(timeout) {}
    void GetAsText(const std::string& url, Answer callback) const;
    void PostAsText(const std::string& url, const std::string& text, Answer callback) const;
    Routine GetText(std::string url, Answer callback) const;  // the task, for a caller who starts it himself
    Routine PostText(std::string url, std::string text, Answer callback) const;

private:
    int timeout;  // seconds
};

// The envelope of every answer.
class ResponseFromServer : public Object {
public:
    explicit ResponseFromServer(std::string json);
    int ShowStatusCode() const { return root["statusCode"].Whole(); }
    std::string ShowMessage() const { return root["message"].Text(); }
    const Document& Result() const { return root["result"]; }
    const std::string& ToString() const { return json; }

private:
    std::string json;
    Document root;
};

class ArenaHttpRequest : public Object {
public:
    using Success = Callback<StatusCode, std::string, Ref<ResponseFromServer>>;  // status, message, answer
    using Failure = Callback<StatusCode, std::string>;

    ArenaHttpRequest() = default;
    explicit ArenaHttpRequest(int timeout) : timeout(std::max(0, timeout)) {}
    int GetTimeout() const;
    void Act(const std::string& url, Success success, Failure failed) const;
    void ActPost(const std::string& url, const std::string& text, Success success, Failure failed) const;

    // Reads an answer's envelope as Act does.
    static void Receive(bool isAnswered, const std::string& text, const Success& success, const Failure& failed);

private:
    int timeout = -1;  // not set
};

// Asks the function at this address for the server's time in milliseconds, which is 0 after a failure.
void AskServerTime(const std::string& url, Callback<bool, StatusCode, std::string, std::int64_t> callback);

// Where functions of the backend are: at the addresses of the game's table, or side by side at another place.
class EndPoints : public Object {
public:
    explicit EndPoints(std::string place = {}) : place(std::move(place)) {}

protected:
    std::string At(const std::string& address) const;
    Ref<config::GameConfigConstant> table = config::GetConfig<config::GameConfigConstant>();

private:
    std::string place;
};

// The arena's functions. The game takes the addresses of its table; the other sets are for developers.
class HttpEndPoints : public EndPoints {
public:
    using EndPoints::EndPoints;
    std::string CurrentTimeInMillis() const { return At(table->config.arenaCurrentTimeInMillis); }
    std::string JoinSeason() const { return At(table->config.arenaJoinSeason); }
    std::string FindOpponent() const { return At(table->config.arenaFindOpponent); }
    std::string UpdateDuelResult() const { return At(table->config.arenaUpdateDuelResult); }
    std::string GetUserMmrRank() const { return At(table->config.arenaGetUserMmrRank); }
    std::string GetLeaderboard() const { return At(table->config.arenaGetLeaderboard); }
    std::string GetClaimReward() const { return At(table->config.arenaGetClaimReward); }
    std::string GetCurrentSeasonInfo() const { return At(table->config.arenaGetCurrentSeasonInfo); }
    std::string GetUserSeasonProgress() const { return At(table->config.arenaGetUserSeasonProgress); }
    std::string GetPreviousSeasonId() const { return At(table->config.arenaGetPreviousSeasonId); }
    std::string GetUserSeasonProgressesAndRewardStatus() const {
        return At(table->config.arenaGetUserSeasonProgressesAndRewardStatus);
    }
    std::string GetDivisionLeaderboard() const { return At(table->config.arenaGetDivisionLeaderboard); }
};
Ref<HttpEndPoints> ConstantConfigHttpEndPoints();
Ref<HttpEndPoints> TestRemoteHttpEndPoints();
Ref<HttpEndPoints> ProductionHttpEndPoints();
Ref<HttpEndPoints> LocalHttpEndPoints(const std::string& serverIp);  // host and port of a developer's machine

}
