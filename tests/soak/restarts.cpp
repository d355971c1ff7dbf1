// Whatever a game shows after days of play, one that is started from its save at that moment must show, too.
#include "engine/core/date.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/io/preferences.h"
#include "engine/scene/scenes.h"
#include "engine/ui/widgets.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/world/entity_world.h"
#include "game/ui_services/notice_popup.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/run.h"
#include "tests/runner/script.h"
#include "tests/soak/player/way.h"
#include "tests/soak/road/traveller.h"
#include "tests/soak/soak.h"
#include <fmt/ranges.h>
#include <fstream>
#include <set>

namespace soak {
namespace {

using namespace runner;

constexpr std::int64_t untilTour = 60, forEachScreen = 15;  // seconds
// A screen with 40 buttons has about two of them tried, so several tours with different seeds see
// more than one.
constexpr float shareOfParts = 0.05f;                       // of the buttons on a screen, that a tour tries
constexpr double toursPerMinute = 2;

// The days before. At their end another hero has been on the road, and a night has passed without a start.
constexpr const char* life[] = {
    "play_as 2 \n tap Side/Heroes \n until CharacterSelectionPopup/Select 10 \n tap Tabs/Hero1 \n tap Select/Start",
    "dungeon 2_3_HARD \n wait 2 \n leave_dungeon",
    "reward_quietly \"Soul:90000 RandomEquipment:3:5 RandomRune:2:9\" \n tap Belongings/Bag \n tap AutoEquip",
    "days 1.3",
    "tap Town/Vendor \n tap Tabs/Merchant \n tap Tabs/Vendor",
    "tap Challenge \n tap ChallengeMapPopup/Arena",
    "tap Challenge \n tap ChallengeMapPopup/Raid",
    "minimise 20000",
    "tap Side/Heroes \n until CharacterSelectionPopup/Select 10 \n tap Tabs/Hero2 \n tap Select/Start",
    "dungeon 1_1_NORMAL \n wait 2 \n leave_dungeon",
    "tap Side/Heroes \n until CharacterSelectionPopup/Select 10 \n tap Tabs/Hero1 \n tap Select/Start",
    "days 1",
};

// After each deed the way is cleared, so the next one finds the main screen, whatever popup or
// battle the last has ended in.
void Live() {
    for (auto* deed : life) {
        SetPlace(deed);
        RunLines(deed);
        ClearTheWay();
    }
}

// ---- What a player finds on the screens, a line for each text and button

using Buttons = std::map<std::string, Vector2>;

// It leads out of the game or into a trial, or chance decides what comes. The time played is counted now and then, and
// the campaign's pets take turns.
bool IsPassedOver(const std::string& path) {
    constexpr const char* parts[] = {"Quit",          "Load",      "Language",   "Try",           "Test",
                                     "Buy",           "Claim",     "OtherGames", "ModelRoot",     "Vendor/Goods",
                                     "Merchant/Sale", "Hero/Time", "Final/Name", "Ancients/Items"};
    // A part may stand anywhere in the path, and case counts: "Cells/Cell0/Buy" is passed over
    // because of "Buy".
    return std::ranges::any_of(parts, [&](auto* part) { return path.find(part) != path.npos; });
}

Buttons ButtonsHere() {
    Buttons buttons;
    for (auto& area : Scenes::All<TouchArea>()) {
        const std::string path = PathOf(area->gameObject);
        const auto pixel = area->ActiveAndEnabled() ? PixelOn(area) : std::nullopt;
        // A touch at the button's pixel must reach that very button, which leaves out what lies
        // under a popup. Of two buttons with the same path the first is kept.
        if (pixel && Touches::At(*pixel) == area && !IsPassedOver(path)) buttons.emplace(path, *pixel);
    }
    return buttons;
}

class Tour {
public:
    // Both tours get the same begin and seed. As buttons come sorted by path, the same screens
    // lead to the same draws and so to the same ways.
    Tour(const std::string& file, std::int64_t begin, int seed) : notes(file), due(begin), chance(seed) {}

    void Take() {
        See({});
        // The list is made once from the main screen. See looks for each button anew, so the
        // places stored here aren't used.
        for (auto& [screen, place] : ButtonsHere()) {
            See({screen});
            // This list is read while the screen just seen is still open. Each later See goes back
            // to the main screen and walks the way again.
            for (auto& [part, placeThere] : ButtonsHere())
                if (chance.Hit(shareOfParts)) See({screen, part});
        }
        // The fight comes last, as it leaves the screens; its node is the last in the list of
        // those that can be played.
        ReadFight(PlayableNodes().back());
    }

private:
    // Both games come to each screen at the same moment, so that their countdowns agree.
    void See(const std::vector<std::string>& way) {
        // Each way is walked from the main screen, whatever the last one has left open.
        ClearTheWay();
        const std::string screen = fmt::format("{}", fmt::join(way, " > "));
        SetPlace("looking at " + screen);
        due += forEachScreen * TimeSpan::second;
        // The clock moves on by what is missing until the due moment, 15 seconds after that of the
        // last screen. A tour that is late moves it by nothing, since a negative step would turn
        // it back.
        MoveClock(std::max(0.0, double(due - Time::Utc()) / double(TimeSpan::second)));
        for (auto& button : way) {
            const auto buttons = ButtonsHere();
            // A button that is gone is passed over without failing. What is then noted under that
            // way differs between the tours if just one of them has missed it, and so the loss
            // shows in the comparison.
            if (auto found = buttons.find(button); found != buttons.end()) Tap(found->second);
            Pass(2);
            WaitUntilLoaded();
        }
        for (auto& label : Scenes::All<Label>()) {
            const std::string path = PathOf(label->gameObject);
            // Notices come and go by themselves, so whether one is caught says nothing about the
            // save.
            const bool isNews = bool(label->GetAbove<ui_services::NoticePopup>());
            if (label->ActiveAndEnabled() && !isNews && !IsPassedOver(path))
                Note(screen, path + " says " + label->text);
        }
        for (auto& [button, place] : ButtonsHere()) Note(screen, button + " can be tapped");
    }

