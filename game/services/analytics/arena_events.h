#pragma once
#include "game/services/analytics/coreloop_data.h"
#include "game/services/analytics/metric_name.h"

// The arena's seasons and duels.
namespace services {

// Joining a season, claiming its reward; entering, winning or losing a duel.
void SendCoreLoopArena(MetricName name, const CoreloopData& data, int seasonalCode);

}
