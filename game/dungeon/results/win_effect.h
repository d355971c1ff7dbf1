#pragma once
#include "engine/scene/context.h"
#include "game/dungeon/results/run_results.h"

namespace dungeon {
using namespace engine;

Routine WinSlowMotion();      // that follows the last blow
void ThrowHeroClear();        // where a rival fells the hero: he falls beside the rival, not below him
void MakeRoomBesideFallen();  // for the popup: the picture glides aside, and closes in on the hero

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
