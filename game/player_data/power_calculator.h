#pragma once
#include "engine/core/text.h"

namespace online {

// One number for how strong a fighter is.
struct PowerCalculator {
    double atk, def, hp;
    int Calculate() const { return engine::ToWhole(std::sqrt(atk * (hp + def * double(0.1f)))); }
};

}
