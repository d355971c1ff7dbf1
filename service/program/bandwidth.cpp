/*
 * Shares a line's time among networks and their households. For each it keeps the moment until
 * which the bytes taken so far fill the line; Take pushes this on by what new bytes cost and tells
 * when they may pass. Send and Receive choose which use is charged and what a refusal means, and
 * leave the waiting to their caller.
 */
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

std::optional<Bandwidth::Time> Bandwidth::Use::Take(const Origin& who, std::int64_t bytes, Time now) {
    std::erase_if(networks, [now](const auto& entry) { return entry.second.asWhole <= now; });
    Network& network = networks.try_emplace(who.network, Network{now}).first->second;
    std::erase_if(network.households, [now](const auto& entry) { return entry.second <= now; });
    Time& household = network.households.try_emplace(who.household, now).first->second;
    const microseconds time = bytes * timeOfByte;
    const Time ofNetwork = network.asWhole + time;
    // With three households present, a byte costs its own household three times as much, so each
    // gets a third of the pace. The earlier end counts, so a modest household passes even if its
    // network is far behind.
    const Time ofHousehold = household + time * std::int64_t(network.households.size());
    const Time end = std::min(ofNetwork, ofHousehold);
    // Nothing is booked yet, so a refused answer costs nobody any time.
    if (end > now + mostAhead + mostDelay) return std::nullopt;
    network.asWhole = ofNetwork;
    household = ofHousehold;
    return std::max<Time>(now, end - mostAhead);
}

std::optional<Bandwidth::Time> Bandwidth::Send(const Origin& who, std::int64_t bytes, Time now) {
    if (bytes > mostSmall) return largeAnswers.Take(who, bytes + besideEach, now);
    return smallAnswers.Take(who, bytes + besideEach, now).value_or(now + smallAnswers.mostDelay);
}

Bandwidth::Time Bandwidth::Receive(const Origin& who, std::int64_t bytes, Time now) {
    return unfinishedRequests.Take(who, bytes, now).value_or(now + unfinishedRequests.mostDelay);
}

void Bandwidth::Forgive(const Origin& who, std::int64_t bytes, Time now) { Receive(who, -bytes, now); }

}
