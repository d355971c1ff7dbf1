#pragma once
#include "game/analytics/base_data.h"

// The moments at which a player has come as far as marketing asks.
namespace services {

ENUM(MarketingMetricType, PvP_Battle = 0, Daily_Login_Claimed, LevelUp)

// Knows how far that is: one number for each type in the preference "mmp", as in "434,126,25". It is read once.
class MarketingMetricManager : public Object {
public:
    int GetIntParameter(MarketingMetricType type);  // the largest number where none is set
    static bool IsReached(MarketingMetricType type, int count);

private:
    std::optional<std::vector<int>> parameters;
};

// The count becomes part of the event's name.
void SendMarketingPvPBattle(const BaseData& baseData, int battleCount);
void SendMarketingDailyLoginClaimed(const BaseData& baseData, int dayCount);
void SendMarketingLevelUp(const BaseData& baseData);

}
