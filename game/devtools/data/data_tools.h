#pragma once
#include "engine/ui/controls.h"
#include "game/records/character_data.h"
#include "game/records/progress_data.h"

// Change what a hero has, for tests. Nothing is saved here: that is up to the caller.
namespace devtools {
using namespace engine;

// The current hero's way over the world map. A node that his record lacks stays locked.
class WorldMapTest : public Component {
    RECORD(WorldMapTest, Component)
    FIELD(lobby::NodeStatus, star) = lobby::NodeStatus::UNLOCKED;
    FIELD(int, nodeId) = 0;  // a dungeon's
    void UnlockAllNode();
    void SetStarToAllNode();
    void SetStarToNode();
};

// Makes a hero one of another class. What he wears is rolled anew for it, of the same tier and rarity.
class ChangeCharacterGroup {
public:
    explicit ChangeCharacterGroup(Ref<player_data::MainCharacterData> mainCharacterData)
        : mainCharacterData(std::move(mainCharacterData)) {}
    Ref<player_data::MainCharacterData> Act(int toGroupId);  // raises for an unknown class, which he then has

private:
    Ref<player_data::MainCharacterData> mainCharacterData;
};

// In a battle: sets the boss's health to the percentage typed in.
class TestBossHp : public Component {
    RECORD(TestBossHp, Component)
    FIELD(Ref<TextInput>, input);

protected:
    void OnCreate() override;

private:
    static void SetHealth(const std::string& percentage);
};

}
