#pragma once
#include "game/app/time_utils.h"
#include "game/ui_services/utils.h"

namespace items {

// The generator follows a known seed while this lives, and the time afterwards. With no seed it runs on as it was.
class SeededRoll {
public:
    explicit SeededRoll(std::optional<int> seed) {
        if (seed) ui_services::Utils::InitRandomSeed(*seed);
    }
    ~SeededRoll() { ui_services::Utils::InitRandomSeed(app::TimeUtils::CurrentTimeInSecond()); }
};

}
