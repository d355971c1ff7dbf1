#pragma once
#include "engine/io/mixer.h"
#include <chrono>

namespace engine {

// The system's sound device, which takes from its mixer what is to be heard.
class Loudspeaker {
public:
    static void Prepare();  // once, before the first

    Loudspeaker();
    Loudspeaker(const Loudspeaker&) = delete;
    ~Loudspeaker();
    bool Connected() const;

    Mixer mixer;

private:
    using Clock = std::chrono::steady_clock;

    std::uint32_t device = 0;  // none, if there is no sound
    bool endsUntold = false;
    std::atomic<Clock::time_point> lastTaken = Clock::now();
};

}
