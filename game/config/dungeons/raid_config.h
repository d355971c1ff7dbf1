#pragma once
#include "game/config/dungeon_config.h"
#include "game/config/dungeons/entry_price.h"
#include "game/config/stat_rows.h"
#include "game/records/item_info.h"
#include <map>

namespace config {

// The raid: its rules, rooms and monsters, and what a battle, a season and the kills of all players pay.
class RaidBossConfig : public IConfig {
public:
    struct Constants {
        RECORD(Constants)
        FIELD(float, cooldownSaveData) = 2400;             // seconds
        FIELD(float, cooldownRefreshLeaderboard) = 2400;   // seconds
        FIELD(float, cooldownRefreshGlobalProgress) = 60;  // seconds
        FIELD(bool, enableResurrectionInDungeon) = false;
        FIELD(bool, disablePetAfterCharacterDie) = false;
        FIELD(std::string, highestDifficulty);
        FIELD(int, currentLabId) = 0;
        FIELD(int, maxContributor) = 0;  // how many a result lists
        FIELD(bool, disableSingleModeReward) = false;
        FIELD(bool, enableLimitedEntries) = false;
        FIELD(bool, enableDifficultyEntry) = false;  // each difficulty counts its own entries
        FIELD(int, freeEntriesPerDay) = 0;
        FIELD(int, maxDailyEntry) = 0;
        FIELD(float, scaleReward) = 0;                     // for each place below the first contributor
        FIELD(std::vector<int>, dropRewardQuantityRange);  // fewest and most kinds of reward
        ScenarioDifficulty GetHighestDifficulty() const;
    };

    using Entry = EntryPrice;

    struct Lab {
        RECORD(Lab)
        FIELD(int, id) = 0;
        FIELD(std::string, name);
        FIELD(int, order) = 0;
    };

    // A lab in one difficulty, which is also its dungeon.
    class Room : public IDungeonInfo {
        RECORD(Room, IDungeonInfo)
        FIELD(int, timeRequire) = 0;
        FIELD(int, staminaRequire) = 0;
        FIELD(int, limitTryPerDay) = 0;
        FIELD(int, baseGlobalKill) = 0;  // added to what is shown of all players' kills
        FIELD(int, powerSuggestion) = 0;
        std::string MimicId() const override { return ""; }
    };

    // How long a monster and the hero stand each other; RaidMonsterStatsLogic makes stats of it.
    class RaidMonsterLevelStats : public Object {
        RECORD(RaidMonsterLevelStats)
        FIELD(int, level) = 0;
        FIELD(int, id) = 0;
        FIELD(int, groupId) = 0;
        FIELD(std::string, type);
        FIELD(std::string, aiTag);
        FIELD(int, hitCountToKillHero) = 0;  // which the hero's power raises up to this, by its step
        FIELD(int, step_kill_hero) = 0;
        FIELD(int, hitCountUntilDie) = 0;  // which the hero's power lowers from this
        FIELD(int, step_until_die) = 0;
        FIELD(double, physicalDmgReduction) = 0;
        FIELD(double, magicDmgReduction) = 0;
        FIELD(double, scale) = 0;
        FIELD(double, DamageReduction) = 0;
        FIELD(double, MagicDamageBarrier) = 0;
        FIELD(double, DamageBlockPerAttack) = 0;
        FIELD(double, KnockbackWeight) = 0;
        FIELD(double, KnockdownWeight) = 0;
        FIELD(double, MoveSpeed) = 0;
    };

    struct BattleReward {
        RECORD(BattleReward)
        FIELD(int, rank) = 0;  // the pool
        FIELD(int, id) = 0;    // its order there
        FIELD(std::string, rewardType);
        FIELD(int, configId) = 0;  // of the item; below 1 for an amount, such as soul
        FIELD(int, quantity) = 0;
        FIELD(int, step) = 0;       // the greater, the more power the full quantity takes
        FIELD(int, guarantee) = 0;  // above 0: it always drops
        player_data::ItemType GetItemType() const { return ToEnum<player_data::ItemType>(rewardType); }  // raises
        Ref<player_data::ItemInfo> ParseToItemInfo() const;
        bool IsGuarantee() const { return guarantee > 0; }
    };

    // What a season's end brings, for all ranks from the row before down to `lowestRank`. One row says how many, the
    // other which.
    struct SeasonalRank {
        RECORD(SeasonalRank)
        FIELD(std::string, difficulty);
        FIELD(int, lowestRank) = 0;  // below 0: all others
        FIELD(int, cosmeticCard) = 0;
        FIELD(int, equipmentCard) = 0;
        FIELD(int, runeCard) = 0;
        FIELD(int, petCard) = 0;
        FIELD(int, craftingMaterial) = 0;
        ScenarioDifficulty GetDifficulty() const;
        bool IsLastRank() const { return isLastRank; }
        void SetAsLastRank();

