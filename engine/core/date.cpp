#include "engine/core/date.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include <algorithm>
#include <chrono>
#include <cstdio>

namespace engine {

using namespace std::chrono;

static constexpr std::int64_t epochDays = 719162;  // from the first day of year 1 to 1970
static constexpr std::string_view days[] = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                            "Thursday", "Friday", "Saturday"};
static constexpr std::string_view months[] = {"January", "February", "March",     "April",   "May",      "June",
                                              "July",    "August",   "September", "October", "November", "December"};

static std::optional<Date> Make(int year, int month, int day, int hour, int minute, int second) {
    year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day))};
    if (year < 1 || year > 9999 || !date.ok() || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 ||
        second > 59)
        return {};
    return Date((sys_days(date).time_since_epoch().count() + epochDays) * TimeSpan::day + hour * TimeSpan::hour +
                minute * TimeSpan::minute + second * TimeSpan::second);
}
Date::Date(int year, int month, int day, int hour, int minute, int second) {
    auto date = Make(year, month, day, hour, minute, second);
    if (!date)
        Raise(ErrorKind::NullArgument,
              Format("there is no {0}-{1}-{2} {3}:{4}:{5}", year, month, day, hour, minute, second));
    *this = *date;
}
Date Date::FromSeconds(std::int64_t n) { return Date(epochDays * TimeSpan::day + n * TimeSpan::second); }
std::int64_t Date::ToSeconds() const { return (ticks - epochDays * TimeSpan::day) / TimeSpan::second; }

static year_month_day Calendar(std::int64_t ticks) {
    return sys_days(std::chrono::days(ticks / TimeSpan::day - epochDays));
}
int Date::Year() const { return int(Calendar(ticks).year()); }
int Date::Month() const { return int(unsigned(Calendar(ticks).month())); }
int Date::Day() const { return int(unsigned(Calendar(ticks).day())); }

std::optional<Date> Date::Find(std::string_view text) {
    std::string s(Trim(text));
    int a = 0, b = 0, c = 0, hour = 0, minute = 0, second = 0, dateEnd = -1, minuteEnd = -1, secondEnd = -1;
    char first = 0, other = 0;
    if (std::sscanf(s.c_str(), "%4d%c%2d%c%4d%n", &a, &first, &b, &other, &c, &dateEnd) != 5 || dateEnd < 0 ||
        first != other || (first != '-' && first != '/'))
        return {};
    const char* rest = s.c_str() + dateEnd;
    if (*rest == ' ' || *rest == 'T') {
        ++rest;
        if (std::sscanf(rest, "%2d:%2d%n:%2d%n", &hour, &minute, &minuteEnd, &second, &secondEnd) < 2) return {};
        rest += secondEnd > 0 ? secondEnd : minuteEnd;
        if (*rest == '.') do
                ++rest;
            while (*rest >= '0' && *rest <= '9');
        if (*rest == 'Z') ++rest;
    }
    if (*rest) return {};
    return a > 31         ? Make(a, b, c, hour, minute, second)
           : first == '/' ? Make(c, b, a, hour, minute, second)
                          : std::nullopt;
}
Date Date::Parse(std::string_view text) {
    if (auto date = Find(text)) return *date;
    Raise(ErrorKind::BadData, "\"" + std::string(text) + "\" is no date");
}

std::string Date::Text(std::string_view pattern) const {
    std::string out;
    for (std::size_t i = 0; i < pattern.size();) {
        char c = pattern[i];
        auto end = std::min(pattern.find_first_not_of(c, i), pattern.size());
        int count = int(end - i);
        auto number = [&](int n) {
            auto digits = std::to_string(n);
            out += count > 1 && digits.size() < 2 ? "0" + digits : digits;
        };
        auto name = [&](std::string_view n) { out += count == 3 ? n.substr(0, 3) : n; };
        switch (c) {
            case 'd': count > 2 ? name(Name(DayOfWeek())) : number(Day()); break;
            case 'M': count > 2 ? name(MonthName(Month())) : number(Month()); break;
            case 'y': count > 2 ? void(out += std::to_string(10000 + Year()).substr(1)) : number(Year() % 100); break;
            case 'H': number(Hour()); break;
            case 'h': number((Hour() + 11) % 12 + 1); break;
            case 'm': number(Minute()); break;
            case 's': number(Second()); break;
            case 't': out += Hour() < 12 ? "AM" : "PM"; break;
            default: out.append(pattern.substr(i, std::size_t(count)));
        }
        i = end;
    }
    return out;
}

std::string_view Name(DayOfWeek day) { return days[int(day)]; }
std::string_view MonthName(int month) { return months[month - 1]; }
std::optional<DayOfWeek> FindDayOfWeek(std::string_view name) {
    auto found = std::find(std::begin(days), std::end(days), name);
    return found == std::end(days) ? std::nullopt : std::optional(DayOfWeek(found - days));
}

}
