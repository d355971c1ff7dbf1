/*
 * Writes faults to stderr, grouped by the text before their first colon, or by the whole text if
 * there is none.
 */
#include "service/program/journal.h"
#include <iostream>

namespace service {

void Journal::Tell(const std::string& fault) {
    const Clock::time_point now = Clock::now();
    std::lock_guard lock(guard);
    std::erase_if(kinds, [&](const auto& kind) { return now - kind.second.told > std::chrono::hours(1); });
    auto [found, isNew] = kinds.try_emplace(fault.substr(0, fault.find(':')), Kind{now});
    Kind& kind = found->second;
    if (!isNew && now - kind.told < std::chrono::minutes(1)) {
        ++kind.passedOver;
        return;
    }
    // With 4 passed over, this one is the fifth, so the line says 5.
    if (kind.passedOver) std::cerr << "(" << kind.passedOver + 1 << " times) ";
    std::cerr << fault << std::endl;  // which may end in a command to copy
    kind = {now};
}

}
