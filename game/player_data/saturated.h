#pragma once
#include <algorithm>
#include <cstdint>

namespace player_data {

// A sum that stays at the end of the range instead of wrapping.
constexpr int Saturated(std::int64_t sum) { return int(std::clamp<std::int64_t>(sum, INT32_MIN, INT32_MAX)); }

}
