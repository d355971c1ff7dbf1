// Sets up and checks a hero's way through the tower.
#include "game/doors/tower_utils.h"
#include "game/online/arena/arena_state.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include <fmt/format.h>

namespace runner {
namespace {

using lobby::BloodyTowerUtils;
using online::ArenaUtilities;

const ScriptCommand climb("climbed FLOORS STARS", "so many are cleared, with at least these stars",
                          [](const Words& words) {
                              // Floors are cleared one by one from the first: `climbed 3 2` calls
                              // ClearFloor for 1, 2 and 3 with two stars each. With 0 floors the
                              // loop does nothing.
                              for (int floor = 1; floor <= words.Whole(0); ++floor)
                                  BloodyTowerUtils::Progress()->ClearFloor(floor, words.Whole(1));
                          });

// Goes to the same arena data from which `tower_stands` reads the keys that are left.
const ScriptCommand setKeys("set_keys COUNT", "of the arena", [](const Words& words) {
    ArenaUtilities::GetDuelArenaData()->entryData.SetCurrentKey(words.Whole(0));
});

const ScriptCommand stands("tower_stands CLEARED KEYS", "his highest cleared floor, and his keys",
                           [](const Words& words) {
                               const int cleared = BloodyTowerUtils::Progress()->GetHighestClearedFloor();
                               const int keys = ArenaUtilities::GetDuelArenaData()->EntryRemaining();
                               // Both must match exactly; more floors or keys than named fail as
                               // well. The reason gives what was found, not what was asked for.
                               if (cleared != words.Whole(0) || keys != words.Whole(1))
                                   Fail(fmt::format("floor {}, {} keys", cleared, keys));
                           });

}
}
