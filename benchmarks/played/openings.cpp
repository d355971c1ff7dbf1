#include "benchmarks/played.h"
#include "engine/core/text.h"
#include "engine/render/screen.h"
#include "tests/runner/hands.h"
#include <chrono>
#include <ctime>
#include <thread>

using namespace runner;

namespace {

constexpr double mostForOpening = 0.1;

// What the main thread computes itself, however busy the machine is.
double OwnSeconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// Other threads get as much time for each frame as on a screen of sixty pictures a second.
double DrawnFrame() {
    const auto start = std::chrono::steady_clock::now();
    const double before = OwnSeconds();
    Frame();
    const double took = OwnSeconds() - before;
    std::this_thread::sleep_until(start + std::chrono::duration<double>(frameTime));
    return took;
}

double LongestFrame(double seconds) {
    double longest = 0;
    for (double left = seconds; left > 0; left -= frameTime) longest = std::max(longest, DrawnFrame());
    return longest;
}

// The longest frame after the last of the taps that lead there from the main screen.
double SecondsToOpen(const std::string& taps) {
    Screen::drawFrames = true;
    EnterMainScreen();
    double longest = 0;
    for (auto& button : Split(taps, " ")) {
        LongestFrame(3);
        const Vector2 place = Touchable(button);
        Input::Press(0, place);
        DrawnFrame();
        Input::Release(0);
        longest = LongestFrame(1.5);
    }
    return longest;
}

bool CompareOpenings() {
    for (std::string taps :
         {"Belongings/Bag", "Belongings/Skills", "Belongings/Storage", "Belongings/Mastery", "Belongings/Pets",
          "Belongings/Forge", "Side/Heroes", "Side/Gallery", "Side/Memories", "Town/Shop", "Town/Treasure",
          "Board/Quests", "Board/Events", "Offers/Campaign", "Setting", "Adventure", "Challenge",
          "Challenge ChallengeMapPopup/Arena", "Challenge ChallengeMapPopup/Raid"})
        ComparePlayed(
            "first_opening_of_" + taps, "level30", [taps] { return SecondsToOpen(taps); }, mostForOpening);
    return true;
}
const bool openings = CompareOpenings();

}
