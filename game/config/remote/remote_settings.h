#pragma once
#include "game/records/scenario_difficulty.h"
#include <string>
#include <utility>

namespace config {

ENUM(ChallengeMapMode, Tower = 0, Arena, Raid, DailyChallenge)
ENUM(ChallengeMapLockType, Level = 0, Map)

// Switches and settings that are kept in the preferences, each under its own key.
class FirebaseRemoteConfigUtils {
public:
    static bool GetBool(std::string_view key);  // on when any text is there, "false" too
    static int GetInt(std::string_view key);
    static std::string GetString(std::string_view key);

    static bool IsGiftCodeEnabled() { return GetBool("giftcode_enable"); }
    static bool IsDeathPenaltyEnabled(ScenarioDifficulty difficulty);
    // The first answer holds until the game ends.
    static ChallengeMapLockType GetChallengeMapLockType(ChallengeMapMode mode);
    static std::pair<std::string, std::string> GetDailyChallengeTime();  // start and end of the event war, as texts
};

}
