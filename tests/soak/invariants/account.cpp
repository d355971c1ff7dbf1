/*
 * Keeps the register of invariants, runs them, and tests that the account survives being written
 * and read. Invariant objects enter themselves in the register when they are constructed, and
 * CheckAll later calls their checks. One such check, for amounts below zero, is defined here too.
 */
#include "engine/io/files.h"
#include "game/app/service.h"
#include "game/player_data/save_controller.h"
#include "game/records/arena_data.h"
#include "tests/runner/game.h"
#include "tests/runner/registry.h"
#include "tests/soak/soak.h"
#include <fmt/format.h>
#include "game/records/user_data.h"

namespace soak {

using namespace player_data;
using Invariants = runner::Registry<Invariant::Check>;

// The invariants are static objects, so this runs before main and the register must be usable by
// then.
Invariant::Invariant(const std::string& name, Check check) { Invariants::Add(name, check); }

// Checks such as currencies fetch UserData without asking whether it is set, so they rely on this
// early return.
void Invariant::CheckAll() {
    if (!app::Service::IsSet<UserData>()) return;
    for (auto& [name, check] : Invariants::All()) check();
}

void CheckSave() {
    using Saves = SaveAndLoadDataController;
    if (!app::Service::IsSet<UserData>()) return;
    // ToText puts files::mark in front, while FromText is given the text without it. Texts are
    // compared, so only what ToText writes can show a difference.
    std::string text = Saves::ToText(app::Service::Get<UserData>());
    if (Saves::ToText(Saves::FromText(text.substr(files::mark.size()), "the account")) != text)
        runner::Fail("the account is another one after it was saved and loaded");
    auto file = Saves::FilePath2();
    // The file may lag behind the account, so it is only read and not compared. No file at all is
    // fine.
    if (files::Exists(file)) Saves::FromText(files::ReadText(file), file);
}

static void CheckAmount(const char* what, double amount) {
    if (amount < 0) runner::Fail(fmt::format("{} is below zero: {}", what, amount));
}

// Until then a counter holds -1.
static bool WasEverRead(const BaseKeyData& counter) { return counter.maxKey > 0 && counter.lastTimeRecovery != "0"; }

// The stored amounts are read, since their accessors hide what is below zero.
static const Invariant currencies("currencies", [] {
    // Goes through all heroes of the account, not only the current one. Key counters that were
    // never read are passed over, since their -1 is no debt.
    for (auto& hero : app::Service::Get<UserData>()->MainCharacterCollectDatas) {
        CheckAmount("experience", hero->exp);
        CheckAmount("soul", hero->soul);
        CheckAmount("crystal", hero->crystal);
        const std::pair<const char*, const BaseKeyData&> counters[] = {{"stamina", hero->stamina},
                                                                       {"video points", hero->videoPoint},
                                                                       {"video tickets", hero->videoTicket},
                                                                       {"arena keys", hero->duelArenaData->entryData}};
        for (auto& [what, counter] : counters)
            if (WasEverRead(counter)) CheckAmount(what, counter.curKey);
    }
});

}
