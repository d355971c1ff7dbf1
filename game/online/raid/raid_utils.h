#pragma once
#include "game/config/dungeons/raid_config.h"
#include "game/records/item_info.h"
#include "game/records/raid_data.h"

namespace engine {
class Label;
class Sprite;
}
namespace player_data {
class MainCharacterData;
}

namespace online {
using namespace engine;

using config::RaidBossConfig;
using config::ScenarioDifficulty;
using player_data::MainCharacterData;
enum class StatusCode : int;

namespace raid {
class HttpEndPoints;
}

// Tables count difficulties from 0, the raid from 1.
struct RaidTypeExtends {
    static RaidDifficulty ConvertToRaidDifficulty(ScenarioDifficulty difficulty);
    static ScenarioDifficulty ConvertToScenarioDifficulty(RaidDifficulty difficulty);
};

// The raid's rules and their table, and how its screens show seasons and ranks.
struct RaidUtils {
    using Room = RaidBossConfig::Room;
    using GlobalReward = RaidBossConfig::GlobalReward;
    using ItemList = player_data::ItemList;

    static constexpr int CYCLE = 1;  // names of seasons; four seasons in a row share one
    static constexpr std::array Difficulties = {RaidDifficulty::Normal, RaidDifficulty::Hard, RaidDifficulty::Hell,
                                                RaidDifficulty::Insane};

    static Ref<RaidData> GetRaidData();  // the current hero's
    static Ref<RaidBossConfig> GetConfig();
    static const RaidBossConfig::Constants& GetConstants() { return GetConfig()->GetConfigConstants(); }
    static ScenarioDifficulty HighestDifficulty() { return GetConstants().GetHighestDifficulty(); }
    static int MaxContributor() { return GetConstants().maxContributor; }
    static bool IsDisableSingleModeReward() { return GetConstants().disableSingleModeReward; }
    static bool IsEnableLimitedEntries() { return GetConstants().enableLimitedEntries; }
    static bool IsEnableDifficultyEntry() { return GetConstants().enableDifficultyEntry; }
    static int GetMaxDailyEntry() { return GetConstants().maxDailyEntry; }
    static int GetMaxFreeEntriesPerDay() { return GetConstants().freeEntriesPerDay; }

    // ---- Difficulties and their rooms
    static const auto& GetAllDifficulties() { return Difficulties; }
    static std::vector<RaidDifficulty> GetAvailableDifficulties();
    static RaidDifficulty GetDefaultDifficulty() { return RaidDifficulty::Normal; }
    static Ref<Room> GetRoom(RaidDifficulty difficulty);  // raises when the table lacks it
    static int GetMaxEntryCount(RaidDifficulty difficulty) { return GetRoom(difficulty)->limitTryPerDay; }
    static int GetPowerRecommend(RaidDifficulty difficulty) { return GetRoom(difficulty)->powerSuggestion; }
    static int GetMaxPotion(RaidDifficulty difficulty);
    static int GetBaseKill(RaidDifficulty difficulty) { return GetRoom(difficulty)->baseGlobalKill; }
    static std::string GetRaidBossRoomName(const Room& room);

    // ---- The day's entries
    static player_data::BaseKeyData CreateDefaultEntryData(RaidDifficulty difficulty);
    static player_data::BaseKeyData CreateDefaultDailyEntryData();
    static void ValidateRaidEntry(MainCharacterData& hero);
    static int GetCurrentEntryCount(MainCharacterData& hero);  // used today
    static int GetConfigEntryCost(int entry) { return GetConfig()->GetEntry(entry).cost; }
    static bool GetCurrentEntryCost(MainCharacterData& hero, int& cost);  // true when the next one is free
    static int GetCurrentDailyEntryRemaining();
    static int GetFreeEntryRemaining();
    static bool IsOutOfEntryToday(MainCharacterData& hero);
    static bool IsValidEntry(RaidDifficulty difficulty);

    // ---- A hero's id online, and his power
    static std::string GetUserId(const MainCharacterData& hero);
    static std::string GetDefaultUserId();  // the current hero's
    static int GetPower(const MainCharacterData& hero);
    static int GetBossPower();  // of the running battle

    // ---- The milestones of all players; those that may be missing are pointers
    static const GlobalReward* GetGlobalReward(RaidDifficulty difficulty, int globalKill);
    static const GlobalReward* GetCurrentGlobalReward(RaidDifficulty difficulty);
    static const GlobalReward* GetMaxGlobalReward(RaidDifficulty difficulty);
    static std::vector<GlobalReward> GetAvailableCheckpointRewards(RaidDifficulty difficulty);
    static bool IsReached(const GlobalReward& reward);  // by all players' kills, and by the hero's own
    static bool IsReached(const GlobalReward& reward, int globalKill, int ownKills);
    static double GetRewardScale(RaidDifficulty difficulty, int globalKill);  // before all milestones: the lowest's
    static double GetMaxRewardScale(RaidDifficulty difficulty);
    static std::string GlobalKillFormat(const GlobalReward& reward, int baseKill);
    static ItemList GenerateGlobalRewards(const GlobalReward& reward);
    static bool Comparer(const GlobalReward& a, const GlobalReward& b) { return a.killThreshold < b.killThreshold; }

    // ---- A season's rewards, which grow with the kills of all players
    static ItemList GetSeasonalRewardsByGlobalProgress(RaidDifficulty difficulty, int seasonId, int rank,
                                                       int globalKill);
    static ItemList GetCurrentSeasonalRewards(RaidDifficulty difficulty, int seasonId, int rank);
    static ItemList GetPreviousSeasonalRewards(RaidDifficulty difficulty, int seasonId, int rank, int globalKill) {
        return GetSeasonalRewardsByGlobalProgress(difficulty, seasonId, rank, globalKill);
    }
    // A rank of the last season whose reward still waits: that of the first difficulty before others, or none.
    static const RaidLeagueRankData* GetUnpaidRank(RaidDifficulty first = GetDefaultDifficulty());

    // Rolls a random one.
    static Ref<player_data::ItemInfo> ConvertBattleRewardToItemInfo(const RaidBossConfig::BattleReward& reward);

    // ---- Seasons, counted from 1, and ranks
    static int CurrentSeason();
    static std::string GetCurrentSeasonName(int seasonCount);
    static std::string GetPreviousSeasonName();
    static void GetSeasonIcon(const Ref<Sprite>& sprite, int seasonCount);
    static void GetCurrentSeasonIcon(const Ref<Sprite>& sprite);
    static void GetPreviousSeasonIcon(const Ref<Sprite>& sprite);
    static void GetSeasonBg(const Ref<Sprite>& sprite, int seasonCount);
    static void GetCurrentSeasonBg(const Ref<Sprite>& sprite);
    static void GetPreviousSeasonBg(const Ref<Sprite>& sprite);
    static void GetRaidRankIcon(int rank, const Ref<Sprite>& sprite);
    static void GetRaidRankName(int rank, const Ref<Label>& label);

    // ---- The way in and out
    static void CheckUnlockRaid();
    static void KickOut(StatusCode status);  // tells why, and leads back to the challenge map
    static std::string GetErrorMessage(StatusCode status);
    static Ref<raid::HttpEndPoints> GetHttpEndPoints();
};

}
