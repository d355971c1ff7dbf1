#include "service/keepers.h"
#include "service/callers.h"
#include "service/query.h"
#include <algorithm>
#include <optional>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

namespace service {

Texts Keepers::HeroesOf(const std::string& device, const std::string& account) {
    return database.AllTexts(
        "SELECT hero FROM kept_heroes WHERE device = ?1 "
        "OR device IN (SELECT device FROM account_devices WHERE account = ?2)",
        device, account);
}

// A hero who isn't here yet may be brought by those who were here first with heroes of his first device. That device
// may register later, by a stranger who read its name: then it gets nothing that has the name of others' heroes.
bool Keepers::MayPlay(const std::string& device, const std::string& heroId) {
    const std::string origin(DeviceOf(heroId));
    if (!IsKey(origin) || IsBot(origin)) return false;
    const Texts friends = FriendsOf(device);
    const auto isFriend = [&](const std::string& keeper) { return friends.contains(keeper); };
    const Texts keepers = database.AllTexts("SELECT device FROM kept_heroes WHERE hero = ?", heroId);
    if (!keepers.empty()) return std::ranges::any_of(keepers, isFriend);
    if (IsFirstFrom(origin, friends)) return true;
    const std::string name = origin + '_' + std::string(NameOf(heroId));
    const Texts namesakes = database.AllTexts("SELECT device FROM kept_heroes WHERE hero BETWEEN ? AND ?", name + '_',
                                              name + char('_' + 1));
    return namesakes.empty() ? isFriend(origin) : std::ranges::any_of(namesakes, isFriend);
}

bool Keepers::IsFirstFrom(const std::string& origin, const Texts& friends) {
    const std::optional<std::string> first = database.Text("SELECT device FROM first_here WHERE origin = ?", origin);
    return !first || friends.contains(*first);
}

Texts Keepers::FriendsOf(const std::string& device) {
    return database.AllTexts(
        "SELECT ?1 UNION SELECT theirs.device FROM account_devices AS mine "
        "JOIN account_devices AS theirs USING (account) WHERE mine.device = ?1 AND NOT mine.former",
        device);
}

// Once two friends have signed in on each other's device, both may play each other's heroes. This one's copy came from
// another account, and the device that sent it is still in one.
bool Keepers::IsPlayedElsewhere(const std::string& account, const std::string& heroId) {
    return !account.empty() && database.Number(
                                   "SELECT count(*) FROM last_players JOIN devices USING (device) WHERE hero = ?1 "
                                   "AND last_players.account NOT IN ('', ?2) AND devices.account NOT IN ('', ?2)",
                                   heroId, account) > 0;
}

void Keepers::Note(const Caller& caller, const std::string& heroId) {
    const std::string_view first = DeviceOf(heroId);
    if (!caller.heroes.contains(heroId)) {
        database.Do(
            "INSERT INTO kept_heroes (hero, device, borrowed) "
            "VALUES (?1, ?2, EXISTS (SELECT 1 FROM kept_heroes WHERE hero = ?1))",
            heroId, caller.Owns(first) ? first : caller.device);
        database.Do(
            "INSERT OR IGNORE INTO first_bringers (origin, device) "
            "SELECT ?1, ?2 WHERE NOT EXISTS (SELECT 1 FROM devices WHERE device = ?1)",
            first, caller.device);
    }
    database.Do("INSERT OR REPLACE INTO last_players (hero, device, account) VALUES (?, ?, ?)", heroId, caller.device,
                caller.account);
}

namespace {

// A loan lasts while accounts lead to the borrower from the hero's first keeper, be it by way of other borrowers.
// Strangers may have lent each other thousands, each to thousands. So the accounts of a device are read once for all
// heroes, and each account is asked once for a hero.
class Loans {
public:
    explicit Loans(Database& database) : database(database) {}

    void EndOf(const std::string& hero) {
        const Texts first = DevicesWith(hero, false), borrowers = DevicesWith(hero, true);
        std::unordered_map<std::string_view, std::vector<std::string_view>> borrowersIn;  // an account
        for (const std::string& borrower : borrowers) {
            for (const std::string& account : AccountsOf(borrower).current) borrowersIn[account].push_back(borrower);
        }
        std::unordered_set<std::string_view> ended(borrowers.begin(), borrowers.end());
        std::vector<std::string_view> rightful(first.begin(), first.end());
        while (!rightful.empty()) {
            const Accounts& accounts = AccountsOf(rightful.back());
            rightful.pop_back();
            for (const std::string& account : accounts.all) {
                for (std::string_view borrower : std::exchange(borrowersIn[account], {}))
                    if (ended.erase(borrower)) rightful.push_back(borrower);
            }
        }
        for (std::string_view borrower : ended)
            database.Do("DELETE FROM kept_heroes WHERE hero = ? AND device = ?", hero, borrower);
    }

private:
    struct Accounts {
        std::vector<std::string> all, current;  // that a device has been in, and in which it still is
    };

    Texts DevicesWith(const std::string& hero, bool isBorrowed) {
        return database.AllTexts("SELECT device FROM kept_heroes WHERE hero = ? AND borrowed = ?", hero, isBorrowed);
    }

    const Accounts& AccountsOf(std::string_view device) {
        const auto [found, isNew] = known.try_emplace(std::string(device));
        Accounts& accounts = found->second;
        if (!isNew) return accounts;
        for (Rows rows = database.Ask("SELECT account, former FROM account_devices WHERE device = ?", device);
             rows.Next();) {
            accounts.all.push_back(rows.Text(0));
            if (!rows.Number(1)) accounts.current.push_back(rows.Text(0));
        }
        return accounts;
    }

    Database& database;
    std::unordered_map<std::string, Accounts> known;  // by device
};

}

void Keepers::EndLoans(const std::string& device, const std::string& account) {
    Loans loans(database);
    for (const std::string& hero : HeroesOf(device, account)) loans.EndOf(hero);
}

}
