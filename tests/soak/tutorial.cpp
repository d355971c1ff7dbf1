// A restless pupil: he dawdles, taps in wrong places, presses back and closes the game, and still comes through.
#include "game/player_data/current_hero.h"
#include "game/player_data/save_controller.h"
#include "game/records/tutorial_data.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/lessons.h"
#include "tests/runner/run.h"
#include "tests/soak/soak.h"
#include <filesystem>
#include <random>

namespace soak {
namespace {

using namespace runner;
using player_data::CurrentHero;

constexpr int pupilsPerMinute = 3;
// Also the mark by which Sit knows the last sitting: only one of at least this length may fail for
// not getting through.
constexpr double longestSitting = 600;  // seconds
constexpr int mostRestarts = 2;

struct Lesson {
    int group;
    const char* button;  // of the main screen
};
using Course = std::vector<Lesson>;

// Shared between the processes; isThrough is how a pupil's sitting tells Teach whether another is
// needed.
struct Figures {
    int pupils = 0, restarts = 0, blunders = 0;
    bool isThrough = false;
};

tutorial::TutorialData& Progress() { return *CurrentHero()->GetTutorialData(); }

// Lives for one sitting. What must last beyond it is in the saved account and in the figures, so a
// new Pupil goes on where the last one was stopped.
class Pupil {
public:
    Pupil(unsigned seed, const Course& course, Figures& figures) : random(seed), course(course), figures(figures) {}

    void Sit(double seconds) {
        WaitForTitle();
        CurrentHero()->displayName = "Wayfarer";
        Tap(Touchable("Picture"));
        while (!(figures.isThrough = IsThrough()) && SecondsPlayed() < seconds) Act();
        // A shorter sitting may end halfway without a failure, as Teach lets another follow.
        if (!figures.isThrough && seconds >= longestSitting) Fail("the tutorial stands still");
    }

private:
    // Keeps to the order of the course and gives null once all its lessons are completed.
    const Lesson* NextLesson() const {
        for (auto& lesson : course)
            if (!Progress().HasCompletedTutorial(lesson.group)) return &lesson;
        return nullptr;
    }

    // Asks for group 0 too, which is in no course, and for the main screen to be there.
    bool IsThrough() const { return Progress().HasCompletedTutorial(0) && !NextLesson() && Look("MainScenePopup"); }
    bool Chance(double share) { return std::bernoulli_distribution(share)(random); }
    float Between(float least, float most) { return std::uniform_real_distribution(least, most)(random); }

    // One step of play, chosen anew each time from what is shown. Once a lesson leads him or he is
    // in a dungeon, one step in four is a blunder.
    void Act() {
        if (IsLoading()) Pass(0.2);
        else if (!IsInDungeon() && !IsLedByLesson()) FindNextLesson();
        else if (Chance(0.25)) Blunder();
        else FollowLesson(Chance(0.5));
    }

    // The chances are drawn one after another, so they shrink: 20% wait, 16% press Escape, about
    // 26% press a letter and the other 38% tap at random, though only if something is shown to tap
    // at. J fills three of the nine places and so comes in a third of the letters.
    void Blunder() {
        ++figures.blunders;
        const bool isShown = IsInDungeon() || IsDialogShown() || !PointedAt().empty();
        if (Chance(0.2)) Pass(Between(0, 2));
        else if (Chance(0.2)) PressKey("Escape");
        else if (Chance(0.4)) PressKey(std::string(1, "JJJKLUIOP"[random() % 9]));
        else if (isShown) Tap({Between(0, float(options.width)), Between(0, float(options.height))});
    }

    void FindNextLesson() {
        Pass(Between(0.3f, 1));
        // A lesson or a loading screen may have come up during the pause, and a tap meant for the
        // main screen would then go astray.
        if (IsLedByLesson() || IsLoading()) return;
        if (!Look("MainScenePopup")) PressKey("Escape");
        else if (auto lesson = NextLesson()) Tap(Touchable(lesson->button));
    }

    std::mt19937 random;
    const Course& course;
    Figures& figures;
};

// Draws 0 to 2 restarts and gives each a short sitting before the long one. With 2 drawn and 10
// usual seconds, two sittings last 1 to 10 seconds and the third may take 600. It stops early once
// a pupil is through.
bool Teach(const Course& course, double usualSeconds, std::mt19937& random, Figures& figures) {
    figures.isThrough = false;
    for (int restarts = int(random() % (mostRestarts + 1)); !figures.isThrough; --restarts) {
        const double seconds =
            restarts > 0 ? std::uniform_real_distribution(1.0, usualSeconds)(random) : longestSitting;
        // Drawn out here, so that the number of draws a pupil makes in his own process doesn't
        // shift the later ones.
        const unsigned seed = unsigned(random());
        const bool isKilled = restarts > 0 && random() % 2 == 0;
        auto sit = [&] {
            Pupil(seed, course, figures).Sit(seconds);
            if (isKilled) Kill();
        };
        if (!(isKilled ? PlayUntilKilled(sit) : PlayInOwnProcess(sit))) return false;
        figures.restarts += !figures.isThrough;
    }
    return true;
}

void ForgetMasteries() {
    WaitForTitle();
    // The same group 4 that the first course teaches; while it counted as completed, the pupil
    // would have no lesson to look for.
    std::erase(Progress().listIdsComplete, 4);
    player_data::SaveSoon();
}

Result RunTutorial(double minutes) {
    auto& figures = Shared<Figures>();
    std::mt19937 random(unsigned(options.seed));
    bool held = true;
    // At least one pupil plays however short the run: 0.2 minutes make int(0.6) = 0, which max
    // raises to 1.
    while (held && figures.pupils < std::max(1, int(minutes * pupilsPerMinute))) {
        SetPlace(fmt::format("pupil {}", ++figures.pupils));
        held = PrepareAccount("level30") && PlayInOwnProcess(ForgetMasteries) &&
               Teach({{4, "Belongings/Mastery"}}, 10, random, figures);
        if (!held) break;
        // The second course has to begin without the account of the first, in which lessons are
        // already done.
        std::filesystem::remove_all(options.data);
        held = Teach({{2, "Belongings/Bag"}, {3, "Belongings/Skills"}}, 150, random, figures);
    }
    return {held,
            fmt::format("{} pupils, {} blunders, {} restarts", figures.pupils, figures.blunders, figures.restarts)};
}

const Kind kind("tutorial", "plays the lessons badly; they always reach their end", RunTutorial);

}
}
