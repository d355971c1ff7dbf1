#pragma once
#include "engine/ui/controls.h"
#include "game/online/raid/raid_signals.h"

// How the test scenes name a room of the raid: by the order of its lab and by its difficulty.
namespace devtools {
using namespace engine;

class PopupList;

void ShowLastRaidRoom(TextInput& lab, PopupList& difficulty);  // the one entered last, or the first

// Begins its battle with these heroes. A room that doesn't exist is none: nothing happens.
void EnterRaidRoom(const TextInput& lab, const std::string& difficulty, const Ref<online::RaidTeamData>& team);

}
