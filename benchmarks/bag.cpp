#include "engine/render/screen.h"
#include "game/app/signals.h"
#include "game/items/bag/bag_signals.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"
#include "tests/runner/gear.h"
#include "tests/runner/hands.h"
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>
#include <chrono>
#include <filesystem>
#include <unistd.h>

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
void OpenBag(benchmark::State& state, int weapons) {
    const auto folder = std::filesystem::temp_directory_path() / ("lantern-road-bag-" + std::to_string(getpid()));
    options.out = folder;
    options.data = folder / "data";
    double& best = Shared<double>();
    auto play = [&] {
        EnterMainScreen();
        for (int i = 0; i < weapons; ++i)
            GiveGear(RollGear(EquipmentType::WEAPON, Rarity(i % 6), EquipmentTier(1 + i / 6 % 3)));
        best = SecondsToOpen();
        for (int i = 0; i < 10; ++i) best = std::min(best, SecondsToOpen());
    };
    for (auto _ : state) {
        if (!PrepareAccount("new") || !PlayInOwnProcess(play)) state.SkipWithError("the game failed");
        state.SetIterationTime(best);
    }
    std::filesystem::remove_all(folder);
}
BENCHMARK_CAPTURE(OpenBag, ours, 1000)->Name("bag_of_a_thousand/ours")->UseManualTime()->Iterations(1);
BENCHMARK_CAPTURE(OpenBag, peer, 50)->Name("bag_of_a_thousand/peer")->UseManualTime()->Iterations(1);

}
