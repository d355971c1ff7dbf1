/*
 * Adds up what each address takes in a day shared by all, which begins with the first call after
 * the last one is over; TakenBy then empties the counts.
 */
#include "service/limits.h"

namespace service {

constexpr std::int64_t day = 24LL * 3600 * 1000;

std::int64_t& DailyAllowance::TakenBy(const std::string& address, std::int64_t now) {
    const bool isOver = now >= morning + day || now < morning;  // a clock was set back
    if (isOver) {
        taken.clear();
        morning = now;
    }
    return taken[address];
}

bool DailyAllowance::Has(const std::string& address, std::int64_t now, std::int64_t amount) {
    // Add may go beyond the limit: with 12 of 10 taken, -2 is left.
    return address.empty() || amount <= most - TakenBy(address, now);
}

bool DailyAllowance::Take(const std::string& address, std::int64_t now, std::int64_t amount) {
    if (!Has(address, now, amount)) return false;
    Add(address, now, amount);
    return true;
}

void DailyAllowance::Add(const std::string& address, std::int64_t now, std::int64_t amount) {
    if (!address.empty()) TakenBy(address, now) += amount;
}

}
