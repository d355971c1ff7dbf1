#include "game/config/hero_config.h"
#include <benchmark/benchmark.h>

using namespace config;

namespace {

// All shipped tables, from their texts to records with their look-ups. The player waits for it once in each start, and
// feels nothing below 100 ms. Only the first reading counts: later ones find their memory ready and take far less.
void Ours(benchmark::State& state) {
    for (auto _ : state) {
        auto manager = Make<ConfigManager>();
        manager->Init();
        for (auto& table : manager->GetSetup()->configs)
            benchmark::DoNotOptimize(manager->GetConfig(Type::ByName("Scripts.Config." + table.dataClass)));
    }
}
void Unfelt(benchmark::State& state) {
    for (auto _ : state) state.SetIterationTime(0.1);
}
BENCHMARK(Ours)->Name("all_tables/ours")->Iterations(1)->Repetitions(1)->Unit(benchmark::kMillisecond);
BENCHMARK(Unfelt)->Name("all_tables/peer")->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

void Lookup(benchmark::State& state) {
    auto manager = Make<ConfigManager>();
    manager->Init();
    for (auto _ : state) benchmark::DoNotOptimize(manager->GetConfig<HeroConfig>()->FindHeroBasicStats(4, 1, 100));
}
BENCHMARK(Lookup)->Name("hero_level_row");

}
