#include "game/player_data/user_data_utils.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/soak/road/traveller.h"
#include "tests/soak/soak.h"
#include "game/app/signals.h"
#include "game/lobby/heroes/roster.h"
#include "game/lobby/tower/tower_utils.h"
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <numeric>

namespace soak {
namespace {

using namespace runner;
using player_data::UserDataUtils;

constexpr int mostTries = 3;                              // in Normal
constexpr int mostTriesBeyond = 10, mostRunsToGrow = 15;  // there he gains a level after each defeat
constexpr int heroes = 4, nodesOfMap = 10, mostNodes = 50;
constexpr double widestSpread = 4.0 / 3;  // of the slowest hero's time for a map to the fastest's

struct Figures {
    int dungeons = 0;
    int runs = 0;
    int potions = 0;
    int level = 0;
    double seconds = 0;
    std::array<double, mostNodes> secondsToWin{};
};
using Party = std::array<Figures, heroes>;

int Level() { return UserDataUtils::GetCharacterLevel(*UserDataUtils::GetMainCharacterData()); }

void Print(const std::string& place, int level, int attempt, const RunReport& run) {
    const char* end = run.won ? "won" : run.outOfTime ? "late" : "fell";
    fmt::print("{:12} level {:2}  try {}  {:4} {:4.0f} s  {} potions  least health {:3.0f} %  stages {:.0f}\n", place,
               level, attempt, end, run.Seconds(), run.potions, 100 * run.leastHealth,
               fmt::join(run.stageSeconds, " "));
    std::fflush(stdout);
}

RunReport Try(const std::string& place, int attempt, Figures& figures, FunctionRef<RunReport()> play) {
    SetPlace(fmt::format("{}, try {}", place, attempt));
    const int level = Level();
    const RunReport run = play();
    Print(place, level, attempt, run);
    WearTheBest();
    SellSpareGear();
    EnhanceWornGear();
    SpendSkillPoints();
    ++figures.runs;
    figures.potions += run.potions;
    figures.seconds += run.Seconds();
    figures.level = Level();
    return run;
}

// Tries again and again, and answers how long the victory took. With a node to go back to, he grows in between.
double Win(const std::string& place, std::optional<int> lastWon, Figures& figures, FunctionRef<RunReport()> play) {
    for (int attempt = 1;; ++attempt) {
        if (const RunReport run = Try(place, attempt, figures, play); run.won) {
            ++figures.dungeons;
            CheckSave();
            return run.Seconds();
        }
        if (attempt == (lastWon ? mostTriesBeyond : mostTries)) Fail("it is too hard");
        for (int level = Level(), runs = 0; lastWon && Level() == level && runs < mostRunsToGrow; ++runs)
            Try(NameOf(*lastWon), 0, figures, [&] { return PlayNode(*lastWon); });
    }
}

void GoBeyondNormal(int lastWon, Figures& figures) {
    using enum config::ScenarioDifficulty;
    for (auto difficulty : {HARD, HELL, INSANE})
        for (int node : PlayableNodes(difficulty)) {
            Win(NameOf(node), lastWon, figures, [&] { return PlayNode(node); });
            lastWon = node;
        }
    for (int floor = 1; floor <= lobby::BloodyTowerUtils::GetHighestFloorPlayable(); ++floor)
        Win(fmt::format("floor {}", floor), lastWon, figures, [&] { return PlayFloor(floor); });
}

void Travel(int group, bool isSample, Figures& figures) {
    using lobby::CharacterSelectionUtils;
    WaitForTitle();
    if (group != UserDataUtils::GetMainCharacterData()->groupId)
        app::SignalManager::Get<lobby::CreateCharacterSignal>()->Dispatch(
            CharacterSelectionUtils::GetCharacterCode(group), "Wayfarer", lobby::CharacterCreationSource::Free);
    EnterMainScreen();
    auto nodes = PlayableNodes();
    if (isSample) nodes.resize(1);
    for (int place = 0; int node : nodes)
        figures.secondsToWin.at(place++) = Win(NameOf(node), {}, figures, [&] { return PlayNode(node); });
    if (playsAll) GoBeyondNormal(nodes.back(), figures);
}

double SecondsForMap(const Figures& hero, int map) {
    auto first = hero.secondsToWin.begin() + map * nodesOfMap;
    return std::accumulate(first, first + nodesOfMap, 0.0);
}

bool AreAlike(const Party& party) {
    bool alike = true;
    for (int map = 0; map < std::min(party[0].dungeons, mostNodes) / nodesOfMap; ++map) {
        std::vector<double> times;
        for (auto& hero : party) times.push_back(SecondsForMap(hero, map));
        const auto [least, most] = std::ranges::minmax(times);
        const bool isClose = most <= least * widestSpread;
        fmt::print("map {}: {:.0f} s{}\n", map + 1, fmt::join(times, ", "), isClose ? "" : ", too far apart");
        alike = alike && isClose;
    }
    return alike;
}

Result RunCampaign(double minutes) {
    auto& party = Shared<Party>();
    std::vector<std::string> summaries;
    for (int group = 1; group <= heroes; ++group) {
        if (onlyHero != 0 && group != onlyHero) continue;
        Figures& figures = party[group - 1];
        const bool held = PrepareAccount("new") && PlayInOwnProcess([&] { Travel(group, minutes < 1, figures); });
        summaries.push_back(fmt::format("hero {}: {} dungeons in {} runs and {:.1f} minutes, {} potions, level {}",
                                        group, figures.dungeons, figures.runs, figures.seconds / 60, figures.potions,
                                        figures.level));
        if (!held) return {false, summaries.back()};
    }
    return {onlyHero != 0 || AreAlike(party), fmt::format("{}", fmt::join(summaries, "; "))};
}

const Kind campaign("campaign", "each hero plays Normal from its beginning; below a minute, only that", RunCampaign);

}
}
