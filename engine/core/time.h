#pragma once
#include <cstdint>

namespace engine {

// The clocks. One value of scaled time holds for a whole frame.
class Time {
public:
    static float Now() { return float(scaled); }  // seconds of scaled time since the start
    static double NowExact() { return scaled; }
    static float Delta() { return delta; }          // of scaled time, in this frame
    static float RealDelta() { return realDelta; }  // capped as the frame is, but never scaled
    static int Frame() { return frame; }
    static double Real();       // seconds since the start, running on through pauses and sleep
    static std::int64_t Utc();  // wall clock in ticks of 100 ns since 1 January of year 1
    static int UtcOffset();     // seconds by which local time is ahead

    static inline float scale = 1;
    static inline int targetRate = 60;
    static constexpr float step = 0.02f;  // one physics step
    static constexpr float longestFrame = 0.1f;

    // Tests and playtests turn the clocks themselves.
    static void Drive(std::int64_t utcTicks, int utcOffset = 0);
    static void Advance(double seconds);

private:
    friend class Loop;
    static void BeginFrame();  // measures the frame that begins now
    static inline double scaled = 0, steps = 0;
    static inline float delta = 0, realDelta = 0;
    static inline int frame = 0;
};

}