    void ReadFight(int node) {
        using namespace battle;
        LoadDungeon(node);
        // The fighters can be read once the dungeon is there and nothing loads any more.
        WaitUntil([] { return IsInDungeon() && !IsLoading(); }, sceneChangeSeconds);
        for (auto side : {BattleUtils::ALLIANCE_GROUP, BattleUtils::ENEMY_GROUP})
            for (Ref<Entity> fighter : battle::DungeonService::World()->groupManager->GetEntities(side)) {
                auto health = fighter->GetComponent<HealthComponent>();
                auto attack = fighter->GetComponent<AttackComponent>();
                // These values are worked out from what the hero wears and has learnt, so an error
                // in taking up the save can show here even if the screens agree.
                Note("a fight", fmt::format("{} has {} health, {} defence and {} attack",
                                            fighter->GetComponent<CharacterMediatorComponent>()->GetGameObject()->name,
                                            health->MaxHealth(), health->CurDef(), attack->CurAttackDamage()));
            }
        LeaveDungeon();
        WaitUntilLeft();
    }

    void Note(const std::string& screen, std::string line) {
        // Compare takes the file line by line, and a text with a break in it would fall apart into
        // pieces without their screen.
        std::ranges::replace(line, '\n', ' ');
        notes << screen << ": " << line << '\n';
    }

    std::ofstream notes;
    std::int64_t due;
    Random chance;
};

// A set forgets order and repetition: a line noted twice in one tour and once in the other makes
// no difference.
std::set<std::string> LinesOf(const std::string& file) {
    const auto lines = Split(files::Read(file), "\n");
    return {lines.begin(), lines.end()};
}

bool Compare(const std::string& running, const std::string& started, int& lines) {
    const auto before = LinesOf(running), after = LinesOf(started);
    std::vector<std::string> differences;
    // This gives the lines found in just one of the two files. It needs sorted ranges, which sets
    // are.
    std::ranges::set_symmetric_difference(before, after, std::back_inserter(differences));
    constexpr std::size_t most = 20;
    // At most 20 differences are printed, and first() must not ask for more than there are. All of
    // them count for the result.
    for (auto& line : std::span(differences).first(std::min(differences.size(), most)))
        fmt::print("only {} the restart: {}\n", before.contains(line) ? "before" : "after", line);
    lines += int(before.size());
    return differences.empty();
}

Result RunRestarts(double minutes) {
    const std::string save = options.out + "/save", running = options.out + "/running.txt",
                      started = options.out + "/started.txt";
    // The first process sets the begin and the second reads it, so it can't be a plain local.
    auto& begin = Shared<std::int64_t>();
    // Half a minute or less still gives one tour; 1.5 minutes give three.
    const int tours = std::max(1, int(minutes * toursPerMinute));
    int lines = 0;
    bool held = true;
    for (int tour = 0; held && tour < tours; ++tour) {
        // Seed 3 gives 3000, 3001 and so on, so tours of neighbouring seeds don't meet below a
        // thousand tours.
        const int seed = options.seed * 1000 + tour;
        held = PrepareAccount("top") && PlayInOwnProcess([&] {
                   EnterMainScreen();
                   Live();
                   Minimise(1);  // which saves
                   Preferences::Flush();
                   // The copy is made after the saving and the flush, which put the last changes
                   // on disk, and before the tour, whose taps may change the save.
                   KeepSave(save);
                   constexpr auto second = TimeSpan::second;
                   // Cut to the full second, then half a second and a minute more: 12:00:07.8
                   // becomes 12:01:07.5. In the middle of a second, a small delay in either game
                   // doesn't turn a countdown to another number. The minute gives the restarted
                   // game time to reach the main screen.
                   begin = Time::Utc() / second * second + second / 2 + untilTour * second;
                   // The tour is a temporary, so its file is closed at the end of this statement
                   // and is complete when Compare reads it.
                   Tour(running, begin, seed).Take();
               });
        if (!held) break;
        // The first game has played on since the copy was made, so its data is replaced by the
        // save of that moment.
        TakeUpSave(save);
        // A new process carries over nothing the first game held in memory, so what it shows must
        // come from the save.
        held = PlayInOwnProcess([&] {
                   EnterMainScreen();
                   Tour(started, begin, seed).Take();
               }) &&
               Compare(running, started, lines);
    }
    return {held, fmt::format("{} tours, {} texts and buttons", tours, lines)};
}

const Kind restarts("restarts", "what a game shows after days of play, one started from its save must show, too",
                    RunRestarts);

}
}
