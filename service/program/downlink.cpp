/*
 * Keeps for each network a time until which its unfinished bytes fill the line. The first 17
 * seconds of that are free: 20,000,000 bytes from idle take 20 seconds, so reading goes on after
 * 3.
 */
#include "service/program/downlink.h"
#include <algorithm>

namespace service {

using std::chrono::seconds;

constexpr std::chrono::microseconds timeOfByte{1};
constexpr seconds mostAhead{17};  // as long as two of the largest saves take
constexpr seconds mostDelay{40};  // no request has more time

Downlink::Time Downlink::Receive(const std::string& network, std::int64_t bytes, Time now) {
    std::erase_if(busyUntil, [now](const auto& entry) { return entry.second <= now; });
    Time& end = busyUntil.try_emplace(network, now).first->second;
    // Capped so that the wait is 40 seconds at most.
    end = std::min<Time>(end + bytes * timeOfByte, now + mostAhead + mostDelay);
    return std::max<Time>(now, end - mostAhead);
}

void Downlink::Forgive(const std::string& network, std::int64_t bytes, Time now) { Receive(network, -bytes, now); }

}
