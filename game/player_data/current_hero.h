#pragma once
#include "game/records/character_data.h"

namespace player_data {

Ref<MainCharacterData> CurrentHero();  // whom the player has chosen, or none

}
