#pragma once
#include "tests/soak/soak.h"

namespace soak {

// Wins one dungeon fifty times and sells the loot. After the last run as many scene objects must live as after the
// twentieth, and hardly more memory be in use.
Result RepeatOneDungeon();

}
