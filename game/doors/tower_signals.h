#pragma once
#include "engine/core/signal.h"

namespace config {
class BloodyTowerFloorInfo;
}

// The way into the tower, step by step. The two screens can be asked for from any scene.
namespace lobby {
using namespace engine;

class ShowChallengeMapPopupSignal : public Signal<> {};
class ShowBloodyTowerPopupSignal : public Signal<> {};
class CheckEnterBloodyTowerFloorSignal : public Signal<int> {};  // a key, and room in the bag; by the floor's number
class EnterBloodyTowerSignal : public Signal<Ref<config::BloodyTowerFloorInfo>> {};

inline bool isChallengeMapShown = false;  // its screen says so here

}
