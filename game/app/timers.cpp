/*
 * Adds up frame time until the duration is reached, then calls the listeners.
 */
#include "game/app/timers.h"
#include "engine/core/time.h"

namespace app {

static Registered<Timer> timer;

void Timer::OnFrame() {
    // Once time has reached duration the first test ends each frame early, until OnEnable sets
    // time back to 0.
    if (time >= duration || (time += Time::Delta()) < duration) return;
    action();
    action.Clear();
}

}
