#pragma once
#include "engine/scene/scene.h"
#include "engine/core/text.h"

namespace app {
using namespace engine;

// Calls its listeners once, some time after it was enabled, and forgets them.
class Timer : public Component {
    RECORD(Timer, Component)
    FIELD(float, duration) = 0;  // seconds; 0 never fires
    CallbackList<> action;

protected:
    void OnEnable() override { time = 0; }
    void OnFrame() override;

private:
    float time = 0;
};

// Something that happens once on a line of time which its owner advances.
class TimelineEvent {
public:
    TimelineEvent(float timeToOccur, Callback<> action) : TimelineEvent(0, timeToOccur, std::move(action)) {}
    TimelineEvent(float elapsed, float timeToOccur, Callback<> action)
        : elapsed(elapsed), timeToOccur(timeToOccur), action(std::move(action)) {}
    void OnElapsed(float seconds) {
        elapsed += seconds;
        if (elapsed >= timeToOccur && !std::exchange(hasOccurred, true)) action();
    }

private:
    float elapsed, timeToOccur;
    Callback<> action;
    bool hasOccurred = false;
};

struct FrameAndSecondsConverter {
    int fps;
    int SecondsToFrames(float seconds) const {  // halves to the even frame
        return ToWhole(RoundToEven(float(fps) * seconds));
    }
    float FramesToSeconds(int frame) const { return float(frame) / float(fps); }
};

}