    private:
        bool isLastRank = false;
    };
    struct SeasonalRankRewardValue : SeasonalRank {
        RECORD(SeasonalRankRewardValue, SeasonalRank)
        FIELD(int, crystal) = 0;
        FIELD(int, soul) = 0;
    };
    struct SeasonalRankRewardId : SeasonalRank {
        RECORD(SeasonalRankRewardId, SeasonalRank)
    };

    // A milestone of all players' kills in one difficulty.
    struct GlobalReward {
        RECORD(GlobalReward)
        FIELD(int, rewardId) = 0;
        FIELD(std::string, difficulty);
        FIELD(int, killThreshold) = 0;
        FIELD(int, minRequireKill) = 0;  // the player's own, to claim it
        FIELD(double, rewardScale) = 0;  // of all rewards, from here on
        FIELD(double, checkpointRewardScale) = 0;
        FIELD(int, checkpointRewardQuantity) = 0;  // 0: nothing to claim
        ScenarioDifficulty GetDifficulty() const;
    };

    RECORD(RaidBossConfig)
    FIELD(OrderedMap<Constants>, constants);
    FIELD(OrderedMap<Entry>, entries);
    FIELD(OrderedMap<Lab>, labs);
    FIELD(OrderedMap<Ref<Room>>, rooms);
    FIELD(OrderedMap<Ref<Stage>>, stages);
    FIELD(OrderedMap<GlobalReward>, globalKillRewards);
    void OnMapValue(std::string_view content) override;
    std::string_view SheetPrefix() const override { return "_"; }

    // ---- Rooms and monsters. What the table lacks is none.
    const Constants& GetConfigConstants() const { return constants.At("0"); }
    Entry GetEntry(int entryCount) const { return PriceOfEntry(entries, entryCount); }
    const Lab* GetLabById(int labId) const { return labs.Find(std::to_string(labId)); }
    const Lab* GetLabByOrder(int order) const;
    Ref<Room> GetRoomByLabAndDifficulty(int labId, ScenarioDifficulty difficulty) const;
    Ref<Room> FindRoomById(int id) const;
    Ref<Stage> FindStageById(int id) const;
    Ref<RaidMonsterLevelStats> FindMonsterStats(int groupId, int id, int level, ScenarioDifficulty difficulty) const;
    const std::vector<std::string>& GetListBehaviour() const { return dicBehaviour; }  // the AI tags, each once
    const std::vector<std::string>& GetCategoriesBehaviour() const { return categories; }

    // ---- Rewards of a battle; no most: all of that pool
    std::vector<BattleReward> FindBattleRewards(ScenarioDifficulty difficulty, int rank, int maxRewardTypeCount) const;

    // ---- Of a season. One without rows of its own has those of the season before.
    using SeasonalValues = std::vector<SeasonalRankRewardValue>;
    using SeasonalIds = std::vector<SeasonalRankRewardId>;
    SeasonalValues GetLeagueRewards(ScenarioDifficulty difficulty, int seasonId) const;  // the best rank first
    std::optional<SeasonalRankRewardValue> GetSeasonalRankRewardValue(ScenarioDifficulty difficulty, int seasonId,
                                                                      int rank) const;
    player_data::ItemList GetSeasonalRewardItemInfos(ScenarioDifficulty difficulty, int seasonId, int rank) const;
    player_data::ItemList GetItemInfos(const SeasonalRankRewardValue& value, int seasonId) const;
    std::optional<SeasonalRankRewardId> GetSeasonalRankRewardId(const SeasonalRankRewardValue& value,
                                                                int seasonId) const;
    SeasonalIds GetSeasonalRewardIds(ScenarioDifficulty difficulty, int seasonId) const;

    // ---- Milestones, in the order of the table
    std::vector<GlobalReward> GetGlobalRewards(ScenarioDifficulty difficulty) const;
    std::vector<GlobalReward> GetGlobalRewardsByKill(ScenarioDifficulty difficulty, int globalKill) const;
    const GlobalReward* GetMaxGlobalReward(ScenarioDifficulty difficulty) const;
    const GlobalReward* GetGlobalReward(ScenarioDifficulty difficulty, int rewardId) const;

private:
    template <class Row>
    using ByScenario = Dictionary<ScenarioDifficulty, Row>;
    ByScenario<OrderedMap<Ref<RaidMonsterLevelStats>>> monsterStats;
    ByScenario<std::vector<BattleReward>> rewards;
    std::map<int, ByScenario<SeasonalValues>> seasonalRewardValues;
    std::map<int, ByScenario<SeasonalIds>> seasonalRewardIds;
    std::vector<std::string> dicBehaviour, categories;
};

}
