/*
 * Lets a hero who can't die win a dungeon, has the process killed around the victory and checks in
 * a second process what the account has kept. The first process notes the belongings before the
 * fight and the amount of loot in the Shared figures, where they outlast the kill. The second
 * compares them with what was saved: nothing gained and everything gained are both fine, and a
 * part of it is a failure.
 */
#include "engine/core/log.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/stages/dungeon.h"
#include "game/player_data/current_hero.h"
#include "tests/runner/account.h"
#include "tests/runner/battle.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/run.h"
#include "tests/soak/road/traveller.h"
#include "tests/soak/soak.h"
#include <random>

namespace soak {
namespace {

using namespace runner;
using battle::DungeonService;

constexpr double killsPerMinute = 4;
constexpr int eventsOfSave = 3;
constexpr double longestCelebration = 6;  // seconds from the last blow until the popup stands

struct Figures {
    Belongings before;
    int loot = 0;
    int withAll = 0;
    int withNone = 0;
};

Belongings Now() { return Belongings::Of(*player_data::CurrentHero()); }

void BeginFight(Figures& figures) {
    engine::LogStream::Enable(engine::LogLevel::Information, false);
    EnterMainScreen();
    Pass(longestCelebration);
    // Taken after the wait, so that whatever the start still changes counts as owned before the
    // fight.
    figures.before = Now();
    LoadDungeon(PlayableNodes().front());
    WaitUntilLoaded();
    // The same 2 that WinAndWait waits for as the least number of rewards.
    AlwaysDrop(2);
    Battle::MakeUndying(DungeonService::MainCharacter());
    DungeonService::Signals()->Get<battle::SetEnableAISignal>()->Dispatch(true);
}

void WinAndWait(double seconds, int fileEvents, Figures& figures) {
    auto stages = DungeonService::GetEntry<dungeon::Dungeon>(battle::DungeonBlackBoardName::DUNGEON_MONITOR);
    auto hasAllLoot = [] { return dungeon::RunData()->GetRewards().size() >= 2; };
    if (!WaitUntil(hasAllLoot, 300)) Fail("no loot falls");
    // Noted before the kill is armed, since the process may end at any file event after that.
    figures.loot = int(dungeon::RunData()->GetRewards().size());
    // Armed only once the loot has fallen, so that earlier writes aren't counted. With 0 nothing
    // is armed here.
    if (fileEvents > 0) KillAtFileEvent(options.data + "/data", fileEvents);
    if (!WaitUntil([&] { return stages->Result() == dungeon::DungeonResult::Completed; }, 300)) Fail("he doesn't win");
    Pass(seconds);
}

void CheckRewards(Figures& figures) {
    EnterMainScreen();
    const Belongings found = Now();
    // Asked first, so that an unchanged account counts as one without rewards.
    if (found == figures.before) ++figures.withNone;
    else if (found.HasWholeWin(figures.before, figures.loot)) ++figures.withAll;
    else Fail(figures.before.Text() + " became " + found.Text());
}

Result RunWins(double minutes) {
    auto& figures = Shared<Figures>();
    std::mt19937 random(unsigned(options.seed));
    bool held = true;
    for (int kill = 0; held && kill < minutes * killsPerMinute; ++kill) {
        // Even kills strike at one of the first 3 file events and allow the full 6 seconds for it.
        // Odd ones go by time: a share of 0.5 lets 3 seconds pass after the win.
        const bool whileWriting = kill % 2 == 0;
        const int fileEvents = whileWriting ? std::uniform_int_distribution(1, eventsOfSave)(random) : 0;
        const double share = whileWriting ? 1 : std::uniform_real_distribution()(random);
        auto win = [&] {
            BeginFight(figures);
            WinAndWait(share * longestCelebration, fileEvents, figures);
        };
        SetPlace(fmt::format("kill {}", kill + 1));
        // The account is made anew for each kill, so no rewards are carried over from the last
        // one.
        held = PrepareAccount("new") && PlayUntilKilled(win) && PlayInOwnProcess([&] { CheckRewards(figures); });
    }
    return {held, fmt::format("{} kills left all rewards, {} none", figures.withAll, figures.withNone)};
}

const Kind wins("wins", "kills the game during a victory; all of its rewards are left, or none", RunWins);

}
}
