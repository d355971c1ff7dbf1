#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_signals.h"

namespace dungeon {

void IDungeonInterfaceLogic::Instantiate() { RunSignal<InitDungeonInterfaceSignal>()->Dispatch(Ref(this)); }

}
