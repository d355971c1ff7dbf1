#pragma once
#include "engine/core/describe.h"
#include "engine/core/signal.h"
#include "game/player_data/heroes/hero_classes.h"

namespace player_data {
class MainCharacterData;
}

// Changes to the account's heroes.
namespace lobby {
using namespace engine;

class ChangeDisplayNameSignal : public Signal<std::string> {};  // of the current hero, taken as it is
class OnChangeDisplayNameSuccessSignal : public Signal<> {};

class DeleteCharacterSignal : public Signal<Ref<player_data::MainCharacterData>> {};
class OnDeleteCharacterSuccessSignal : public Signal<Ref<player_data::MainCharacterData>> {};

struct BuyCharacterParameter {
    lobby::CharacterCode CharacterCode = lobby::CharacterCode::Max;
};
class BuyCharacterSignal : public Signal<BuyCharacterParameter> {};  // only asks the store

struct ShowChangeDisplayNameParameter {
    Callback<> OnHide;             // a name was accepted
    Callback<std::string> Output;  // after that, with the name
    bool mayClose = false;         // by the cross or the back key; nobody is named then
};
class ShowChangeDisplayNamePopupSignal : public Signal<ShowChangeDisplayNameParameter> {};

// Creates a hero with this name and selects him.
ENUM(CharacterCreationSource, Free = 0, LevelRequired, Paid)
class CreateCharacterSignal : public Signal<CharacterCode, std::string, CharacterCreationSource> {};

}
