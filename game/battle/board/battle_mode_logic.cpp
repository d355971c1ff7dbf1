/*
 * Looks up the mode of the current battle in the session, the id of its dungeon record, and sends
 * the interface its logic by a signal of the run.
 */
#include "game/battle/board/battle_mode_logic.h"
#include "game/app/game_static_data.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/config/dungeon_config.h"

namespace battle {

void IDungeonInterfaceLogic::Instantiate() { RunSignal<InitDungeonInterfaceSignal>()->Dispatch(Ref(this)); }

int IBattleModeLogic::CurrentlyEnterDungeonId() const {
    auto dungeon = CurrentlyEnterDungeonInfo();
    return dungeon ? dungeon->id : -1;
}

Ref<IBattleModeLogic> RunningMode() {
    auto& session = app::Session();
    return session ? session->GetBattleModeLogic() : nullptr;
}

}
