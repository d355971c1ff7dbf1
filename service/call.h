#pragma once
#include "service/callers.h"
#include "service/query.h"

namespace service {

// One call of a function: what was asked, by whom and when.
struct Call {
    const Query& query;
    const Caller& caller;
    std::int64_t now;

    std::string OwnHero(std::string_view name) const;  // refuses a hero that isn't the caller's
    std::string AnyHero(std::string_view name) const;
    void CheckVersion(std::string_view name) const;
};

}
