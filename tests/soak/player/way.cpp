/*
 * Brings the game from wherever it stands to a free screen, as a patient player would. Clear looks
 * at the game ten times a second, and while the screen isn't free GoOn does one thing: it taps a
 * way on, fights, follows a lesson or answers the front popup. Popups of the game's own sequence
 * are noted on the way and returned to the caller.
 */
#include "tests/soak/player/way.h"
#include "game/app/service.h"
#include "game/doors/popup_notify.h"
#include "game/ui_services/popup.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/lessons.h"
#include "tests/runner/run.h"
#include "tests/runner/thumbs.h"
#include <fmt/format.h>

namespace soak {
namespace {

using namespace runner;

constexpr double longestWay = 600;  // seconds; a fight may lie on it
constexpr double calm = 1;          // without news, which ends it

// What a tap answers, the first part that can be touched. All else is left with the back key.
const std::map<std::string, std::vector<const char*>> answers = {
    {"ChangeDisplayNamePopup", {"Buttons/Right"}},
    {"CharacterLevelUpPopup", {"Cover"}},
    {"RewardReceivePopup", {"Cover"}},
    {"ChallengeSelectBuffPopup", {"Cards/1/ChallengeBuffView"}},
    {"DrawShopBoughtPopup", {"Done/Close", "OpenAll"}},
    {"ConfirmPopup", {"Buttons/Right"}},
    {"DungeonDeathPenaltyPopup", {"Buttons/Ok"}},
    {"DeathPenaltyWarningPopup", {"Buttons/Confirm"}},
    {"ViewRuneInfoPopup", {"RuneInfo/Buttons/Ok", "RuneInfo/Close"}},
    {"StartNewSeasonPopup", {"Go"}},
    {"RaidStartNewSeasonPopup", {"Go"}},
};

// In what isn't listed as a popup.
constexpr const char* waysOn[] = {"CollectNewShardPopup/Mask", "Front/Buttons/Exit"};

std::string FrontPopup() {
    auto& shown = app::Service::Get<ui_services::PopupManager>()->Shown();
    return shown.empty() ? "" : shown.back()->gameObject->name;
}

bool IsAnnouncing() { return app::Service::Get<items::PopupNotifyManager>()->isInSequence; }

bool IsFree(const std::string& screen) {
    return FrontPopup() == screen && !IsLoading() && !IsLedByLesson() && !IsAnnouncing();
}

void Answer(const std::string& popup) {
    auto known = answers.find(popup);
    if (known == answers.end()) PressKey("Escape");
    else std::ranges::any_of(known->second, [&](auto* part) { return TapIfFree(popup + "/" + part); });
    Pass(0.3);
}

class Way {
public:
    explicit Way(const std::string& screen) : screen(screen) {}

    std::vector<std::string> Clear() {
        const double latest = SecondsPlayed() + longestWay;
        // One busy look sets the count back to 0, so the screen must stay free for about ten looks
        // in a row. A popup that comes half a second later is still caught.
        for (double free = 0; free < calm; Pass(0.1)) {
            if (SecondsPlayed() > latest) Fail(fmt::format("\"{}\" keeps him from \"{}\"", FrontPopup(), screen));
            free = IsFree(screen) ? free + 0.1 : 0;
            if (free == 0) GoOn();
        }
        // The thumbs may still hold a control from the last fight, which would go on moving the
        // hero for the caller.
        thumbs.LetGo();
        return announced;
    }

private:
    void GoOn() {
        // These come first because the popup manager doesn't list them: with no popup in front, a
        // dungeon would be taken for a fight that still goes on.
        if (std::ranges::any_of(waysOn, TapIfFree)) return;
        const std::string front = FrontPopup();
        const bool isFighting = front.empty() && IsInDungeon() && !IsLoading() && !IsLedByLesson();
        if (isFighting) return thumbs.Act();
        // Whatever comes next isn't a fight, so nothing may stay held during loading, lessons or
        // popups.
        thumbs.LetGo();
        if (IsLoading()) return;
        if (IsLedByLesson()) return FollowLesson();
        if (front.empty() || front == screen) return;
        // Popups outside the game's own sequence are answered too, but not noted.
        if (IsAnnouncing()) Note(front);
        Answer(front);
    }

    // One popup may bring several things to tell.
    void Note(const std::string& popup) {
        const auto words = Look(popup + "/Text");
        const auto label = words ? words->Get<Label>() : Ref<Label>();
        const std::string news = popup + (label ? label->text : "");
        // A popup seen at several looks with the same text is noted once. If its text changes from
        // A to B, its name is noted twice.
        if (std::exchange(lastNews, news) != news) announced.push_back(popup);
    }

    const std::string screen;
    Thumbs thumbs;
    std::vector<std::string> announced;
    std::string lastNews;
};

}

std::vector<std::string> ClearTheWay(const std::string& screen) { return Way(screen).Clear(); }

// Scripts get the waiting alone; the names of the popups are dropped.
static const ScriptCommand clearWay("clear_way SCREEN", "lessons, fights and popups, until that screen is free",
                                    [](const Words& words) { ClearTheWay(words[0]); });

}
