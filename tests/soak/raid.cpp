#include "game/app/signals.h"
#include "game/online/raid/raid_signals.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/player_data/user_data_utils.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/soak/road/traveller.h"
#include "tests/soak/soak.h"
#include <filesystem>
#include <fmt/format.h>

namespace soak {
namespace {

using namespace runner;
using online::RaidDifficulty, online::RaidUtils;

constexpr int heroes = 4;
// These heroes have neither runes nor awakened gear. From Hell on some levels more make up for it.
constexpr int suitedLevels[] = {25, 45, 74, 92};  // for which each difficulty is made
constexpr int levelsBefore[] = {0, 29, 57, 74};   // with which heroes come there from the campaign
constexpr int mostTooEasy = 2;                    // of twelve such heroes
constexpr double day = 24 * 3600;

struct Figures {
    int battles = 0, victories = 0, tooEasy = 0;
    double seconds = 0;
};

std::string NameOf(RaidDifficulty difficulty) { return engine::ToText(difficulty); }

// ---- Its battles

bool Raid(RaidDifficulty difficulty, bool isAlone, Figures& figures) {  // whether he has won
    SetPlace(fmt::format("{} {}", NameOf(difficulty), isAlone ? "alone" : "with a companion"));
    const RunReport run = PlayRaid(difficulty, isAlone);
    const char* end = run.won ? "won" : run.outOfTime ? "late" : "fell";
    fmt::print("{:7} hero {} {:10} {:4} {:4.0f} s  {} potions  least health {:3.0f} %\n", NameOf(difficulty),
               player_data::UserDataUtils::GetMainCharacterData()->groupId, isAlone ? "alone" : "companion", end,
               run.Seconds(), run.potions, 100 * run.leastHealth);
    std::fflush(stdout);
    ++figures.battles;
    figures.victories += run.won;
    figures.seconds += run.Seconds();
    return run.won;
}

bool AsHeroOfLevel(int level, int group, const std::function<void()>& raid) {
    std::filesystem::remove_all(options.data);
    return PlayInOwnProcess([&] { RaiseHero(group, level); }) && PlayInOwnProcess([&] {
               EnterMainScreen();
               raid();
           });
}

bool RaidWith(int group, RaidDifficulty difficulty, Figures& figures) {
    return AsHeroOfLevel(suitedLevels[int(difficulty) - 1], group, [&] {
        Raid(difficulty, true, figures);
        const bool won = Raid(difficulty, false, figures) || Raid(difficulty, false, figures);
        if (!won) Fail("it is too hard with a companion");
    });
}

// Who has just left the difficulty before behind him.
bool RaidTooEarly(int group, RaidDifficulty difficulty, Figures& figures) {
    return AsHeroOfLevel(levelsBefore[int(difficulty) - 1], group, [&] {
        if (Raid(difficulty, false, figures) && Raid(difficulty, false, figures)) ++figures.tooEasy;
        if (figures.tooEasy > mostTooEasy) Fail("whoever comes too early wins all the same");
    });
}

// ---- Its season

int KillsOfAll(RaidDifficulty difficulty) {
    bool isKnown = false;
    app::SignalManager::Get<online::LoadRaidGlobalProgressSignal>()->Dispatch(
        {difficulty, [&] { isKnown = true; }, {}});
    if (!WaitUntil([&] { return isKnown; }, 10)) Fail("nobody knows the kills of all");
    return player_data::UserDataUtils::GetMainCharacterData()->raidData->GetGlobalKill(difficulty);
}

// Who plays alone must see all milestones before the season ends, with a day left to claim them.
void WatchSeason() {
    EnterMainScreen();
    KillsOfAll(RaidDifficulty::Normal);  // the first question begins the first season
    constexpr int lastDay = 13;
    for (int today = 1; today <= lastDay; ++today) {
        MoveClock(day);
        for (RaidDifficulty difficulty : RaidUtils::GetAllDifficulties()) {
            const auto milestones = RaidUtils::GetAvailableCheckpointRewards(difficulty);
            const int kills = KillsOfAll(difficulty);
            const auto reached =
                std::ranges::count_if(milestones, [&](auto& row) { return row.killThreshold <= kills; });
            fmt::print("day {:2} {:7} {:5} kills, {} of {} milestones\n", today, NameOf(difficulty), kills, reached,
                       milestones.size());
            if (today == lastDay && reached < int(milestones.size()))
                Fail(NameOf(difficulty) + ": the last milestone comes too late");
        }
    }
}

Result RunRaid(double minutes) {
    auto& figures = Shared<Figures>();
    if (!PrepareAccount("level30") || !PlayInOwnProcess(WatchSeason)) return {false, "the season"};
    for (RaidDifficulty difficulty : RaidUtils::GetAllDifficulties())
        for (int group = 1; group <= heroes && minutes >= 1; ++group) {
            if (onlyHero != 0 && group != onlyHero) continue;
            if (!RaidWith(group, difficulty, figures)) return {false, "a battle"};
            if (difficulty != RaidDifficulty::Normal && !RaidTooEarly(group, difficulty, figures))
                return {false, "a battle for which he is too weak"};
        }
    return {true, fmt::format("{} battles, {} won, {:.0f} s each", figures.battles, figures.victories,
                              figures.seconds / std::max(1, figures.battles))};
}

const Kind raid("raid", "a season's milestones; from a minute on also its battles, for each hero and difficulty",
                RunRaid);

}
}
