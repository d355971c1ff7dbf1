#pragma once
#include "game/analytics/coreloop_data.h"

// What is reported of a run in the campaign. Deaths and the victory are tracked from the entry on, and a later battle
// of another mode is still reported under that node.
namespace services {

void SendPlayerProgressionEnterDungeonMode(const PlayerProgressionData& data, bool expBoosterUsed, bool soulBoosterUsed,
                                           bool hpPotionUsed);

void StartTrackPlayerProgressionDieInDungeonMode(const PlayerProgressionData& data);
bool IsTrackingPlayerProgressionDieInDungeonMode();
void UseHpPotionOfPlayerProgressionDieInDungeonMode();  // counts only while tracking
void SendPlayerProgressionDieInDungeonMode();           // the tracking goes on

void SendPlayerProgressionUseHpPotionInDungeonMode(const PlayerProgressionData& data, int currentHp, int maxHp);
void SendPlayerProgressionResurrectInDungeonMode(const PlayerProgressionData& data);
void SendPlayerProgressionLoseDungeonMode(const PlayerProgressionData& data, const std::string& reason);

struct DungeonGains {
    int exp = 0, soul = 0, itemCount = 0;
};
void StartTrackPlayerProgressionWinDungeonMode(const PlayerProgressionData& data, float startTime);
bool IsTrackingPlayerProgressionWinDungeonMode();
void SendPlayerProgressionWinDungeonMode(const DungeonGains& gains, float currentTime);  // ends the tracking

// The hero on the floor of the tower that has this id.
class TowerPlayerProgressionData : private PlayerProgressionData {
public:
    using PlayerProgressionData::PlayerProgressionData;
    CustomEventData Common() const;
};
void SendPlayerProgressionEnterTowerMode(const TowerPlayerProgressionData& data);
void SendPlayerProgressionWinTowerMode(const TowerPlayerProgressionData& data);
void SendPlayerProgressionLoseTowerMode(const TowerPlayerProgressionData& data, const std::string& reason);

}
