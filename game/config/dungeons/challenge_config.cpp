/*
 * Prepares the tables of a daily run once they are read, and answers lookups on them. Loading does
 * the groundwork: stages are processed, and reward rows are parsed and grouped into pools, one for
 * each pair of difficulty and round. A caller goes from a round's order to its pool, then from the
 * pool's rates back to the reward rows by their ids. The Find methods answer an unknown id with an
 * empty reference or null, so callers must check before use.
 */
#include "game/config/dungeons/challenge_config.h"
#include "engine/core/sort.h"
#include "game/config/reading/difficulty_sheets.h"
#include "game/config/reading/enum_parse.h"
#include "game/config/reading/rows.h"
#include "game/config/reward_rows.h"
#include <numeric>

namespace config {
using player_data::ItemType;

static const Tables<DailyChallengeConfig, DailyChallengeMonsterConfig, DailyChallengeRewardConfig> tables;

// ---- Rounds and buffs

ScenarioDifficulty DailyChallengeConfig::Constants::GetHighestDifficulty() const {
    return DifficultyOf(highestDifficulty);
}

BuffType DailyChallengeConfig::Buff::GetBuffType() const { return EnumParseUtils::Parse(type, BuffType::ATTACK); }

void DailyChallengeConfig::OnMapValue(std::string_view) {
    ProcessStages(stages);
    // The result is dropped on purpose: each row's text goes through the conversion while the
    // table loads, not first in the middle of a lookup.
    for (auto& [key, dungeon] : dungeons) DifficultyOf(dungeon->difficulty);
}

Ref<DailyChallengeConfig::Dungeon> DailyChallengeConfig::GetDungeonByDifficulty(ScenarioDifficulty difficulty) const {
    for (auto& [key, dungeon] : dungeons)
        if (dungeon->GetDifficulty() == difficulty) return dungeon;
    return {};
}

Ref<DailyChallengeConfig::Dungeon> DailyChallengeConfig::FindDungeonById(int id) const { return RowOf(dungeons, id); }

Ref<Stage> DailyChallengeConfig::FindStageById(int id) const { return RowOf(stages, id); }

std::vector<DailyChallengeConfig::Round> DailyChallengeConfig::GetRounds() const {
    std::vector<Round> played;
    // A round needs at least one sample to be drawn from, so an enabled round with an empty list
    // is left out too. Rounds of equal order keep their order in the table, because the sort is
    // stable.
    for (auto& [key, round] : rounds)
        if (round.enabled && !round.samples.empty()) played.push_back(round);
    std::ranges::stable_sort(played, {}, &Round::order);
    return played;
}

// ---- Monsters

std::vector<std::string> DailyChallengeMonsterConfig::GetListBehaviour() const {
    // Gathered anew on each call from the sheets of all difficulties; nothing is cached.
    std::vector<std::string> tags;
    for (auto& [difficulty, sheet] : sheets.All())
        for (auto& [key, row] : sheet) AddNameOnce(tags, row->aiTag);
    return tags;
}

std::vector<std::string> DailyChallengeMonsterConfig::GetCategoriesBehaviour() const {
    std::vector<std::string> categories;
    for (auto& tag : GetListBehaviour()) AddNameOnce(categories, GetCategoryFromAITag(tag));
    return categories;
}

// ---- Rewards

ScenarioDifficulty DailyChallengeRewardConfig::Reward::GetDifficulty() const { return DifficultyOf(difficulty); }
void DailyChallengeRewardConfig::Reward::Parse() { RewardItem = ParseItemInfo(type, value, quantity); }

// Depends on Parse having run; until then RewardItem is empty and the answer is Invalid. Inside
// this class the bare name ItemType means this method, hence the full name of the enum in the
// body.
ItemType DailyChallengeRewardConfig::Reward::ItemType() const {
    return RewardItem ? RewardItem->type : player_data::ItemType::Invalid;
}

void DailyChallengeRewardConfig::Pool::Validate() const {
    const double total = std::accumulate(rewardRates.begin(), rewardRates.end(), 0.0,
                                         [](double sum, const RewardRate& rate) { return sum + rate.Rate; });
    // The comparison has no tolerance: rates of 50, 30 and 20 pass, while 50, 30 and 19.5 raise.
    if (total != 100)
        Raise(ErrorKind::BadData, fmt::format("DailyChallengeRewardConfig: total rate of rewards at round '{}_{}' is "
                                              "not 100",
                                              ToText(difficulty), roundOrder));
}

void DailyChallengeRewardConfig::OnMapValue(std::string_view) {
    for (auto& [id, reward] : rewards) {
        reward->Parse();
        // The first reward of a pair creates its pool and later ones join it, so rows "HARD" with
        // round 3 all land under "HARD_3". The difficulty and order are written again for each
        // row, with the same values.
        Pool& pool = pools[fmt::format("{}_{}", reward->difficulty, reward->roundOrder)];
        pool.difficulty = reward->GetDifficulty();
        pool.roundOrder = reward->roundOrder;
        pool.rewardRates.push_back({reward->id, reward->rate});
    }
    // Checked only after the last row, since a pool's sum is incomplete until then. A round
    // without a single reward has no pool and so isn't checked.
    for (auto& [key, pool] : pools) pool.Validate();
}

const DailyChallengeRewardConfig::Pool* DailyChallengeRewardConfig::FindRewardPoolByRoundOrder(
    ScenarioDifficulty difficulty, int order) const {
    return FindWhere(pools, [&](auto& pool) { return pool.roundOrder == order && pool.difficulty == difficulty; });
}

std::vector<DailyChallengeRewardConfig::Pool> DailyChallengeRewardConfig::GetPools(
    ScenarioDifficulty difficulty) const {
    std::vector<Pool> found;
    for (auto& [key, pool] : pools)
        if (pool.difficulty == difficulty) found.push_back(pool);
    std::ranges::stable_sort(found, {}, &Pool::roundOrder);
    return found;
}

Ref<DailyChallengeRewardConfig::Reward> DailyChallengeRewardConfig::FindRewardById(int id) const {
    return RowOf(rewards, id);
}

std::vector<Ref<DailyChallengeRewardConfig::Reward>> DailyChallengeRewardConfig::GetRewards(
    const std::vector<RewardRate>& rewardRates) const {
    std::vector<Ref<Reward>> found;
    // Rates whose id has no row are skipped silently, as are those of 0, which could never be
    // drawn.
    for (auto& rate : rewardRates)
        if (auto reward = FindRewardById(rate.Id); reward && rate.Rate > 0) found.push_back(reward);
    // Compares the kind first, then the value, then the quantity, so the order doesn't depend on
    // the rates.
    Sort(found, [](const Ref<Reward>& a, const Ref<Reward>& b) {
        return std::tuple(a->ItemType(), a->value, a->quantity) < std::tuple(b->ItemType(), b->value, b->quantity);
    });
    return found;
}

}
