#pragma once
#include "game/app/service.h"

namespace app {

void DropWithHero(void (*drop)());  // by this OfHero notes what ends with the hero

// What the game remembers of the selected hero alone, one object of each type: OfHero<CharacterLevelUpCacheData>().
// It is made when it is first asked for, and gone with the hero: ask again rather than keep it. A list of listeners in
// it is static, since screens may outlast the hero.
template <class T>
const Ref<T>& OfHero() {
    if (!Service::IsSet<T>()) {
        Service::Set<T>(Make<T>());
        DropWithHero(&Service::Unset<T>);
    }
    return Service::Get<T>();
}

void BeginHero();  // call this where another hero or account is selected: all of these begin anew

}
