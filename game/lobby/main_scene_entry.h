#pragma once
#include "engine/scene/context.h"

namespace lobby {
using namespace engine;

// Leads to the main scene, or goes on at once when the game is already there: with whether the loading screen shows the
// hero, what follows, and whether an advertisement may come first.
class CheckAndLoadMainSceneSignal : public Signal<bool, Callback<>, int> {};
class TapToPlaySignal : public Signal<> {};  // validates the account, and play begins with its selected hero

}
