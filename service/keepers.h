#pragma once
#include "service/database.h"
#include <string>

namespace service {

struct Caller;

// Says which devices may play which hero. A hero's id names his first device wherever a save takes him, and everybody
// can read it off a leaderboard. So he belongs to the device that showed him here first, his keeper, and may be played
// by all that have been in an account with it. A device that plays him without being in one any longer has borrowed
// him, and keeps him, too, until that account gets a new password.
class Keepers {
public:
    explicit Keepers(Database& database) : database(database) {}

    bool IsIn(std::string_view account, std::string_view device);                                   // or has been
    bool IsKeptBy(const std::string& device, const std::string& account, std::string_view heroId);  // or one in there
    bool MayPlay(const std::string& device, const std::string& heroId);  // "device_name_" is all heroes of that name
    Texts FriendsOf(const std::string& device);                          // with whom it shares an account, and itself
    // Whether nobody else was here before them with heroes of that first device.
    bool IsFirstFrom(const std::string& origin, const Texts& friends);
    bool IsPlayedElsewhere(const std::string& account, const std::string& heroId);  // by a friend
    void Note(const Caller& caller, const std::string& heroId);                     // whom he has just shown
    // End the loans of its heroes where no account leads to the borrower any longer.
    void EndLoansOfDevice(const std::string& device) { EndLoans(device, ""); }
    void EndLoansOfAccount(const std::string& account) { EndLoans("", account); }

private:
    Texts HeroesOf(const std::string& device, const std::string& account);
    void EndLoans(const std::string& device, const std::string& account);

    Database& database;
};

}
