/*
 * Loads the raid tables and works out what a battle, a season's rank or the shared kill count
 * pays. The prefixed sheets are split by difficulty or season while loading, and the lookups then
 * choose a sheet and filter its rows. A season's reward is spread over two rows, one with amounts
 * and one with ids, which are joined by difficulty and lowest rank before they become items. Kill
 * milestones are simply filtered from one table on each call.
 */
#include "game/config/dungeons/raid_config.h"
#include "engine/core/lists.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/config/monster_config.h"
#include "game/config/reading/difficulty_sheets.h"
#include "game/config/reading/row_reader.h"
#include "game/config/reading/rows.h"
#include "game/config/reward_rows.h"
#include "game/records/row_key.h"
#include <algorithm>
#include <limits>

namespace config {
using player_data::ItemInfo;
using player_data::ItemList;
using player_data::ItemType;

static const Tables<RaidBossConfig> tables;

ScenarioDifficulty RaidBossConfig::Constants::GetHighestDifficulty() const { return DifficultyOf(highestDifficulty); }
ScenarioDifficulty RaidBossConfig::SeasonalRank::GetDifficulty() const { return DifficultyOf(difficulty); }
ScenarioDifficulty RaidBossConfig::GlobalReward::GetDifficulty() const { return DifficultyOf(difficulty); }

// Turns an open-ended row into one that fits the ordinary comparisons: with the largest int as its
// lowest rank, it sorts behind the others and covers any rank.
void RaidBossConfig::SeasonalRank::SetAsLastRank() {
    lowestRank = std::numeric_limits<int>::max();
    isLastRank = true;
}

Ref<ItemInfo> RaidBossConfig::BattleReward::ParseToItemInfo() const {
    return ParseItemInfo(rewardType, configId, quantity);
}

// ---- Mapping

template <class Row>
static void ReadSeasons(const Document& table, std::string_view prefix,
                        std::map<int, Dictionary<ScenarioDifficulty, std::vector<Row>>>& seasons) {
    ForEachSheet(table, prefix, [&](const std::string& name, const Document& sheet) {
        // The season is the number found in the sheet's name. A name without a number raises, and
        // so does a second sheet for a season already read, which would otherwise mix its rows
        // with the first.
        const auto season = FindNumber<int>(name);
        if (!season || seasons.contains(*season)) Raise(ErrorKind::BadData, "RaidBossConfig: season " + name);
        auto& rows = seasons[*season];
        for (auto& [key, values] : sheet.Members()) {
            auto row = values.Row<Row>();
            // A negative lowest rank in the sheet marks the last row. It has to be converted
            // before the row is copied into the list, and the same happens in both kinds of sheet,
            // so that the last rows still match each other.
            if (row.lowestRank < 0) row.SetAsLastRank();
            rows[row.GetDifficulty()].push_back(row);
        }
    });
}

// Rooms and stages are used here but not filled, so they must already hold their rows when this is
// called.
void RaidBossConfig::OnMapValue(std::string_view content) {
    const Document table = Document::Parse(content);
    ForEachSheet(table, "monsters_", [&](const std::string& name, const Document& sheet) {
        auto& monsters = NewSheet(monsterStats, name);
        for (auto& [key, values] : sheet.Members()) {
            auto row = monsters[key] = ReadRecord<RaidMonsterLevelStats>(values);
            // Tags and categories are gathered across all difficulties, each kept once however
            // many monsters share it.
            AddNameOnce(dicBehaviour, row->aiTag);
            AddNameOnce(categories, GetCategoryFromAITag(row->aiTag));
        }
    });
    ForEachSheet(table, "rewards_", [&](const std::string& name, const Document& sheet) {
        auto& pool = NewSheet(rewards, name);
        for (auto& [key, values] : sheet.Members()) pool.push_back(values.Row<BattleReward>());
    });
    ReadSeasons(table, "seasonalRewardsId_", seasonalRewardIds);
    ReadSeasons(table, "seasonalRewardsValue_", seasonalRewardValues);
    for (auto& [id, room] : rooms) DifficultyOf(room->difficulty);
    ProcessStages(stages);
}

// ---- Rooms and monsters

const RaidBossConfig::Lab* RaidBossConfig::GetLabByOrder(int order) const {
    return FindWhere(labs, [&](auto& lab) { return lab.order == order; });
}

Ref<RaidBossConfig::Room> RaidBossConfig::GetRoomByLabAndDifficulty(int labId, ScenarioDifficulty difficulty) const {
    for (auto& [key, room] : rooms)
        if (room->mapId == labId && room->GetDifficulty() == difficulty) return room;
    return {};
}

Ref<RaidBossConfig::Room> RaidBossConfig::FindRoomById(int id) const { return RowOf(rooms, id); }
Ref<Stage> RaidBossConfig::FindStageById(int id) const { return RowOf(stages, id); }

Ref<RaidBossConfig::RaidMonsterLevelStats> RaidBossConfig::FindMonsterStats(int groupId, int id, int level,
                                                                            ScenarioDifficulty difficulty) const {
    const auto key = RowKey({groupId, id, level});
    // A miss is logged and gives an empty reference, so the caller still has to check the result.
    auto row = RowOf(SheetFor(monsterStats, difficulty), key);
    if (!row) LogError("Not found stats Hero: {}", key);
    return row;
}

// ---- Rewards of a battle

std::vector<RaidBossConfig::BattleReward> RaidBossConfig::FindBattleRewards(ScenarioDifficulty difficulty, int rank,
                                                                            int maxRewardTypeCount) const {
    std::vector<BattleReward> found;
    for (auto& reward : SheetFor(rewards, difficulty)) {
        // A limit of 0 or less means no limit. The cut follows the order of the sheet and comes
        // before the sort: with a limit of 2 and matching ids 5, 3, 1 the result is 3, 5.
        if (maxRewardTypeCount > 0 && int(found.size()) == maxRewardTypeCount) break;
        if (reward.rank == rank) found.push_back(reward);
    }
    std::ranges::stable_sort(found, {}, &BattleReward::id);
    return found;
}

// ---- Of a season

RaidBossConfig::SeasonalValues RaidBossConfig::GetLeagueRewards(ScenarioDifficulty difficulty, int seasonId) const {
    // This is a copy, so sorting it leaves the loaded table as it was.
    auto rows = RowOf(RowsOfSeason(seasonalRewardValues, seasonId), difficulty);
    std::ranges::stable_sort(rows, {}, &SeasonalRankRewardValue::lowestRank);
    return rows;
}

RaidBossConfig::SeasonalIds RaidBossConfig::GetSeasonalRewardIds(ScenarioDifficulty difficulty, int seasonId) const {
    return RowOf(RowsOfSeason(seasonalRewardIds, seasonId), difficulty);
}

std::optional<RaidBossConfig::SeasonalRankRewardValue> RaidBossConfig::GetSeasonalRankRewardValue(
    ScenarioDifficulty difficulty, int seasonId, int rank) const {
    std::optional<SeasonalRankRewardValue> found;
    // The rows come sorted by lowest rank, so the first one that reaches the rank is the narrowest
    // bracket. With lowest ranks 1, 10 and 50, rank 7 gets the row of 10, and rank 60 gets nothing
    // unless there is an open-ended last row. Among rows with the same lowest rank the later one
    // wins.
    for (auto& row : GetLeagueRewards(difficulty, seasonId))
        if (row.lowestRank >= rank && (!found || row.lowestRank == found->lowestRank)) found = row;
    return found;
}

std::optional<RaidBossConfig::SeasonalRankRewardId> RaidBossConfig::GetSeasonalRankRewardId(
    const SeasonalRankRewardValue& value, int seasonId) const {
    for (auto& id : GetSeasonalRewardIds(value.GetDifficulty(), seasonId))
        if (id.lowestRank == value.lowestRank) return id;
    return {};
}

ItemList RaidBossConfig::GetSeasonalRewardItemInfos(ScenarioDifficulty difficulty, int seasonId, int rank) const {
    // Without this check a negative rank would pass the comparison with the first row and earn the
    // best reward.
    if (rank < 0) return {};
    auto value = GetSeasonalRankRewardValue(difficulty, seasonId, rank);
    return value ? GetItemInfos(*value, seasonId) : ItemList();
}

ItemList RaidBossConfig::GetItemInfos(const SeasonalRankRewardValue& value, int seasonId) const {
    const auto id = GetSeasonalRankRewardId(value, seasonId);
    // Without the row of ids nothing is paid, not even soul and crystal, which need no id.
    if (!id) return {};
    // For cards and material the id is the value and the amount is the quantity. Soul and crystal
    // carry their amount as the value, and the comparison yields a quantity of 1 or 0: 200
    // crystals become one item of value 200, and 0 crystals are dropped below.
    const struct {
        ItemType type;
        int value, quantity;
    } all[] = {
        {ItemType::RandomEquipment, id->equipmentCard, value.equipmentCard},
        {ItemType::RandomEquipment, id->cosmeticCard, value.cosmeticCard},
        {ItemType::RandomRune, id->runeCard, value.runeCard},
        {ItemType::RandomPet, id->petCard, value.petCard},
        {ItemType::CraftingMaterial, id->craftingMaterial, value.craftingMaterial},
        {ItemType::Soul, value.soul, value.soul > 0},
        {ItemType::Crystal, value.crystal, value.crystal > 0},
    };
    ItemList items;
    for (auto& [type, itemValue, quantity] : all)
        if (quantity > 0) items.push_back(Make<ItemInfo>(type, itemValue, quantity));
    return items;
}

// ---- Milestones

std::vector<RaidBossConfig::GlobalReward> RaidBossConfig::GetGlobalRewardsByKill(ScenarioDifficulty difficulty,
                                                                                 int globalKill) const {
    auto reached = GetGlobalRewards(difficulty);
    // A threshold equal to the kill count is reached: with thresholds 100, 500 and 1000, 500 kills
    // leave the first two. Only the copy is trimmed.
    std::erase_if(reached, [&](auto& reward) { return reward.killThreshold > globalKill; });
    return reached;
}

std::vector<RaidBossConfig::GlobalReward> RaidBossConfig::GetGlobalRewards(ScenarioDifficulty difficulty) const {
    std::vector<GlobalReward> found;
    for (auto& [key, reward] : globalKillRewards)
        if (reward.GetDifficulty() == difficulty) found.push_back(reward);
    return found;
}

// Gives null if the difficulty has no milestones. Of equal thresholds the first in the table
// stays, and the pointer refers to the table's own row.
const RaidBossConfig::GlobalReward* RaidBossConfig::GetMaxGlobalReward(ScenarioDifficulty difficulty) const {
    const GlobalReward* most = nullptr;
    for (auto& [key, reward] : globalKillRewards)
        if (reward.GetDifficulty() == difficulty && (!most || reward.killThreshold > most->killThreshold))
            most = &reward;
    return most;
}

const RaidBossConfig::GlobalReward* RaidBossConfig::GetGlobalReward(ScenarioDifficulty difficulty, int rewardId) const {
    // Both the id and the difficulty must match, so an id from another difficulty finds nothing.
    return FindWhere(globalKillRewards,
                     [&](auto& reward) { return reward.rewardId == rewardId && reward.GetDifficulty() == difficulty; });
}

}
