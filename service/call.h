#pragma once
#include "service/callers.h"
#include "service/query.h"
#include <functional>
#include <map>

namespace service {

// One call of a function: what was asked, by whom and when. A value that a function asks for and doesn't keep is only
// checked: the games send it.
struct Call {
    const Query& query;
    const Caller& caller;
    std::int64_t now;

    std::string OwnHero(std::string_view name) const;  // refuses a hero that isn't the caller's
    std::string AnyHero(std::string_view name) const;
    void CheckVersion(std::string_view name) const;

    // The season before `current` that a game shows and claims: the latest that still pays the hero, or else the last.
    // A claim that the game has begun may stand here already, though it hasn't heard so; that season still pays him.
    int PreviousSeason(int current, const std::function<bool(int season, bool isClaimBegun)>& pays) const;
};

// What can be called, by the names that stand in targets.
using Functions = std::map<std::string_view, std::function<boost::json::value(const Call&)>>;

template <class Owner>
auto Bound(Owner* owner, boost::json::value (Owner::*function)(const Call&)) {
    return [=](const Call& call) { return (owner->*function)(call); };
}

}
