#pragma once
#include "game/analytics/coreloop_data.h"
#include "game/analytics/metric.h"

// How heroes begin and grow: their levels, their way and their masteries.
namespace services {

// `count` heroes are owned with him; `source` is a CharacterCreationSource.
void SendPlayerProgressionCreateHero(config::CharacterName characterName, int count, int source);

void SendPlayerProgressionLevelUp(const PlayerProgressionData& data);
void SendPlayerProgressionLevelUpDetail(const BaseData& baseData, const std::string& weaponRarity,
                                        const std::string& helmetRarity, const std::string& chestRarity,
                                        const std::string& pantRarity, const std::string& amuletRarity,
                                        const std::string& ringRarity);
void SendPlayerProgressionUnlockDungeonNode(const PlayerProgressionData& data);
void SendPlayerProgressionFirstTimeClearDungeon(const PlayerProgressionData& data, int failCount);

void SendCoreLoopInvestMastery(const CoreloopData& data, const std::string& masteryName, int levelBefore,
                               int totalLevelAfter);

}
