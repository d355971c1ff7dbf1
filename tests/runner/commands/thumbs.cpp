// Fights as a beginner does.
#include "tests/runner/thumbs.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"

namespace runner {
namespace {

void FightUntil(const Words& words) {
    // SecondsPlayed counts the game's own time, which only frames move on, so the limit doesn't
    // depend on how fast the machine is.
    const double end = SecondsPlayed() + words.Number(1);
    auto run = dungeon::RunData();
    // Asked before each Act, so nothing is played if it already holds. A name other than end and
    // gate is looked up anew each time.
    auto isThere = [&] {
        if (words[0] == "end") return run->IsDungeonEnd();
        return words[0] == "gate" ? run->GetCurrentStage() > 1 : bool(Look(words[0]));
    };
    Thumbs thumbs;
    thumbs.useKeys = words.Has(2);
    while (!isThere()) {
        if (SecondsPlayed() > end) Fail("it hasn't come");
        thumbs.Act();
    }
    thumbs.LetGo();
}

const ScriptCommand fight("fight_until OBJECT|gate|end SECONDS [keys]",
                          "by the controls, until that is shown, the first gate is passed or the run is over",
                          FightUntil);

}
}
