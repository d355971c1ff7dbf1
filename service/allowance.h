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
    bool Take(const std::string& address, std::int64_t now, std::int64_t amount = 1);  // false when less is left

private:
    struct Use {
        std::int64_t end;
        std::int64_t taken = 0;
    };
    std::int64_t most;
    std::unordered_map<std::string, Use> uses;  // by address
};

}
