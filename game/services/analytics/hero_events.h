#pragma once
#include "game/services/analytics/coreloop_data.h"
#include "game/services/analytics/metric.h"

// New heroes, and their masteries.
namespace services {

// `count` heroes are owned with him; `source` is a CharacterCreationSource.
void SendPlayerProgressionCreateHero(config::CharacterName characterName, int count, int source);
void SendCoreLoopInvestMastery(const CoreloopData& data, const std::string& masteryName, int levelBefore,
                               int totalLevelAfter);

}
