#include "game/online/backend/server_season.h"
#include "engine/core/time.h"

namespace online {

static std::int64_t DeviceMilliseconds() { return std::int64_t(Time::Real() * 1000); }

void ServerSeason::SetServerTime(std::int64_t now) {
    currentTimeInMilisecond = now;
    hasLoadServerTime = true;
    timeStartCheck = DeviceMilliseconds();
}

std::int64_t ServerSeason::GetCurrentTime() const {
    if (!hasLoadServerTime) return 0;
    return currentTimeInMilisecond + DeviceMilliseconds() - timeStartCheck;
}

void ServerSeason::SetWindow(std::int64_t start, std::int64_t end, int seasonCount) {
    if (seasonCount != seasonalCode) heroesAskedFor.clear();
    seasonStartTime = start;
    seasonEndTime = end;
    seasonalCode = seasonCount;
    hasLoadSeasonInfo = true;
}

}
