#pragma once
#include "engine/core/signal.h"

namespace player_data {
class MainCharacterData;
}

// Choosing among the account's heroes.
namespace lobby {
using namespace engine;

void CheckAndShowCharacterSelectionPopup();  // or tells at which level it opens

class LoadCharacterSelectionScreenSignal : public Signal<> {};
class ShowCharacterSelectionPopupSignal : public Signal<> {};  // its scene has loaded

class OnCreateCharacterSuccessSignal : public Signal<Ref<player_data::MainCharacterData>> {};

class SelectCharacterSignal : public Signal<Ref<player_data::MainCharacterData>> {};  // and play goes on with him

}
