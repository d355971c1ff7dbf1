/*
 * Sends an arena event as the hero's common values followed by the season's code.
 */
#include "game/services/analytics/arena_events.h"
#include "game/services/analytics/metric.h"

namespace services {

void SendCoreLoopArena(MetricName name, const CoreloopData& data, int seasonalCode) {
    Metric::Send(name, [&] { return data.Common().AddArenaSeasonalCode(seasonalCode); });
}

}
