#pragma once
#include "engine/core/describe.h"

namespace player_data {
class MainCharacterData;
class UserData;
}

// An account has at most one hero of each class.
namespace lobby {
using namespace engine;

// A hero's group id is his code and one.
ENUM(CharacterCode, Max = 0, Dodid, Revad, Mount, Char5)

struct CharacterSelectionUtils {
    static constexpr int subId = 1;  // of every hero in his usual form

    static bool IsCharacterAvailable(CharacterCode code);  // else the hero is only announced
    static int GetCharacterId(CharacterCode code);         // his group; raises for an unknown hero
    static CharacterCode GetCharacterCode(int groupId);    // raises for an unknown group
    static Ref<player_data::MainCharacterData> FindCharacter(const player_data::UserData& account, CharacterCode code);

    static std::string GetAvatar(CharacterCode code);  // sprites of the icon atlas
    static std::string GetWeaponIcon(CharacterCode code, bool isActive);
    static std::string GetCharacterFullName(CharacterCode code);
    static std::string GetCharacterFirstName(CharacterCode code);
    static std::string GetCharacterLastName(CharacterCode code);  // all after the first blank
};

}
