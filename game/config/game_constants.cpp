/*
 * Picks the bonus for a watched video from a configured list.
 */
#include "game/config/game_constants.h"
#include <algorithm>

namespace config {

static const Tables<GameConfigConstant> tables;

int GameConfig::GetValueFromArray(const std::vector<int>& values, int watchTimes) {
    if (values.empty()) Raise(ErrorKind::Index, "no bonus for watched videos is configured");
    // With three values, counts 0 and 1 give the first and 5 the third.
    return values[std::clamp(watchTimes, 1, int(values.size())) - 1];
}

}
