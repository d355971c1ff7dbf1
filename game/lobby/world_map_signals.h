#pragma once
#include "engine/core/signal.h"
#include "game/lobby/world_map_utils.h"

// The ways to the world map, from any scene.
namespace lobby {

// TODO(dungeon): bind these two
class ShowWorldmapPopupSignal : public Signal<ShowWorldmapParameter> {};
class ShowNodeInfoPopupSignal : public Signal<int, bool> {};  // the node; whether closing it leads to the world map

}
