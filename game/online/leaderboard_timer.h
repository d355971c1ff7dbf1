#pragma once
#include "engine/core/time.h"

namespace online {

// Says when the leaderboards of a screen are due again: a while after the last download, but only while it is open.
class LeaderboardTimer {
public:
    void SetInterval(float seconds) { interval = seconds; }
    void Restart() { due = Now() + interval; }  // they have come
    int SecondsLeft() const { return int(due - Now()); }

    // To be told of each step of the simulation. True once when they are due.
    bool IsDue(std::uint32_t milliseconds) {
        constexpr float delay = 1;
        untilCheck -= float(milliseconds) / 1000;
        if (untilCheck >= 0) return false;
        untilCheck = delay;
        if (!isShown || SecondsLeft() > 0) return false;
        Restart();
        return true;
    }

    bool isShown = false;

private:
    static float Now() { return float(engine::Time::Real()); }
    float due = 999999;  // of the device's clock: nothing was ever downloaded
    float interval = 1800;
    float untilCheck = 0;
};

}
