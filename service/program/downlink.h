#pragma once
#include <chrono>
#include <cstdint>
#include <string>
#include <unordered_map>

namespace service {

// The players' way to the server. What comes whole counts for its network's day. Whoever sends much that never does is
// read slowly, so that the others find room on the line.
class Downlink {
public:
    using Time = std::chrono::steady_clock::time_point;

    // Until when to leave the rest unread, now that so many bytes have come.
    Time Receive(const std::string& network, std::int64_t bytes, Time now);
    // These were received as parts of a request that is whole now.
    void Forgive(const std::string& network, std::int64_t bytes, Time now);

private:
    std::unordered_map<std::string, Time> busyUntil;  // with what each network has sent in vain, at its pace
};

}
