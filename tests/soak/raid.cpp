/*
 * Checks that raids are neither too hard nor too easy and that a lone player sees a season's
 * milestones in time. RunRaid first lets a process of its own walk through the season day by day.
 * Then, for each difficulty, heroes of a suited level and heroes who come too early are raised and
 * sent to battle, each in new processes. Their counts come together in one shared Figures, from
 * which RaidWithAll judges the difficulty.
 */
#include "game/app/signals.h"
#include "game/online/raid/raid_signals.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/player_data/current_hero.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/soak/road/raised_hero.h"
#include "tests/soak/road/traveller.h"
#include "tests/soak/soak.h"
#include <filesystem>
#include <fmt/format.h>

namespace soak {
namespace {

using namespace runner;
using online::RaidDifficulty, online::RaidUtils;
using player_data::CurrentHero;

constexpr int heroes = 4;
constexpr int suitedLevels[] = {25, 45, 65, 85};  // as tools/balance/raid.toml says
// The first entry keeps the places in line with the difficulties; nobody comes too early to
// Normal, so it isn't used.
constexpr int levelsBefore[] = {0, 28, 46, 61};   // with which heroes of `campaign` leave the difficulty before
constexpr double day = 24 * 3600;

// Of so many battles beside a companion, in each difficulty, all who play have their share.
constexpr int battlesOfAKind = 12;
// Both count out of battlesOfAKind: with 12 battles, 9 victories of the suited are just enough and
// 6 of the early are just allowed.
constexpr int fewestWonBySuited = 9, mostWonByEarly = 6;

struct Figures {
    int battles = 0, victories = 0;
    // The shortest victory starts high so that the first quicker one replaces it; without any
    // victory the report shows 1000.
    double seconds = 0, shortestVictory = 1000;
    int wonBySuited = 0, wonByEarly = 0;  // in the present difficulty
};

std::string NameOf(RaidDifficulty difficulty) { return engine::ToText(difficulty); }

// ---- Its battles

bool Raid(RaidDifficulty difficulty, bool isAlone, Figures& figures) {  // whether he has won
    SetPlace(fmt::format("{} {}", NameOf(difficulty), isAlone ? "alone" : "with a companion"));
    const RunReport run = PlayRaid(difficulty, isAlone);
    const char* end = run.won ? "won" : run.outOfTime ? "late" : "fell";
    fmt::print("{:7} hero {} {:10} {:4} {:4.0f} s  {} potions  least health {:3.0f} %\n", NameOf(difficulty),
               CurrentHero()->groupId, isAlone ? "alone" : "companion", end, run.Seconds(), run.potions,
               100 * run.leastHealth);
    std::fflush(stdout);
    ++figures.battles;
    figures.victories += run.won;
    figures.seconds += run.Seconds();
    if (run.won) figures.shortestVictory = std::min(figures.shortestVictory, run.Seconds());
    return run.won;
}

// The hero is raised in one process and plays in the next, which so starts from what the first has
// saved. The old data goes first, so that nothing of the last hero is left. If the raising fails,
// no battle is begun.
bool AsHeroOfLevel(int level, int group, const std::function<void()>& raid) {
    std::filesystem::remove_all(options.data);
    return PlayInOwnProcess([&] { RaiseHero(group, level); }) && PlayInOwnProcess([&] {
               EnterMainScreen();
               raid();
           });
}

int WonWithCompanion(RaidDifficulty difficulty, Figures& figures) {
    // Four heroes fight 12 / 4 = 3 battles each, while a single chosen hero fights all 12. The sum
    // is the same, and the limits above rely on that.
    const int battles = onlyHero != 0 ? battlesOfAKind : battlesOfAKind / heroes;
    int won = 0;
    for (int battle = 0; battle < battles; ++battle) won += Raid(difficulty, false, figures);
    return won;
}

bool RaidWith(int group, RaidDifficulty difficulty, Figures& figures) {
    // The difficulty's number less one is the place in the table, so number 1 takes level 25 and
    // number 4 takes level 85.
    return AsHeroOfLevel(suitedLevels[int(difficulty) - 1], group, [&] {
        // The battle alone enters the totals and the printed lines, but its outcome doesn't count
        // for the verdict.
        Raid(difficulty, true, figures);
        const int won = WonWithCompanion(difficulty, figures);
        // A hero who loses all his battles fails at once, even if the other three would bring the
        // sum to nine.
        if (won == 0) Fail("he never wins");
        figures.wonBySuited += won;
    });
}

// A hero who has just left the difficulty before behind him.
bool RaidTooEarly(int group, RaidDifficulty difficulty, Figures& figures) {
    return AsHeroOfLevel(levelsBefore[int(difficulty) - 1], group,
                         [&] { figures.wonByEarly += WonWithCompanion(difficulty, figures); });
}

bool RaidWithAll(RaidDifficulty difficulty, Figures& figures) {
    const bool hasOneBefore = difficulty != RaidDifficulty::Normal;
    // These two belong to one difficulty and begin anew with it, while battles, victories and
    // seconds go on adding up over the whole run.
    figures.wonBySuited = figures.wonByEarly = 0;
    for (int group = 1; group <= heroes; ++group) {
        if (onlyHero != 0 && group != onlyHero) continue;
        if (!RaidWith(group, difficulty, figures)) return false;
        if (hasOneBefore && !RaidTooEarly(group, difficulty, figures)) return false;
    }
    // With 8 victories of the suited it is too hard. With 9, and 7 of the early, it is too easy.
    // In Normal the early count stays 0, so there the second can't happen.
    const bool isHard = figures.wonBySuited < fewestWonBySuited;
    const bool isEasy = figures.wonByEarly > mostWonByEarly;
    fmt::print("{}: of {} battles with a companion who suits it won {}", NameOf(difficulty), battlesOfAKind,
               figures.wonBySuited);
    if (hasOneBefore) fmt::print(", who came too early {}", figures.wonByEarly);
    fmt::print("{}\n", isHard ? ", too hard" : isEasy ? ", too easy" : "");
    return !isHard && !isEasy;
}

// ---- Its season

int KillsOfAll(RaidDifficulty difficulty) {
    bool isKnown = false;
    app::SignalManager::Get<online::LoadRaidGlobalProgressSignal>()->Dispatch(
        {difficulty, [&] { isKnown = true; }, {}});
    // The answer comes through a callback that sets a local of this function, so it has to wait
    // here before it reads the kills.
    if (!WaitUntil([&] { return isKnown; }, 10)) Fail("nobody knows the kills of all");
    return CurrentHero()->raidData->GetGlobalKill(difficulty);
}

// A player who is alone must see all milestones before the season ends, with a day left to claim them.
void WatchSeason() {
    EnterMainScreen();
    KillsOfAll(RaidDifficulty::Normal);  // the first question begins the first season
    // Counted in a season of fourteen days, this leaves the one day for claiming.
    constexpr int lastDay = 13;
    for (int today = 1; today <= lastDay; ++today) {
        MoveClock(day);
        for (RaidDifficulty difficulty : RaidUtils::GetAllDifficulties()) {
            const auto milestones = RaidUtils::GetAvailableCheckpointRewards(difficulty);
            const int kills = KillsOfAll(difficulty);
            // A milestone whose threshold equals the kills is reached.
            const auto reached =
                std::ranges::count_if(milestones, [&](auto& row) { return row.killThreshold <= kills; });
            fmt::print("day {:2} {:7} {:5} kills, {} of {} milestones\n", today, NameOf(difficulty), kills, reached,
                       milestones.size());
            // The days before are printed to show the pace, but the last one alone decides.
            if (today == lastDay && reached < int(milestones.size()))
                Fail(NameOf(difficulty) + ": the last milestone comes too late");
        }
    }
}

Result RunRaid(double minutes) {
    // The battles run in processes of their own and the sums are read here, so the figures must
    // lie in memory that they share.
    auto& figures = Shared<Figures>();
    if (!PrepareAccount("level30") || !PlayInOwnProcess(WatchSeason)) return {false, "the season"};
    // Below one minute the loop does nothing, and the season alone decides the result.
    for (RaidDifficulty difficulty : RaidUtils::GetAllDifficulties())
        if (minutes >= 1 && !RaidWithAll(difficulty, figures)) return {false, NameOf(difficulty)};
    return {true,
            fmt::format("{} battles, {} won, {:.0f} s each, the shortest victory {:.0f}", figures.battles,
                        figures.victories, figures.seconds / std::max(1, figures.battles), figures.shortestVictory)};
}

const Kind raid("raid", "a season's milestones; from a minute on also its battles, for each hero and difficulty",
                RunRaid);

}
}
