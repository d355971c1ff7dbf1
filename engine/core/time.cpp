#include "engine/core/time.h"
#include "engine/core/date.h"
#include <algorithm>
#include <chrono>
#include <ctime>

namespace engine {

using namespace std::chrono;
static bool driven = false;
static double drivenReal = 0;
static std::optional<double> lastFrame;
static std::int64_t drivenUtc = 0;
static int drivenOffset = 0;

// The boot clock goes on while the device sleeps.
static double Boot() {
    timespec t;
    clock_gettime(CLOCK_BOOTTIME, &t);
    return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
}
static const double start = Boot();

double Time::Real() { return driven ? drivenReal : Boot() - start; }
std::int64_t Time::Utc() {
    if (driven) return drivenUtc + std::int64_t(drivenReal * 1e7);
    using Ticks = duration<std::int64_t, std::ratio<1, TimeSpan::second>>;
    return Date::FromSeconds(0).ticks + duration_cast<Ticks>(system_clock::now().time_since_epoch()).count();
}
int Time::UtcOffset() {
    if (driven) return drivenOffset;
    std::time_t now = std::time(nullptr);
    std::tm local;
    localtime_r(&now, &local);
    return int(local.tm_gmtoff);
}
void Time::Drive(std::int64_t utcTicks, int utcOffset) {
    driven = true;
    drivenReal = 0;
    lastFrame = 0;
    drivenUtc = utcTicks;
    drivenOffset = utcOffset;
}
void Time::Advance(double seconds) { drivenReal += seconds; }

void Time::BeginFrame() {
    double now = Real();
    realDelta = float(std::clamp(now - lastFrame.value_or(now), 0.0, double(longestFrame)));
    lastFrame = now;
    delta = realDelta * scale;
    scaled += delta;
    ++frame;
}

}
