#pragma once
#include <cstdint>
#include <string>
#include <unordered_map>

namespace service {

// How often something may be done from one address in a day, or how much of it. Callers without an address, such as
// those on the server's own computer, may always.
class DailyAllowance {
public:
    explicit DailyAllowance(std::int64_t most) : most(most) {}
    bool Has(const std::string& address, std::int64_t now, std::int64_t amount);       // so much is left
    bool Take(const std::string& address, std::int64_t now, std::int64_t amount = 1);  // false when less is left
    void Add(const std::string& address, std::int64_t now, std::int64_t amount);       // also beyond what is left

private:
    std::int64_t& TakenBy(const std::string& address, std::int64_t now);
    std::int64_t most, morning = 0;
    std::unordered_map<std::string, std::int64_t> taken;  // since then, by address
};

}
