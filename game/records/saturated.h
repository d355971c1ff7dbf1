#pragma once
#include <algorithm>
#include <cstdint>

namespace player_data {

// A sum that stays at the end of the range instead of wrapping.
constexpr int Saturated(std::int64_t sum) { return int(std::clamp<std::int64_t>(sum, INT32_MIN, INT32_MAX)); }
// The whole part of a number, however large.
constexpr int Whole(double value) { return int(std::clamp<double>(value, INT32_MIN, INT32_MAX)); }

}
