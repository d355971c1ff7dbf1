#pragma once
#include "engine/core/signal.h"
#include "engine/scene/scene.h"
#include "game/records/scenario_difficulty.h"

namespace config {
class DungeonConfig;
}
namespace player_data {
class DeathLocation;
class MainCharacterData;
}

namespace dungeon {
using namespace engine;

bool HasDeathPenalty(config::ScenarioDifficulty difficulty);  // the two hardest, unless it is switched off

// The death penalty of one run. A hero who loses leaves all his soul at a tombstone; he gets it back by walking there
// in a later run and winning that. One tombstone too many, and the oldest is gone for good, but an empty one before any
// that holds soul.
class HellModeLogic : public Object {
public:
    HellModeLogic(Ref<config::DungeonConfig> dungeonConfig, Ref<player_data::MainCharacterData> mainCharacterData,
                  int capacity);
    static Ref<HellModeLogic> OfRun();  // none outside the campaign
    static bool IsDefeatCostly();       // in this run

    bool IsHellModeEnableWithId(int dungeonId) const;
    void OnDungeonStart(int dungeonId);  // raises its tombstones
    void Update();
    int OnDungeonWin(int dungeonId);  // the soul to give back
    void OnDungeonLose(int dungeonId);

    int GetDeathLocationsCount() const;
    bool IsJustRemoveOldestLocation() const;

private:
    // Waits for the hero to reach one tombstone.
    struct Tracker {
        void Update();
        Ref<GameObject> tombstone;
        Ref<player_data::DeathLocation> deathLocation;
        Ref<GameObject> hero;
        bool collected = false;
    };

    void RaiseTombstone(const Ref<GameObject>& source, const Ref<player_data::DeathLocation>& location);

    Ref<config::DungeonConfig> dungeonConfig;
    Ref<player_data::MainCharacterData> mainCharacterData;
    int capacity;
    std::vector<Tracker> trackers;
    int counter = 0;
};

// A step of an adventure's set-up, after the hero has come.
class InitHellModeLogicCommand : public Command {
    void Execute() override;
};

}
