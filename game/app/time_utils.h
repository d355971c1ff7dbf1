#pragma once
#include "engine/core/date.h"
#include "game/app/time_engines.h"
#include <algorithm>

namespace app {

// The game's clock and its ways to write times. It counts seconds since 1970 on the device's wall clock, or on the time
// service's once that has answered. A day begins at each whole multiple of 86400.
struct TimeUtils {
    static Date CurrentTime();
    static int CurrentTimeInSecond();
    static int CurrentTimeInMilliseconds();                                // its low 32 bits, for seeds
    static void SetTimeStamp(int timeStamp);                               // what the time service says now
    static void SetOffset(int days, int hours, int minutes, int seconds);  // only kept: no reading applies it
    static inline int offsetDays = 0, offsetHours = 0, offsetMinutes = 0, offsetSeconds = 0;

    static double GetTotalDay(Date dateTime) { return (dateTime - Date::FromSeconds(0)).TotalDays(); }
    static int DayNumber(int seconds) { return seconds / 86400; }
    static bool IsThroughNewDay(int fromTimeInSecond, int currentTime) {
        return DayNumber(currentTime) > DayNumber(fromTimeInSecond);
    }
    // Since something began. What lies ahead, as a wrong clock leaves it, begins now.
    static std::int64_t SecondsSince(int began, int now) {
        return std::max<std::int64_t>(std::int64_t(now) - began, 0);
    }
    static int DaysSince(int began, int now) { return std::max(DayNumber(now) - DayNumber(began), 0); }
    static int TimeToNextDayInSecond();
    static Date ParseToDateTime(int totalSecondSinceEpoch) { return Date::FromSeconds(totalSecondSinceEpoch); }

    static std::string NumberToString(int number);                       // 07
    static std::string TimeToString(int second, bool keepHour = false);  // 01:05, 01:02:05
    // 1h2m; below a minute 45s if asked.
    static std::string TimeToStringHmFormat(int second, bool changeToSecondFormat = false);
    static std::string TimeToStringMsFormat(int second) { return TimeToStringHmFormat(second); }
    static std::string TimeToHoursFormat(int second);  // 45m, 2h 5m
    static std::string TimeToDayFormat(int second);    // 1d 1h0s, 1h30s, 2m
    static std::string TimeToDayFormat2(int second);   // 1d 1h0m, 1h 06m, 0m45s
    // What a label shows of the formats with units: in English themselves, else up to two units: 13 ngày 23 giờ.
    static std::string InWords(const std::string& duration);
    static std::string WaitForNextDay();  // in words

    static std::string ValidateTimeddMMyyyy(const std::string& text);  // 1/2/2020 becomes 01/02/2020
    static bool ParseFromddMMyyyytoDateTime(const std::string& text, Date& dateTime);
    static std::string Day(int day);  // st, nd, rd, th in the player's language
    static std::string DateTimeToMonthDayLocalize(Date date);
    static Date DayOfWeekToDateTime(Date currentDate, DayOfWeek dayOfWeek) {
        return currentDate.Midnight().AddDays(int(dayOfWeek) - int(currentDate.DayOfWeek()));
    }
    static DayOfWeek ToDayOfWeek(std::string_view text);  // raises for what is no English name
};

}
