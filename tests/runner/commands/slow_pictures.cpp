// Pictures that come late: what the main thread computes for them, and how long they take with all that it waits for.
#include "engine/render/screen.h"
#include "engine/scene/loop.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include <chrono>
#include <ctime>
#include <fmt/core.h>
#include <thread>

namespace runner {
namespace {

using Clock = std::chrono::steady_clock;
using Milliseconds = std::chrono::duration<double, std::milli>;

double longest = 0;  // what goes on beyond is printed; 0: nothing is measured
Clock::time_point begun;
double computedBefore = 0;

double OwnMilliseconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) * 1e-6;
}

// Other threads get as much time as on a screen of sixty pictures a second.
void Begin() {
    std::this_thread::sleep_until(begun + std::chrono::duration<double>(frameTime));
    begun = Clock::now();
    computedBefore = OwnMilliseconds();
}

const engine::Loop::Part afterPicture(engine::Loop::Draw, 1000, [] {
    if (longest <= 0) return;
    const double own = OwnMilliseconds() - computedBefore, whole = Milliseconds(Clock::now() - begun).count();
    if (whole > longest) fmt::print("{:7.2f} s: computed {:4.0f} ms, took {:4.0f} ms\n", SecondsPlayed(), own, whole);
    Begin();
});

const ScriptCommand slow("slow_pictures MILLISECONDS",
                         "draws all from now on, in real time, and prints those that take longer",
                         [](const Words& words) {
                             engine::Screen::drawFrames = true;
                             longest = words.Number(0);
                             Begin();
                         });

}
}
