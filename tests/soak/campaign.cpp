#include "game/doors/tower_utils.h"
#include "game/player_data/user_data_utils.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/soak/road/growth.h"
#include "tests/soak/road/ledger.h"
#include "tests/soak/road/traveller.h"
#include "tests/soak/soak.h"
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <numeric>

namespace soak {
namespace {

using namespace runner;
using config::ScenarioDifficulty;
using lobby::BloodyTowerUtils;
using player_data::CurrentHero;
using player_data::UserDataUtils;

constexpr int mostTries = 8;
constexpr int triesBeforeSpending = 2;  // then he parts with all that he has saved
constexpr int triesBeforeGrowing = 3;   // then he gains a level before each further try
constexpr int mostRunsToGrow = 15;
constexpr int mostLevelsToTheTop = 25;
constexpr int heroes = 4, nodesOfMap = 10, mostNodes = 50;
constexpr int seedsBetweenHeroes = 100000;  // with one seed, all would find the same
constexpr double widestSpread = 1.5;        // of the slowest hero's time for a map to the fastest's

// First tries on the whole road of one difficulty: this share of them falls, and its heroes come so low on average.
// Luck with finds moves a party's share by up to 0.15, and spares some parties nearly all falls on Normal.
constexpr std::array fewestFalls{0.005, 0.08, 0.12, 0.15};
constexpr std::array mostFalls{0.15, 0.32, 0.4, 0.47};
constexpr double leastHealth = 0.1, mostHealth = 0.75;
// A hero who has fallen finds a way: of so many at least, no greater share falls again at once.
constexpr int enoughFalls = 20;
constexpr double mostFallsAgain = 1.0 / 3;

struct Danger {
    int firstTries = 0;
    int falls = 0;
    int fallsAgain = 0;  // at the second try
    double health = 0;   // the sum of the least on each first try

    bool HasWalls() const { return falls >= enoughFalls && fallsAgain > mostFallsAgain * falls; }
};
using Road = std::array<Danger, std::size_t(ScenarioDifficulty::INSANE) + 1>;

struct Figures {
    int dungeons = 0;
    int runs = 0;
    int potions = 0;
    int level = 0;
    double seconds = 0;
    int climbs = 0;
    int triesOnFloor = 0;  // on the one after the last that he climbed
    std::array<double, mostNodes> secondsToWin{};
    Road road{};

