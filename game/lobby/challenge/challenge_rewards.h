#pragma once
#include "game/config/dungeons/challenge_config.h"

namespace live {
using namespace engine;
using config::DailyChallengeRewardConfig;

// One draw from what a round may pay. Random items are rolled at once.
class DailyChallengeRewardGenerator {
public:
    DailyChallengeRewardGenerator(Ref<DailyChallengeRewardConfig> config, DailyChallengeRewardConfig::Pool rewardPool)
        : config(std::move(config)), rewardPool(std::move(rewardPool)) {}
    player_data::ItemList Generate() const;  // empty when the table lacks what was drawn
    int GenerateRewardId() const;

private:
    Ref<DailyChallengeRewardConfig> config;
    DailyChallengeRewardConfig::Pool rewardPool;
};

// Runes of one kind as one item.
player_data::ItemList ValidateRunes(const player_data::ItemList& runes);

}
