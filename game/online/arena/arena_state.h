#pragma once
#include "engine/core/callback.h"
#include "game/app/service.h"
#include "game/online/backend/server_season.h"
#include "game/records/arena_data.h"

namespace config {
class ArenaConfig;
}
namespace engine {
class Label;
class Sprite;
}

// What the game knows of the arena while it runs; only the hero's record is saved.
namespace online {

class ArenaOpponentInfo;
class SelectArenaRuneParameter;
enum class TierName : int;

class ArenaCurrentSeasonDataManager : public ServerSeason {
public:
    void SetSeasonInfo(std::int64_t start, std::int64_t end, int seasonCount) { SetWindow(start, end, seasonCount); }
    bool IsUnderProcess() const { return HasLoadServerTime() && GetCurrentTime() < GetServerStartTime(); }
};

inline const Ref<ArenaCurrentSeasonDataManager>& SeasonOfArena() {
    return app::Service::Get<ArenaCurrentSeasonDataManager>();
}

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

// The arena's rules and their table, and how its screens show seasons and ranks.
struct ArenaUtilities {
    static constexpr int CYCLE = 11;  // names of seasons; four seasons in a row share one

    static Ref<DuelArenaData> GetDuelArenaData();  // the current hero's
    static Ref<config::ArenaConfig> GetArenaConfig();
    static bool IsValidArenaKey();
    static int StaminaRequire();  // of a duel
    static int LevelRequireToUnlock();
    static ArenaTier ParseTier(TierName name) { return ArenaTier(int(name)); }
    static bool HasSeasonalReward();   // the last season's waits to be claimed
    static bool HasReward();           // of a season or a promotion
    static bool HasDailyReward();      // of today's duels, or first of an earlier day's
    static int DuelsForDailyReward();  // so many bring the next one, or have brought the last
    static void GetUserCurrentSeasonMMRRank(const UserSeasonProgress& progress, Callback<int> callback);  // -1: none

    // ---- Seasons, counted from 1
    static int CurrentSeason();
    static std::string GetCurrentSeasonName(int seasonCount);
    static std::string GetPreviousSeasonName(int seasonCount) { return GetCurrentSeasonName(seasonCount - 1); }
    static std::string ToRoman(int number);  // "" beyond 1 to 3999
    static void GetSeasonIcon(const Ref<Sprite>& sprite, int seasonCount);
    static void GetCurrentSeasonIcon(const Ref<Sprite>& sprite);
    static void GetPreviousSeasonIcon(const Ref<Sprite>& sprite);
    static void GetSeasonBg(const Ref<Sprite>& sprite, int seasonCount);
    static void GetCurrentSeasonBg(const Ref<Sprite>& sprite);
    static void GetPreviousSeasonBg(const Ref<Sprite>& sprite);

    // ---- Ranks
    static void GetArenaTierIcon(ArenaTier tier, const Ref<Sprite>& sprite);
    static std::string GetTierName(ArenaTier tier);
    static void GetTierName(ArenaTier tier, const Ref<Label>& label);  // in its colours
    static void UpdateTierTextColor(const Ref<Label>& label, ArenaTier tier, bool updateFontSize);
    static void UpdateDivision(const Ref<Label>& label, ArenaTier tier, ArenaDivision division, int rank);
};

}
