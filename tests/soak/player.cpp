// Plays the whole of Normal as somebody who has just installed the game.
#include "game/battle/board/dungeon_service.h"
#include "game/config/dungeon_config.h"
#include "game/player_data/user_data_utils.h"
#include "game/player_data/world_map_utils.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/run.h"
#include "tests/runner/thumbs.h"
#include "tests/soak/player/care.h"
#include "tests/soak/player/first_time.h"
#include "tests/soak/player/gates.h"
#include "tests/soak/player/way.h"
#include "tests/soak/road/traveller.h"
#include "tests/soak/soak.h"
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <ranges>

namespace soak {
namespace {

using namespace runner;
using lobby::WorldMapUtils;
using player_data::CurrentHero;
using player_data::UserDataUtils;

constexpr int mostTries = 5;
constexpr double night = 20 * 3600, season = 14 * 24 * 3600;
constexpr int dungeonsOfEvening = 10, dungeonsOfSample = 2;
// Compared with the dungeons won so far modulo ten, so it applies when 1, 11 or 21 are won.
constexpr int distraction = 1;  // comes with the second dungeon of each evening
constexpr double secondsBetweenLooks = 12;

// Lives in shared memory, because each evening is played in a process of its own and the totals
// have to outlast it. That is why the texts are plain arrays.
struct Figures {
    int runs = 0, dungeons = 0, falls = 0, potions = 0, mostPopups = 0, level = 0;
    double seconds = 0;
    bool hasBegun = false, isThrough = false;
    char popups[400] = {};
    FirstTime::Marks done = {};

    // Keeps the longest row of popups. One of equal length doesn't replace it.
    void NotePopups(const std::vector<std::string>& names) {
        if (int(names.size()) <= mostPopups) return;
        mostPopups = int(names.size());
        fmt::format_to_n(popups, sizeof popups - 1, "{}", fmt::join(names, ", "));
    }
};

int Level() { return UserDataUtils::GetCharacterLevel(*CurrentHero()); }

// Fights by the controls on the screen. Who is distracted hardly looks at them until he has fallen.
class Fighter {
public:
    // Without potions a distracted player is likelier to fall, which gives the run a fall to deal
    // with.
    explicit Fighter(bool isDistracted) : isDistracted(isDistracted) { thumbs.drink = !isDistracted; }

    RunReport Fight() {
        const RunReport run = WatchRun([&] { Act(); });
        // Controls still held when the run ends would otherwise stay pressed on the next screen.
        thumbs.LetGo();
        return run;
    }

    // Whoever has risen pays attention and drinks again, so the second fight is played in earnest.
    void Rise() {
        isDistracted = false;
        thumbs.drink = true;
        RiseAgain();
    }

private:
    void Act() {
        // One second in twelve: at 24.4 seconds the remainder is 0.4 and he looks, at 25.5 it is
        // 1.5 and he doesn't. Away from a foe he plays on, so he still walks into the fights.
        const bool looks = std::fmod(SecondsPlayed(), secondsBetweenLooks) < 1;
        if (!isDistracted || looks || !thumbs.IsAtFoe()) return thumbs.Act();
        thumbs.LetGo();
        Pass(0.1);
    }

    Thumbs thumbs;
    bool isDistracted;
};

// One evening at the game: the dungeons of a map.
class Evening {
public:
    explicit Evening(Figures& figures) : figures(figures) {}

    void Play(int dungeons) {
        WaitForTitle();
        // The exchange sets the mark and returns what it was, so Begin runs on the first evening
        // alone, even though later ones are other processes.
        if (!std::exchange(figures.hasBegun, true)) Begin();
        Tap(Touchable("Picture"));
        ComeHome();
        auto ahead = PlayableNodes();
        std::erase_if(ahead, [](int node) { return CurrentHero()->worldMapData->HasCleared(node); });
        for (int node : ahead | std::views::take(dungeons)) Win(node);
        // The list was made before the fights. With 23 dungeons left and 10 an evening, 23 and 13
        // are too many and the third evening, with 3, is the last.
        figures.isThrough = int(ahead.size()) <= dungeons;
        figures.seconds += SecondsPlayed();
        CheckSave();
    }

private:
    // With --from, the player starts from a later save, so features are marked as passed over
    // rather than asked of him again.
    void Begin() {
        if (!from.empty()) FirstTime::PassOver(figures.done);
        else if (onlyHero > 0) ChooseHero(onlyHero);
    }

    // Popups go first, as they would cover the controls that the later steps touch. The invariants
    // come last, so that they also judge what the new features and the care for the hero changed.
    void ComeHome() {
        figures.NotePopups(ClearTheWay());
        SavePicture("Home " + lastPlace);
        CheckGates();
        const std::string moment = fmt::format("{:12} level {:2}", lastPlace, Level());
        FirstTime::TakeAll(figures.done, moment);
        CareForHero();
        Invariant::CheckAll();
    }

