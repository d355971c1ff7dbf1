/*
 * Holds two sets of callbacks, each emptied before its callbacks run, so one noted meanwhile waits
 * for the next run.
 */
#include "game/app/of_hero.h"

namespace app {

using Drops = std::set<void (*)()>;
static Drops ofHero, ofPlay;

static void Drop(Drops& drops) {
    for (auto drop : std::exchange(drops, {})) drop();
}

void DropWithHero(void (*drop)()) { ofHero.insert(drop); }
void DropWithPlay(void (*drop)()) { ofPlay.insert(drop); }
void BeginHero() { Drop(ofHero); }
void BeginPlay() { Drop(ofPlay); }

}
