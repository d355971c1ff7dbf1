#include "benchmarks/played.h"
#include "engine/render/screen.h"
#include "game/app/signals.h"
#include "game/bag/equipment/bag_signals.h"
#include "tests/runner/gear.h"
#include "tests/runner/hands.h"
#include <GLES3/gl3.h>
#include <chrono>

using namespace items;
using namespace runner;

namespace {

// From the tap until the bag has been drawn with its hero, which is in the second frame.
double SecondsToOpen() {
    Screen::drawFrames = true;
    const auto start = std::chrono::steady_clock::now();
    app::SignalManager::Get<ShowEquipmentPopupSignal>()->Dispatch();
    Frame();
    Frame();
    glFinish();
    const std::chrono::duration<double> took = std::chrono::steady_clock::now() - start;
    Screen::drawFrames = false;
    PressKey("Escape");
    Pass(0.2);
    return took.count();
}

// The bag of the real game, with all its items on the tab that it opens on.
double SecondsForBagOf(int weapons) {
    EnterMainScreen();
    for (int i = 0; i < weapons; ++i)
        GiveGear(RollGear(EquipmentType::WEAPON, Rarity(i % 6), EquipmentTier(1 + i / 6 % 3)));
    double best = SecondsToOpen();
    for (int i = 0; i < 10; ++i) best = std::min(best, SecondsToOpen());
    return best;
}

constexpr double aPicture = 1 / 60.0;
const bool bags = ComparePlayed(
    "bag_of_a_thousand", "new", [] { return SecondsForBagOf(1000); }, aPicture);

}