    void Win(int node) {
        for (int attempt = 1; !CurrentHero()->worldMapData->HasCleared(node); ++attempt) {
            SetPlace(fmt::format("{}, try {}", NameOf(node), attempt));
            // Five tries are played, and the sixth fails before he enters. Between tries he comes
            // home, where better gear or skill points may help him.
            if (attempt > mostTries) Fail("it is too hard");
            Enter(node);
            Fight(node, attempt);
            ComeHome();
        }
        ++figures.dungeons;
    }

    static void Enter(int node) {
        auto campaign = config::Dungeons();
        Tap(Touchable("Adventure"));
        ClearTheWay("WorldmapPopup");
        // The button is named after the order of the node in its configuration, not after its id.
        Tap(Touchable(fmt::format("Node{}", campaign->GetDungeonInfo(node)->nodeOrder)));
        WaitFor("NodeInfoPopup");
        WaitForHours("stamina", [&] {
            return int(CurrentHero()->stamina.CurrentKeyNow()) >=
                   WorldMapUtils::GetStaminaRequireToEnterNode(node, *campaign);
        });
        Tap(Touchable("NodeInfoPopup/Enter"));
        // A refusal shows as a tooltip. Waiting for that as well reports its words instead of a
        // mere timeout.
        WaitUntil([] { return IsInDungeon() || Look("TooltipPopup"); }, sceneChangeSeconds);
        if (auto refusal = Look("TooltipPopup")) Fail("he isn't let in: " + refusal->GetBelow<Label>()->text);
        WaitUntilLoaded();
    }

    // Every other time that the player falls he gives up, and tries anew. Without video points he always does.
    void Fight(int node, int attempt) {
        // This place is noted before the fight, since ComeHome uses it to name the picture and the
        // moment.
        lastPlace = NameOf(node);
        Fighter fighter(figures.dungeons % dungeonsOfEvening == distraction && attempt == 1);
        RunReport run = Fight(fighter, attempt);
        // The order matters: the fall is counted even if he can't pay. The first, third and fifth
        // fall may lead to rising; the second and fourth mean giving up. Running out of time isn't
        // a fall.
        if (!run.won && !run.outOfTime && ++figures.falls % 2 == 1 && CanPayToRise()) {
            WaitFor("DungeonResurrectionPopup");
            fighter.Rise();
            run = Fight(fighter, attempt);
        }
        ++figures.runs;
        figures.potions += run.potions;
    }

    RunReport Fight(Fighter& fighter, int attempt) {
        // Read before the fight, which may raise the level, so that the report shows the level he
        // fought at.
        figures.level = Level();
        const RunReport run = fighter.Fight();
        PrintRun(lastPlace, figures.level, attempt, run);
        return run;
    }

    Figures& figures;
    std::string lastPlace = "at the start";
};

// Each evening begins with the save of the one before, which is kept for --from.
bool PlayNormal(Figures& figures) {
    // The number is that of the evening that begins with the save: after evening 2 it is kept as
    // evening3, and --from 3 takes it up.
    auto saveBefore = [](int evening) { return fmt::format("{}/evening{}", options.out, evening); };
    const int first = from.empty() ? 1 : std::stoi(from);
    if (first > 1) TakeUpSave(saveBefore(first));
    for (int evening = first; !figures.isThrough; ++evening) {
        if (!PlayInOwnProcess([&] { Evening(figures).Play(dungeonsOfEvening); })) return false;
        SetClock(night);
        KeepSave(saveBefore(evening + 1));
    }
    return true;
}

// What takes longer than Normal: the rewards of a season, and what only a great hero can do.
bool PlayOn(Figures& figures) {
    SetClock(season);
    // With no dungeons to play, an evening is just a visit home, where new features are tried and
    // the hero is cared for. The first is for the hero from Normal, the second for the "top"
    // account.
    auto visit = [&] { Evening(figures).Play(0); };
    return PlayInOwnProcess(visit) && PrepareAccount("top") && PlayInOwnProcess(visit);
}

Result RunPlayer(double minutes) {
    auto& figures = Shared<Figures>();
    // Below one minute a sample of two dungeons is played, and neither missing features nor a
    // missing fall are held against it.
    const bool held = minutes < 1 ? PlayInOwnProcess([&] { Evening(figures).Play(dungeonsOfSample); })
                                  : PlayNormal(figures) && PlayOn(figures);
    std::string missing = minutes < 1 ? "" : FirstTime::Missing(figures.done);
    if (minutes >= 1 && figures.falls == 0) missing += " a fall";
    const bool mayHaveMetIt = !from.empty();  // on an earlier evening, such as what comes on weekends
    // A feature that was never met fails a run from the beginning. A resumed one still names it
    // but passes, as an evening it didn't play may have shown it.
    return {held && (missing.empty() || mayHaveMetIt),
            fmt::format(
                "{} dungeons in {} runs and {:.0f} minutes, {} falls, {} potions, level {}; at most {} popups in a row "
                "({}){}{}",
                figures.dungeons, figures.runs, figures.seconds / 60, figures.falls, figures.potions, figures.level,
                figures.mostPopups, figures.popups, missing.empty() ? "" : "; never met:", missing)};
}

const Kind player("player", "a new player plays all of Normal and meets every feature on the way", RunPlayer);

}
}
