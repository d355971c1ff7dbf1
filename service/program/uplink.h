#pragma once
#include <chrono>
#include <cstddef>
#include <optional>
#include <string>
#include <unordered_map>

namespace service {

// The server's way to its players, often a home's narrow line. Whoever has been answered much waits, so that the others
// find room on it. Small answers are counted apart and wait for a moment at most: whoever shares his address hardly
// notices.
class Uplink {
public:
    using Time = std::chrono::steady_clock::time_point;

    // When an answer may leave; none if its game would no longer wait for it.
    std::optional<Time> Begin(const std::string& network, std::size_t bytes, Time now);

private:
    using Accounts = std::unordered_map<std::string, Time>;  // until when each network's answers fill its share
    Accounts small, large;
};

}
