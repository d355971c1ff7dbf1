/*
 * Picks a hero's text by group id, and logs an error for a pair it doesn't know.
 */
#include "game/config/heroes/config_with_character.h"
#include "engine/core/log.h"

namespace config {

std::string ConfigWithCharacter::GetInfo(int groupId, int subId) const {
    if (groupId == 3) return character31;
    // The empty slot is group 3's, which has returned above for any sub-id.
    const std::string* texts[] = {&character11, &character21, nullptr, &character41, &character51};
    if (subId == 1 && groupId >= 1 && groupId <= 5) return *texts[groupId - 1];
    LogError("Not found config for character :{} {}", groupId, subId);
    return "null";
}

}
