#pragma once
#include "engine/core/describe.h"
#include "engine/core/signal.h"

namespace player_data {
class MainCharacterData;
}

// Changes to the account's heroes. None of them asks for a save.
namespace lobby {
using namespace engine;

class ChangeDisplayNameSignal : public Signal<std::string> {};  // of the current hero, taken as it is
class OnChangeDisplayNameSuccessSignal : public Signal<> {};

class DeleteCharacterSignal : public Signal<Ref<player_data::MainCharacterData>> {};
class OnDeleteCharacterSuccessSignal : public Signal<Ref<player_data::MainCharacterData>> {};

// A hero's group id is his code and one.
ENUM(CharacterCode, Max = 0, Dodid, Revad, Mount, Char5)
struct BuyCharacterParameter {
    lobby::CharacterCode CharacterCode = lobby::CharacterCode::Max;
};
class BuyCharacterSignal : public Signal<BuyCharacterParameter> {};  // only asks the store

}
