/*
 * Limits what an address may use in the 24 hours from its first use.
 */
#include "service/allowance.h"

namespace service {

constexpr std::int64_t day = 24LL * 3600 * 1000;

bool DailyAllowance::Take(const std::string& address, std::int64_t now, std::int64_t amount) {
    if (address.empty()) return true;
    std::erase_if(uses, [&](const auto& entry) {
        const std::int64_t end = entry.second.end;
        return end <= now || end > now + day;  // a clock was set back
    });
    Use& use = uses.try_emplace(address, Use{now + day}).first->second;
    // A refused amount takes nothing: with 10 allowed and 8 taken, 3 is refused but 2 still fits.
    if (amount > most - use.taken) return false;
    use.taken += amount;
    return true;
}

}
