#include "service/heroes.h"
#include "service/json.h"
#include "service/query.h"
#include <algorithm>

namespace service {

using boost::json::object;
using boost::json::value;

constexpr std::size_t longestCountryCode = 8;

// As the game would write it, whatever the uploaded copy says.
static std::int64_t CountIn(const object& object, std::string_view member) {
    return std::clamp<std::int64_t>(NumberIn(object, member), 0, INT32_MAX);
}

static std::string TextIn(const object& object, std::string_view member) {
    const value* found = object.if_contains(member);
    return found && found->is_string() ? std::string(found->get_string()) : std::string();
}

void Heroes::Keep(Realm realm, const std::string& hero, const object& snapshot) {
    const value* country = snapshot.if_contains("CountryInfo");
    std::string countryCode = country && country->is_object() ? TextIn(country->get_object(), "CountryCode") : "";
    database.Do("INSERT OR REPLACE INTO heroes (realm, hero, country, class, level, power) VALUES (?, ?, ?, ?, ?, ?)",
                int(realm), hero, countryCode.substr(0, longestCountryCode), CountIn(snapshot, "groupId"),
                CountIn(snapshot, "level"), CountIn(snapshot, "power"));
}

bool Heroes::IsKnown(Realm realm, const std::string& hero) {
    return database.Number("SELECT count(*) FROM heroes WHERE realm = ? AND hero = ?", int(realm), hero) > 0;
}

Portrait Heroes::Of(Realm realm, const std::string& hero) {
    std::string name(NameOf(hero));
    Rows rows =
        database.Ask("SELECT country, class, level, power FROM heroes WHERE realm = ? AND hero = ?", int(realm), hero);
    if (!rows.Next()) return {.name = name, .country = {}};
    return {name, rows.Text(0), int(rows.Number(1)), int(rows.Number(2)), rows.Number(3)};
}

}
