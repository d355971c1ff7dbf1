#pragma once
#include "engine/core/describe.h"
#include "game/analytics/coreloop_data.h"

namespace online {
enum class RaidDifficulty : int;
}

// The raid's seasons and battles.
namespace services {

void SendCoreLoopJoinRaid(const CoreloopData& data, int seasonalCode);
void SendCoreLoopClaimRaidSeasonalReward(const CoreloopData& data, int seasonalCode);

struct RaidBattleMetric {
    CoreloopData data;
    int characterPower, bossPower;
    online::RaidDifficulty difficulty;
    bool isMultiple;  // not single: started through the raid's screen
    int seasonalCode;
};
// Built inside the guard that all events have.
using RaidBattleValues = FunctionRef<RaidBattleMetric()>;
void SendCoreLoopEnterRaid(RaidBattleValues battle);
void SendCoreLoopWinRaid(RaidBattleValues battle, int seconds);
void SendCoreLoopLoseRaid(RaidBattleValues battle, bool isOutOfTime);

}
