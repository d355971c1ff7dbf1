#pragma once
#include "game/records/arena_data.h"

// What the game knows of the arena while it runs; only the hero's record is saved.
namespace online {

class ArenaOpponentInfo;
class SelectArenaRuneParameter;

// The server's clock and its season, in milliseconds.
class ArenaCurrentSeasonDataManager : public Object {
public:
    void SetServerTime(std::int64_t now);
    bool HasLoadServerTime() const { return hasLoadServerTime; }
    std::int64_t GetCurrentTime() const;  // runs on with the device's; 0 until it is known

    void SetSeasonInfo(std::int64_t start, std::int64_t end, int seasonCount);
    bool HasLoadSeasonInfo() const { return hasLoadSeasonInfo; }
    std::int64_t GetServerStartTime() const { return seasonStartTime; }
    std::int64_t GetSeasonEndTime() const { return seasonEndTime; }
    int GetSeasonalCode() const { return seasonalCode; }
    bool IsUnderProcess() const;  // between two seasons

    bool anotherSeasonStart = false;

private:
    std::int64_t currentTimeInMilisecond = 0, timeStartCheck = 0, seasonEndTime = 0, seasonStartTime = 0;
    int seasonalCode = 1;
    bool hasLoadSeasonInfo = false, hasLoadServerTime = false;
};

// What the arena's screens hand to a duel.
class DuelArenaStaticData : public Object {
public:
    void SetOpponent(Ref<ArenaOpponentInfo> info);  // forgets the runes
    const Ref<ArenaOpponentInfo>& GetArenaOpponentInfo() const { return opponentInfo; }

    int battleRandomSeed = 0;
    Ref<SelectArenaRuneParameter> selectArenaRuneParameter;

private:
    Ref<ArenaOpponentInfo> opponentInfo;
};

struct ArenaUtilities {
    static Ref<DuelArenaData> GetDuelArenaData();  // the current hero's
    static bool IsValidArenaKey();
    // TODO(arena): with the table, GetArenaConfig, StaminaRequire, LevelRequireToUnlock, GetLeagueRewardInfos and
    // GetArenaPromotionRewardInfos; with the server, ParseTier and GetUserCurrentSeasonMMRRank
};

}
