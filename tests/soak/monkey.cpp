/*
 * Plays each prepared account with random touches, keys and interruptions, and fails if an
 * invariant breaks, a save check fails or the main screen stays out of reach. PlayAccount starts
 * the game again and again, often killing it, until the account's time is up and the monkey is
 * back on the main screen. Each start makes a new Monkey, while Journey and Figures are shared
 * between the processes and carry on. Within a start, Play alternates between one deed and
 * Account, which adds up the time and does the checks.
 */
#include "engine/core/random.h"
#include "engine/render/screen.h"
#include "engine/scene/scenes.h"
#include "engine/ui/controls.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/run.h"
#include "tests/soak/road/repeated_runs.h"
#include "tests/soak/road/traveller.h"
#include "tests/soak/soak.h"
#include <fmt/format.h>

namespace soak {
namespace {

using namespace runner;

// In seconds of game time.
constexpr double longestRoaming = 90;   // away from the main screen, before it looks for the way back
constexpr double longestWayBack = 900;  // a fight may have to be lost first
constexpr double saveInterval = 20;
constexpr double longestBattery = 300;

// Added to in the processes of the game and read by RunMonkey afterwards, so they have to come
// from Shared.
struct Figures {
    int accounts = 0;
    int starts = 0;
    int kills = 0;
    int taps = 0;
    int drags = 0;
    int backs = 0;
    int keys = 0;
    int returns = 0;
    int dungeons = 0;
    int cutShort = 0;
    double seconds = 0;
};

// What the monkey carries from one start of the game to the next, on one account.
struct Journey {
    // Kept here and not in Monkey, so that a new start goes on with the sequence instead of
    // repeating the last one's deeds.
    Random random{0};
    double played = 0;
    double away = 0;  // since it last saw the main screen
    bool finished = false;
};

class Monkey {
public:
    Monkey(const AccountPlan& account, double seconds, Journey& journey, Figures& figures)
        : account(account), seconds(seconds), journey(journey), figures(figures), random(journey.random) {}

    // Until its time is over and it is back on the main screen, until it has quit the game, or for so many seconds.
    void Play(double battery) {
        ++figures.starts;
        while (!HasEnded() && !journey.finished && SecondsPlayed() < battery) {
            double before = SecondsPlayed();
            // Once the time is over it only heads back, because a journey can finish nowhere but
            // on the main screen.
            if (journey.played >= seconds || journey.away > longestRoaming) LookForTheWayBack();
            else Roam();
            Account(SecondsPlayed() - before);
        }
        CheckSave();
    }

private:
    void Roam() {
        // One number from 0 to 99 is compared with rising limits, so each deed's share is the gap
        // to the limit before it: dragging has 70 to 82, or 13 in 100. The two dungeon deeds are
        // drawn separately and come first.
        int dice = random.Range(0, 100);
        if (IsOnMainScreen() && random.Hit(0.12f)) EnterDungeon();
        else if (IsInDungeon() && random.Hit(0.015f)) CutRunShort();
        else if (dice < 60) TapSomething();
        else if (dice < 70) TapAt(Anywhere(), "the screen");
        else if (dice < 83) DragSomething();
        else if (dice < 86) UseSeveralFingers();
        else if (dice < 88) Minimise();
        else if (dice < 89) ReshapeWindow();
        else if (dice < 90) Sleep();
        else if (dice < 94) PressBack();
        else HammerKeys();
        bool isHasty = random.Hit(0.3f);  // the next touch comes while things still move
        Pass(isHasty ? random.Range(0.0f, 0.1f) : random.Range(0.2f, 0.8f));
    }

    void LookForTheWayBack() {
        // The confirming button is tried before the exit, so an exit tapped in one turn can be
        // confirmed in the next. Outside a dungeon neither is sought, and it presses back or taps
        // at random.
        bool givesUp =
            IsInDungeon() && (TapIfThere("ConfirmPopup/Buttons/Right") || TapIfThere("DungeonPausePopup/Exit"));
        if (givesUp) Pass(0.5);
        else if (random.Hit(0.5f)) PressBack();
        else TapSomething();
        Pass(0.5);
    }

    bool TapIfThere(const std::string& name) {
        const auto pixel = FreeNow(name);
        if (pixel) TapAt(*pixel, name);
        return bool(pixel);
    }

