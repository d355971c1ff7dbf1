#pragma once
#include <cstdint>

namespace service {

// Seasons follow from the clock: one begins every 14 days. The last ten minutes of each are a gap in which ranks are
// final and the coming season is the current one already, with its start still ahead. Times are milliseconds of 1970.
// A clock that was ahead at the very first start may show less than its time: then it is the first season.
class Seasons {
public:
    static constexpr std::int64_t length = 14LL * 24 * 3600 * 1000;
    static constexpr std::int64_t gap = 10LL * 60 * 1000;

    explicit Seasons(std::int64_t firstStart) : firstStart(firstStart) {}
    int Current(std::int64_t now) const;
    bool IsUnderTransition(std::int64_t now) const { return Current(now) > 1 && now < Start(Current(now)); }
    std::int64_t Start(int season) const { return firstStart + (season - 1) * length; }
    std::int64_t End(int season) const { return Start(season) + length - gap; }
    bool Accepts(int season, std::int64_t now) const;  // results of battles that began in that season

private:
    std::int64_t firstStart;
};

}
