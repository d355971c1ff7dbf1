#pragma once
#include "engine/core/describe.h"

namespace shop {

// The player's country, as the ad service found it.
struct InterstitialData {
    RECORD(InterstitialData)
    FIELD(std::string, country);
    FIELD(std::string, countryCode);
};

}
