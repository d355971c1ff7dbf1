// Enters the raid without its screens, and checks what is kept of a battle.
#include "game/app/signals.h"
#include "game/config/config_manager.h"
#include "game/online/raid/raid_functions.h"
#include "game/online/raid/raid_results.h"
#include "game/online/raid/raid_signals.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/player_data/current_hero.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/run.h"
#include <fmt/format.h>

namespace runner {
namespace {

using namespace online;
using engine::Make, engine::Ref;
using player_data::CurrentHero;

// The commands enter the raid or report on it by sending requests to its service and dispatching
// the app's signals. WaitForAnswer holds the script at each request, so the steps follow one
// another: fetch the season, join it, search for a party, then enter the room. The companion who
// comes along is made here from the player's own hero, and the final check reads the counters in
// that hero's raid data.
RaidDifficulty Difficulty(const std::string& name) { return engine::ToEnum<RaidDifficulty>(name); }

// Runs the game until the service has answered.
template <class Ask>
void WaitForAnswer(const std::string& what, Ask ask) {
    // The flag lives on the heap and is shared with the callback, because an answer may still
    // arrive after the wait has been given up and this function's locals are gone.
    auto isDone = std::make_shared<bool>(false);
    ask([isDone, what](bool success) {
        // A refusal is reported as soon as it comes, so it reads differently from a service that
        // stays silent.
        if (!success) Fail(what + " was refused");
        *isDone = true;
    });
    // Ten seconds are allowed for each request, so entering with a companion, which makes three of
    // them, may spend up to thirty on the service.
    if (!WaitUntil([&] { return *isDone; }, 10)) Fail(what + " had no answer");
}

void JoinSeason() {
    auto endPoints = RaidUtils::GetHttpEndPoints();
    // The outer lambda may capture by reference, because WaitForAnswer calls it at once; the inner
    // one copies done, since it runs when the answer arrives.
    WaitForAnswer("the raid's season", [&](auto done) {
        Make<raid::GetSeasonData>(endPoints)->Get(
            [done](bool success, StatusCode, const std::string&, const Ref<raid::GetSeasonDataResult>& season) {
                // The season is stored before done ends the wait, and only on success, so a
                // refused request never has its result read.
                if (success) SeasonOfRaid()->SetSeasonInfo(*season);
                done(success);
            });
    });
    WaitForAnswer("joining the raid", [&](auto done) {
        Make<raid::JoinSeason>(endPoints, RaidUtils::GetDefaultUserId(), config::GetConfigManager()->Version())
            ->Join([done](bool success, StatusCode, const std::string&) { done(success); });
    });
}

// The service counts no battle without it.
void FindParty(RaidDifficulty difficulty) {
    // The party that is found is ignored and only success counts; the companion who really comes
    // along is built by Companion.
    WaitForAnswer("the search for a party", [&](auto done) {
        Make<raid::FindParty>(RaidUtils::GetHttpEndPoints(), difficulty, CurrentHero()->groupId,
                              RaidUtils::GetPower(*CurrentHero()), RaidUtils::GetDefaultUserId(), true,
                              config::GetConfigManager()->Version())
            ->Find([done](bool success, StatusCode, const std::string&, const Ref<raid::FindPartyResult>&) {
                done(success);
            });
    });
}

// Another player's hero, as strong as the player's own.
Ref<RaidUserInfo> Companion() {
    // A deep copy, so that neither the new name nor the inventory taken away for "crippled"
    // touches the player's own hero.
    auto copy = engine::DeepCopy(CurrentHero());
    copy->displayName = "Wrenna";
    return Make<RaidUserInfo>(copy);
}

const ScriptCommand enter("raid DIFFICULTY [alone|crippled]",
                          "fights the raid's boss, as a rule with a whole companion", [](const Words& words) {
                              JoinSeason();
                              auto room = RaidUtils::GetRoom(Difficulty(words[0]));
                              const std::string how = words.Has(1) ? words[1] : "";
                              if (how == "alone") {
                                  // Alone, the command returns before the party search, so no
                                  // companion is made or cached.
                                  app::SignalManager::Get<FindRaidPartySignal>()->Dispatch({room, true});
                                  return WaitUntilLoaded();
                              }
                              FindParty(Difficulty(words[0]));
                              auto companion = Companion();
                              // The companion's record then lacks a whole part, and the raid has
                              // to cope with that.
                              if (how == "crippled") companion->mainCharacterData->inventoryData = nullptr;
                              // The companions must be cached before the signal goes out, so that
                              // whoever handles the entry finds them.
                              RaidState()->CacheCompanions({companion});
                              app::SignalManager::Get<CheckEnterRaidOnlineSignal>()->Dispatch(room);
                              WaitUntilLoaded();
                          });

const ScriptCommand won("raid_won DIFFICULTY", "tells the service of a victory that was not fought",
                        [](const Words& words) {
                            FindParty(Difficulty(words[0]));
                            Pass(10);  // they fight
                            ReportRaidBattle(*RaidUtils::GetRoom(Difficulty(words[0])), true, {});
                        });

const ScriptCommand stands("raid_stands DIFFICULTY BATTLES KILLS", "so many battles and victories of this season",
                           [](const Words& words) {
                               // This reads the hero's own record and asks the service nothing.
                               // Both counters must match exactly, and a failure prints both.
                               const auto& progress = CurrentHero()->raidData->GetProgress(Difficulty(words[0]));
                               if (progress.battleCount != words.Whole(1) || progress.bossKilled != words.Whole(2))
                                   Fail(fmt::format("{} battles, {} kills", progress.battleCount, progress.bossKilled));
                           });

}
}
