#include "service/heroes.h"
#include "service/json.h"
#include "service/query.h"
#include <sodium.h>
#include <algorithm>
#include <cmath>
#include <functional>
#include <ranges>

namespace service {

using boost::json::object;
using boost::json::value;
using Numbers = Heroes::Numbers;

constexpr std::size_t longestCountryCode = 8;
constexpr std::size_t homesToDrawFrom = 5;
constexpr std::size_t heroesToDrawFrom = 8;  // of one home, where a whole family may play
constexpr int mostOffers = 100;              // that are remembered
constexpr std::size_t playersInARow = 3;

// As the game would write it, whatever the uploaded copy says.
static std::int64_t CountIn(const object& object, std::string_view member) {
    return std::clamp<std::int64_t>(NumberIn(object, member), 0, INT32_MAX);
}

static std::string TextIn(const object& object, std::string_view member) {
    const value* found = object.if_contains(member);
    return found && found->is_string() ? std::string(found->get_string()) : std::string();
}

void Heroes::Keep(Realm realm, const std::string& hero, const object& snapshot, const std::string& device) {
    const value* country = snapshot.if_contains("CountryInfo");
    std::string countryCode = country && country->is_object() ? TextIn(country->get_object(), "CountryCode") : "";
    const std::string home =
        database.Text("SELECT coalesce(network, device) FROM devices WHERE device = ?", device).value_or("");
    const std::int64_t turn =
        1 + database.Number("SELECT max(turn) FROM heroes WHERE realm = ? AND home = ? AND turn IS NOT 0", int(realm),
                            home);
    database.Do(
        "INSERT OR REPLACE INTO heroes (realm, hero, country, class, level, power, home, turn) "
        "VALUES (?, ?, ?, ?, ?, ?, ?, ?)",
        int(realm), hero, countryCode.size() > longestCountryCode ? "" : countryCode, CountIn(snapshot, "groupId"),
        CountIn(snapshot, "level"), CountIn(snapshot, "power"), home, turn);
    if (home.empty()) return;
    database.Do(
        "UPDATE heroes SET turn = 0 WHERE realm = ?1 AND home = ?2 AND turn IS NOT 0 AND turn <= "
        "(SELECT turn FROM heroes WHERE realm = ?1 AND home = ?2 AND turn IS NOT 0 ORDER BY turn DESC LIMIT 1 OFFSET "
        "?3)",
        int(realm), home, limits::heroesToMeet);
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

void Heroes::SettleRanks(int settled, int ended) {
    for (const auto& [realm, table] : {std::pair(Realm::Arena, "duellists"), std::pair(Realm::Raid, "raiders")})
        database.Do(std::string("UPDATE ") + table + " SET final_home = home FROM heroes WHERE heroes.hero = " + table +
                        ".hero AND realm = ? AND turn IS NOT 0 AND season > ? AND season <= ?",
                    int(realm), settled, ended);
}

std::string Heroes::SomeOf(const std::string& people) {
    const std::string inTurn = "SELECT * FROM (" + people + " AND turn IS NOT 0 AND home ", end = " ORDER BY home)";
    return inTurn + ">= ?1" + end + " UNION ALL " + inTurn + "< ?1" + end + " LIMIT 300";
}

double Heroes::PowerApart(std::int64_t one, std::int64_t other) {
    return std::abs(std::log2(double(std::max<std::int64_t>(one, 1)) / double(std::max<std::int64_t>(other, 1))));
}

Heroes::Numbers Heroes::Offers(Realm realm, const std::string& hero) {
    Numbers numbers;
    for (Rows rows = database.Ask("SELECT other, number FROM offers WHERE realm = ? AND hero = ?", int(realm), hero);
         rows.Next();)
        numbers[rows.Text(0)] = rows.Number(1);
    return numbers;
}

Heroes::Numbers Heroes::OffersOfHomes(Realm realm, const std::string& hero) {
    Numbers numbers;
    for (Rows rows = database.Ask("SELECT coalesce(nullif(home, ''), other), max(number) FROM offers "
                                  "LEFT JOIN (SELECT realm, hero AS other, home FROM heroes) USING (realm, other) "
                                  "WHERE realm = ? AND hero = ? GROUP BY 1",
                                  int(realm), hero);
         rows.Next();)
        numbers[rows.Text(0)] = rows.Number(1);
    return numbers;
}

static bool IsBotsTurn(const Numbers& offers) {
    std::vector<std::pair<std::int64_t, bool>> latest;  // each with its number and whether it was a bot
    for (auto& [other, number] : offers) latest.emplace_back(number, IsBot(other));
    std::ranges::sort(latest, std::greater());
    return latest.size() >= playersInARow &&
           std::ranges::none_of(latest | std::views::take(playersInARow) | std::views::values, std::identity());
}

static const std::string& KeyOfHome(const Candidate& candidate) {
    return candidate.home.empty() ? candidate.hero : candidate.home;
}

// Among people each third draw is of all homes, or friends who are less near would never meet where strangers bring
// heroes from many homes.
static std::string AnyOfNearestHomes(const std::vector<Candidate>& nearestFirst) {
    std::vector<std::string> homes;
    for (const Candidate& candidate : nearestFirst)
        if (std::ranges::find(homes, KeyOfHome(candidate)) == homes.end()) homes.push_back(KeyOfHome(candidate));
    const bool hasBots = std::ranges::any_of(nearestFirst, IsBot, &Candidate::hero);
    const bool isOfAll = !hasBots && randombytes_uniform(3) == 0;
    const std::size_t count = isOfAll ? homes.size() : std::min(homes.size(), homesToDrawFrom);
    return homes[randombytes_uniform(std::uint32_t(count))];
}

static std::int64_t NumberOf(const std::string& who, const Numbers& offers) {
    const auto found = offers.find(who);
    return found == offers.end() ? 0 : found->second;
}

template <class Key>
static void KeepLowest(std::vector<Candidate>& candidates, Key key) {
    const auto lowest = key(std::ranges::min(candidates, {}, key));
    std::erase_if(candidates, [&](const Candidate& candidate) { return key(candidate) != lowest; });
}

static std::string AnyOfNearest(Heroes::Realm realm, std::vector<Candidate> candidates, const Numbers& offers,
                                const Numbers& offersOfHomes) {
    auto last = [&](const Candidate& candidate) { return NumberOf(candidate.hero, offers); };
    auto lastOfHome = [&](const Candidate& candidate) { return NumberOf(KeyOfHome(candidate), offersOfHomes); };
    const bool homesWait = realm == Heroes::Realm::Raid && randombytes_uniform(2) == 0;
    KeepLowest(candidates, [&](const Candidate& candidate) {
        return std::tuple(homesWait ? lastOfHome(candidate) : last(candidate), candidate.rank, lastOfHome(candidate));
    });
    std::ranges::stable_sort(candidates, {}, &Candidate::distance);
    const std::string home = AnyOfNearestHomes(candidates);
    std::erase_if(candidates, [&](const Candidate& candidate) { return KeyOfHome(candidate) != home; });
    KeepLowest(candidates, last);
    const std::size_t nearest = std::min(candidates.size(), heroesToDrawFrom);
    return candidates[randombytes_uniform(std::uint32_t(nearest))].hero;
}

std::string Heroes::Draw(Realm realm, const std::string& hero, std::vector<Candidate> candidates) {
    if (candidates.empty()) throw Refused{Refusal::Internal};
    const Numbers offers = Offers(realm, hero);
    auto isBot = [](const Candidate& candidate) { return IsBot(candidate.hero); };
    if (IsBotsTurn(offers) && std::ranges::any_of(candidates, isBot)) std::erase_if(candidates, std::not_fn(isBot));
    const std::string drawn = AnyOfNearest(realm, std::move(candidates), offers, OffersOfHomes(realm, hero));

    std::int64_t number = 1;
    for (auto& [other, last] : offers) number = std::max(number, last + 1);
    database.Do("INSERT OR REPLACE INTO offers (realm, hero, other, number) VALUES (?, ?, ?, ?)", int(realm), hero,
                drawn, number);
    database.Do("DELETE FROM offers WHERE realm = ? AND hero = ? AND number <= ?", int(realm), hero,
                number - mostOffers);
    return drawn;
}

void Heroes::ForgetOffers(Realm realm, const std::string& hero, Last last) {
    const auto offers = Offers(realm, hero);
    if (offers.empty()) return;
    const auto& [other, number] = *std::ranges::max_element(offers, {}, [](auto& offer) { return offer.second; });
    const bool isForgottenToo = last == Last::ComesAgain && !IsBot(other);
    database.Do("DELETE FROM offers WHERE realm = ? AND hero = ? AND number < ?", int(realm), hero,
                number + isForgottenToo);
}

}
