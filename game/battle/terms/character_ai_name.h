#pragma once

namespace battle {

// The keys of the minds that steer heroes. The last field is the hero's group; an arena's first is its tier.
struct CharacterAIName {
    static constexpr const char* MAIN_CHARACTER_FORMAT = "MAIN_CHARACTER_{0}";
    static constexpr const char* MAIN_CHARACTER_MELEE = "MAIN_CHARACTER_MELEE";
    static constexpr const char* MAIN_CHARACTER_RANGE = "MAIN_CHARACTER_RANGE";
    static constexpr const char* MAIN_CHARACTER_CORPSE_FORMAT = "MAIN_CHARACTER_CORPSE_{0}";
    static constexpr const char* MAIN_CHARACTER_CORPSE_MELEE = "MAIN_CHARACTER_CORPSE_MELEE";
    static constexpr const char* MAIN_CHARACTER_CORPSE_RANGE = "MAIN_CHARACTER_CORPSE_RANGE";
    static constexpr const char* MAIN_CHARACTER_RAID_FORMAT = "MAIN_CHARACTER_RAID_{0}";
    static constexpr const char* MAIN_CHARACTER_ARENA_FORMAT = "MAIN_CHARACTER_ARENA_{0}_{1}";
};

}
