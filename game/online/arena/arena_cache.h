#pragma once
#include "game/online/arena/duel_records.h"
#include "game/app/service.h"
#include "game/online/leaderboard_cache.h"

namespace online {

class UserAndRank;

ENUM(ArenaPreparationTabType, LEAGUE, LEADER, PREVIOUS, RECORD)

// A row of a leaderboard, or a duel that the hero has fought.
class ArenaLeaderboardRowData : public Object {
    RECORD(ArenaLeaderboardRowData)
    ArenaLeaderboardRowData() = default;
    explicit ArenaLeaderboardRowData(const UserAndRank& user);
    explicit ArenaLeaderboardRowData(const ArenaOpponentInfo& opponent);  // he was met in a duel

    FIELD(std::string, userId);
    FIELD(int, rank) = 0;
    FIELD(std::string, displayName);
    FIELD(int, level) = 0;
    FIELD(std::int64_t, power) = 0;
    FIELD(int, stars) = 0;
    FIELD(int, characterId) = 1;  // his class
    FIELD(bool, isWin) = false;
    FIELD(Ref<online::ArenaReplayData>, ArenaReplayData);
    FIELD(std::string, countryCode);
};
using ArenaRows = std::vector<Ref<ArenaLeaderboardRowData>>;

// The last duels of a few heroes, newest first, the duel that each is in, and the raid that the server must be told of.
class RecordCacheData : public Object {
    RECORD(RecordCacheData)
    static constexpr int mostRecords = 5, mostHeroes = 4;
    FIELD(OrderedMap<ArenaRows>, recordDict);
    FIELD(OrderedMap<Ref<LastArenaOpponentInfo>>, lastOpponentInfos);
    FIELD(OrderedMap<Ref<UntoldRaid>>, untoldRaids);

    void AddRecord(const std::string& userId, const Ref<ArenaLeaderboardRowData>& row);
    void ResetRecord(const std::string& userId);
    ArenaRows GetRecord(const std::string& userId) const;
    void AddOpponentInfo(const std::string& userId, const Ref<LastArenaOpponentInfo>& info);
    void RemoveOpponentInfo(const std::string& userId);
    Ref<LastArenaOpponentInfo> GetLastArenaOpponentInfo(const std::string& userId) const;  // or none
};

// What the arena's screens show without asking the server: the leaderboards of the last download, and the hero's
// records, which lie in a file. The service inside the game has one, and each server: a new one begins as a copy.
class ArenaLeaderBoardCacheData : public LeaderboardCache {
public:
    ArenaLeaderBoardCacheData() { LoadCacheData(); }
    static std::string FilePath();  // the game's own
    static std::string UserId();    // of the current hero
    void LoadCacheData();
    static void BringFrom(const std::string& address);  // where the server was
    void Save() const;

    // ---- Leaderboards
    ArenaRows GetRowDatas(ArenaPreparationTabType tab) const;
    bool IsMissing(ArenaPreparationTabType tab) const;  // it must be downloaded
    bool IsAwaited() const { return isAwaited; }        // a download is under way
    void SetAwaited(bool awaited) { isAwaited = awaited; }
    void ForgetDownloads() override {
        LeaderboardCache::ForgetDownloads();
        isAwaited = false;
    }
    void UpdateCurrentLeague(const std::vector<Ref<UserAndRank>>& users);  // the next download is due after a while
    void UpdateCurrentSeasonLeaderBoard(const std::vector<Ref<UserAndRank>>& users);
    void UpdatePreviousSeasonLeaderboard(const std::vector<Ref<UserAndRank>>& users);
    bool HasGetArenaLeaderBoardDataFromServer() const { return hasGetData; }
    void SetHasGetArenaLeaderBoardDataFromServer(bool has) { hasGetData = has; }
    void ClearLeaderBoard();
    void ResetLeaderBoard();  // leaves the league

    // ---- Duels of the current hero
    void AddRecord(bool isWin, const Ref<ArenaOpponentInfo>& opponent, const Ref<ArenaReplayData>& replay);
    void ResetRecord(const std::string& userId);
    void SetOpponentInfo(const Ref<ArenaOpponentInfo>& opponent, const std::string& duelId);  // a duel begins
    Ref<LastArenaOpponentInfo> GetLastOpponentInfo() const;                                   // or none
    void KeepLastResult(bool isWin);  // it is decided, but the server doesn't know
    void KeepReplay(const Ref<ArenaReplayData>& replay);
    int CountRefusal();         // in how many hours the server couldn't store it
    void RemoveLastOpponent();  // the server knows, or need not

    // ---- Raids of the current hero
    void KeepRaid(const Ref<UntoldRaid>& raid);  // none: the server knows
    Ref<UntoldRaid> GetUntoldRaid() const;       // or none

private:
    void Download() override;

    ArenaRows currentLeague, currentLeaderboard, previousLeaderboard;
    Ref<RecordCacheData> recordCacheData;
    std::string path;  // of the file
    bool hasGetData = false, isAwaited = false;
};

inline const Ref<ArenaLeaderBoardCacheData>& ArenaCache() { return app::Service::Get<ArenaLeaderBoardCacheData>(); }

}
