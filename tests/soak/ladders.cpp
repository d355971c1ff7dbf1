// Whether each step of a ladder asks for more than the one before: the first dungeons for a hero who has found nothing
// yet, and the difficulties of the daily challenge. --from start, --from challenge or --from HELL measures only that;
// more minutes repeat the challenge more often.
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
using config::ScenarioDifficulty;

constexpr int heroes = 4;
constexpr int dungeonsForNewHero = 12;
constexpr int levelOfChallenger = 30;  // who has all slots for skills

struct Figures {
    int runs = 0, won = 0;
};

// ---- What a hero of the first level in his starting gear wins

bool TryDungeon(int group, int place, Figures& figures) {
    std::filesystem::remove_all(options.data);
    return PlayInOwnProcess([&] {
        WaitForTitle();
        ChooseHero(group);
        EnterMainScreen();
        const int node = PlayableNodes().at(std::size_t(place));
        SetPlace(fmt::format("{} as a new hero", NameOf(node)));
        const RunReport run = PlayNode(node);
        PrintRun(fmt::format("new {} {}", group, NameOf(node)), 1, 1, run);
        ++figures.runs;
        figures.won += run.won;
    });
}

// ---- The daily challenge

void TryChallenge(int group, ScenarioDifficulty difficulty, int runs, Figures& figures) {
    for (int run = 1; run <= runs; ++run) {
        SetPlace(fmt::format("the daily challenge, {}", engine::ToText(difficulty)));
        const RunReport report = PlayChallenge(difficulty);
        PrintRun(fmt::format("daily {} {}", group, engine::ToText(difficulty)), 60, run, report);
        ++figures.runs;
        figures.won += report.won;
    }
}

bool Measures(std::string_view part) { return from.empty() || from == part; }

bool TryChallenges(int group, double minutes, Figures& figures) {
    std::filesystem::remove_all(options.data);
    if (!PlayInOwnProcess([&] { RaiseHero(group, levelOfChallenger); })) return false;
    return PlayInOwnProcess([&] {
        EnterMainScreen();
        for (auto difficulty : engine::EnumMembers<ScenarioDifficulty>())
            if (minutes < 1 ? difficulty == ScenarioDifficulty::NORMAL
                            : Measures("challenge") || Measures(engine::ToText(difficulty)))
                TryChallenge(group, difficulty, minutes < 1 ? 1 : std::max(2, int(minutes / 2)), figures);
    });
}

Result RunLadders(double minutes) {
    auto& figures = Shared<Figures>();
    for (int group = 1; group <= heroes; ++group) {
        if (onlyHero != 0 && group != onlyHero) continue;
        for (int place = 0; Measures("start") && place < (minutes < 1 ? 1 : dungeonsForNewHero); ++place)
            if (!TryDungeon(group, place, figures)) return {false, "the first dungeons"};
        if (from != "start" && !TryChallenges(group, minutes, figures)) return {false, "the daily challenge"};
    }
    return {figures.runs > 0, fmt::format("{} of {} runs won", figures.won, figures.runs)};
}

const Kind ladders("ladders", "the first dungeons in starting gear, and the daily challenge's difficulties",
                   RunLadders);

}
}