    void Account(double passed) {
        journey.played += passed;
        journey.away += passed;
        figures.seconds += passed;
        Invariant::CheckAll();
        if (SecondsPlayed() >= nextSaveCheck) {
            // Moves on by one interval only, so a long turn is made up for: at second 65 with a
            // check due at 20, this turn and the next two each check the save.
            nextSaveCheck += saveInterval;
            CheckSave();
        }
        if (!HasEnded() && IsOnMainScreen()) {
            // away exceeds passed only if the turn began away from the main screen: 3 seconds away
            // plus a turn of 0.5 is a return, but 0 plus 0.5 isn't. It must be compared before the
            // reset.
            figures.returns += journey.away > passed;
            journey.away = 0;
            journey.finished = journey.played >= seconds;
        }
        if (journey.away > longestRoaming + longestWayBack) Fail("no way leads back to the main screen");
    }

    void TapSomething() {
        auto [pixel, name] = Something();
        TapAt(pixel, name);
    }

    void TapAt(Vector2 pixel, const std::string& name) {
        // The place is set before the deed, so a failure during it is reported under the right
        // name.
        Note("a tap on " + name);
        ++figures.taps;
        Tap(pixel);
        if (!TextInput::Selected()) return;
        // Besides plain words, these try letters beyond ASCII, brackets, braces, a quote and a
        // backslash, and the control characters for backspace and newline.
        const char* entries[] = {"a", "Lantern 7", "Đèn lồng", "[b]{0}\"\\", "\b", "\n"};
        Input::Type(entries[random.Range(0, int(std::size(entries)))]);
    }

    void DragSomething() {
        auto [pixel, name] = Something();
        Note("a drag from " + name);
        ++figures.drags;
        Vector2 to = Anywhere();
        Drag(pixel, to, random.Range(0.05f, 0.6f));
    }

    // Two thumbs, a palm, and whoever reaches over.
    void UseSeveralFingers() {
        Note("several fingers");
        std::set<int> down;
        for (int left = random.Range(4, 20); left > 0 && !HasEnded(); --left) {
            const int finger = random.Range(0, 4);
            // A drawn finger that is already down is lifted, otherwise it presses, so no finger
            // presses twice without a release between.
            if (down.erase(finger)) {
                Input::Release(finger);
            } else {
                Input::Press(finger, Something().first);
                down.insert(finger);
            }
            Pass(random.Range(0.0f, 0.2f));
        }
        // Fingers still down must be lifted and some time must pass before the check, else they
        // would rightly count as pressing.
        for (int finger : down) Input::Release(finger);
        Pass(0.1);
        if (!HasEnded() && !Touches::All().empty()) Fail("a finger that has gone still presses");
    }

    void PressBack() {
        Note("the back key");
        ++figures.backs;
        PressKey("Escape");
    }

    // A player with keys doesn't wait for what opens, closes or vanishes under them.
    void HammerKeys() {
        const char* keys[] = {"Return", "Space", "Tab", "Left", "Right", "Up", "Down", "J", "G", "Return"};
        for (int left = random.Range(1, 12); left > 0 && !HasEnded(); --left) {
            const std::string key = keys[random.Range(0, int(std::size(keys)))];
            Note("the key " + key);
            ++figures.keys;
            PressKey(key);
            Pass(random.Range(0.0f, 0.4f));
        }
    }

    void Minimise() {
        Note("minimising");
        // The member hides the runner's function of the same name, so the qualification is needed.
        runner::Minimise(random.Range(1.0f, 600.0f));
    }

    // What was open when the device was closed still is a day later. Ten hours of this must end before 2038, when saves
    // can't tell the time any more.
    void Sleep() {
        Note("days of sleep");
        MoveClock(random.Range(0.1f, 1.5f) * 24 * 3600);
    }

    void ReshapeWindow() {
        Note("another shape of the window");
        // Width and height are drawn independently, so the window may also be taller than wide.
        // Later touches read the new size.
        Screen::Resize(random.Range(640, 2500), random.Range(360, 1200));
    }

    // Taps alone find the way too seldom.
    void EnterDungeon() {
        auto nodes = PlayableNodes();
        int node = nodes[random.Range(0, int(nodes.size()))];
        Note("entering " + NameOf(node));
        ++figures.dungeons;
        LoadDungeon(node);
        // Three times in four it doesn't wait, and the next deed may come while the dungeon loads.
        // Otherwise it waits for the scene and leaves within 30 frames.
        if (!random.Hit(0.25f)) return;
        bool isThere = WaitUntil([] { return IsInDungeon() || HasEnded(); }, sceneChangeSeconds);
        if (HasEnded()) return;  // "Quit" was tapped just before
        if (!isThere) Fail("its scene doesn't come");
        for (int frames = random.Range(0, 30); frames > 0; --frames) Frame();
        CutRunShort();
    }

