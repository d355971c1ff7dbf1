#pragma once
#include "engine/core/callback.h"
#include "engine/core/random.h"
#include <string>

// `soak days`: a hero's first two months, with restarts, missed days and a clock that sometimes goes back.
namespace soak {
using namespace engine;

class Day {
public:
    explicit Day(Random& random) : random(random) {}

    // Presses for a reward. What comes meanwhile is paid for `what`, and nothing is ever paid twice.
    void Claim(const std::string& what, FunctionRef<void()> press);

    Random& random;
};

// What the player does each day. A feature's habits stand in a file of their own below tests/soak/habits/:
//     const DailyHabit quests("quests", [](Day& day) { … });
struct DailyHabit {
    using Act = void (*)(Day&);
    DailyHabit(const std::string& name, Act act);
    Act act;
};

// Something that must hold when the days are over, such as that each quest could be advanced.
struct LastDayCheck {
    using Check = void (*)();
    LastDayCheck(const std::string& name, Check check);
    Check check;
};

}
