#pragma once
#include <cmath>

namespace online {

// One number for how strong a fighter is.
struct PowerCalculator {
    float atk, def, hp;
    int Calculate() const { return int(std::sqrt(atk * (hp + def * 0.1f))); }
};

}