    void CutRunShort() {
        Note("leaving the dungeon");
        ++figures.cutShort;
        LeaveDungeon();
        WaitUntilLeft();
    }

    Vector2 Anywhere() { return {random.Value() * float(Screen::Width()), random.Value() * float(Screen::Height())}; }

    // One of the things that a finger can reach now.
    std::pair<Vector2, std::string> Something() {
        auto areas = Scenes::All<TouchArea>();
        random.Shuffle(areas);
        const Rect screen{0, 0, float(Screen::Width()), float(Screen::Height())};
        for (auto& area : areas) {
            auto pixel = PixelOn(area, {random.Range(0.2f, 0.8f), random.Range(0.2f, 0.8f)});
            // The area must be what a touch at that pixel would reach, so whatever lies covered or
            // off the screen is passed over.
            if (pixel && screen.Contains(*pixel) && Touches::At(*pixel) == area)
                return {*pixel, PathOf(area->gameObject)};
        }
        return {Anywhere(), "the screen"};
    }

    void Note(const std::string& deed) {
        SetPlace(fmt::format("account {}, second {:.1f}, after {}", account.name, journey.played, deed));
    }

    const AccountPlan& account;
    const double seconds;
    Journey& journey;
    Figures& figures;
    Random& random;
    // Belongs to the Monkey, so each start counts its save checks from the beginning.
    double nextSaveCheck = saveInterval;
};

bool PlayAccount(const AccountPlan& account, double seconds, Figures& figures) {
    SetPlace("preparing the account " + account.name);
    if (!PrepareAccount(account.name)) return false;
    ++figures.accounts;
    auto& journey = Shared<Journey>();
    // The account's place in the list is added to 16 times the seed, so up to 16 accounts get
    // different sequences: seed 3 and the third account give 50. The account must be an element of
    // AccountPlans, not a copy, for the subtraction to hold. Unsigned numbers let a large seed
    // wrap around.
    journey.random.Seed(int(unsigned(options.seed) * 16 + unsigned(&account - AccountPlans().data())));
    while (!journey.finished) {
        const bool isKilled = journey.random.Hit(0.75f);
        // Three starts in four are killed after at most 10 to 300 seconds. The others have no
        // limit and end when the journey is finished or the game has quit, which leads to another
        // start if time is left.
        const double battery = isKilled ? journey.random.Range(10.0f, longestBattery) : INFINITY;
        auto play = [&] {
            Monkey(account, seconds, journey, figures).Play(battery);
            if (isKilled) Kill();
        };
        figures.kills += isKilled;
        if (!(isKilled ? PlayUntilKilled(play) : PlayInOwnProcess(play))) return false;
    }
    SetPlace("starting again with the account " + account.name);
    return PlayInOwnProcess(WaitForTitle);
}

Result RunMonkey(double minutes) {
    auto& figures = Shared<Figures>();
    auto first = std::ranges::find(AccountPlans(), from, &AccountPlan::name);
    // An empty name finds no account either, but that means all of them.
    if (first == AccountPlans().end() && !from.empty()) return {false, "there is no account " + from};
    // Starts with the named account and goes on with those after it.
    auto plans = from.empty() ? AccountPlans() : std::span(first, AccountPlans().end());
    // Stops at the first account that fails.
    bool held = std::ranges::all_of(plans, [&](auto& plan) { return PlayAccount(plan, minutes * 60, figures); });
    auto line = fmt::format(
        "{} accounts, {:.1f} minutes, {} starts, {} kills, {} taps, {} drags, {} back keys, {} other keys, {} dungeons "
        "({} cut short), {} returns to the main screen",
        figures.accounts, figures.seconds / 60, figures.starts, figures.kills, figures.taps, figures.drags,
        figures.backs, figures.keys, figures.dungeons, figures.cutShort, figures.returns);
    // After a failure or in a run of less than a minute, the repeated dungeon is left out.
    // Otherwise it alone decides the result, as all accounts have held.
    if (!held || minutes < 1) return {held, line};
    Result repeated = RepeatOneDungeon();
    return {repeated.held, line + "; " + repeated.figures};
}

const Kind monkey("monkey", "taps, drags and presses back at random, for the minutes on each prepared account",
                  RunMonkey);

}
}
