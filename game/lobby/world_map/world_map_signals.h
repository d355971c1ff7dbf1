#pragma once
#include "engine/core/signal.h"
#include "game/lobby/world_map/world_map_utils.h"

// The way from anywhere over the world map and a node into its dungeon.
namespace lobby {
using namespace engine;

class ShowWorldmapPopupSignal : public Signal<ShowWorldmapParameter> {};  // leaves a battle for it
class ReshowWorldMapSignal : public Signal<> {};                          // as it was left
class ChangeScenarioDifficultySignal : public Signal<config::ScenarioDifficulty> {};

// The node, and whether closing its popup leads to the world map.
class ShowNodeInfoPopupSignal : public Signal<int, bool> {};

class CheckEnterNodeSignal : public Signal<int> {};  // enters the node, or tells the player why not
class EnterDungeonSignal : public Signal<int> {};    // pays for the run and loads it

}
