#pragma once

namespace app {

// The game's clock: seconds since 1970 on the device's wall clock. A day begins at each whole multiple of 86400.
struct TimeUtils {
    static int CurrentTimeInSecond();
    static int DayNumber(int seconds) { return seconds / 86400; }
    static bool IsThroughNewDay(int fromTimeInSecond, int currentTime) { return DayNumber(currentTime) > DayNumber(fromTimeInSecond); }
};

}
