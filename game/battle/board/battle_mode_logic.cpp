#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/config/dungeon_config.h"

namespace battle {

void IDungeonInterfaceLogic::Instantiate() { RunSignal<InitDungeonInterfaceSignal>()->Dispatch(Ref(this)); }

int IBattleModeLogic::CurrentlyEnterDungeonId() const {
    auto dungeon = CurrentlyEnterDungeonInfo();
    return dungeon ? dungeon->id : -1;
}

}
