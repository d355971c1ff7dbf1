/*
 * Turns a table of rewards into what is paid: entries are drawn for a battle or taken whole for a
 * milestone, then each quantity is scaled. The scale passed along carries the division by
 * maxGlobalScale, and ConvertQuantity multiplies by globalScale after rounding, so the two
 * together give the share earned by the kills of all players.
 */
#include "game/online/raid/raid_rewards.h"
#include "engine/core/text.h"
#include "game/app/battle_random.h"
#include "game/online/raid/raid_utils.h"
#include <algorithm>

namespace online {
using app::BattleRandom;
using player_data::ItemType;

RaidDropRewardLogic::RaidDropRewardLogic(const player_data::MainCharacterData& hero, RaidDifficulty difficulty)
    : heroPower(float(RaidUtils::GetPower(hero))),
      maxGlobalScale(RaidUtils::GetMaxRewardScale(difficulty)),
      globalScale(RaidUtils::GetRewardScale(difficulty, RaidUtils::GetRaidData()->GetGlobalKill(difficulty))) {}

RaidDropRewardLogic::Rewards RaidDropRewardLogic::DropRewards(int rank, const Rewards& rewardPool) const {
    auto& constants = RaidUtils::GetConstants();
    auto drawn = GenerateRewardsByType(rewardPool, constants.dropRewardQuantityRange);
    // First place gives an exponent of 0 and so the full amount. With a scaleReward of 0.8, third
    // place would get 0.8 * 0.8 = 0.64 of it.
    const double rankScale = std::pow(constants.scaleReward, float(rank - 1));
    return ConvertRewardsByHeroPower(drawn, rankScale / maxGlobalScale);
}

// First those that always drop, then others, as long as there are places and candidates.
RaidDropRewardLogic::Rewards RaidDropRewardLogic::GenerateRewardsByType(const Rewards& pool,
                                                                        const std::vector<int>& quantityRange) {
    // The upper bound is exclusive, hence the + 1: a range of 2 and 4 gives 2, 3 or 4 places.
    const auto places = std::size_t(BattleRandom::RandomRangeInteger(quantityRange.at(0), quantityRange.at(1) + 1));
    Rewards drawn, candidates;
    for (auto& reward : pool) (reward.IsGuarantee() ? drawn : candidates).push_back(reward);
    while (drawn.size() < places && !candidates.empty()) {
        auto chosen = candidates.begin() + BattleRandom::RandomRangeInteger(0, int(candidates.size()));
        drawn.push_back(*chosen);
        // Removing the chosen entry keeps it from being drawn twice.
        candidates.erase(chosen);
    }
    // Guaranteed rewards can outnumber the places; the last ones in the pool's order are then
    // dropped.
    if (drawn.size() > places) drawn.resize(places);
    return drawn;
}

RaidDropRewardLogic::Rewards RaidDropRewardLogic::ConvertRewardsByHeroPower(const Rewards& rewards,
                                                                            double scale) const {
    Rewards converted;
    for (auto& reward : rewards) {
        const int amount = ConvertQuantity(reward, scale);
        // Without a configId of its own, a reward carries its amount there: 250 is paid as
        // configId 250, quantity 1. Others keep their id and carry the amount as quantity.
        const bool isAmount = reward.configId < 1;
        BattleReward paid;
        paid.rank = reward.rank;
        paid.rewardType = reward.rewardType;
        paid.configId = isAmount ? amount : reward.configId;
        paid.quantity = isAmount ? 1 : amount;
        converted.push_back(paid);
    }
    return converted;
}

int RaidDropRewardLogic::ConvertQuantity(const BattleReward& reward, double scale) const {
    double amount = reward.quantity * scale;
    // Grows with power towards quantity * scale and reaches half of it where power equals step.
    // Power 300, quantity 100, step 100 and scale 1 give 30000 / 400 = 75.
    if (isUseHeroPower)
        amount = double(heroPower * float(reward.quantity)) * scale / double(heroPower + float(reward.step));
    // Souls are rounded to hundreds: 260 becomes 300.
    const double unit = reward.GetItemType() == ItemType::Soul ? 100 : 1;
    const int rounded = std::max(1, ToWhole(std::round(amount / unit) * unit));
    return ToWhole(rounded * globalScale);
}

RaidDropRewardLogic::Rewards RaidDropRewardLogic::GenerateGlobalRewards(
    const config::RaidBossConfig::GlobalReward& milestone) {
    // Both changes last, so a later DropRewards on this object would ignore power and kills too.
    isUseHeroPower = false;
    globalScale = 1;
    auto pool =
        RaidUtils::GetConfig()->FindBattleRewards(milestone.GetDifficulty(), 1, milestone.checkpointRewardQuantity);
    return ConvertRewardsByHeroPower(pool, 1 / maxGlobalScale * milestone.checkpointRewardScale);
}

}
