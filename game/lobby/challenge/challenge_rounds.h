#pragma once
#include "game/config/dungeons/challenge_config.h"

namespace live {
using namespace engine;

// Draws how each round is played: the same for a seed.
class DailyChallengeGenerator {
public:
    explicit DailyChallengeGenerator(Ref<config::DailyChallengeConfig> config) : config(std::move(config)) {}
    std::vector<int> Generate(int seed) const;  // a sample for each round

private:
    Ref<config::DailyChallengeConfig> config;
};

}
