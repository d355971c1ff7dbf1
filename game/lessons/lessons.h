#pragma once
#include "game/tutorial/stages.h"

namespace tutorial {

// All groups, in the order in which they are offered a key. Their ids are kept in saves. Only the first class has any.
std::vector<Ref<ITutorialGroup>> MakeLessons(const ITutorialGroup::Hero& hero);

Ref<ITutorialGroup> MakeFirstDungeon(const ITutorialGroup::Hero& hero);

}
