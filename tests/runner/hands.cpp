/*
 * Plays the part of the person before the screen: looks objects up by name, works out the pixel
 * where a finger meets them, and feeds presses and keys to the input, with frames between for the
 * game to react. Touchable waits until an object rests and nothing covers it, and its pixel then
 * goes to Tap. A wait whose time runs out ends the run with a reason. EnterMainScreen ties these
 * together on the way from the title to the main screen.
 */
#include "tests/runner/hands.h"
#include "engine/core/text.h"
#include "engine/scene/scenes.h"
#include "engine/ui/video_stand_in.h"
#include "game/app/time_utils.h"
#include "game/app/service.h"
#include "game/live/quests/quest_notices.h"
#include "game/player_data/current_hero.h"
#include "game/records/preference_store.h"
#include "tests/runner/game.h"
#include "tests/runner/lessons.h"
#include <fmt/format.h>

namespace runner {

static constexpr double patience = 2;  // seconds that something may take to become touchable
// Touchable asks for more than this: six checks in a row with the pixel unmoved.
static constexpr int framesOfRest = 5;

Ref<GameObject> Look(const std::string& name) {
    if (auto object = Scenes::Find(name)) return object;
    // The whole name has been tried by now. `A/B/C` is split at its first slash: A is sought in
    // the scenes, and B/C below it.
    auto slash = name.find('/');
    if (slash == name.npos) return {};
    auto above = Scenes::Find(name.substr(0, slash));
    auto object = above ? above->Find(name.substr(slash + 1)) : above;
    return object && object->Active() ? object : Ref<GameObject>();
}

Ref<GameObject> Find(const std::string& name) {
    auto object = Look(name);
    if (!object) Fail(fmt::format("there is no active object \"{}\"", name));
    return object;
}

Ref<GameObject> WaitFor(const std::string& name, double seconds) {
    if (!WaitUntil([&] { return bool(Look(name)); }, seconds))
        Fail(fmt::format("\"{}\" has not come within {} s", name, seconds));
    return Look(name);
}

std::string PathOf(const Ref<GameObject>& object) {
    return object->Parent() ? PathOf(object->Parent()) + "/" + object->name : object->name;
}

std::optional<Vector2> PixelOn(const Ref<TouchArea>& area, Vector2 part) {
    auto camera = Camera::For(area->gameObject->layer);
    if (!camera) return {};
    auto widget = area->Get<Widget>();
    // An area without a size of its own takes the middle of its widget. `part` runs from 0 to 1
    // over the area: with a width of 200 and part.x 0.25 the point lies 50 from the middle,
    // towards the lower end.
    Vector2 middle = area->center + (widget && area->size == Vector2() ? widget->Area().Center() : Vector2());
    Vector2 size = area->Size();
    Vector2 point = middle + Vector2{size.x * (part.x - 0.5f), size.y * (part.y - 0.5f)};
    return Vector2(camera->WorldToScreen(area->gameObject->World().Point(point)));
}

// What a tap would click now.
static Ref<TouchArea> ClickableAt(std::optional<Vector2> pixel) {
    return pixel && !Touches::IsHasty(*pixel) ? Touches::At(*pixel) : Ref<TouchArea>();
}

std::optional<Vector2> FreeNow(const std::string& name) {
    auto object = Look(name);
    auto area = object ? object->GetBelow<TouchArea>() : Ref<TouchArea>();
    auto pixel = area ? PixelOn(area) : std::nullopt;
    auto top = ClickableAt(pixel);
    // Another object on top gives nothing, while a touch area within the object counts as the
    // object itself.
    return top && top->gameObject->Inside(object) ? pixel : std::nullopt;
}

Vector2 Touchable(const std::string& name) {
    WaitFor(name, patience);
    std::optional<Vector2> pixel;
    Ref<TouchArea> top;
    int still = 0;
    auto isFree = [&] {
        // Looked up anew in each frame, as the object may be replaced while the wait goes on; if
        // it is gone, Find ends the run.
        auto object = Find(name);
        auto area = object->GetBelow<TouchArea>();
        if (!area) Fail(fmt::format("\"{}\" cannot be touched", name));
        auto before = std::exchange(pixel, PixelOn(area));
        still = pixel == before ? still + 1 : 0;
        top = ClickableAt(pixel);
        return still > framesOfRest && top && top->gameObject->Inside(object);
    };
    if (!WaitUntil(isFree, patience))
        Fail(fmt::format("under a finger on \"{}\" lies {}", name,
                         top ? PathOf(top->gameObject) : "nothing that feels touches"));
    // There is a pixel here, since ClickableAt finds nothing without one.
    return *pixel;
}

void Tap(Vector2 at) {
    Input::Press(0, at);
    Frame();
    Frame();
    Input::Release(0);
    Frame();
}

bool TapIfFree(const std::string& name) {
    const auto pixel = FreeNow(name);
    if (pixel) Tap(*pixel);
    return bool(pixel);
}

void Slide(int finger, Vector2 from, Vector2 to, double seconds) {
    // At least one step, so even 0 seconds reaches `to`. 0.1 s gives six, the last of them exactly
    // there.
    int steps = std::max(1, int(std::lround(seconds / frameTime)));
    for (int step = 1; step <= steps; ++step) {
        Input::Move(finger, from + (to - from) * (float(step) / float(steps)));
        Frame();
    }
}

void Drag(Vector2 from, Vector2 to, double seconds) {
    Input::Press(0, from);
    Frame();
    Slide(0, from, to, seconds);
    Input::Release(0);
    Frame();
}

void PayInStore(double secondsOfRest) {
    Tap(Touchable("StorePanel/Buttons/Right"));
    const auto fire = WaitFor("StoreFire")->Get<VideoPanel>();
    Pass(secondsOfRest);
    fire->timer->duration = 0;
    Frame();
}

void PressKey(const std::string& key) {
    Input::KeyDown(key);
    if (key == "Return") Input::Type("\n");  // as the device does
    Frame();
    Input::KeyUp(key);
    Frame();
}

void Minimise(double seconds) {
    Input::ReleaseAll();
    Input::onPause.CallEach();
    // The time goes by without a frame between pause and resume, so the game meets the whole gap
    // at once.
    Time::Advance(seconds);
    Input::onResume.CallEach();
    Frame();
}

void WaitForTitle() { WaitFor("Settings"); }

// What opens by itself once a day counts as seen.
static void PassOverDailyPopups() {
    using player_data::PreferenceStore;
    for (auto* key : {PreferenceStore::LAST_TIME_SHOW_DAILYLOGIN, PreferenceStore::LAST_TIME_SHOW_CAMPAIGN,
                      PreferenceStore::LAST_TIME_SHOW_EVENT_WAR, PreferenceStore::LAST_TIME_SHOW_SUBSCRIBE_PACKAGE,
                      PreferenceStore::LAST_TIME_SHOW_DOUBLE_PACKAGE_VALUE_EVENT_BANNER})
        for (int hero = 1; hero <= 4; ++hero)
            PreferenceStore::SetInt(PreferenceStore::OfHero(key, hero), app::TimeUtils::CurrentTimeInSecond());
    PreferenceStore::SetInt(Format(PreferenceStore::LAST_TIME_SHOW_BUNDLE_PACKAGE_IN_SCENE, "Main"),
                            app::TimeUtils::CurrentTimeInSecond());
}

// What the hero reached before this run began is no news.
static void DropNotices() {
    app::Service::Unset<live::QuestUnlockNotifyManager>();
    if (auto shown = app::Service::Get<ui_services::PopupManager>()->Cached<live::AchievementUnlockNotifyPopup>())
        shown->gameObject->Destroy();
}

// The name, the lessons and the dates of the daily popups are settled before the tap, as they
// decide what comes up on the way in. The notices are dropped only after the main screen has had a
// second to show them.
void EnterMainScreen() {
    WaitForTitle();
    auto hero = player_data::CurrentHero();
    if (hero && hero->displayName == "Guest") hero->displayName = "Wayfarer";  // a guest would be asked for his name
    if (hero) SkipLessons();
    PassOverDailyPopups();
    Tap(Touchable("Picture"));
    WaitFor("MainScenePopup");
    Pass(1);
    DropNotices();
}

}
