#pragma once
#include "game/config/config_manager.h"
#include "game/records/arena_data.h"
#include "game/records/item_info.h"
#include <map>

namespace online {
ENUM(RuneType, POWER, ARCANE, HASTE, HEALTH)  // what a duel may begin with
}

namespace config {
using online::ArenaTier;

struct ArenaConstantConfig {
    RECORD(ArenaConstantConfig)
    FIELD(double, battleTime) = 120;   // seconds until a duel is lost
    FIELD(double, cooldownRatio) = 0;  // what is left of the cooldowns that a duel begins with
    FIELD(int, levelUnlock) = 0;
    FIELD(int, staminaRequire) = 0;
    FIELD(int, cooldownRefreshLeaderboard) = 0;  // seconds
    FIELD(int, cooldownSaveData) = 0;            // seconds
    FIELD(std::string, tierEnableRune);          // the lowest tier whose duels begin with a rune
    FIELD(bool, enableRune) = false;
    FIELD(double, timeToAutoSelectRune) = 0;
    FIELD(int, skillLevelEnableCooldown) = 0;  // skills unlocked from this level on begin a duel on cooldown

    ArenaTier GetTierEnableRune() const;
};

// What so many duels in one day bring.
struct ArenaDailyRewardInfo {
    RECORD(ArenaDailyRewardInfo)
    FIELD(int, participate) = 0;
    FIELD(std::string, itemType1);
    FIELD(int, itemValue1) = 0;
    FIELD(std::string, itemType2);
    FIELD(int, itemValue2) = 0;
    FIELD(std::string, itemType3);
    FIELD(int, itemValue3) = 0;

    player_data::ItemList GetItemInfos() const;
};

// How both fighters' stats are multiplied, so that duels of strong heroes last.
struct ArenaScalePowerByTierInfo {
    RECORD(ArenaScalePowerByTierInfo)
    FIELD(std::string, tier);
    FIELD(double, hpMultiplier) = 20;
    FIELD(double, attackMultiplier) = 20;
    FIELD(double, defMultiplier) = 20;
    FIELD(double, opponentHpMultiplier) = 20;
    FIELD(double, opponentAttackMultiplier) = 20;
    FIELD(double, opponentDefMultiplier) = 20;

    ArenaTier GetArenaTier() const { return ToEnum<ArenaTier>(tier); }  // raises
};

class ArenaRuneInfo : public Object {
    RECORD(ArenaRuneInfo)
    FIELD(std::string, runeType);
    FIELD(double, runePower) = 0;
    FIELD(double, runeDuration) = 0;
    FIELD(std::string, nameLocalize);
    FIELD(std::string, descLocalize);
    FIELD(std::string, icon);

    online::RuneType GetRuneType() const;
};

// ---- Rewards at the end of a season. Below the champions a row's rank is the division; theirs are 1, 2, 3, up to 10,
// up to 50, and 51 for all others. One row says how many cards, the other which.

struct SeasonalRankRow {
    RECORD(SeasonalRankRow)
    FIELD(std::string, tier);
    FIELD(int, rank) = 0;
    FIELD(int, cosmeticCard) = 0;
    FIELD(int, equipmentCard) = 0;
    FIELD(int, runeCard) = 0;
    FIELD(int, petCard) = 0;
    FIELD(int, craftingMaterial) = 0;

    ArenaTier GetRankTier() const;
};
struct SeasonalRankRewardValue : SeasonalRankRow {
    RECORD(SeasonalRankRewardValue, SeasonalRankRow)
    FIELD(int, crystal) = 0;
};
struct SeasonalRankRewardId : SeasonalRankRow {
    RECORD(SeasonalRankRewardId, SeasonalRankRow)
};

// What the first visit to a division brings.
struct PromotionRankRewardValue {
    RECORD(PromotionRankRewardValue)
    FIELD(std::string, tier);
    FIELD(int, rank) = 0;
    FIELD(int, RankID) = 0;  // online::RankData::ConvertToRankID
    FIELD(int, cosmeticID) = 0;
    FIELD(int, cosmeticQ) = 0;
    FIELD(int, equipmentID) = 0;
    FIELD(int, equipmentQ) = 0;
    FIELD(int, runeID) = 0;
    FIELD(int, runeQ) = 0;
    FIELD(int, petID) = 0;
    FIELD(int, petQ) = 0;
    FIELD(int, crystalID) = 0;  // an amount
    FIELD(int, MaterialID) = 0;
    FIELD(int, MaterialQ) = 0;

    ArenaTier GetRankTier() const;
    int GetRankDivision() const { return rank; }
    int GetRankID() const { return RankID; }
};

// The duels' table. Each season may have a pair of sheets with rewards; one without keeps those of the season before.
class ArenaConfig : public IConfig {
    RECORD(ArenaConfig)
    FIELD(OrderedMap<ArenaConstantConfig>, constant);
    FIELD(OrderedMap<ArenaDailyRewardInfo>, dailyRewards);
    FIELD(OrderedMap<ArenaScalePowerByTierInfo>, scalePowerByTier);
    FIELD(OrderedMap<Ref<ArenaRuneInfo>>, runes);
    FIELD(OrderedMap<PromotionRankRewardValue>, PromotionArenaRankReward);

    using ItemList = player_data::ItemList;
    void OnMapValue(std::string_view content) override;
    std::string_view SheetPrefix() const override { return "seasonalRewards"; }
    void CheckError() const;  // raises for the first row whose reward is missing

    const ArenaConstantConfig& GetArenaConstantConfig() const { return constant.At("1"); }
    std::vector<Ref<ArenaRuneInfo>> GetArenaRuneInfos() const;
    ArenaScalePowerByTierInfo GetArenaScalePowerByTierInfo(ArenaTier tier) const;

    const std::vector<ArenaDailyRewardInfo>& GetArenaDailyRewardInfos() const { return arenaDailyRewardInfos; }
    const ArenaDailyRewardInfo* GetArenaDailyRewardInfo(int participate) const;  // or none

    using SeasonalValues = std::vector<SeasonalRankRewardValue>;
    using SeasonalIds = std::vector<SeasonalRankRewardId>;
    const SeasonalValues& GetSeasonalRankRewardValues(int seasonId) const;  // raises before the first season
    const SeasonalIds& GetSeasonalRankRewardIds(int seasonId) const;        // raises before the first season
    SeasonalValues GetArenaLeagueRewards(ArenaTier tier, int seasonId) const;
    const SeasonalRankRewardId* GetSeasonalRankRewardValue(const SeasonalRankRewardValue& value, int seasonId) const;
    ItemList GetItemInfos(const SeasonalRankRewardValue& value, int seasonId) const;
    ItemList GetSeasonalRewardItemInfos(ArenaTier tier, int rank, int division, int seasonId) const;

    std::vector<PromotionRankRewardValue> GetArenaPromotionRewards(ArenaTier tier) const;  // the best first
    const PromotionRankRewardValue* GetArenaPromotionReward(int rankId) const;             // or none, which is logged
    ItemList GetItemInfos(const PromotionRankRewardValue* promotion) const;

private:
    std::vector<ArenaDailyRewardInfo> arenaDailyRewardInfos;
    std::map<int, SeasonalValues> dictSeasonalRankRewardValue;
    std::map<int, SeasonalIds> dictSeasonalRankRewardId;
};

}
