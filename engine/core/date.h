#pragma once
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// A length of time.
struct TimeSpan {
    std::int64_t ticks = 0;  // of 100 ns

    static constexpr std::int64_t second = 10'000'000, minute = 60 * second, hour = 60 * minute, day = 24 * hour;
    static TimeSpan Seconds(double n) { return {std::int64_t(n * double(second))}; }
    int Days() const { return int(ticks / day); }
    int Hours() const { return int(ticks / hour % 24); }
    int Minutes() const { return int(ticks / minute % 60); }
    int Seconds() const { return int(ticks / second % 60); }
    double TotalDays() const { return double(ticks) / double(day); }
    double TotalSeconds() const { return double(ticks) / double(second); }
    auto operator<=>(const TimeSpan&) const = default;
};

enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

// A day and time of day, in whatever zone its reader means.
struct Date {
    std::int64_t ticks = 0;  // since the first day of year 1

    Date() = default;
    explicit Date(std::int64_t ticks) : ticks(ticks) {}
    // Raises when there is no such day.
    Date(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    static Date FromSeconds(std::int64_t sinceEpoch);
    std::int64_t ToSeconds() const;  // since 1970, toward zero

    // "2019-12-31", "2019/12/31" or "31/12/2019", alone or with "23:59", "23:59:59" or "T23:59:59Z".
    static std::optional<Date> Find(std::string_view text);
    static Date Parse(std::string_view text);  // raises

    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const { return int(ticks / TimeSpan::hour % 24); }
    int Minute() const { return int(ticks / TimeSpan::minute % 60); }
    int Second() const { return int(ticks / TimeSpan::second % 60); }
    engine::DayOfWeek DayOfWeek() const { return engine::DayOfWeek((ticks / TimeSpan::day + 1) % 7); }
    Date Midnight() const { return Date(ticks - ticks % TimeSpan::day); }
    Date AddDays(double n) const { return *this + TimeSpan{std::int64_t(n * double(TimeSpan::day))}; }
    Date AddSeconds(double n) const { return *this + TimeSpan::Seconds(n); }
    Date operator+(TimeSpan t) const { return Date(ticks + t.ticks); }
    Date operator-(TimeSpan t) const { return Date(ticks - t.ticks); }
    TimeSpan operator-(Date o) const { return {ticks - o.ticks}; }
    auto operator<=>(const Date&) const = default;

    // Letters repeated: d, dd, ddd, dddd, M, MM, MMM, MMMM, yy, yyyy, H, HH, h, hh, m, mm, s, ss, tt. Names are
    // English.
    std::string Text(std::string_view pattern = "yyyy-MM-dd HH:mm:ss") const;
};

std::string_view Name(DayOfWeek day);
std::optional<DayOfWeek> FindDayOfWeek(std::string_view name);  // "Monday"
std::string_view MonthName(int month);                          // 1 is "January"

}
