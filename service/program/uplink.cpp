#include "service/program/uplink.h"
#include <algorithm>

namespace service {

using std::chrono::milliseconds;
using std::chrono::seconds;

constexpr std::size_t bytesInAMillisecond = 512;  // to one network
constexpr seconds mostAhead{16};                  // of that, as long as the largest save takes
constexpr seconds mostPatience{20};               // of a game that waits for its answer
constexpr std::size_t besideEach = 1 << 10;       // its header, and a connection of its own
constexpr std::size_t mostSmall = 1 << 10;
constexpr seconds mostDelayOfSmall{2};

std::optional<Uplink::Time> Uplink::Begin(const std::string& network, std::size_t bytes, Time now) {
    const bool isSmall = bytes <= mostSmall;
    Accounts& accounts = isSmall ? small : large;
    std::erase_if(accounts, [now](const auto& entry) { return entry.second <= now; });
    Time& busyUntil = accounts.try_emplace(network, now).first->second;
    Time end = busyUntil + milliseconds((bytes + besideEach) / bytesInAMillisecond);
    if (isSmall) end = std::min<Time>(end, now + mostAhead + mostDelayOfSmall);
    if (end > now + mostAhead + mostPatience) return std::nullopt;
    busyUntil = end;
    return std::max<Time>(now, end - mostAhead);
}

}
