#pragma once
#include "game/lobby/heroes/hero_commands.h"

namespace player_data {
class UserData;
}

// An account has at most one hero of each class.
namespace lobby {

struct CharacterSelectionUtils {
    static constexpr int subId = 1;  // of every hero in his usual form

    static bool IsCharacterAvailable(CharacterCode code);  // else he is only announced
    static int GetCharacterId(CharacterCode code);         // his group; raises for an unknown hero
    static CharacterCode GetCharacterCode(int groupId);    // raises for an unknown group
    static Ref<player_data::MainCharacterData> FindCharacter(const player_data::UserData& account, CharacterCode code);

    static std::string GetAvatar(CharacterCode code);  // sprites of the icon atlas
    static std::string GetWeaponIcon(CharacterCode code, bool isActive);
    static std::string GetCharacterFullName(CharacterCode code);
    static std::string GetCharacterFirstName(CharacterCode code);
    static std::string GetCharacterLastName(CharacterCode code);  // all after the first blank

    static void CheckAndShowCharacterSelectionPopup();  // or tells at which level it opens
};

class LoadCharacerSelectionScreenSignal : public Signal<> {};
class ShowCharacterSelectionPopupSignal : public Signal<> {};  // its scene has loaded

// The new hero, with this name, becomes the selected one. He is saved when play goes on.
ENUM(CharacterCreationSource, Free = 0, LevelRequired, Paid)
class CreateCharacterSignal : public Signal<CharacterCode, std::string, CharacterCreationSource> {};
class OnCreateCharacterSuccessSignal : public Signal<Ref<player_data::MainCharacterData>> {};

class SelectCharacterSignal : public Signal<Ref<player_data::MainCharacterData>> {};  // and play goes on with him

}
