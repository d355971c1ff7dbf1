/*
 * Reads switches, numbers and lists from the preferences and turns them into answers for the game.
 * GetString is the base for switches and, through Pieces, for lists. GetChallengeMapLockType keeps
 * its answers in a static map, so a later change of that preference doesn't reach a mode already
 * asked for.
 */
#include "game/config/remote_settings.h"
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
    static constexpr int everyDifficulty = 10;
    int mode = GetInt("death_penalty_mode");
    // Both settings must agree: a matching mode has no effect while the switch has no text.
    return (mode == everyDifficulty || mode == int(difficulty)) && GetBool("death_penalty_enabled");
}

static std::vector<std::string> Pieces(std::string_view key, std::string_view separator) {
    auto text = FirebaseRemoteConfigUtils::GetString(key);
    // Lets a list be written as "1, 0, 1" and still give bare numbers.
    std::erase(text, ' ');
    return Split(text, separator);
}
ChallengeMapLockType FirebaseRemoteConfigUtils::GetChallengeMapLockType(ChallengeMapMode mode) {
    static std::map<ChallengeMapMode, ChallengeMapLockType> known;
    auto found = known.find(mode);
    if (found == known.end()) {
        auto pieces = Pieces("challenge_map_lock_type", ",");
        // The number is converted before the entry is made, so a text that raises leaves nothing
        // remembered. With "0,1", Arena (1) gets Map, and Raid (2), which has no piece, gets the
        // first, Level.
        found =
            known
                .emplace(mode,
                         ChallengeMapLockType(ToNumber<int>(pieces[std::size_t(mode) < pieces.size() ? int(mode) : 0])))
                .first;
    }
    return found->second;
}
std::pair<std::string, std::string> FirebaseRemoteConfigUtils::GetDailyChallengeTime() {
    auto pieces = Pieces("dc_time", "|");
    // A text with one piece or three is passed over as a whole in favour of the event war's time.
    if (pieces.size() == 2) return {pieces[0], pieces[1]};
    auto* war = GetConfig<EventWarConfig>()->GetTimeInfo();
    return war ? std::pair(war->startTime, war->endTime) : std::pair<std::string, std::string>();
}

}
