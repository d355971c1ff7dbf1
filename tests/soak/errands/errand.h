#pragma once
#include "tests/runner/game.h"
#include <functional>
#include <string>
#include <vector>

// `soak outages`: what a player does online, while one of the answers is spoilt. He knows where he wants to get, and
// tries again whatever didn't succeed.
namespace soak {

class Player {
public:
    using Test = std::function<bool()>;

    // Takes one of the ways that are open, until the goal is reached: a button, "INPUT=TEXT", or "<" for the back key.
    // Messages are read and closed. Fails when no way leads there, or when his tries come to nothing and nobody tells
    // him why.
    void Reach(const std::string& goal, const Test& isReached, const std::vector<std::string>& ways);
    void Reach(const std::string& object, const std::vector<std::string>& ways);

    static bool CanTouch(const std::string& object);
    bool HasHeard(const std::string& key) const;  // the words of this key

private:
    bool ReadMessages();  // true: it has closed one
    void Hear(const std::string& message);
    void TryAnyOf(std::vector<std::string> ways);
    bool Take(const std::string& way);

    std::vector<std::string> tried;  // since the last message
    std::vector<std::string> heard;
};

// An errand with its preparations stands in a file of its own below tests/soak/errands/:
//     const Errand giftCode("gift code", "level10", {}, [](Player& player) { … });
struct Errand {
    using Play = void (*)(Player&);
    Errand(const std::string& name, std::string account, Play prepare, Play play);

    std::string account;
    Play prepare;  // in a sitting before, with everything in order; or none
    Play play;
};

}
