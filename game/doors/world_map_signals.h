#pragma once
#include "engine/core/signal.h"
#include "game/records/scenario_difficulty.h"

// The way from anywhere over the world map and a node into its dungeon.
namespace lobby {
using namespace engine;

ENUM(ShowWorldMapType, CurrentNode = 0, HighestNode, SpecificNode)

struct ShowWorldmapOptions {
    bool showInfo = false;  // with the node's popup open
    int specificNodeId = 0;
    bool enableInterstitialAds = false;
};

// On which node the world map opens; that is settled when this is made.
struct ShowWorldmapParameter : ShowWorldmapOptions {
    ShowWorldmapParameter() = default;
    ShowWorldmapParameter(ShowWorldMapType type, const ShowWorldmapOptions& options = {});

    ShowWorldMapType type = ShowWorldMapType::CurrentNode;
    int nodeTarget = 0;

private:
    int GenerateNodeTarget();
};

class ShowWorldmapPopupSignal : public Signal<ShowWorldmapParameter> {};  // leaves a battle for it
class ReshowWorldMapSignal : public Signal<> {};                          // as it was left
class ChangeScenarioDifficultySignal : public Signal<config::ScenarioDifficulty> {};

// The node, and whether closing its popup leads to the world map.
class ShowNodeInfoPopupSignal : public Signal<int, bool> {};

class CheckEnterNodeSignal : public Signal<int> {};  // enters the node, or tells the player why not
class EnterDungeonSignal : public Signal<int> {};    // pays for the run and loads it

// ---- After a defeat
ENUM(DungeonDeathPenaltyType, FirstDeath = 0, LostForever)
struct DungeonDeathPenaltyPopupParameter {
    DungeonDeathPenaltyType type = DungeonDeathPenaltyType::FirstDeath;
    Callback<> confirmCallBack = {};
};
class ShowDungeonDeathPenaltyPopupSignal : public Signal<DungeonDeathPenaltyPopupParameter> {};

}
