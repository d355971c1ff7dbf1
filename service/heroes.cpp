/*
 * Stores what is shown of a hero, and draws from candidates whom he meets next. Draw reads the
 * numbered offers made to him so far, narrows the candidates by them and writes the one drawn back
 * under the next number, so each draw depends on the earlier ones. ForgetOffers clears that
 * memory, except for the latest offer where it has to wait.
 */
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

constexpr std::size_t longestCountryCode = 8;
constexpr std::size_t heroesToDrawFrom = 5;
constexpr int mostOffers = 100;  // that are remembered
constexpr std::size_t playersInARow = 3;

// As the game would write it, whatever the uploaded copy says.
static std::int64_t CountIn(const object& object, std::string_view member) {
    // 5000000000 becomes 2147483647 and -3 becomes 0, so Of can narrow class and level to int
    // without loss.
    return std::clamp<std::int64_t>(NumberIn(object, member), 0, INT32_MAX);
}

static std::string TextIn(const object& object, std::string_view member) {
    const value* found = object.if_contains(member);
    return found && found->is_string() ? std::string(found->get_string()) : std::string();
}

void Heroes::Keep(Realm realm, const std::string& hero, const object& snapshot) {
    const value* country = snapshot.if_contains("CountryInfo");
    std::string countryCode = country && country->is_object() ? TextIn(country->get_object(), "CountryCode") : "";
    // A country code of more than 8 bytes is dropped whole, not cut.
    database.Do("INSERT OR REPLACE INTO heroes (realm, hero, country, class, level, power) VALUES (?, ?, ?, ?, ?, ?)",
                int(realm), hero, countryCode.size() > longestCountryCode ? "" : countryCode,
                CountIn(snapshot, "groupId"), CountIn(snapshot, "level"), CountIn(snapshot, "power"));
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

double Heroes::PowerApart(std::int64_t one, std::int64_t other) {
    // 4000 against 1000 gives 2, in either order. Less than 1 counts as 1, since a ratio with 0
    // has no finite logarithm.
    return std::abs(std::log2(double(std::max<std::int64_t>(one, 1)) / double(std::max<std::int64_t>(other, 1))));
}

Heroes::Numbers Heroes::Offers(Realm realm, const std::string& hero) {
    Numbers numbers;
    for (Rows rows = database.Ask("SELECT other, number FROM offers WHERE realm = ? AND hero = ?", int(realm), hero);
         rows.Next();)
        numbers[rows.Text(0)] = rows.Number(1);
    return numbers;
}

static bool IsBotsTurn(const std::map<std::string, std::int64_t>& offers) {
    std::vector<std::pair<std::int64_t, bool>> latest;  // each with its number and whether it was a bot
    for (auto& [other, number] : offers) latest.emplace_back(number, IsBot(other));
    std::ranges::sort(latest, std::greater());
    // Offers 7, 6 and 5 that all went to players make it a bot's turn; with a bot among them, or
    // fewer than three offers, it isn't.
    return latest.size() >= playersInARow &&
           std::ranges::none_of(latest | std::views::take(playersInARow) | std::views::values, std::identity());
}

std::string Heroes::Draw(Realm realm, const std::string& hero, std::vector<Candidate> candidates) {
    if (candidates.empty()) throw Refused{Refusal::Internal};
    const Numbers offers = Offers(realm, hero);
    auto isBot = [](const Candidate& candidate) { return IsBot(candidate.hero); };
    // Without a bot among the candidates the turn is passed over, or nobody would be left.
    if (IsBotsTurn(offers) && std::ranges::any_of(candidates, isBot)) std::erase_if(candidates, std::not_fn(isBot));
    auto turn = [&](const Candidate& candidate) {
        const auto offer = offers.find(candidate.hero);
        // The offer's number counts before the rank: somebody of rank 1 who was never offered
        // gives (0, 1) and comes before one of rank 0 with offer 4, who gives (4, 0).
        return std::pair(offer == offers.end() ? 0 : offer->second, candidate.rank);
    };
    const auto first = turn(std::ranges::min(candidates, {}, turn));
    // The smallest itself stays, so the count below is at least 1.
    std::erase_if(candidates, [&](const Candidate& candidate) { return turn(candidate) != first; });
    std::ranges::stable_sort(candidates, {}, &Candidate::distance);
    // Among people each third draw is of all, or friends who are less near would never meet.
    const bool isOfAll = std::ranges::none_of(candidates, isBot) && randombytes_uniform(3) == 0;
    // Of 12 who are left, this draws from the nearest 5 or, in a draw of all, from all 12.
    const std::size_t count = isOfAll ? candidates.size() : std::min(candidates.size(), heroesToDrawFrom);
    const std::string drawn = candidates[randombytes_uniform(std::uint32_t(count))].hero;

    std::int64_t number = 1;
    for (auto& [other, last] : offers) number = std::max(number, last + 1);
    database.Do("INSERT OR REPLACE INTO offers (realm, hero, other, number) VALUES (?, ?, ?, ?)", int(realm), hero,
                drawn, number);
    // With number 101 the offer numbered 1 goes, and 2 to 101 may stay.
    database.Do("DELETE FROM offers WHERE realm = ? AND hero = ? AND number <= ?", int(realm), hero,
                number - mostOffers);
    return drawn;
}

void Heroes::ForgetOffers(Realm realm, const std::string& hero, Last last) {
    const auto offers = Offers(realm, hero);
    if (offers.empty()) return;
    const auto& [other, number] = *std::ranges::max_element(offers, {}, [](auto& offer) { return offer.second; });
    const bool isForgottenToo = last == Last::ComesAgain && !IsBot(other);
    // Of offers 3, 4 and 5, those below 5 go and the last stays. If that is a player who may come
    // again, the bound is 6 and all go; the next draw then starts at 1.
    database.Do("DELETE FROM offers WHERE realm = ? AND hero = ? AND number < ?", int(realm), hero,
                number + isForgottenToo);
}

}
