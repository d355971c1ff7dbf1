#pragma once
#include "engine/core/signal.h"
#include "game/battle/models/dressed_models.h"

namespace items {
class PetCollectData;
}

// Trying looks before choosing them.
namespace dungeon {
using namespace engine;

struct CosmeticTestData : battle::DisplayCharacterInfo {
    Ref<items::PetCollectData> pet;  // may be none
};

// Tries these looks on the selected hero; true leads back to the gallery, false to the main screen.
class TryLooksSignal : public Signal<CosmeticTestData, bool> {};

}
