#include "game/player_data/day_change.h"
#include "engine/core/guard.h"
#include "engine/core/time.h"
#include "game/app/time_utils.h"
#include "game/player_data/clock_mistakes.h"

namespace player_data {

void CheckNewDayManager::OnSimTime(std::uint32_t dt) {
    if (!userData || (t += float(dt) / 1000) < interval) return;
    Check();
    t = 0;
}
void CheckNewDayManager::Check() {
    auto record = userData;
    const int now = app::TimeUtils::CurrentTimeInSecond();
    const auto before = std::exchange(lookedAt, Time::Real());
    const auto passed = before ? std::optional(int(*lookedAt - *before)) : std::nullopt;
    Guard(LogLevel::Error, "clock", [&] { FollowClock(*record, now, passed); });
    if (app::TimeUtils::IsThroughNewDay(record->lastTimeCheckNewDay, now)) {
        Guard(LogLevel::Error, "stamps", [&] { TakeBackFutureStamps(*record, now); });
        Guard(LogLevel::Error, "new day", [&] { onThroughNewDay->Dispatch(record); });
    }
    record->lastTimeCheckNewDay = now;
}

}
