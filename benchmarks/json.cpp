/*
 * Reads the same JSON table of two thousand rows with the engine's reader and with Boost.JSON. The
 * engine fills typed records, while Boost builds its generic tree of values, so the first also
 * does the work of matching fields. Freeing the result counts on both sides, because it is
 * destroyed within the iteration.
 */
#include "engine/core/json.h"
#include <benchmark/benchmark.h>
#include <boost/json.hpp>

using namespace engine;

namespace {

struct Row {
    RECORD(Row)
    FIELD(int, id) = 0;
    FIELD(std::string, nameKey);
    FIELD(std::string, icon);
    FIELD(double, attack) = 0;
    FIELD(double, health) = 0;
    FIELD(float, speed) = 0;
    FIELD(int, level) = 0;
    FIELD(bool, boss) = false;
    FIELD(std::vector<int>, skills);
    FIELD(std::optional<std::string>, note);
};
struct Table {
    RECORD(Table)
    FIELD(OrderedMap<Row>, rows);
};

// The text is made on the first call and kept, so both sides parse identical bytes. Row 10, for
// example, has the key "70010", attack 13.7, health 102.5, level 10, the skills 10, 11 and 12, and
// is a boss. The note stays empty in every row.
const std::string& Text() {
    static const std::string text = [] {
        Table table;
        for (int i = 0; i < 2000; ++i)
            table.rows[std::to_string(70000 + i)] = {i,
                                                     "MONSTER_NAME_" + std::to_string(i),
                                                     "Icons/Monsters/" + std::to_string(i),
                                                     i * 1.37,
                                                     100.0 + i * 0.25,
                                                     0.5f + float(i % 7) * 0.1f,
                                                     i % 60,
                                                     i % 10 == 0,
                                                     {i, i + 1, i + 2},
                                                     {}};
        return json::From(table);
    }();
    return text;
}

void Ours(benchmark::State& state) {
    for (auto _ : state) {
        auto table = json::To<Table>(Text());
        benchmark::DoNotOptimize(table);
    }
}
void Peer(benchmark::State& state) {
    for (auto _ : state) {
        auto value = boost::json::parse(Text());
        benchmark::DoNotOptimize(value);
    }
}
BENCHMARK(Ours)->Name("table_to_records/ours")->Unit(benchmark::kMillisecond);
BENCHMARK(Peer)->Name("table_to_records/peer")->Unit(benchmark::kMillisecond);

}
