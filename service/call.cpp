#include "service/call.h"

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

void Call::CheckVersion(std::string_view name) const {
    for (std::string_view piece : Split(query.Text(name), '.')) {
        std::optional<std::int64_t> number = WholeNumber(piece);
        if (!number || *number < 0) throw Refused{Refusal::BadVersion};
    }
}

}
