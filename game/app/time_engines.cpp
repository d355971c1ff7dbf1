/*
 * Turns the engine's clock into calls on observers. The simulation makes up elapsed time in equal
 * steps, as many as are due, while the views get one measured interval in three ways: in slices,
 * whole, and as ticks. Each engine compares the clock with its own timeLast, so updates may come
 * at irregular intervals.
 */
#include "game/app/time_engines.h"
#include "engine/render/smooth_motion.h"
#include "engine/core/time.h"
#include <cmath>

namespace app {

// Exact, or a game that runs for days would get its steps later and later.
std::uint32_t SimTimeEngine::Now() { return std::uint32_t(std::floor(Time::NowExact() * 1000)); }

void SimTimeEngine::ScaleTime(float to) {
    // Without this the first update after a pause could run steps for time spent paused.
    if (to > 0 && IsPaused()) timeLast = Now();
    scale = to;
}

void SimTimeEngine::OnUpdate() {
    std::uint32_t now = Now();
    // The last step may overshoot: from 100 with steps of 20, an update at 130 runs to 140, and
    // one at 135 then has nothing to do.
    if (timeLast >= now) return;
    // The fraction is cut off: 0.04 of 20 milliseconds is 0.8 and becomes 0.
    auto step = std::uint32_t(scale * float(timePerFrame));
    if (step == 0) {  // as good as paused
        timeLast = now;
        return;
    }
    do {
        SmoothMotion::BeforeStep((timeLast + step) / 1000.0, float(step) / 1000);
        observers.Each([&](SimTimeObserver& o) { o.OnSimTime(step); });
        timeLast += step;
    } while (timeLast < now);
}

ViewTimeEngine::ViewTimeEngine(float timePerFrame) : timePerFrame(timePerFrame), timeLast(Time::Now()) {}

void ViewTimeEngine::RegisterClockTimeObserver(const Ref<ClockTimeObserver>& observer, float tickSize) {
    if (!observer) return;
    std::optional<float> shared;
    for (auto& clock : clocks.All()) {
        if (clock->observer == observer) return;
        if (!shared && clock->tickSize == tickSize) shared = clock->accumulator;
    }
    // A new clock takes over the progress of one with the same tick size. Otherwise it starts in
    // phase with the multiples of that size: at 12.5 with ticks of 5 it begins at 2.5, and its
    // first tick is due 2.5 seconds later.
    clocks.Add(Make<Clock>(observer, tickSize, shared.value_or(timeLast - std::floor(timeLast / tickSize) * tickSize)));
}
void ViewTimeEngine::UnregisterClockTimeObserver(const Ref<ClockTimeObserver>& observer) {
    // Ref(clock) keeps its own hold, since Remove erases the element that the loop variable refers
    // to.
    for (auto& clock : clocks.All())
        if (clock->observer == observer) return clocks.Remove(Ref(clock));
}
void ViewTimeEngine::UnregisterAll() {
    physTimeObservers.Clear();
    frameTimeObservers.Clear();
    clocks.Clear();
}

void ViewTimeEngine::OnUpdate() {
    float now = Time::Now(), dt = now - timeLast;
    timeLast = now;
    float remaining = dt;
    // A long frame is cut short: of one second, five slices of 0.033 tell 0.165 and the rest is
    // dropped. The frame observers and clocks still get all of it.
    for (int slices = 0; remaining > 0 && slices < MAX_PHYS_FRAMES_PER_VIEW_FRAME; ++slices) {
        float slice = std::min(remaining, timePerFrame);
        physTimeObservers.Each([&](ViewPhysicsTimeObserver& o) { o.OnViewPhysicsTime(slice); });
        remaining -= slice;
    }
    frameTimeObservers.Each([&](ViewFrameTimeObserver& o) { o.OnViewFrameTime(dt); });
    clocks.Each([&](Clock& c) {
        // What is left over carries on: 0.4 plus 1.7 with ticks of 1 gives two ticks and leaves
        // 0.1. The observer is tested before each tick, as an earlier one may have ended it.
        for (c.accumulator += dt; c.observer && c.accumulator >= c.tickSize; c.accumulator -= c.tickSize)
            c.observer->OnViewClockTime(c.tickSize);
    });
}

}
