#pragma once

namespace soak {

// On the main screen no way is shown before its dungeon is cleared, and those that stay are shown from then on.
void CheckGates();

}
