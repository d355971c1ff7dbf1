#pragma once
#include "engine/core/ref.h"
#include <cstdint>
#include <set>
#include <string>

namespace online {
using namespace engine;

// The server's clock, and the season that it counts, in milliseconds. Arena and raid have seasons of their own.
class ServerSeason : public Object {
public:
    void SetServerTime(std::int64_t now);
    bool HasLoadServerTime() const { return hasLoadServerTime; }
    void ForgetServerTime() { hasLoadServerTime = false; }
    std::int64_t GetCurrentTime() const;  // runs on with the device's; 0 until it is known

    bool HasLoadSeasonInfo() const { return hasLoadSeasonInfo; }
    std::int64_t GetServerStartTime() const { return seasonStartTime; }
    std::int64_t GetSeasonEndTime() const { return seasonEndTime; }
    int GetSeasonalCode() const { return seasonalCode; }  // the season's number, from 1

    // Those whose progress in this season the server has told since play began; what others have saved may be older.
    std::set<std::string>& HeroesAskedFor() const;

protected:
    void SetWindow(std::int64_t start, std::int64_t end, int seasonCount);

private:
    std::int64_t currentTimeInMilliseconds = 0, timeStartCheck = 0, seasonEndTime = 0, seasonStartTime = 0;
    int seasonalCode = 1;
    bool hasLoadSeasonInfo = false, hasLoadServerTime = false;
};

}
