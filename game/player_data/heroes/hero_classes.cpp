/*
 * Turns a hero's class into what the rest of the lobby needs: group id, the account's record of
 * him, sprite names and localized names. The texts and look-ups build on two tests, whether the
 * code is in the enum and whether the hero can be played. An unknown code or group raises in the
 * id conversions, while sprites fall back to a random one and names to an empty text.
 */
#include "game/player_data/heroes/hero_classes.h"
#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/app/localization.h"
#include "game/records/user_data.h"

namespace lobby {
using app::LocalizationText;
using player_data::MainCharacterData;
using player_data::UserData;
using Roster = CharacterSelectionUtils;

// Max, 0, and Char5, 4, are the ends of the enum, so a class added after Char5 stays unknown until
// this bound moves.
static bool IsKnown(CharacterCode code) { return code >= CharacterCode::Max && code <= CharacterCode::Char5; }

bool Roster::IsCharacterAvailable(CharacterCode code) { return IsKnown(code) && code != CharacterCode::Char5; }

int Roster::GetCharacterId(CharacterCode code) {
    if (!IsKnown(code)) Raise(ErrorKind::InvalidOperation, "Undifined group id: " + ToText(int(code)));
    return int(code) + 1;
}

CharacterCode Roster::GetCharacterCode(int groupId) {
    // Groups run from 1 to 5, so group 3 gives code 2, Revad, while 0 and 6 raise.
    if (groupId < 1 || !IsKnown(CharacterCode(groupId - 1)))
        Raise(ErrorKind::InvalidOperation, "Undinfined " + ToText(groupId));
    return CharacterCode(groupId - 1);
}

Ref<MainCharacterData> Roster::FindCharacter(const UserData& account, CharacterCode code) {
    // Availability is tested first, so GetCharacterId can't raise here and Char5 yields none
    // without a search.
    return IsCharacterAvailable(code) ? account.FindCharacterWithGroupId(GetCharacterId(code), subId) : nullptr;
}

std::string Roster::GetAvatar(CharacterCode code) {
    return "icon_avatar_" + (IsCharacterAvailable(code) ? ToLower(ToText(code)) : "random");
}

std::string Roster::GetWeaponIcon(CharacterCode code, bool isActive) {
    if (!IsCharacterAvailable(code)) return "icon_weapon_random";
    return "icon_weapon_" + ToLower(ToText(code)) + (isActive ? "_active" : "");
}

std::string Roster::GetCharacterFullName(CharacterCode code) {
    if (IsKnown(code)) return LocalizationText::GetString(fmt::format("CHARACTER_{}_FULLNAME", GetCharacterId(code)));
    LogError("Character Undifined: {}", int(code));
    return "";
}

std::string Roster::GetCharacterFirstName(CharacterCode code) {
    const std::string name = GetCharacterFullName(code);
    return name.substr(0, name.find(' '));
}

std::string Roster::GetCharacterLastName(CharacterCode code) {
    const std::string name = GetCharacterFullName(code);
    // Without a blank, find gives npos, and npos + 1 wraps to 0, which would return the whole name
    // as the last name.
    const auto blank = name.find(' ');
    return blank == std::string::npos ? "" : name.substr(blank + 1);
}

}
