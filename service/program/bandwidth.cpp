#include "service/program/bandwidth.h"
#include <algorithm>

namespace service {

using std::chrono::microseconds;
using std::chrono::seconds;

constexpr seconds mostAhead{17};  // as long as the largest save takes to leave, or two of them to come
constexpr std::int64_t mostSmall = 1 << 10;
constexpr std::int64_t besideEach = 1 << 10;  // an answer's header, and a connection of its own

Bandwidth::Bandwidth(seconds timeOfRequest)
    : smallAnswers{microseconds(2), seconds(2)},
      largeAnswers{microseconds(2), seconds(20)},  // a game waits no longer
      unfinishedRequests{microseconds(1), timeOfRequest} {}

std::optional<Bandwidth::Time> Bandwidth::Use::Take(const std::string& network, std::int64_t bytes, Time now) {
    std::erase_if(busyUntil, [now](const auto& entry) { return entry.second <= now; });
    Time& end = busyUntil.try_emplace(network, now).first->second;
    const Time next = end + bytes * timeOfByte;
    if (next > now + mostAhead + mostDelay) return std::nullopt;
    end = next;
    return std::max<Time>(now, end - mostAhead);
}

std::optional<Bandwidth::Time> Bandwidth::Send(const std::string& network, std::int64_t bytes, Time now) {
    if (bytes > mostSmall) return largeAnswers.Take(network, bytes + besideEach, now);
    return smallAnswers.Take(network, bytes + besideEach, now).value_or(now + smallAnswers.mostDelay);
}

Bandwidth::Time Bandwidth::Receive(const std::string& network, std::int64_t bytes, Time now) {
    return unfinishedRequests.Take(network, bytes, now).value_or(now + unfinishedRequests.mostDelay);
}

void Bandwidth::Forgive(const std::string& network, std::int64_t bytes, Time now) { Receive(network, -bytes, now); }

}
