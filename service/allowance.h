#pragma once
#include <cstdint>
#include <string>
#include <unordered_map>

namespace service {

// How often something may be done from one address in a day. Callers without an address, such as those on the server's
// own computer, may always.
class DailyAllowance {
public:
    explicit DailyAllowance(int most) : most(most) {}
    bool Take(const std::string& address, std::int64_t now);  // false when it is used up

private:
    struct Use {
        std::int64_t end;
        int count = 0;
    };
    int most;
    std::unordered_map<std::string, Use> uses;  // by address
};

}
