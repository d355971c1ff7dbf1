#pragma once
#include "game/records/items/item_types.h"

namespace items {

// The tabs of the rune lists: four for one type each, two for all that fit a socket, one for the reforge runes.
ENUM(RuneInventoryTabType, OFFENSE = 0, DEFENSE, SURVIVAL, TACTIC, ALL_EQUIPPABLE_RUNE = 10, RUNE = 100, ORE = 200)

// What a reforge rolls anew.
ENUM(ReforgeType, REFORGE_SOCKET = 0, REFORGE_STAT_TYPE, REFORGE_STAT_VALUE, REFORGE_TIER, REFORGE_SKILL_TYPE,
     REFORGE_SKILL_LEVEL, Undefined = 100)

struct RuneRarityMethods {
    static bool IsLowest(RuneRarity rarity) { return rarity == RuneRarity::DAMAGED; }
    static bool IsHighest(RuneRarity rarity) { return rarity == RuneRarity::LEGENDARY; }
    static int IntValue(RuneRarity rarity) { return int(rarity); }
    static int Position(RuneRarity rarity);       // 1 for the lowest; 0 for what is no rarity
    static RuneRarity Higher(RuneRarity rarity);  // raises for the highest
    static RuneRarity Lower(RuneRarity rarity);   // raises for the lowest
};

struct RuneTypeExtends {
    static bool FitsSocket(RuneType type) { return type >= RuneType::OFFENSE && type <= RuneType::TACTIC; }
    static bool IsReforgeRune(RuneType type) {
        return type >= RuneType::REFORGE_SOCKET && type <= RuneType::REFORGE_SKILL_LEVEL;
    }
};

}
