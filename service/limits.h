#pragma once
#include <cstdint>
#include <string>
#include <unordered_map>

namespace service {

// What one address may do, however many devices and heroes are made up there. Of IPv6 a whole network counts as one.
// How all share the line stands in program/bandwidth.h, and who waits for whom in program/lane.h.
namespace limits {

// In a day
inline constexpr std::int64_t partsOfRoom = 10;       // of which it fills one
inline constexpr std::int64_t partsOfLastRoom = 16;   // of which it fills one, once the server is full
inline constexpr std::int64_t newDevices = 100;       // as many as a school has
inline constexpr std::int64_t sharedVictories = 100;  // in raids, for the chests that all open together
inline constexpr std::int64_t leastGifts = 10;        // of one code: a family's
inline constexpr std::int64_t partsOfGifts = 10;      // of a code for many, of which it uses one: a school's

// In a quarter of an hour, of wrong passwords for one account
inline constexpr int triesOfHousehold = 10;  // or of a device that knows the account
inline constexpr int triesOfNetwork = 30;    // by strangers of all its households
inline constexpr int triesOfAll = 100;       // by strangers from everywhere

inline constexpr int connectionsInASecond = 100;  // the others wait before they are read
inline constexpr int heroesToMeet = 30;           // the last that it has shown: others search and rank only these
inline constexpr int heroesOnALeaderboard = 8;    // the best of these

}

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
