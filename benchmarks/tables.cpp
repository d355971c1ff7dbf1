#include "engine/scene/assets.h"
#include "game/config/hero_config.h"
#include <benchmark/benchmark.h>
#include <boost/json.hpp>

using namespace config;

namespace {

// All shipped tables, from their texts to records with their look-ups. The player waits for it: under 100 ms.
void Ours(benchmark::State& state) {
    for (auto _ : state) {
        auto manager = Make<ConfigManager>();
        manager->Init();
        for (auto& table : manager->GetSetup()->configs)
            benchmark::DoNotOptimize(manager->GetConfig(Type::ByName("Scripts.Config." + table.dataClass)));
    }
}
void Peer(benchmark::State& state) {
    for (auto _ : state)
        for (auto setup = Make<ConfigManager>()->GetSetup(); auto& table : setup->configs)
            benchmark::DoNotOptimize(boost::json::parse(Assets::Load<TextAsset>("Config/" + table.name)->text));
}
BENCHMARK(Ours)->Name("all_tables/ours")->Unit(benchmark::kMillisecond);
BENCHMARK(Peer)->Name("all_tables/peer")->Unit(benchmark::kMillisecond);

void Lookup(benchmark::State& state) {
    auto manager = Make<ConfigManager>();
    manager->Init();
    for (auto _ : state) benchmark::DoNotOptimize(manager->GetConfig<HeroConfig>()->FindHeroBasicStats(4, 1, 100));
}
BENCHMARK(Lookup)->Name("hero_level_row");

}
