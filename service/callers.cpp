/*
 * Proves devices by their secrets, hands them tokens and signs them in to accounts. A token is
 * checked by computing it again from the seal, the stored key and what it says itself. Credentials
 * lead from a provider and a subject to an account, passwords hold hashes by kind and name, and
 * the row of a device says which account it is signed in to. Hashing a password opens the lock of
 * the attempt, so other requests may change the database and the maps meanwhile, and the code
 * checks afterwards what it relies on.
 */
#include "service/callers.h"
#include <sodium.h>

namespace service {

using boost::json::object;
using boost::json::value;

constexpr std::int64_t minute = 60 * 1000;
constexpr std::int64_t tokenLife = 60 * minute;
constexpr std::int64_t identityLife = 10 * minute;
constexpr std::int64_t triesLife = 15 * minute;
constexpr int mostTries = 10;
constexpr std::size_t longestDevice = 64;
constexpr int mostAccounts = 50;  // of one device, and
constexpr int mostDevices = 100;  // of one account, that share their heroes

// Takes only a string of 1 to 200 bytes. A missing member, another type, an empty text or a longer
// one ends the request with badRequest.
static std::string Member(const object& request, std::string_view name) {
    const value* found = request.if_contains(name);
    if (!found || !found->is_string() || found->get_string().empty() || found->get_string().size() > 200) {
        throw badRequest;
    }
    return std::string(found->get_string());
}

// The lock is open during the slow hashing so that other requests go on, and it is held again
// before the throw and on return. Call it with no transaction open, or the work of others on the
// same database would fall into it.
static std::string HashPassword(const std::string& password, std::unique_lock<Turns>& lock) {
    lock.unlock();
    std::string hash = HashOfPassword(password);
    lock.lock();
    if (hash.empty()) throw std::bad_alloc();
    return hash;
}

// The strings must be the caller's own copies, not references into a map, since others may change
// the maps while the lock is open. The stored hash carries its own salt and cost, so verifying
// needs nothing else.
static bool Matches(const std::string& hash, const std::string& password, std::unique_lock<Turns>& lock) {
    lock.unlock();
    bool matches = crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0;
    lock.lock();
    return matches;
}

bool Caller::Owns(std::string_view deviceId) const { return deviceId == device || keepers->IsIn(account, deviceId); }

bool Caller::KeepsHero(std::string_view heroId) const { return keepers->IsKeptBy(device, account, heroId); }

bool Caller::MayMeet(std::string_view heroId) const {
    return !KeepsHero(heroId) || keepers->IsPlayedElsewhere(account, std::string(heroId));
}

bool Caller::PlaysHero(std::string_view heroId) const { return keepers->MayPlay(device, std::string(heroId)); }

Answer Callers::IssueToken(const object& request, std::int64_t now) {
    std::string device = Member(request, "device");
    const std::string secret = Member(request, "secret");
    const std::string hash = HashOf(secret);
    // A token is split at '_' and must give exactly three pieces, so a device with that letter in
    // its name could never use its token.
    bool isDevice =
        IsKey(device) && device.size() <= longestDevice && device.find('_') == device.npos && !IsBot(device);
    if (!isDevice) throw badRequest;
    const std::optional<std::string> known = database.Text("SELECT secret FROM devices WHERE device = ?", device);
    if (!known)
        database.Do("INSERT INTO devices (device, secret, account, came) VALUES (?, ?, '', ?)", device, hash, now);
    // ShutOut leaves a row with an empty secret. That still counts as known, so such a device
    // can't bind itself again with a new key but is refused here until Admit gives it one.
    if (known && *known != hash) {
        ReportRefused(device, hash);
        const object refusal{{"code", noRight.code}, {"name", noRight.name}, {"same", ProofOfServer(*known, secret)}};
        return {noRight.status, boost::json::serialize(refusal)};
    }
    // Ends lie on full hours. At 10:20 the division gives 10, so the token ends at 12:00; one
    // asked for at 10:59 has the same end and, with the same key, the same text. A token thus
    // lasts more than one hour and at most two.
    const std::int64_t end = (now / tokenLife + 2) * tokenLife;  // one token for all that a device asks for in an hour
    return {200, boost::json::serialize(object{{"token", TokenFor({device, hash}, end)}})};
}

// Each key has a line of its own, or the operator would only read of the one that came first.
void Callers::ReportRefused(const std::string& device, const std::string& hash) {
    const bool isFromTheGame = device.find_first_not_of("0123456789abcdef") == device.npos;  // else it may be any words
    if (!isFromTheGame) return report("a device with another key than before is refused");
    std::string heroes;
    for (const std::string& hero : database.AllTexts("SELECT hero FROM kept_heroes WHERE device = ? LIMIT 5", device))
        heroes.append(heroes.empty() ? "" : ", ").append(NameOf(hero));
    // The empty secret is the mark of ShutOut, which also deletes the heroes, so here the report
    // says what happened to the device rather than whom it keeps.
    const bool isShutOut = database.Text("SELECT secret FROM devices WHERE device = ?", device) == "";
    const std::string whose = isShutOut ? "was shut out" : "has " + (heroes.empty() ? "no heroes" : heroes);
    const std::string reason = isShutOut ? "To have its player back" : "If its player's game names this key";
    report("the key " + NameOfKey(hash) + " is refused: its device " + whose + ". " + reason +
           ", let it in by --admit " + device + ":" + hash);
}

// It says whose it is and until when, and nobody else can make one. So the server keeps none, and however many are
// asked for, a friend's still counts.
std::string Callers::TokenFor(const Proven& proven, std::int64_t end) const {
    // For the end 7200000 and the device ab this gives the hash, then _7200000_ab. The key goes
    // into the hash but isn't shown, so a new key ends the earlier tokens of a device at once. The
    // seal is drawn for each Callers object, so after a restart all devices need new tokens.
    const std::string said = std::to_string(end) + '_' + proven.device;
    return HashOf(seal + proven.key + said) + '_' + said;
}

// Takes the same time wherever the first difference lies, so timing doesn't tell how much of a
// guess was right. sodium_memcmp reads the same number of bytes from both, hence the sizes are
// compared first.
static bool IsSame(std::string_view secret, std::string_view guess) {
    return secret.size() == guess.size() && sodium_memcmp(secret.data(), guess.data(), secret.size()) == 0;
}

// The end and the device are only claims until the whole token has been computed again from them
// and the stored key: changing either gives another hash. An end that isn't a number becomes 0,
// which is long past.
Proven Callers::DeviceWith(std::string_view token, std::int64_t now) {
    const std::vector<std::string_view> pieces = Split(token, '_');
    if (pieces.size() != 3) throw unknownToken;
    const std::int64_t end = WholeNumber(pieces[1]).value_or(0);
    const std::string device(pieces[2]);
    const std::optional<std::string> key = database.Text("SELECT secret FROM devices WHERE device = ?", device);
    if (end <= now || !key || !IsSame(TokenFor({device, *key}, end), token)) throw unknownToken;
    return {device, *key};
}

// Device and key are looked up together, so a request that was proved before its key was replaced
// fails here. An empty account means that the device isn't signed in. The result points to the
// keepers of this object and must not outlive it.
Caller Callers::Find(const Proven& proven) {
    const std::optional<std::string> account =
        database.Text("SELECT account FROM devices WHERE device = ? AND secret = ?", proven.device, proven.key);
    if (!account) throw unknownToken;
    return {proven, *account, &keepers};
}

// Takes the hash of the secret, as the devices table holds it, not the secret itself. The new key,
// the sign-out and the end of old ties and loans stand or fall together, so the new holder never
// gets in with an account that somebody else used on this device.
bool Callers::Admit(const std::string& device, const std::string& secretHash) {
    Transaction transaction(database);
    database.Do("DELETE FROM account_devices WHERE device = ?", device);  // another may have signed in with it
    keepers.EndLoansOfDevice(device);
    const int found = database.Do("UPDATE devices SET secret = ?, account = '' WHERE device = ?", secretHash, device);
    transaction.Commit();
    return found > 0;
}

// Hashing comes before the transaction and keeps that short. Identity tokens given out for the old
// password need no clearing, because PlayerOf compares their hash with the stored one.
bool Callers::ChangePassword(const std::string& player, const std::string& password) {
    const std::string hash = HashOfPassword(password);
    if (hash.empty()) throw std::bad_alloc();
    Transaction transaction(database);
    const int found =
        database.Do("UPDATE passwords SET hash = ? WHERE kind = ? AND name = ?", hash, int(Kind::Player), player);
    const std::string account = AccountOf("games", player);
    if (!account.empty()) {
        database.Do("DELETE FROM credentials WHERE account = ? AND (provider, subject) <> ('games', ?)", account,
                    player);  // another way in may be a stranger's
        database.Do("UPDATE devices SET account = '' WHERE account = ?", account);
        // The rows stay, so the account still knows its devices, but a former one counts as a
        // stranger's in CheckPassword until Enter clears the mark at its next sign-in.
        database.Do("UPDATE account_devices SET former = 1 WHERE account = ?", account);
        keepers.EndLoansOfAccount(account);
    }
    transaction.Commit();
    return found > 0;
}

// All heroes of arena and raid, each with the device that has shown him last.
constexpr const char* shownHeroes =
    "(SELECT hero, device FROM last_players UNION "
    "SELECT hero, device FROM raiders WHERE hero NOT IN (SELECT hero FROM last_players))";

std::vector<Callers::Shown> Callers::HeroesCalled(std::string_view name) {
    std::vector<Shown> heroes;
    // The inner select gives only its first row, so the stars are those of the hero's latest
    // season. The LEFT JOIN keeps heroes without a row in heroes, whose level and power then read
    // 0. Names are compared afterwards, since NameOf gets them from the hero's id.
    for (Rows rows = database.Ask(
             std::string("SELECT hero, device, format('level %d, power %d, stars %d, here since %s', max(level), "
                         "max(power), (SELECT stars FROM duellists WHERE hero = shown.hero ORDER BY season DESC), "
                         "datetime(came / 1000, 'unixepoch', 'localtime')) FROM ") +
             shownHeroes + " AS shown JOIN devices USING (device) LEFT JOIN heroes USING (hero) GROUP BY hero");
         rows.Next();)
        heroes.push_back({std::string(NameOf(rows.Text(0))), rows.Text(1), rows.Text(2)});
    const auto isOther = [&](const Shown& hero) { return hero.name != name; };
    if (!std::ranges::all_of(heroes, isOther)) std::erase_if(heroes, isOther);
    return heroes;
}

void Callers::ShutOut(const std::string& device) {
    Transaction transaction(database);
    // The first half puts the device itself on the list even if it isn't signed in. The test for
    // an empty account matters: without it, shutting out one device that isn't signed in would
    // take all others that aren't.
    const Texts his = database.AllTexts(
        "SELECT ?1 UNION SELECT devices.device FROM devices JOIN devices AS shown USING (account) "
        "WHERE shown.device = ?1 AND account <> ''",
        device);
    for (const std::string& each : his) {
        database.Do("UPDATE devices SET secret = '' WHERE device = ?", each);
        const std::string ofIt = std::string("SELECT hero FROM ") + shownHeroes + " WHERE device = ?";
        // The heroes are read into a list before the deletes touch the same tables. Only those
        // last shown by this device go; one that another device has shown since stays, unless that
        // device is on the list too.
        for (const std::string& hero : database.AllTexts(ofIt, each)) {
            for (const char* realm : {"arena", "raid"})
                database.Do("DELETE FROM tree WHERE path = ?",
                            realm + std::string("/usersData/mainCharactersData/") + hero);
            for (const char* table : {"heroes", "duellists", "raiders", "kept_heroes", "last_players"})
                database.Do("DELETE FROM " + std::string(table) + " WHERE hero = ?", hero);
        }
    }
    transaction.Commit();
}

value Callers::Authenticate(std::string_view operation, const Attempt& attempt) {
    if (operation == "create") return CreateEmailAccount(attempt);
    if (operation == "signIn") return SignIn(attempt);
    if (operation == "player") return SignInPlayer(attempt);
    if (operation == "link") return Link(attempt);
    // Only the device's current account is emptied. Its row in account_devices stays, so
    // CheckPassword still treats it as one of the account's own.
    if (operation == "signOut") {
        database.Do("UPDATE devices SET account = '' WHERE device = ?", attempt.caller.device);
        return nullptr;
    }
    throw Denied{404, 1, "NotFound"};
}

// An address that everybody can read off a leaderboard must not open a guest's account.
void Callers::CheckGuest(const std::string& email, const Caller& caller) const {
    // A guest's address is his device, '@' and the guest domain, and only that device may use it.
    // The last '@' counts, so for a@b@domain the device would have to be a@b.
    std::size_t at = email.rfind('@');
    bool isGuest = at != email.npos && email.substr(at + 1) == guestDomain;
    if (isGuest && email.substr(0, at) != caller.device) throw noRight;
}

value Callers::CreateEmailAccount(const Attempt& attempt) {
    std::string email = Member(attempt.request, "email");
    std::string password = Member(attempt.request, "password");
    CheckGuest(email, attempt.caller);
    if (HasControlLetter(email)) throw badRequest;
    if (HashFor(Kind::Email, email)) throw emailUsed;
    std::string hash = HashPassword(password, attempt.lock);
    Transaction transaction(database);
    // The first look spares a needless hash; this one finds an address that another request took
    // while the lock was open. A throw from here on rolls everything back.
    if (HashFor(Kind::Email, email)) throw emailUsed;
    std::string account = NewAccount("password", email, attempt.caller);
    database.Do("INSERT INTO passwords (kind, name, hash) VALUES (?, ?, ?)", int(Kind::Email), email, hash);
    value user = Enter(attempt.caller, account);
    transaction.Commit();
    return user;
}

// The operator may change a password at any time, so within the transaction nothing counts that was read before it.
value Callers::SignIn(const Attempt& attempt) {
    const std::string provider = Member(attempt.request, "provider");
    std::string hash;
    if (provider == "password") {
        const std::string email = Member(attempt.request, "email");
        CheckGuest(email, attempt.caller);
        hash = CheckPassword(Kind::Email, email, attempt);
    }
    Transaction transaction(database);
    const std::string subject = SubjectOf(provider, hash, attempt);
    std::string account = AccountOf(provider, subject);
    // Anonymous callers and players get their account at the first sign-in. So does an e-mail
    // address whose credential ChangePassword has removed: its password still works, but it opens
    // a new account.
    if (account.empty()) account = NewAccount(provider, subject, attempt.caller);
    value user = Enter(attempt.caller, account);
    transaction.Commit();
    return user;
}

std::string Callers::SubjectOf(std::string_view provider, const std::string& hash, const Attempt& attempt) {
    if (provider == "anonymous") return attempt.caller.device;
    if (provider == "games") return PlayerOf(attempt);
    if (provider != "password") throw badRequest;
    std::string email = Member(attempt.request, "email");
    CheckIsUnchanged(Kind::Email, email, hash);
    return email;
}

// A name that is taken opens nothing, or a new player who chooses the same password would land in somebody's account.
// But the answer may have been lost: then the caller's own device has made this account, and asks for it again.
std::string Callers::CreatePlayer(const std::string& name, const Attempt& attempt) {
    if (HasControlLetter(name)) throw badRequest;
    if (!HashFor(Kind::Player, name)) {
        const std::string hash = HashPassword(Member(attempt.request, "password"), attempt.lock);
        // If another request took the name during the hashing, nothing is added, and the code goes
        // on as for any taken name.
        const int added = database.Do("INSERT OR IGNORE INTO passwords (kind, name, hash, device) VALUES (?, ?, ?, ?)",
                                      int(Kind::Player), name, hash, attempt.caller.device);
        if (added) return hash;
    }
    const bool isHis = database.Text("SELECT device FROM passwords WHERE kind = ? AND name = ?", int(Kind::Player),
                                     name) == attempt.caller.device;
    if (!isHis) throw otherCredentials;
    try {
        return CheckPassword(Kind::Player, name, attempt);
    } catch (const Denied& denied) {
        // A wrong password for his own name looks like a taken name to the game. Other failures,
        // such as too many tries, pass through unchanged.
        if (denied.code == wrongPassword.code) throw otherCredentials;
        throw;
    }
}

// This doesn't sign the device in. It gives a token for ten minutes, which SignIn with the
// provider "games", or Link, turns back into the player's name.
value Callers::SignInPlayer(const Attempt& attempt) {
    const std::string name = Member(attempt.request, "name");
    const value* create = attempt.request.if_contains("create");
    const bool isNew = create && create->is_bool() && create->get_bool();
    const std::string hash = isNew ? CreatePlayer(name, attempt) : CheckPassword(Kind::Player, name, attempt);
    std::erase_if(identityTokens, [&](const auto& entry) { return entry.second.end <= attempt.now; });
    std::string token = RandomId();
    identityTokens[token] = {name, hash, attempt.now + identityLife};
    return object{{"token", token}};
}

value Callers::Link(const Attempt& attempt) {
    Transaction transaction(database);
    // The account is read again within the transaction, because the one in the attempt may be out
    // of date.
    const std::string account = Find(attempt.caller).account;
    if (account.empty()) throw noRight;
    const std::string name = PlayerOf(attempt);
    if (!AccountOf("games", name).empty()) throw credentialUsed;
    database.Do("INSERT INTO credentials (provider, subject, account) VALUES ('games', ?, ?)", name, account);
    transaction.Commit();
    return nullptr;
}

value Callers::Enter(const Caller& caller, const std::string& account) {
    const bool isLetIn = database.Do("UPDATE devices SET account = ? WHERE device = ? AND secret = ?", account,
                                     caller.device, caller.key) > 0;
    if (!isLetIn) throw noRight;  // while his password was checked, the operator has admitted another key
    // A device beyond either limit is signed in all the same, but gets no new row and so doesn't
    // count as one of the account's devices. Former rows don't count towards the account's 100,
    // but do towards the device's 50. Signing in again clears the mark of a former row.
    database.Do(
        "INSERT INTO account_devices (account, device) SELECT ?1, ?2 "
        "WHERE (SELECT count(*) FROM account_devices WHERE account = ?1 AND NOT former) < ?3 "
        "AND (SELECT count(*) FROM account_devices WHERE device = ?2 AND account <> ?1) < ?4 "
        "ON CONFLICT (account, device) DO UPDATE SET former = 0",
        account, caller.device, mostDevices, mostAccounts);
    return object{{"id", account}};
}

// A device of the account has tries of its own, so that nobody who guesses locks its player out there.
std::string Callers::CheckPassword(Kind kind, const std::string& name, const Attempt& attempt) {
    const auto& [request, caller, now, lock] = attempt;
    const std::string password = Member(request, "password");
    // The absolute value also drops entries that lie far in the future after the clock was set
    // back, which would otherwise block for too long.
    std::erase_if(tries, [&](const auto& entry) { return std::abs(now - entry.second.since) >= triesLife; });
    const std::optional<std::string> hash = HashFor(kind, name);
    if (!hash) throw wrongPassword;
    const std::string account = AccountOf(kind == Kind::Email ? "password" : "games", name);
    const bool isHis =
        database.Number("SELECT count(*) FROM account_devices WHERE account = ? AND device = ? AND NOT former", account,
                        caller.device) > 0;
    // The hash in the key starts a new count for a new password. All devices that aren't the
    // account's own share the one entry with an empty device.
    const Trial trial{*hash, isHis ? caller.device : ""};
    // The try is counted before the password is checked, since the lock opens there and many
    // guesses at once would otherwise pass the limit. Tries 1 to 10 are checked and the 11th is
    // refused, until 15 minutes after the first; later tries don't move that start.
    if (++tries.try_emplace(trial, Tries{0, now}).first->second.count > mostTries) {
        report("somebody has tried too many wrong passwords for an account");
        throw tooManyTries;
    }
    if (!Matches(*hash, password, lock)) throw wrongPassword;
    // Erased by key, as another request may have swept the entry while the lock was open.
    tries.erase(trial);
    return *hash;
}

std::optional<std::string> Callers::HashFor(Kind kind, const std::string& name) {
    return database.Text("SELECT hash FROM passwords WHERE kind = ? AND name = ?", int(kind), name);
}

// A name that is gone has no hash, which differs from any given one, so it ends in wrongPassword
// too.
void Callers::CheckIsUnchanged(Kind kind, const std::string& name, const std::string& hash) {
    if (HashFor(kind, name) != hash) throw wrongPassword;
}

// Call it in the same transaction as Enter, or a failure between them would leave a credential for
// an account that no device has entered.
std::string Callers::NewAccount(std::string_view provider, const std::string& subject, const Caller& caller) {
    const std::int64_t accounts =
        database.Number("SELECT count(*) FROM account_devices WHERE device = ?", caller.device);
    if (accounts >= mostAccounts) throw tooManyTries;
    std::string account = RandomId();
    database.Do("INSERT INTO credentials (provider, subject, account) VALUES (?, ?, ?)", provider, subject, account);
    return account;
}

std::string Callers::AccountOf(std::string_view provider, const std::string& subject) {
    return database.Text("SELECT account FROM credentials WHERE provider = ? AND subject = ?", provider, subject)
        .value_or("");
}

std::string Callers::PlayerOf(const Attempt& attempt) {
    auto found = identityTokens.find(Member(attempt.request, "token"));
    // Only SignInPlayer sweeps old tokens, so one that has ended may still be found here and its
    // time must be checked.
    if (found == identityTokens.end() || found->second.end <= attempt.now) throw wrongPassword;
    const Player& player = found->second;
    CheckIsUnchanged(Kind::Player, player.name, player.hashOfPassword);
    return player.name;
}

}
