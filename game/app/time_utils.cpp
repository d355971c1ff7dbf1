/*
 * Reads the game's time and turns seconds and dates into text. CurrentTime feeds the other
 * readings: it follows the device's clock until SetTimeStamp supplies a stamp, then counts on from
 * that stamp. The duration formats write short texts with units such as 2h 5m, which InWords reads
 * back and translates. The dd/MM/yyyy functions pad a date first and check it strictly afterwards.
 */
#include "game/app/time_utils.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "game/app/localization.h"
#include <fmt/format.h>
#include <sstream>

namespace app {

static int timeStamp = 0;            // of the time service; 0: none
static double timeGetTimeStamp = 0;  // on the real-time counter

Date TimeUtils::CurrentTime() {
    // The offset is in seconds and is added to the ticks, so the result is the device's local
    // time.
    if (timeStamp < 1) return Date(Time::Utc() + Time::UtcOffset() * TimeSpan::second);
    // Adds the real time that has passed since the stamp arrived, so setting the device's clock
    // does not move the game's time.
    return Date::FromSeconds(timeStamp).AddSeconds(Time::Real() - timeGetTimeStamp);
}
int TimeUtils::CurrentTimeInSecond() { return int(CurrentTime().ToSeconds()); }
int TimeUtils::CurrentTimeInMilliseconds() {
    // A tick is 100 nanoseconds, so 10,000 make a millisecond. The value wraps after about 49.7
    // days and may be negative as an int.
    return int(std::uint32_t((CurrentTime().ticks - Date::FromSeconds(0).ticks) / 10'000));
}
void TimeUtils::SetTimeStamp(int stamp) {
    timeStamp = stamp;
    // Must be taken together with the stamp, since CurrentTime adds only what passes after this
    // reading.
    timeGetTimeStamp = Time::Real();
}
void TimeUtils::SetOffset(int days, int hours, int minutes, int seconds) {
    offsetDays = days;
    offsetHours = hours;
    offsetMinutes = minutes;
    offsetSeconds = seconds;
}
int TimeUtils::TimeToNextDayInSecond() {
    Date now = CurrentTime();
    // Exactly at midnight this is a full 86400, not 0; at 23:59:50 it is 10.
    return int((now.Midnight().AddDays(1) - now).ticks / TimeSpan::second);
}

std::string TimeUtils::NumberToString(int number) { return (number <= 9 ? "0" : "") + std::to_string(number); }

std::string TimeUtils::TimeToString(int second, bool keepHour) {
    // Hours appear from 3600 on and do not roll over into days: 3599 gives 59:59, 90000 gives
    // 25:00:00. With keepHour, 65 gives 00:01:05.
    std::string hours = second > 3599 ? NumberToString(second / 3600) + ":" : keepHour ? "00:" : "";
    return hours + NumberToString(second % 3600 / 60) + ":" + NumberToString(second % 60);
}

std::string TimeUtils::TimeToStringHmFormat(int second, bool changeToSecondFormat) {
    // 3725 gives 1h2m. 45 gives 45s if seconds are asked for, else 0h0m.
    return second <= 59 && changeToSecondFormat ? fmt::format("{}s", second % 60)
                                                : fmt::format("{}h{}m", second / 3600, second % 3600 / 60);
}

std::string TimeUtils::TimeToHoursFormat(int second) {
    // Seconds are dropped, so 59 gives 0m.
    return second < 3600 ? fmt::format("{}m", second / 60) : fmt::format("{}h {}m", second / 3600, second % 3600 / 60);
}

// Days and hours, as both formats with days begin.
static std::string DaysAndHours(int days, int hours) {
    // Once there are days the hours are written even when 0, as in 1d 0h. An empty result tells
    // the callers that less than an hour is left.
    std::string text = days > 0 ? fmt::format("{}d", days) : "";
    if (hours > 0) text += fmt::format("{}{}h", text.empty() ? "" : " ", hours);
    else if (!text.empty()) text += " 0h";
    return text;
}

std::string TimeUtils::TimeToDayFormat(int second) {
    std::string text = DaysAndHours(second / 86400, second / 3600 % 24);
    int minutes = second / 60 % 60;
    // Seconds take the place of the minutes only when those are 0: 3630 gives 1h30s, 3690 gives 1h
    // 1m.
    return minutes < 1 ? text + fmt::format("{}s", second % 60)
                       : text + fmt::format("{}{}m", text.empty() ? "" : " ", minutes);
}

std::string TimeUtils::TimeToDayFormat2(int second) {
    std::string text = DaysAndHours(second / 86400, second / 3600 % 24);
    // Noted before the minutes are appended, as the text is not empty after that.
    bool isShort = text.empty();
    int minutes = second / 60 % 60;
    if (minutes < 1) text += "0m";
    else text += (text.empty() ? "" : " ") + NumberToString(minutes) + "m";
    // Seconds are added only below an hour and up to ten minutes: 330 gives 05m30s, 630 gives
    // 10m30s, 660 gives 11m.
    return isShort && minutes <= 10 ? text + fmt::format("{}s", second % 60) : text;
}

std::string TimeUtils::InWords(const std::string& duration) {
    if (Localization::CurrentLanguage() == "English") return duration;
    std::istringstream parts(duration);
    std::string words;
    // Used with a count of 0 when nothing can be read from the text.
    char unit = 's';
    for (int count = 0, left = 2; left > 0 && parts >> count >> unit;) {
        // Zero parts do not use up one of the two places: 2d 0h 5m shows the days and the minutes.
        if (count == 0) continue;
        words += (words.empty() ? "" : " ") + LocalizationText::Format(std::string("DURATION_") + unit, count);
        --left;
    }
    // When every part was 0, the last unit read is shown with 0, so 0h0m becomes zero minutes.
    return words.empty() ? LocalizationText::Format(std::string("DURATION_") + unit, 0) : words;
}

std::string TimeUtils::WaitForNextDay() { return InWords(TimeToStringHmFormat(TimeToNextDayInSecond(), true)); }

std::string TimeUtils::ValidateTimeddMMyyyy(const std::string& text) {
    int day = 0, month = 0, read = 0;
    // %n stores where reading stopped and does not count in the result, so 2 means that day and
    // month were both read. For 1/2/2020 it stores 3, and the rest, /2020, is kept as it is.
    if (std::sscanf(text.c_str(), "%d/%d%n", &day, &month, &read) < 2 ||
        (text[std::size_t(read)] != '/' && text[std::size_t(read)] != '\0')) {
        LogError("{} is no date of the form dd/MM/yyyy", text);
        return text;
    }
    return NumberToString(day) + "/" + NumberToString(month) + text.substr(std::size_t(read));
}

// Each letter of the pattern other than a slash stands for one digit, and the lengths must match
// too.
static bool FitsPattern(std::string_view text, std::string_view pattern) {
    return std::equal(text.begin(), text.end(), pattern.begin(), pattern.end(), [](char letter, char wanted) {
        return wanted == '/' ? letter == '/' : letter >= '0' && letter <= '9';
    });
}

bool TimeUtils::ParseFromddMMyyyytoDateTime(const std::string& text, Date& dateTime) {
    const std::string padded = ValidateTimeddMMyyyy(text);
    // A text without a year passes the padding but fails the pattern, so Date::Find is not asked
    // about it. On failure dateTime is still overwritten, with an empty Date.
    auto found = FitsPattern(padded, "dd/MM/yyyy") ? Date::Find(padded) : std::nullopt;
    dateTime = found.value_or(Date());
    if (!found) LogError("{} is no date", text);
    return found.has_value();
}

std::string TimeUtils::Day(int day) {
    // 11, 12 and 13 become 0 and so take RANK_4, like 4 to 10; 22 takes RANK_2.
    int last = day / 10 == 1 ? 0 : day % 10;  // 11th, but 21st
    return LocalizationText::GetString("RANK_" + std::to_string(last >= 1 && last <= 3 ? last : 4));
}
std::string TimeUtils::DateTimeToMonthDayLocalize(Date date) {
    // The month's name serves as the key of its text.
    return std::to_string(date.Day()) + Day(date.Day()) + " " + LocalizationText::GetString(MonthName(date.Month()));
}
DayOfWeek TimeUtils::ToDayOfWeek(std::string_view text) {
    auto day = FindDayOfWeek(text);
    if (!day) Raise(ErrorKind::NullArgument, std::string(text) + " is no day of the week");
    return *day;
}

}
