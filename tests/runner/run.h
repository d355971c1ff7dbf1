#pragma once
#include "engine/core/ref.h"
#include <string>

namespace battle {
class Entity;
}
namespace player_data {
class MainCharacterData;
}

// Into a dungeon and out of it, past the screens that lead there.
namespace runner {

inline constexpr double sceneChangeSeconds = 20;  // at the most

bool IsLoading();
bool IsInDungeon();     // also while it is set up
bool IsOnMainScreen();  // and something there can be touched

void LoadDungeon(int nodeId);  // free of stamina, and whether it is open or not
void WaitUntilLoaded();

void AlwaysDrop(int count);  // the next so many monsters of this run leave gear

void Fell(const engine::Ref<battle::Entity>& fighter, const engine::Ref<battle::Entity>& byWhom);  // if he is hit

void LeaveDungeon();   // for the main screen, whatever goes on
void WaitUntilLeft();  // fails when something of the run is left

// The battle's clock, and of each fighter his place, his health and how far his clips and particles have come.
std::string Snapshot();

// What a first victory adds to.
struct Belongings {
    int exp, soul, gear, stars;

    static Belongings Of(const player_data::MainCharacterData& hero);
    bool operator==(const Belongings&) const = default;
    bool HasWholeWin(const Belongings& before, int loot) const;
    std::string Text() const;
};

}
