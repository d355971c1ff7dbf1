#include "engine/ui/last_blows.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/controls.h"
#include "engine/ui/key_touch.h"

namespace engine {
namespace {

// In seconds of sight, as all times here
constexpr double lull = 0.7, lullOfRunners = 1.5;
constexpr double memory = 2;
constexpr double glance = 0.45;  // nobody has seen what opened, and moved his thumb there, any sooner

double lastBlowAt = -lull;   // by a finger, which may still hold it
double lastTapAt = -memory;  // began such a blow
double lastKeyAt = -lull;    // blow or step by a key
double lastClickAt = 0;

struct Place {
    Vector2 middle;
    float reach = 0;  // pixels; a mere key has none
    double struckAt = -KeyTouch::longestHammering;
    bool Holds(Vector2 position) const { return (position - middle).Length() < reach; }
};
std::map<std::string, Place> controls;  // by their keys; the stick has none

bool IsKey(int finger) { return finger >= KeyTouch::firstFinger; }
bool IsStick(const TouchArea* area) { return area && area->Get<Joystick>(); }
bool IsControl(const TouchArea* area) { return area && (!area->key.empty() || IsStick(area)); }

bool CanStrike() {
    return KeyTouch::ReachesAny([](TouchArea& area) { return IsControl(&area); });
}

// Also between the last blow and what tells how it went, when nothing can be pressed.
bool IsFightOn() {
    return std::ranges::any_of(TouchArea::Live(), IsControl) &&
           (CanStrike() || !KeyTouch::ReachesAny([](TouchArea&) { return true; }));
}

// A thumb that also holds the stick strikes less often. Clicks count as meant during a fight by keys, so keys have a
// rest of their own.
bool HasRested(bool byKey) {
    const bool isRunning = std::ranges::any_of(Touches::All(), [](auto& touch) { return IsStick(touch.area.Raw()); });
    return KeyTouch::Sight() - (byKey ? lastKeyAt : lastBlowAt) >= (isRunning ? lullOfRunners : lull);
}

using Control = std::pair<const std::string, Place>;
bool IsBy(int finger, Vector2 position, const Control& control) {
    return IsKey(finger) ? KeyTouch::FingerOf(control.first) == finger : control.second.Holds(position);
}

double SeenFor(const Ref<TouchArea>& area) {
    return std::min(KeyTouch::SeenFor(area), KeyTouch::Sight() - lastClickAt);
}

// So soon after a tap where a control lay, the player can't mean what has opened there.
bool IsTooSoon(int finger, Vector2 position) {
    const double sinceTap = KeyTouch::Sight() - lastTapAt;
    const bool isUnseen = sinceTap < memory && SeenFor(Touches::At(position)) < glance;
    return !IsKey(finger) && (sinceTap < glance || isUnseen);
}

bool StrikesOn(int finger, Vector2 position) {
    const bool isTooSoon = IsTooSoon(finger, position), hasRested = HasRested(IsKey(finger));
    return std::ranges::any_of(controls, [&](auto& control) {
        const bool isRemembered = KeyTouch::Sight() - control.second.struckAt < memory;
        return IsBy(finger, position, control) && (isTooSoon || (isRemembered && !hasRested));
    });
}

bool NoteBlow(const Touch& touch) {
    const bool isInVain = !touch.area || !touch.area->answersClicks;
    const bool isBlow = IsControl(touch.area.Raw()) || StrikesOn(touch.finger, touch.position);
    if (!isBlow && !(isInVain && IsFightOn())) return false;
    (IsKey(touch.finger) ? lastKeyAt : lastBlowAt) = KeyTouch::Sight();
    for (auto& control : controls)
        if (IsBy(touch.finger, touch.position, control)) control.second.struckAt = KeyTouch::Sight();
    return true;
}

// They are out of the cameras' sight before anything tells how it went.
void NoteControls() {
    for (auto* area : TouchArea::Live()) {
        if (!IsControl(area) || !Camera::For(area->gameObject->layer)) continue;
        auto& place = controls[area->key];
        place.middle = KeyTouch::MiddleOf(Ref(area));
        place.reach = (area->Size().x / 2 + area->margin) * Screen::InterfaceUnit();
    }
}

// Also by what is held, and by running.
void NoteWhatIsHeld() {
    for (auto& touch : Touches::All())
        if (IsControl(touch.area.Raw()) && !IsStick(touch.area.Raw())) NoteBlow(touch);
    const bool isKey = std::ranges::any_of(controls, [](auto& control) { return Input::Pressed(control.first); });
    if ((isKey || Joystick::AreKeysDown()) && (!HasRested(true) || IsFightOn())) lastKeyAt = KeyTouch::Sight();
}

}

void LastBlows::Watch() {
    NoteControls();
    NoteWhatIsHeld();
}

void LastBlows::Note(const Touch& touch) {
    if (NoteBlow(touch) && !IsKey(touch.finger)) lastTapAt = KeyTouch::Sight();
}

void LastBlows::NoteMiss(const std::string& key) {
    if (IsFightOn()) controls[key].struckAt = lastKeyAt = KeyTouch::Sight();
}

void LastBlows::NoteClick() { lastClickAt = KeyTouch::Sight(); }

bool LastBlows::IsLeftFromFight(int finger, Vector2 position) {
    auto area = Touches::At(position);
    return !IsControl(area.Raw()) && SeenFor(area) < KeyTouch::longestHammering && StrikesOn(finger, position) &&
           !CanStrike();
}

void LastBlows::ForgetPlaces() { controls.clear(); }

}
