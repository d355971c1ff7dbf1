#pragma once
#include "game/app/time_engines.h"

namespace player_data {
using namespace engine;

// Credits the selected hero with the time played.
class PlayTimeManager : public Object, public app::SimTimeObserver {
public:
    void OnSimTime(std::uint32_t dt) override;

private:
    static constexpr float delay = 30;  // seconds of simulation between credits
    float t = 0;
    double lastRealTime = 0;
};

}
