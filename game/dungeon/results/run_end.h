#pragma once
#include "engine/scene/context.h"

// What the ends of all modes share. Victory, defeat, death and resurrection are commands of the run's signals.
namespace dungeon {
using namespace engine;

// A step of a set-up: from then on the run's data knows where the last monster fell.
class LastDeadMonsterPositionTrackingCommand : public Command {
    void Execute() override;
};

// Lets the fallen hero rise and pushes back who stands over him. Nothing harms him until he can defend himself.
Routine RaiseMainCharacter(Callback<> whenHeStands = {});

// The camera that draws the controls and bars.
void ShowBattleInterface(bool shown);

}
