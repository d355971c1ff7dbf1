/*
 * Adds up simulated milliseconds and, once they make a second, compares the day number of the
 * game's clock with that of the record's last check.
 */
#include "game/player_data/day_change.h"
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
    // Read before SeeClock is handed the record, so that the comparison below has the time of the
    // earlier check.
    const int last = record->lastTimeCheckNewDay;
    SeeClock(*record, now, passed, [&] { onThroughNewDay->Dispatch(record); });
    if (app::TimeUtils::DayNumber(now) != app::TimeUtils::DayNumber(last)) onDateChanged->CallEach();
}

}
