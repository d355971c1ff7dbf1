#include "service/heroes.h"
#include "service/callers.h"
#include "service/query.h"

namespace service {

using boost::json::object;
using boost::json::value;

value Parsed(std::string_view json) {
    boost::json::parse_options options;
    options.max_depth = 100;
    boost::system::error_code error;
    value parsed = boost::json::parse(json, error, {}, options);
    if (error) throw badRequest;
    return parsed;
}

std::int64_t NumberIn(const object& object, std::string_view member) {
    const value* found = object.if_contains(member);
    if (!found || !found->is_number()) return 0;
    boost::system::error_code inexact;
    return found->to_number<std::int64_t>(inexact);
}

static std::string TextIn(const object& object, std::string_view member) {
    const value* found = object.if_contains(member);
    return found && found->is_string() ? std::string(found->get_string()) : std::string();
}

void Heroes::Keep(Realm realm, const std::string& hero, const object& snapshot) {
    const value* country = snapshot.if_contains("CountryInfo");
    std::string countryCode = country && country->is_object() ? TextIn(country->get_object(), "countryCode") : "";
    database.Do(
        "INSERT OR REPLACE INTO heroes (realm, hero, name, country, class, level, power) "
        "VALUES (?, ?, ?, ?, ?, ?, ?)",
        int(realm), hero, TextIn(snapshot, "displayName"), countryCode, NumberIn(snapshot, "groupId"),
        NumberIn(snapshot, "level"), NumberIn(snapshot, "power"));
}

bool Heroes::IsKnown(Realm realm, const std::string& hero) {
    return database.Number("SELECT count(*) FROM heroes WHERE realm = ? AND hero = ?", int(realm), hero) > 0;
}

Portrait Heroes::Of(Realm realm, const std::string& hero) {
    Rows rows = database.Ask("SELECT name, country, class, level, power FROM heroes WHERE realm = ? AND hero = ?",
                             int(realm), hero);
    if (!rows.Next()) return {.name = std::string(NameOf(hero)), .country = {}};
    return {rows.Text(0), rows.Text(1), int(rows.Number(2)), int(rows.Number(3)), rows.Number(4)};
}

}
