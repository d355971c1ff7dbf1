#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_signals.h"

namespace battle {

void IDungeonInterfaceLogic::Instantiate() { RunSignal<InitDungeonInterfaceSignal>()->Dispatch(Ref(this)); }

}
