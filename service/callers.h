#pragma once
#include "service/database.h"
#include "service/keepers.h"
#include "service/query.h"
#include "service/service.h"
#include "service/turns.h"
#include <boost/json.hpp>
#include <map>
#include <unordered_map>

namespace service {

// What a sign-in, or a call to the database, ends with when it fails. The numbers travel to the game.
struct Denied {
    int status;  // of HTTP
    int code;
    const char* name;
};
inline constexpr Denied badRequest{400, 1, "BadRequest"};
inline constexpr Denied unknownToken{401, 1, "UnknownToken"};
inline constexpr Denied noRight{403, 1, "PermissionDenied"};
inline constexpr Denied wrongPassword{403, 12, "WrongPassword"};
inline constexpr Denied tooManyTries{429, 13, "TooManyRequests"};
inline constexpr Denied credentialUsed{409, 10, "CredentialAlreadyInUse"};
inline constexpr Denied emailUsed{409, 8, "EmailAlreadyInUse"};
inline constexpr Denied otherCredentials{409, 6, "AccountExistsWithDifferentCredentials"};

// A device that has proved itself, and the hash of the secret by which it did.
struct Proven {
    std::string device, key;
};

// A caller: a device, and the account that it has signed in to, if any.
struct Caller : Proven {
    std::string account = {};
    Keepers* keepers = nullptr;  // who know its heroes; few requests need them

    bool Owns(std::string_view deviceId) const;  // its own, and all that have signed in to the same account
    bool KeepsHero(std::string_view heroId) const;
    bool PlaysHero(std::string_view heroId) const;
    bool MayMeet(std::string_view heroId) const;  // others, but not himself on another device
};

// Devices prove themselves by a secret of their own and get a token for a while; the first secret that is seen for a
// device binds it. Accounts belong to people: an e-mail address with a password, or a player of the game services,
// whose names and passwords are kept here too. A new password leaves the account with its save and the heroes of all
// its devices, but these are out until they sign in again.
class Callers {
public:
    Callers(Database& database, std::string guestDomain, Report report)
        : database(database), guestDomain(std::move(guestDomain)), report(std::move(report)) {}

    Answer IssueToken(const boost::json::object& request, std::int64_t now);
    Proven DeviceWith(std::string_view token, std::int64_t now);  // or Denied
    // Denied once the operator has admitted another key. That may happen at any time: what a caller writes belongs into
    // one transaction with this.
    Caller Find(const Proven& proven);

    // One of the operations "auth/…", or Denied
    struct Attempt {
        const boost::json::object& request;
        Caller caller;
        std::int64_t now;
        std::unique_lock<Turns>& lock;  // released while a password is hashed
    };
    boost::json::value Authenticate(std::string_view operation, const Attempt& attempt);

    // The operator's side; false for somebody who was never here
    bool Admit(const std::string& device, const std::string& secretHash);
    bool HasPlayer(const std::string& name) { return HashFor(Kind::Player, name).has_value(); }
    bool ChangePassword(const std::string& player, const std::string& password);
    struct Shown {
        std::string name, device, details;
    };
    // Several players may have chosen this name. If nobody has, these are all heroes: a name may have letters that
    // nobody sees.
    std::vector<Shown> HeroesCalled(std::string_view name);
    void ShutOut(const std::string& device);  // and all that are signed in to its account, with their heroes

private:
    struct Tries {
        int count = 0;
        std::int64_t since = 0;
    };
    struct Player {
        std::string name, hashOfPassword;
        std::int64_t end;
    };
    enum class Kind { Email, Player };
    using Trial = std::pair<std::string, std::string>;  // of a password, by its hash, and the account's device, if any

    boost::json::value CreateEmailAccount(const Attempt& attempt);
    boost::json::value SignIn(const Attempt& attempt);
    boost::json::value SignInPlayer(const Attempt& attempt);
    boost::json::value Link(const Attempt& attempt);
    boost::json::value Enter(const Caller& caller, const std::string& account);

    std::string CheckPassword(Kind kind, const std::string& name, const Attempt& attempt);  // its hash
    std::string CreatePlayer(const std::string& name, const Attempt& attempt);              // the hash of his password
    void CheckIsUnchanged(Kind kind, const std::string& name, const std::string& hash);
    void CheckGuest(const std::string& email, const Caller& caller) const;
    std::string SubjectOf(std::string_view provider, const std::string& hash, const Attempt& attempt);
    std::string PlayerOf(const Attempt& attempt);
    std::optional<std::string> HashFor(Kind kind, const std::string& name);
    std::string AccountOf(std::string_view provider, const std::string& subject);
    std::string NewAccount(std::string_view provider, const std::string& subject, const Caller& caller);

    void ReportRefused(const std::string& device, const std::string& hash);
    std::string TokenFor(const Proven& proven, std::int64_t end) const;

    Database& database;
    Keepers keepers{database};
    std::string guestDomain;
    Report report;
    const std::string seal = RandomId() + RandomId();  // by which it knows its tokens
    std::unordered_map<std::string, Player> identityTokens;
    std::map<Trial, Tries> tries;  // of wrong passwords
};

}
