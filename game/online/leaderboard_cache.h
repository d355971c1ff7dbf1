#pragma once
#include "engine/core/time.h"
#include "game/app/time_engines.h"

namespace online {
using namespace engine;

// A hero of a newer version, or of a stranger who plays tricks, may be of a class that doesn't exist here.
inline int KnownClass(int groupId) { return groupId >= 1 && groupId <= 4 ? groupId : 1; }

// The leaderboards of the last download, which a screen shows. While it is open, they are renewed after a while.
class LeaderboardCache : public Object, public app::SimTimeObserver {
public:
    void UpdateCooldown(float seconds) { interval = seconds; }
    int GetTimeToRefreshLeaderboard() const { return int(due - Now()); }
    void SetShown(bool shown) { isShown = shown; }  // by the screen that has them
    virtual void ForgetDownloads() { Fail(); }      // a change of scene has ended them without a word

    // One download at a time may have been paid for, and is paid back if it fails.
    virtual void SetPaid(Callback<> back, Callback<> thanks = {}) {
        payBack = std::move(back);
        thank = std::move(thanks);
    }
    bool IsPaid() const { return bool(payBack); }
    void Arrive() {
        payBack = {};
        std::exchange(thank, {})();
    }
    void Fail() {
        thank = {};
        std::exchange(payBack, {})();
    }

    void OnSimTime(std::uint32_t milliseconds) override {
        constexpr float delay = 1;
        untilCheck -= float(milliseconds) / 1000;
        if (untilCheck >= 0) return;
        untilCheck = delay;
        if (!isShown || GetTimeToRefreshLeaderboard() > 0) return;
        RestartCooldown();
        Download();
    }

protected:
    static constexpr float never = 999999;
    float AfterCooldown() const { return Now() + interval; }
    void RestartCooldown() { due = AfterCooldown(); }  // they have come
    virtual void Download() = 0;

    float due = never;  // of the device's clock: nothing was ever downloaded

private:
    static float Now() { return float(Time::Real()); }
    Callback<> payBack, thank;
    float interval = 1800;
    float untilCheck = 0;
    bool isShown = false;
};

}
