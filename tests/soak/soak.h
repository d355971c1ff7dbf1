#pragma once
#include <string>

// Long runs of the real game without pictures, under the rules of playtests.
namespace soak {

struct Result {
    bool held;
    std::string figures;  // one line
};

inline int onlyHero = 0;       // the group that --hero names
inline bool playsAll = false;  // --all
inline bool dodges = false;    // --dodges: whoever plays by his hero's own mind dashes out of the way of blows
inline std::string from;       // --from: the part of a long run with which it goes on, from an earlier run's save

// A way to play for long, in a file of its own below tests/soak/, whose name it bears:
//     const Kind monkey("monkey", "taps at random", RunMonkey);
// It starts the game as often as it likes with runner::PlayInOwnProcess, and draws from runner::options.seed.
// tests/runner/hands.h and run.h play for it, road/traveller.h as a whole player does.
struct Kind {
    using Run = Result (*)(double minutes);
    Kind(const std::string& name, std::string help, Run run);

    std::string help;
    Run run;
};

// Something that is true of the running game at all times; it calls runner::Fail when it isn't. A feature's stand in a
// file of their own below tests/soak/invariants/. They are asked only while an account is loaded.
class Invariant {
public:
    using Check = void (*)();
    Invariant(const std::string& name, Check check);

    static void CheckAll();
};

// The account as it is now, and the file that was written last, can be read again.
void CheckSave();

}
