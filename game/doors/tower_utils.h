#pragma once
#include "game/records/progress_data.h"

namespace config {
class BloodyTowerConfig;
}
namespace player_data {
class MainCharacterData;
}

namespace lobby {

// The tower's rules, by its table.
struct BloodyTowerUtils {
    using Hero = player_data::MainCharacterData;
    static Ref<config::BloodyTowerConfig> GetBloodyTowerConfig();
    static Ref<BloodyTowerProgressData> Progress();  // of the current hero

    // ---- It opens once, with its feature and the level of the first floor, and two red dots lead there
    static void CheckUnLockBloodyTower(BloodyTowerProgressData& progress, int level);
    static void CheckUnlockTower();  // for the current hero

    // ---- Floors
    static int GetHighestFloorPlayable();
    static int GetLevelRequiredToUnlockFloor(int floor);
    static bool IsEnoughLevel(int floor);  // the current hero's
    static int GetHighestFloorUnlocked(const Hero& hero);
    static int GetHighestClearedFloor(const Hero& hero);

    // ---- The day's entries. Entering asks for none of this: it costs one arena key.
    static int GetMaxEntryPerDay();
    static int GetFreeEntriesPerDay();
    static bool IsMaxEntryToday(const Hero& hero);
    static bool GetCurrentEntryCost(const Hero& hero, int& cost);  // true while it is a free one
    static int GetConfigEntryCost(int entry);
};

}
