#pragma once
#include "engine/scene/context.h"
#include "game/dungeon/results/run_results.h"

namespace dungeon {
using namespace engine;

Routine WinSlowMotion();      // that follows the last blow
void ThrowHeroClear();        // where a rival fells him: he falls beside him, not below him
void MakeRoomBesideFallen();  // for the popup: the picture glides aside, and closes in on him

// From the last blow to the popup of a victory. A mode with a popup of its own derives from it.
class ShowDungeonWinEffectCmd : public Command {
protected:
    virtual void ShowWinPopup(const Ref<DungeonWinParameter>& parameter);

private:
    void Execute() final;
    static Routine Effect(Ref<ShowDungeonWinEffectCmd> self);

    Inject<DungeonWinParameter> parameter;
    Inject<DungeonWinCinematicData> cinematicData;
};

}
