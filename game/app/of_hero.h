#pragma once
#include "game/app/service.h"

namespace app {

void DropWithHero(void (*drop)());

// The service of this type that knows only the selected hero: OfHero<CharacterLevelUpCacheData>(). It is made at its
// first use.
template <class T>
const Ref<T>& OfHero() {
    if (!Service::IsSet<T>()) {
        Service::Set<T>(Make<T>());
        DropWithHero(&Service::Unset<T>);
    }
    return Service::Get<T>();
}

void BeginHero();  // another hero or account was selected: all of these begin anew

}
