#include "tests/runner/battle.h"
#include "engine/core/log.h"
#include "tests/runner/game.h"
#include <benchmark/benchmark.h>
#include <ctime>
#include <filesystem>
#include <unistd.h>

using namespace runner;

namespace {

constexpr double warmUp = 10, measured = 20;  // seconds of battle

double ProcessorSeconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

// The hero plays by himself among monsters who all keep fighting. Whole frames count, with their clips, effects and
// sounds; only nothing is drawn.
double CostOfBattle(int monsters) {
    const std::vector<std::string> kinds = {"1001_1_5", "1002_1_5", "1003_1_5", "1004_1_5",
                                            "1005_1_5", "1007_1_5", "1008_1_5"};
    auto hero = Battle::NewHero(1, 10, {1001, 1002});
    engine::LogStream::Enable(engine::LogLevel::Information, false);
    auto battle = Battle::Begin({.terrain = "", .hero = hero, .heroX = 15, .monsters = kinds, .repeatable = true});
    Battle::MakeUndying(battle->hero);
    Battle::SetMind(battle->hero, true);
    for (int i = 0; i < monsters; ++i)
        Battle::MakeUndying(battle->Spawn(kinds[i % kinds.size()], {5 + 20 * float(i) / float(monsters), 0}));
    Pass(warmUp);
    double start = ProcessorSeconds();
    Pass(measured);
    return ProcessorSeconds() - start;
}

// The game starts once in a process, so each measurement has its own. They come first of all benchmarks: a process
// that has drawn can't be forked.
void Battles(benchmark::State& state, int monsters, int times) {
    static double& cost = Shared<double>();
    options.out = std::filesystem::temp_directory_path() / ("battle-benchmark-" + std::to_string(getpid()));
    options.data = options.out + "/data";
    for (auto _ : state) {
        if (!PlayInOwnProcess([&] { cost = CostOfBattle(monsters); })) state.SkipWithError("the battle has failed");
        state.SetIterationTime(cost * times);
    }
    std::filesystem::remove_all(options.out);
}

void RealTime(benchmark::State& state) {
    for (auto _ : state) state.SetIterationTime(measured);
}

void Once(benchmark::internal::Benchmark* run) { run->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond); }

BENCHMARK_CAPTURE(Battles, ours, 20, 1)->Name("battle_against_real_time/ours")->Apply(Once);
BENCHMARK(RealTime)->Name("battle_against_real_time/peer")->Apply(Once);
BENCHMARK_CAPTURE(Battles, ours, 80, 1)->Name("battle_of_eighty/ours")->Apply(Once);
BENCHMARK_CAPTURE(Battles, peer, 20, 4)->Name("battle_of_eighty/peer")->Apply(Once);

}
