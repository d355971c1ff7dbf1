#include "service/keepers.h"
#include "service/callers.h"
#include "service/query.h"
#include <algorithm>
#include <optional>

namespace service {

Texts Keepers::HeroesOf(const std::string& device, const std::string& account) {
    return database.AllTexts(
        "SELECT hero FROM kept_heroes WHERE device = ?1 "
        "OR device IN (SELECT device FROM account_devices WHERE account = ?2)",
        device, account);
}

bool Keepers::IsIn(std::string_view account, std::string_view device) {
    return database.Number("SELECT count(*) FROM account_devices WHERE account = ? AND device = ?", account, device) >
           0;
}

bool Keepers::IsKeptBy(const std::string& device, const std::string& account, std::string_view heroId) {
    return database.Number(
               "SELECT count(*) FROM kept_heroes WHERE hero = ?1 AND device IN "
               "(SELECT ?2 UNION SELECT device FROM account_devices WHERE account = ?3)",
               heroId, device, account) > 0;
}

// A hero who isn't here yet may be brought by those who were here first with heroes of his first device. That device
// may register later, by somebody who read its name: then it gets nothing that has the name of others' heroes.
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
    if (!caller.KeepsHero(heroId)) {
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

// A loan lasts while accounts lead to the borrower from the hero's first keeper, be it by way of other borrowers.
constexpr const char* endLoans = R"(
    WITH RECURSIVE rightful (device) AS (
        SELECT device FROM kept_heroes WHERE hero = ?1 AND NOT borrowed
        UNION SELECT theirs.device FROM rightful
        CROSS JOIN account_devices AS his ON his.device = rightful.device
        CROSS JOIN account_devices AS theirs ON theirs.account = his.account AND NOT theirs.former
        CROSS JOIN kept_heroes ON hero = ?1 AND kept_heroes.device = theirs.device)
    DELETE FROM kept_heroes WHERE hero = ?1 AND borrowed AND device NOT IN (SELECT device FROM rightful)
)";

void Keepers::EndLoans(const std::string& device, const std::string& account) {
    for (const std::string& hero : HeroesOf(device, account)) database.Do(endLoans, hero);
}

}
