#pragma once
#include "service/service.h"
#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <unordered_map>

namespace service {

// The server's line to its players, often a home's narrow one. In each direction a network may use much of it at once;
// then it has to wait, so that the others find room. But of its households only those wait that take more than their
// part.
class Bandwidth {
public:
    using Time = std::chrono::steady_clock::time_point;

    explicit Bandwidth(std::chrono::seconds timeOfRequest);  // to come, which is also the longest that it is held up

    // When an answer may leave; none if its game would no longer wait for it. Small ones are counted apart and wait for
    // a moment at most: those who share the address of a greedy caller hardly notice him.
    std::optional<Time> Send(const Origin& who, std::int64_t bytes, Time now);

    // Until when to leave the rest of a request unread, now that so many bytes have come.
    Time Receive(const Origin& who, std::int64_t bytes, Time now);
    // These belong to a request that is whole now, which counts for its network's day instead.
    void Forgive(const Origin& who, std::int64_t bytes, Time now);

private:
    struct Network {  // with what has been taken it is busy until then
        Time asWhole;
        std::unordered_map<std::string, Time> households = {};  // each at its part of the pace
    };
    struct Use {
        std::chrono::microseconds timeOfByte;
        std::chrono::seconds mostDelay;
        std::unordered_map<std::string, Network> networks = {};

        std::optional<Time> Take(const Origin& who, std::int64_t bytes, Time now);  // none after `mostDelay`
    };

    Use smallAnswers, largeAnswers, unfinishedRequests;
};

}
