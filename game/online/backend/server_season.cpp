/*
 * Reckons the server's time from one answer and the device's clock, and keeps the season's window
 * beside it.
 */
#include "game/online/backend/server_season.h"
#include "engine/core/time.h"
#include "game/app/of_hero.h"
#include <map>

namespace online {

static std::int64_t DeviceMilliseconds() { return std::int64_t(Time::Real() * 1000); }

void ServerSeason::SetServerTime(std::int64_t now) {
    currentTimeInMilliseconds = now;
    hasLoadServerTime = true;
    timeStartCheck = DeviceMilliseconds();
}

std::int64_t ServerSeason::GetCurrentTime() const {
    if (!hasLoadServerTime) return 0;
    // Told 5000 when the device stood at 200, it gives 5300 at the device's 500.
    return currentTimeInMilliseconds + DeviceMilliseconds() - timeStartCheck;
}

namespace {
class AskedFor : public Object {
public:
    std::map<std::pair<const ServerSeason*, int>, std::set<std::string>> heroes;  // by season
};
}

std::set<std::string>& ServerSeason::HeroesAskedFor() const {
    // The season is part of the key, so a new one starts with an empty set.
    return app::OfPlay<AskedFor>()->heroes[{this, seasonalCode}];
}

void ServerSeason::SetWindow(std::int64_t start, std::int64_t end, int seasonCount) {
    seasonStartTime = start;
    seasonEndTime = end;
    seasonalCode = seasonCount;
    hasLoadSeasonInfo = true;
}

}
