#include "tests/runner/battle.h"
#include "benchmarks/played.h"
#include <ctime>

using namespace runner;

namespace {

constexpr double warmUp = 10, measured = 20;  // seconds of battle

double ProcessorSeconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

// The hero plays by himself among monsters who all keep fighting. Whole frames count, with their clips, effects and
// sounds; only what a picture shows isn't worked out.
double CostOfBattle(int monsters) {
    const std::vector<std::string> kinds = {"1001_1_5", "1002_1_5", "1003_1_5", "1004_1_5",
                                            "1005_1_5", "1007_1_5", "1008_1_5"};
    auto hero = Battle::NewHero(1, 10, {1001, 1002});
    engine::LogStream::Enable(engine::LogLevel::Information, false);
    auto battle = Battle::Begin(
        {.terrain = "", .isSeen = false, .hero = hero, .heroX = 15, .monsters = kinds, .repeatable = true});
    Battle::MakeUndying(battle->hero);
    Battle::SetMind(battle->hero, true);
    for (int i = 0; i < monsters; ++i)
        Battle::MakeUndying(battle->Spawn(kinds[i % kinds.size()], {5 + 20 * float(i) / float(monsters), 0}));
    Pass(warmUp);
    double start = ProcessorSeconds();
    Pass(measured);
    return ProcessorSeconds() - start;
}

// A fighter who waits for his turn to strike looks at all his fellows. Among eighty that may cost each of them a
// quarter more than among twenty: it is still a small part of what they cost when they are drawn.
bool CompareCrowds() {
    RegisterPlayed("battle_of_eighty/ours", "new", [] { return CostOfBattle(80); });
    RegisterPlayed("battle_of_eighty/peer", "new", [] { return 5 * CostOfBattle(20); });
    return true;
}

const bool realTime = ComparePlayed(
    "battle_against_real_time", "new", [] { return CostOfBattle(20); }, measured);
const bool crowds = CompareCrowds();

}
