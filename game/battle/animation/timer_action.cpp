/*
 * Counts down seconds, or counts updates once TimerFrame has set a number, and then runs the
 * callback.
 */
#include "game/battle/animation/timer_action.h"

namespace battle {

TimerAction& TimerAction::TimerFrame(int updates, Callback<> then) {
    frame = updates;
    action = std::move(then);
    Reset();
    return *this;
}

void TimerAction::Reset() {
    c = 0;
    t = time;
    isDone = false;
}

void TimerAction::Update(float deltaTime) {
    if (isDone) return;
    if (frame < 0) {
        t -= deltaTime;
        if (t <= 0) Fire();
    } else if (frame >= 1) {
        // Checked before counting: with frame 2, the first two updates only count and the third
        // fires.
        if (c >= frame) Fire();
        ++c;
    }
}

void TimerAction::Fire() {
    Callback<> running = action;  // it may give this timer another
    running();
    isDone = true;
}

}
