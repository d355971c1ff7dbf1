/*
 * Compares what the current hero owns with what the save file holds, once his belongings have
 * stayed the same for longestUnsaved seconds outside dungeons and loading scenes. The check is
 * called again and again, and keeps its state between calls in a static Rest.
 */
#include "engine/io/files.h"
#include "game/app/game_static_data.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/save_controller.h"
#include "game/records/user_data.h"
#include "tests/runner/game.h"
#include "tests/soak/items.h"
#include "tests/soak/soak.h"
#include <fmt/format.h>

namespace soak {
namespace {

using namespace player_data;
using runner::SecondsPlayed;

constexpr double longestUnsaved = 20;  // seconds: further requests postpone a save. In a dungeon they don't count

Ledger OnDisk() {
    const std::string path = SaveAndLoadDataController::FilePath2();
    return LedgerOf(*SaveAndLoadDataController::FromText(files::ReadText(path), path)->GetCurrentCharacterData());
}

// One stretch without change: what was owned, when it began, and whether the file was already
// compared.
struct Rest {
    Ledger owned;
    double since = 0;
    bool isChecked = false;
};

// What was gained or paid must not wait for the next deed to be saved.
const Invariant saved("saved", [] {
    static Rest rest;
    auto& session = *app::Session();
    auto hero = CurrentHero();
    const Ledger owned = hero ? LedgerOf(*hero) : Ledger();
    // The new Rest has isChecked false again. A change at second 100 means one comparison at 120
    // or later. Without a hero the wait starts over on each call, so the file isn't read.
    if (!hero || owned != rest.owned || session.IsInLoadingScene() || session.GetCurrentScene() == "Dungeon")
        rest = {owned, SecondsPlayed()};
    if (rest.isChecked || SecondsPlayed() < rest.since + longestUnsaved) return;
    rest.isChecked = true;
    const Ledger stored = OnDisk();
    // A name that the file lacks counts as 0, so an amount of 0 needs no entry there.
    for (auto& [name, amount] : owned)
        if (auto found = stored.find(name); found == stored.end() ? amount != 0 : found->second != amount)
            runner::Fail(
                fmt::format("of {} he has {}, the file {}", name, amount, found == stored.end() ? 0 : found->second));
});

}
}
