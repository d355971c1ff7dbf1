#pragma once
#include "game/app/service.h"

namespace app {

void DropWithHero(void (*drop)());  // by these OfHero and OfPlay note what ends
void DropWithPlay(void (*drop)());

template <class T>
const Ref<T>& Remembered(void (*note)(void (*drop)())) {
    if (!Service::IsSet<T>()) {
        Service::Set<T>(Make<T>());
        note(&Service::Unset<T>);
    }
    return Service::Get<T>();
}

// What the game remembers of the selected hero alone, one object of each type: OfHero<CharacterLevelUpCacheData>().
// It is made when it is first asked for, and gone with the hero: ask again rather than keep it. A list of listeners in
// it is static, since screens may outlast the hero.
template <class T>
const Ref<T>& OfHero() {
    return Remembered<T>(DropWithHero);
}

// The same for what a visit to the title ends as well.
template <class T>
const Ref<T>& OfPlay() {
    return Remembered<T>(DropWithPlay);
}

void BeginHero();  // call this where another hero or account is selected: all of his begin anew
void BeginPlay();  // call this where play begins, also with the same hero

}
