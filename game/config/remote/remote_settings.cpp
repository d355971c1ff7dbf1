/*
 * Answers questions about game settings from texts and numbers in the preferences. Settings that
 * hold several values are one text, which Pieces cuts up. The lock types are remembered after the
 * first answer, and the daily challenge falls back on the time of the event war.
 */
#include "game/config/remote/remote_settings.h"
#include "engine/core/text.h"
#include "engine/io/preferences.h"
#include "game/config/event_tables.h"
#include "game/records/row_key.h"
#include <map>

namespace config {

bool FirebaseRemoteConfigUtils::GetBool(std::string_view key) { return !GetString(key).empty(); }
int FirebaseRemoteConfigUtils::GetInt(std::string_view key) { return Preferences::GetInt(key); }
std::string FirebaseRemoteConfigUtils::GetString(std::string_view key) { return Preferences::GetString(key); }

bool FirebaseRemoteConfigUtils::IsDeathPenaltyEnabled(ScenarioDifficulty difficulty) {
    // A mode of 10 matches whatever the difficulty is; another mode matches just the difficulty of
    // that number. The switch must be on as well.
    static constexpr int everyDifficulty = 10;
    int mode = GetInt("death_penalty_mode");
    return (mode == everyDifficulty || mode == int(difficulty)) && GetBool("death_penalty_enabled");
}

// ---- Lists in one text

static std::vector<std::string> Pieces(std::string_view key, std::string_view separator) {
    auto text = FirebaseRemoteConfigUtils::GetString(key);
    // Spaces inside a piece go too, not only those around the separator.
    std::erase(text, ' ');
    return Split(text, separator);
}

ChallengeMapLockType FirebaseRemoteConfigUtils::GetChallengeMapLockType(ChallengeMapMode mode) {
    static std::map<ChallengeMapMode, ChallengeMapLockType> known;
    if (auto found = known.find(mode); found != known.end()) return found->second;
    auto pieces = Pieces("challenge_map_lock_type", ",");
    // A mode beyond the end of the list takes the first piece: with "1,0", DailyChallenge (3) gets
    // 1, which is Map.
    auto& ofMode = std::size_t(mode) < pieces.size() ? pieces[std::size_t(mode)] : pieces.front();
    return known[mode] = ChallengeMapLockType(ToNumber<int>(ofMode));
}

std::pair<std::string, std::string> FirebaseRemoteConfigUtils::GetDailyChallengeTime() {
    auto pieces = Pieces("dc_time", "|");
    // Unless there are exactly two pieces, the event war decides; without its time both texts are
    // empty.
    if (pieces.size() == 2) return {pieces[0], pieces[1]};
    auto* war = GetConfig<EventWarConfig>()->GetTimeInfo();
    return war ? std::pair(war->startTime, war->endTime) : std::pair<std::string, std::string>();
}

}
