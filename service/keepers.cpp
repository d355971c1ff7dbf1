#include "service/keepers.h"
#include "service/callers.h"
#include "service/query.h"
#include <algorithm>

namespace service {

Texts Keepers::HeroesOf(const std::string& device, const std::string& account) {
    return database.AllTexts(
        "SELECT hero FROM kept_heroes WHERE device = ?1 "
        "OR device IN (SELECT device FROM account_devices WHERE account = ?2)",
        device, account);
}

// One who isn't here yet may come from his first device, or by whoever has brought others from there: neither can prove
// to be his player.
bool Keepers::MayPlay(const std::string& device, const std::string& heroId) {
    const std::string origin(DeviceOf(heroId));
    if (!IsKey(origin) || IsBot(origin)) return false;
    const std::string last = heroId.ends_with('_') ? heroId + char('9' + 1) : heroId;
    Texts keepers = database.AllTexts("SELECT device FROM kept_heroes WHERE hero BETWEEN ? AND ?", heroId, last);
    if (keepers.empty())
        keepers = database.AllTexts(
            "SELECT device FROM devices WHERE device = ? "
            "UNION SELECT device FROM kept_heroes WHERE hero BETWEEN ? AND ?",
            origin, origin + '_', origin + char('_' + 1));
    const Texts friends = database.AllTexts(
        "SELECT ?1 UNION SELECT theirs.device FROM account_devices AS mine "
        "JOIN account_devices AS theirs USING (account) WHERE mine.device = ?1 AND NOT mine.former",
        device);
    return keepers.empty() || std::ranges::any_of(keepers, [&](auto& keeper) { return friends.contains(keeper); });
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
    if (!caller.heroes.contains(heroId))
        database.Do(
            "INSERT INTO kept_heroes (hero, device, borrowed) "
            "VALUES (?1, ?2, EXISTS (SELECT 1 FROM kept_heroes WHERE hero = ?1))",
            heroId, caller.Owns(first) ? first : caller.device);
    database.Do("INSERT OR REPLACE INTO last_players (hero, device, account) VALUES (?, ?, ?)", heroId, caller.device,
                caller.account);
}

// A loan lasts while accounts lead to the borrower from the hero's first keeper, be it by way of other borrowers.
// Strangers may have lent each other thousands. So no other heroes are looked at, and the ways between keepers are
// sought once for all heroes.
void Keepers::EndLoans(const std::string& device, const std::string& account) {
    database.Do(
        "WITH RECURSIVE theirs (hero) AS (SELECT hero FROM kept_heroes WHERE device = ?1 "
        "OR device IN (SELECT device FROM account_devices WHERE account = ?2)), "
        "ways (keeper, borrower) AS MATERIALIZED ("
        "SELECT DISTINCT mine.device, other.device FROM account_devices AS mine "
        "JOIN account_devices AS other USING (account) WHERE NOT other.former "
        "AND mine.device IN (SELECT device FROM kept_heroes WHERE hero IN theirs)), "
        "rightful (hero, device) AS ("
        "SELECT hero, device FROM kept_heroes WHERE NOT borrowed AND hero IN theirs "
        "UNION SELECT hero, borrower.device FROM rightful JOIN kept_heroes AS borrower USING (hero) "
        "WHERE (rightful.device, +borrower.device) IN ways) "  // + keeps it from going through all ways for each hero
        "DELETE FROM kept_heroes WHERE (hero, device) IN ("
        "SELECT hero, device FROM kept_heroes WHERE borrowed AND hero IN theirs "
        "EXCEPT SELECT hero, device FROM rightful)",
        device, account);
}

}