    std::string Text() const {
        return fmt::format("{} dungeons and {} climbs in {} runs and {:.1f} minutes, {} potions, level {}", dungeons,
                           climbs, runs, seconds / 60, potions, level);
    }
};
using Party = std::array<Figures, heroes>;

int Level() { return UserDataUtils::GetCharacterLevel(*CurrentHero()); }

RunReport Try(const std::string& place, int attempt, Figures& figures, FunctionRef<RunReport()> play) {
    SetPlace(fmt::format("{}, try {}", place, attempt));
    const int level = Level();
    const RunReport run = play();
    PrintRun(place, level, attempt, run);
    Grow(attempt == 0 || (!run.won && attempt >= triesBeforeSpending));
    ++figures.runs;
    figures.potions += run.potions;
    figures.seconds += run.Seconds();
    figures.level = Level();
    return run;
}

// In the last dungeon that he won. Once he falls there, he is content with an easier one.
void GainLevel(std::vector<int>& won, Figures& figures) {
    for (int level = Level(), runs = 0; Level() == level && runs < mostRunsToGrow; ++runs) {
        const int node = won.back();
        if (!Try(NameOf(node), 0, figures, [&] { return PlayNode(node); }).won && won.size() > 1) won.pop_back();
    }
}

void EndMap(int node) {
    if ((node + 1) % nodesOfMap == 0) PrintLedger(NameOf(node));
}

void CountDanger(int node, int attempt, const RunReport& run, Road& road) {
    const auto difficulty = config::Dungeons()->GetDungeonInfo(node)->GetDifficulty();
    Danger& danger = road.at(std::size_t(difficulty));
    if (attempt == 2) danger.fallsAgain += !run.won;
    if (attempt != 1) return;
    ++danger.firstTries;
    danger.falls += !run.won;
    danger.health += run.leastHealth;
}

// Tries again and again, and answers how long the victory took. Who has been beaten here is wary.
double Win(int node, std::vector<int>& won, Figures& figures) {
    for (int attempt = 1;; ++attempt) {
        const RunReport run = Try(NameOf(node), attempt, figures, [&] { return PlayNode(node, attempt > 1); });
        CountDanger(node, attempt, run, figures.road);
        if (run.won) {
            ++figures.dungeons;
            won.push_back(node);
            CheckSave();
            return run.Seconds();
        }
        if (attempt == mostTries) Fail("it is too hard");
        if (attempt >= triesBeforeGrowing && !won.empty()) GainLevel(won, figures);
    }
}

// As far as he gets without a defeat.
void ClimbTower(Figures& figures) {
    if (!BloodyTowerUtils::Progress()->hasUnlock) return;
    for (int floor = BloodyTowerUtils::Progress()->GetHighestClearedFloor() + 1;
         floor <= BloodyTowerUtils::GetHighestFloorPlayable() && BloodyTowerUtils::IsEnoughLevel(floor); ++floor) {
        ++figures.climbs;
        const int attempt = ++figures.triesOnFloor;
        if (!Try(fmt::format("floor {}", floor), attempt, figures, [&] { return PlayFloor(floor, attempt > 1); }).won) {
            if (attempt == mostTries) Fail("the floor is too hard");
            return;
        }
        figures.triesOnFloor = 0;
    }
}

void TravelNormal(int group, bool isSample, Figures& figures) {
    WaitForTitle();
    ChooseHero(group);
    EnterMainScreen();
    OpenLedger();
    auto nodes = PlayableNodes();
    if (isSample) nodes.resize(1);
    std::vector<int> won;
    for (int place = 0; int node : nodes) {
        figures.secondsToWin.at(place++) = Win(node, won, figures);
        if (playsAll) ClimbTower(figures);
        EndMap(node);
    }
}

// The last floors open to a higher level than the campaign asks for.
void ReachTopOfTower(std::vector<int>& won, Figures& figures) {
    auto isAtTop = [] {
        return BloodyTowerUtils::Progress()->GetHighestClearedFloor() == BloodyTowerUtils::GetHighestFloorPlayable();
    };
    for (int levels = 0; !isAtTop(); ++levels) {
        if (levels == mostLevelsToTheTop) Fail("he never reaches the top of the tower");
        GainLevel(won, figures);
        ClimbTower(figures);
    }
}

void TravelBeyond(ScenarioDifficulty difficulty, Figures& figures) {
    EnterMainScreen();
    OpenLedger();
    std::vector<int> won = PlayableNodes(ScenarioDifficulty(int(difficulty) - 1));
    for (int node : PlayableNodes(difficulty)) {
        Win(node, won, figures);
        ClimbTower(figures);
        EndMap(node);
    }
    if (difficulty == ScenarioDifficulty::INSANE) ReachTopOfTower(won, figures);
}

// Each difficulty begins with the save of the one before, which is kept for --from.
bool Travel(int group, bool isSample, Figures& figures) {
    using enum ScenarioDifficulty;
    auto saveBefore = [&](ScenarioDifficulty difficulty) {
        return fmt::format("{}/hero{}-{}", options.out, group, ToText(difficulty));
    };
    const auto first = from.empty() ? NORMAL : ToEnum<ScenarioDifficulty>(from);
    if (first != NORMAL) TakeUpSave(saveBefore(first));
    else if (!PrepareAccount("new") || !PlayInOwnProcess([&] { TravelNormal(group, isSample, figures); })) return false;
    for (auto difficulty : {HARD, HELL, INSANE}) {
        if (!playsAll || difficulty < first) continue;
        if (difficulty != first) KeepSave(saveBefore(difficulty));
        if (!PlayInOwnProcess([&] { TravelBeyond(difficulty, figures); })) return false;
        fmt::print("hero {} after {}: {}\n", group, ToText(difficulty), figures.Text());
    }
    return true;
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

// Too easy is a fault as well. One hero, or a part of the road, says too little.
bool IsDangerous(const Party& party) {
    bool dangerous = true;
    for (std::size_t difficulty = 0; difficulty < party[0].road.size(); ++difficulty) {
        Danger all;
        for (auto& hero : party) {
            all.firstTries += hero.road[difficulty].firstTries;
            all.falls += hero.road[difficulty].falls;
            all.fallsAgain += hero.road[difficulty].fallsAgain;
            all.health += hero.road[difficulty].health;
        }
        if (all.firstTries < heroes * mostNodes) continue;
        const double falls = double(all.falls) / all.firstTries, health = all.health / all.firstTries;
        const bool isHard = falls > mostFalls[difficulty] || health < leastHealth || all.HasWalls();
        const bool isFair = !isHard && falls >= fewestFalls[difficulty] && health <= mostHealth;
        fmt::print("{}: {} of {} first tries lost, and {} second ones, least health {:.0f} %{}\n",
                   ToText(ScenarioDifficulty(int(difficulty))), all.falls, all.firstTries, all.fallsAgain, 100 * health,
                   isFair   ? ""
                   : isHard ? ", too hard"
                            : ", too easy");
        dangerous = dangerous && isFair;
    }
    return dangerous;
}

Result RunCampaign(double minutes) {
    auto& party = Shared<Party>();
    std::vector<std::string> summaries;
    const int seed = options.seed;
    for (int group = 1; group <= heroes; ++group) {
        if (onlyHero != 0 && group != onlyHero) continue;
        Figures& figures = party[group - 1];
        options.seed = seed + group * seedsBetweenHeroes;
        const bool held = Travel(group, minutes < 1, figures);
        options.seed = seed;
        summaries.push_back(fmt::format("hero {}: {}", group, figures.Text()));
        if (!held) return {false, summaries.back()};
    }
    const bool dangerous = IsDangerous(party);
    return {dangerous && (onlyHero != 0 || AreAlike(party)), fmt::format("{}", fmt::join(summaries, "; "))};
}

const Kind campaign("campaign", "each hero plays Normal from its beginning; below a minute, only that", RunCampaign);

}
}
