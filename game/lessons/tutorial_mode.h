#pragma once
#include "game/dungeon/modes/adventure_mode.h"

namespace tutorial {
using namespace engine;

// A new player's first battle, as his stand-in: a script leads it (first_dungeon.cpp), nobody pauses it, and nothing in
// it counts.
//     SignalManager::Get<LoadDungeonSignal>()->Dispatch(Make<TutorialModeLogic>());
class TutorialModeLogic : public dungeon::AdventureModeLogic {
public:
    TutorialModeLogic();

protected:
    void AddLastStep(CommandBinding& steps) const override;
    bool IsPlaceOnMap() const override { return false; }
};

}
