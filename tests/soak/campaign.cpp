#include "game/player_data/user_data_utils.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/soak/road/traveller.h"
#include "tests/soak/soak.h"
#include <fmt/format.h>
#include <fmt/ranges.h>

namespace soak {
namespace {

using namespace runner;
using player_data::UserDataUtils;

constexpr int mostTries = 3;
constexpr std::size_t nodesOfSample = 2;

struct Figures {
    int dungeons = 0;
    int runs = 0;
    int potions = 0;
    int level = 0;
    double seconds = 0;
};

int Level() { return UserDataUtils::GetCharacterLevel(*UserDataUtils::GetMainCharacterData()); }

void Print(int node, int level, int attempt, const RunReport& run) {
    const char* end = run.won ? "won" : run.outOfTime ? "late" : "fell";
    fmt::print("{:12} level {:2}  try {}  {:4} {:4.0f} s  {} potions  least health {:3.0f} %  stages {:.0f}\n",
               NameOf(node), level, attempt, end, run.Seconds(), run.potions, 100 * run.leastHealth,
               fmt::join(run.stageSeconds, " "));
    std::fflush(stdout);
}

bool Try(int node, int attempt, Figures& figures) {
    SetPlace(fmt::format("{}, try {}", NameOf(node), attempt));
    const int level = Level();
    const RunReport run = PlayNode(node);
    Print(node, level, attempt, run);
    WearTheBest();
    SellSpareGear();
    SpendSkillPoints();
    ++figures.runs;
    figures.potions += run.potions;
    figures.seconds += run.Seconds();
    figures.level = Level();
    return run.won;
}

void Travel(bool isSample, Figures& figures) {
    EnterMainScreen();
    auto nodes = PlayableNodes();
    if (isSample) nodes.resize(nodesOfSample);
    for (int node : nodes) {
        for (int attempt = 1; !Try(node, attempt, figures); ++attempt)
            if (attempt == mostTries) Fail("it is too hard");
        ++figures.dungeons;
        CheckSave();
    }
}

Result RunCampaign(double minutes) {
    auto& figures = Shared<Figures>();
    bool held = PrepareAccount("new") && PlayInOwnProcess([&] { Travel(minutes < 1, figures); });
    return {held, fmt::format("{} dungeons in {} runs and {:.1f} minutes, {} potions, level {}", figures.dungeons,
                              figures.runs, figures.seconds / 60, figures.potions, figures.level)};
}

const Kind campaign("campaign", "a new hero plays Normal as far as it is laid out; below a minute, its beginning",
                    RunCampaign);

}
}
