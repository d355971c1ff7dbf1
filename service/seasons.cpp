#include "service/seasons.h"
#include <algorithm>

namespace service {

int Seasons::Current(std::int64_t now) const {
    std::int64_t elapsed = std::max<std::int64_t>(now - firstStart, 0);
    return int((elapsed + gap) / length) + 1;
}

bool Seasons::Accepts(int season, std::int64_t now) const {
    int current = Current(now);
    return season == current || (IsUnderTransition(now) && season == current - 1);
}

}
