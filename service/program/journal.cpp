#include "service/program/journal.h"
#include <iostream>

namespace service {

void Journal::Tell(const std::string& fault) {
    const Clock::time_point now = Clock::now();
    std::lock_guard lock(guard);
    auto [found, isNew] = kinds.try_emplace(fault.substr(0, fault.find(':')), Kind{now});
    Kind& kind = found->second;
    if (!isNew && now - kind.told < std::chrono::minutes(1)) {
        ++kind.passedOver;
        return;
    }
    std::cerr << fault;
    if (kind.passedOver) std::cerr << " (and " << kind.passedOver << " times since it was told last)";
    std::cerr << std::endl;
    kind = {now};
}

}
