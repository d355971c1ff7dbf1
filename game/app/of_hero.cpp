#include "game/app/of_hero.h"

namespace app {

static std::set<void (*)()> drops;

void DropWithHero(void (*drop)()) { drops.insert(drop); }

void BeginHero() {
    for (auto drop : std::exchange(drops, {})) drop();
}

}
