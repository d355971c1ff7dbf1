/*
 * Plays the tutorial as a pupil would and lets scripts start, skip and check its lessons.
 * FollowLesson makes one move, chosen afresh from what the screen shows: a dialog comes first,
 * then a pointer's target, then walking and fighting in a dungeon. The obey command repeats such
 * moves until its goal appears or its time is up. The other commands and the account step work on
 * the heroes' records or wait for a pointer.
 */
#include "tests/runner/lessons.h"
#include "engine/ui/controls.h"
#include "game/app/service.h"
#include "game/battle/board/dungeon_service.h"
#include "game/player_data/current_hero.h"
#include "game/records/feature_unlocked.h"
#include "game/records/items/inventory.h"
#include "game/records/tutorial_data.h"
#include "game/records/user_data.h"
#include "game/tutorial/overlay.h"
#include "tests/runner/account.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/run.h"
#include "tests/runner/thumbs.h"

namespace runner {
namespace {

using battle::DungeonService;
using player_data::CurrentHero;
using tutorial::TutAnchorObject;
using tutorial::TutorialTools;

// Distance along x below which WalkAndFight strikes instead of only walking.
constexpr float reach = 1.6f;

// Empty when there is no tutorial container, which callers read as nothing being pointed at.
Ref<GameObject> Target() {
    auto overlay = TutorialTools::FindTutorialContainer();
    return overlay ? overlay->pointer->Target() : Ref<GameObject>();
}

// The frame after the release keeps it apart from the next press, since WalkAndFight holds the
// same key twice in a row.
void Hold(const std::string& key, double seconds) {
    Input::KeyDown(key);
    Pass(seconds);
    Input::KeyUp(key);
    Frame();
}

// The keyboard serves only a stick or an area with a key of its own; other targets get the finger
// even when byKeyboard is set. The drag goes 60 pixels right and 4 up, the finger's counterpart of
// holding D. An area without a pixel gets no finger, and the next FollowLesson tries again.
void Answer(const Ref<GameObject>& target, bool byKeyboard) {
    auto area = target->Get<TouchArea>();
    const auto at = PixelOn(area);
    const bool isStick = bool(target->Get<Joystick>());
    if (byKeyboard && (isStick || !area->key.empty())) Hold(isStick ? "D" : area->key, 0.1);
    else if (at && isStick) Drag(*at, *at + Vector2(60, 4), 0.3);
    else if (at) Tap(*at);
}

// IsInDungeon already holds while the dungeon is set up, so the main character must exist too
// before keys are pressed for him.
bool IsFree() {
    return !IsLoading() && IsInDungeon() && DungeonService::MainCharacter() && !tutorial::TutorialStage::IsRunning();
}

// With x = -3 he holds A for 0.15 seconds and that is the whole move. With x = 1.2 and y = 2 he
// holds D for only 0.05, then K, then J twice.
void WalkAndFight() {
    const Vector3 way = Thumbs::WayToGo();
    const bool isNear = std::abs(way.x) < reach;
    Hold(way.x < 0 ? "A" : "D", isNear ? 0.05 : 0.15);
    if (!isNear) return;
    if (way.y > 1) Hold("K", 0.15);
    for (int blow = 0; blow < 2; ++blow) Hold("J", 0.15);
}

// The goal is looked for before the clock, so one that is already there costs no move. The limit
// is checked between moves, so the last may run past it. Any third word switches to the keyboard.
void FollowUntil(const Words& words) {
    const double end = SecondsPlayed() + words.Number(1);
    // A word other than "dialog" is compared with the pointer's anchor first and then looked up as
    // an object's name.
    auto isThere = [&] { return words[0] == "dialog" ? IsDialogShown() : PointedAt() == words[0] || Look(words[0]); };
    while (!isThere()) {
        if (SecondsPlayed() > end) Fail("it hasn't come");
        FollowLesson(words.Has(2));
    }
}

// Gives the hero's list itself, not a copy, so that lesson_again can erase from it in place.
auto& Done() { return CurrentHero()->GetTutorialData()->listIdsComplete; }

const AccountStep lessons("lessons", AccountStep::Loadout, [](const AccountPlan&) { SkipLessons(); });

const ScriptCommand none("no_lessons", "at the title: the tutorial is passed over",
                         [](const Words&) { SkipLessons(); });

const ScriptCommand again("lesson_again GROUP", "at the title: it hasn't been had", [](const Words& words) {
    std::erase(Done(), words.Whole(0));
    auto& open = CurrentHero()->featureUnlocked->featuresUnlocked;
    // Group 5 also takes DuelArena back, or the feature would stay unlocked while its lesson
    // counts as not yet had.
    if (words.Whole(0) == 5) std::erase(open, app::FeatureName::DuelArena);
});

const ScriptCommand done("lesson_done GROUP", "expects it among those that are saved as complete",
                         [](const Words& words) {
                             if (!std::ranges::count(Done(), words.Whole(0))) Fail("it isn't");
                         });

const ScriptCommand own("nothing_borrowed", "the hero has nothing of his stand-in in the first dungeon",
                        [](const Words&) {
                            auto hero = CurrentHero();
                            const int wings = hero->_characterEquippedEquipmentData->GetEquippedEquipmentCollectId(
                                items::EquipmentType::COSMETIC_WING);
                            if (hero->GetExp() > 0 || wings >= 0) Fail("he has kept its level or its wings");
                        });

const ScriptCommand obey("obey ANCHOR|OBJECT|dialog SECONDS [keys]",
                         "does as the tutorial says, until that is pointed at or shown", FollowUntil);

const ScriptCommand pointed("pointed ANCHOR", "waits for a pointer at it", [](const Words& words) {
    if (!WaitUntil([&] { return PointedAt() == words[0]; }, 10)) Fail("the pointer is at \"" + PointedAt() + "\"");
    Pass(0.4);
});

}

void SkipLessons() {
    for (auto& hero : app::Service::Get<player_data::UserData>()->MainCharacterCollectDatas)
        for (int group : {0, 2, 3, 4, 5, 6, 7, 101, 102, 103, 201, 202, 203, 204, 205})
            hero->GetTutorialData()->AddTutorialComplete(group);
}

// The order matters: while a dialog is shown it is answered even if a pointer has a target too.
void FollowLesson(bool byKeyboard) {
    if (IsDialogShown() && byKeyboard) PressKey("J");
    else if (IsDialogShown()) Tap({float(options.width) / 2, 100});
    else if (auto target = Target()) Answer(target, byKeyboard);
    else if (IsFree()) return WalkAndFight();
    // Time must pass even when there was nothing to do, or FollowUntil would loop without nearing
    // its limit. WalkAndFight returns earlier because its holds pass time themselves.
    Pass(0.1);
}

// Groups 101 to 103 are hints: with 102 running this is false, with 5 running it is true.
bool IsLedByLesson() {
    constexpr int firstHints = 101, lastHints = 103;
    const int group = app::Service::Get<tutorial::TutorialManager>()->GetCurrentTutorialGroupId();
    return tutorial::TutorialStage::IsRunning() && (group < firstHints || group > lastHints);
}

// Works backwards from the object to its kind by asking for each kind's anchor. If two kinds share
// an object, the earlier one is named.
std::string PointedAt() {
    if (auto target = Target())
        for (auto kind : EnumMembers<TutAnchorObject>())
            if (TutorialTools::GetAnchorObj(kind) == target) return ToText(kind);
    // Reached without a pointer, and also when its target is the anchor of no kind.
    return "";
}

bool IsDialogShown() { return bool(Look("TutorialContainer/Dialog")); }

}
