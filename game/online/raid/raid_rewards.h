#pragma once
#include "game/config/dungeons/raid_config.h"
#include "game/records/raid_data.h"

namespace player_data {
class MainCharacterData;
}

namespace online {
using namespace engine;

// Draws what a battle pays. An amount follows from the table's, the place among the contributors, the kills of all
// players and the hero's power.
class RaidDropRewardLogic : public Object {
public:
    using BattleReward = config::RaidBossConfig::BattleReward;
    using Rewards = std::vector<BattleReward>;

    RaidDropRewardLogic(const player_data::MainCharacterData& hero, RaidDifficulty difficulty);
    Rewards DropRewards(int rank, const Rewards& rewardPool) const;
    // What a milestone pays; the same for every hero. From then on no conversion reckons with the hero's power.
    Rewards GenerateGlobalRewards(const config::RaidBossConfig::GlobalReward& milestone);

private:
    static Rewards GenerateRewardsByType(const Rewards& pool, const std::vector<int>& quantityRange);
    Rewards ConvertRewardsByHeroPower(const Rewards& rewards, double scale) const;
    int ConvertQuantity(const BattleReward& reward, double scale) const;

    float heroPower;
    bool isUseHeroPower = true;
    double maxGlobalScale, globalScale;
};

}
