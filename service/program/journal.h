#pragma once
#include <chrono>
#include <map>
#include <mutex>
#include <string>

namespace service {

// The operator's log. However often the same thing happens, it is told once a minute, with the number of times that
// were passed over. What stands before a colon says what it is, the rest may differ.
class Journal {
public:
    void Tell(const std::string& fault);  // from any thread

private:
    using Clock = std::chrono::steady_clock;
    struct Kind {
        Clock::time_point told;
        int passedOver = 0;
    };

    std::mutex guard;
    std::map<std::string, Kind, std::less<>> kinds;
};

}
