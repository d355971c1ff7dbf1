#pragma once
#include "engine/core/time.h"
#include "game/app/time_engines.h"
#include <map>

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

    // A change of scene has ended them without a word.
    virtual void ForgetDownloads() {
        while (!payments.empty()) Fail(payments.begin()->first);
    }

    // The chosen board's download may have been paid for, and is paid back if it fails.
    void SetPaid(Callback<> back, Callback<> thanks = {}) {
        payments[ChosenBoard()] = {std::move(back), std::move(thanks)};
    }
    bool IsPaid() const { return payments.contains(ChosenBoard()); }
    void Arrive(int board = 0) { Settle(board).thank(); }
    void Fail(int board = 0) { Settle(board).payBack(); }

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
    virtual int ChosenBoard() const { return 0; }  // always 0 where one download brings all

    float due = never;  // of the device's clock: nothing was ever downloaded

private:
    static float Now() { return float(Time::Real()); }

    struct Payment {
        Callback<> payBack, thank;
    };
    Payment Settle(int board) {
        auto payment = payments.extract(board);
        return payment ? std::move(payment.mapped()) : Payment();
    }

    std::map<int, Payment> payments;
    float interval = 1800;
    float untilCheck = 0;
    bool isShown = false;
};

}
