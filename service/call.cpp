/*
 * Checks the values that a game sends with a call, throwing Refused for a bad one, and picks which
 * earlier season a game is to show.
 */
#include "service/call.h"
#include <algorithm>

namespace service {

std::string Call::AnyHero(std::string_view name) const {
    const std::string& hero = query.Text(name);
    if (!IsHeroId(hero)) throw Refused{Refusal::BadParameter};
    return hero;
}

std::string Call::OwnHero(std::string_view name) const {
    std::string hero = AnyHero(name);
    if (!caller.PlaysHero(hero)) throw Refused{Refusal::BadParameter};
    return hero;
}

int Call::PreviousSeason(int current, const std::function<bool(int, bool)>& pays) const {
    const std::string begun = query.Optional("claimsBegun");  // "none", or seasons; former games only know the last
    const std::vector<std::string_view> claims = Split(begun, ',');
    // With current 5 and "4,3" begun, it asks about 4, 3, 2 and 1 in turn, the first two as begun
    // claims, and takes the first that pays, or else 4. An empty value skips the search.
    for (int season = begun.empty() ? 0 : current - 1; season > 0; --season)
        if (pays(season, std::ranges::count(claims, std::to_string(season)) > 0)) return season;
    return current - 1;
}

void Call::CheckVersion(std::string_view name) const {
    for (std::string_view piece : Split(query.Text(name), '.')) {
        std::optional<std::int64_t> number = WholeNumber(piece);
        if (!number || *number < 0) throw Refused{Refusal::BadVersion};
    }
}

}
