#pragma once
#include "engine/core/callback.h"

namespace battle {
using namespace engine;

// Runs a callback once, after a time or a number of updates. Its owner advances it.
class TimerAction {
public:
    TimerAction() = default;  // idle
    TimerAction(float time, Callback<> action) : time(time), action(std::move(action)), t(time), isDone(false) {}
    TimerAction& TimerFrame(int updates, Callback<> then);  // fires in the update after so many
    void Reset();
    void Update(float deltaTime);
    bool IsDone() const { return isDone; }

private:
    void Fire();
    float time = 0;
    Callback<> action;
    float t = 0;  // left
    bool isDone = true;
    int frame = -1, c = 0;
};

}
