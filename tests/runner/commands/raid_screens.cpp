// Shows what the raid's screens tell of other players, with a copy of the player's own hero for one of them.
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/online/raid/raid_signals.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/player_data/current_hero.h"
#include "tests/runner/command.h"

namespace runner {
namespace {

using namespace online;
using engine::Ref;

// The commands open the raid's screens by dispatching their signals, with invented data where a
// screen needs some. Stranger makes the other player from a deep copy of the current hero, so the
// new name and power stay off the real one.
Ref<MainCharacterData> Stranger() {
    auto copy = engine::DeepCopy(player_data::CurrentHero());
    copy->displayName = "Wrenna";
    copy->power = 12345;
    return copy;
}

const ScriptCommand open("raid_screen", "opens it as its button does",
                         [](const Words&) { app::SignalManager::Get<CheckShowRaidPopupSignal>()->Dispatch(); });

const ScriptCommand found("raid_found", "shows a companion for the raid", [](const Words&) {
    app::SignalManager::Get<ShowRaidFindPartyPopupSignal>()->Dispatch(
        {Stranger(), RaidUtils::GetRoom(RaidDifficulty::Normal)});
});

const ScriptCommand player("raid_player", "shows the page of a player of the raid", [](const Words&) {
    // The three values differ clearly, so a page that mixes up two of them shows it.
    RaidProgress progress;
    progress.battleCount = 1204;
    progress.bossKilled = 873;
    progress.totalPlayTime = 5'400'000;
    app::SignalManager::Get<ShowRaidUserInfoPopupSignal>()->Dispatch(Stranger(), progress);
});

}
}
