/*
 * Turns touches into button looks, toggle states and bar values, and shows them on sprites,
 * widgets and labels. Each control keeps its state in a few fields and has a Show that writes all
 * of it to the scene, so whatever changes the state calls Show afterwards. Touch areas are
 * connected in OnCreate. Slider and ScrollBar build on ProgressBar: a touch becomes a part of the
 * track, FromTouch makes a value of it, and SetValue limits, shows and reports it.
 */
#include "engine/ui/controls.h"
#include "engine/core/time.h"

namespace engine {

static Registered<Button> button;
static Registered<ToggleValidator> validator;
static Registered<Toggle> toggle;
static Registered<ProgressBar> progressBar;
static Registered<Slider> slider;
static Registered<ScrollBar> scrollBar;

// ---- Button

static constexpr float pressTime = 0.06f, fadedContent = 0.45f;

void Button::OnCreate() { TouchArea::Of(gameObject)->onPress.Add(this, &Button::Pressed); }
void Button::OnEnable() { SetUsable(usable); }
// No frames follow to ease the press back, so the usual look is restored at once.
void Button::OnDisable() {
    down = false;
    press = 0;
    Show();
}
void Button::Pressed(Ref<GameObject>, bool) { down = usable && TouchArea::Of(gameObject)->Pressed(); }

// Also stops the touch area from answering clicks, which setting the field alone would not do.
void Button::SetUsable(bool on) {
    usable = on;
    TouchArea::Of(gameObject)->answersClicks = on;
    if (!on) down = false;
    Show();
}

void Button::LookUsable(bool on) {
    looksUsable = on;
    Show();
}

void Button::OnFrame() {
    float wanted = down ? 1 : 0;
    if (press == wanted) return;
    float step = Time::RealDelta() / pressTime;
    // At 60 frames a second a released button goes 1, 0.72, 0.44, 0.17, 0. It lands on exactly 0,
    // which the comparison above relies on.
    press = down ? 1 : std::max(0.0f, press - step);  // down at once, up softly
    Show();
}

// Can run any number of times: each Borrowed works from the usual value, not from the last changed
// one, so tints and offsets don't add up.
void Button::Show() {
    const bool pressed = press > 0.5f, open = usable && looksUsable;
    // An empty name leaves the sprite its usual one.
    const std::string none, &face = !open ? disabledSprite : pressed ? pressedSprite : none;
    if (auto own = Get<Sprite>())
        own->sprite = sprite.Change(own->sprite, [&](auto& usual) { return face.empty() ? usual : face; });
    if (auto own = Get<Widget>())
        own->color = color.Change(own->color, [&](auto& usual) {
            return usual * (open ? Lerp(Color(), pressedColor, press) : disabledColor);
        });
    // At a scale of 1 the object's scale is never written, so others may move it freely.
    if (pressedScale != 1)
        gameObject->SetLocalScale(
            scale.Change(gameObject->LocalScale(), [&](auto& usual) { return usual * Lerp(1, pressedScale, press); }));
    if (!content) return;
    auto widget = content->Get<Widget>();
    if (Cast<Label>(widget))
        widget->color = textColor.Change(widget->color, [&](auto& usual) { return open ? usual : disabledTextColor; });
    else if (widget)
        widget->alpha =
            contentAlpha.Change(widget->alpha, [&](float usual) { return open ? usual : usual * fadedContent; });
    int drop = pressed ? contentDrop : 0;
    // Top and bottom shift by the same amount, so the height between them stays.
    if (widget && (widget->bottom.Used() || widget->top.Used())) {
        widget->bottom.offset = contentBottom.Change(widget->bottom.offset, [&](int usual) { return usual - drop; });
        widget->top.offset = contentTop.Change(widget->top.offset, [&](int usual) { return usual - drop; });
    } else if (contentDrop != 0)
        content->SetLocalPosition(contentPlace.Change(content->LocalPosition(), [&](auto& usual) {
            return usual - Vector3{0, float(drop), 0};
        }));
}

// ---- Toggle

static std::vector<Toggle*> toggles;

void Toggle::OnCreate() {
    TouchArea::Of(gameObject)->onClick.Add(this, &Toggle::Tapped);
    // Must be read before Show, which may overwrite the label's colour with the active one.
    if (label) textColor = label->color;
    Show();
}
// The list holds plain pointers to enabled toggles only, so OnDisable has to take each one out
// again. Disabled toggles don't count for their group.
void Toggle::OnEnable() {
    toggles.push_back(this);
    Show();
}
void Toggle::OnDisable() { std::erase(toggles, this); }

// When several fit, the one that was enabled first is returned.
Ref<Toggle> Toggle::ActiveOf(int group, const Ref<Panel>& on) {
    for (auto* t : toggles)
        if (t->group == group && t->value && (!on || Panel::Of(t->gameObject) == on)) return Ref(t);
    return {};
}

// The rules for taps, which SetValue doesn't check: in a group the one that is on stays on unless
// canBeNone, and the validator is asked only before switching on.
void Toggle::Tapped() {
    if (!usable || (value && group != 0 && !canBeNone)) return;
    if (auto check = Get<ToggleValidator>(); check && !value && !check->IsValid(gameObject)) return;
    SetValue(!value);
}

void Toggle::SetValue(bool on, bool tell) {
    if (value == on) return;
    // Callbacks may let go of this toggle, and it is still needed to the end.
    Ref<Toggle> keep(this);
    value = on;
    if (on && group != 0) {
        auto panel = Panel::Of(gameObject);
        // Goes through a copy, because a callback may enable or disable toggles and so change the
        // list. The others report that they are off before this one reports that it is on.
        for (auto& other : std::vector<Ref<Toggle>>(toggles.begin(), toggles.end()))
            if (other && other != keep && other->group == group && other->value &&
                Panel::Of(other->gameObject) == panel)
                other->SetValue(false, tell);
    }
    Show();
    if (tell) onChange(keep);
}

void Toggle::Show() {
    if (active) active->gameObject->SetActive(value);
    if (inactive) inactive->gameObject->SetActive(!value);
    if (label) label->color = value ? activeTextColor : textColor;
}

// ---- Bars

void ProgressBar::OnCreate() {
    // Clamping alone would let a NaN through.
    value = std::isnan(value) ? 0 : std::clamp(value, 0.0f, 1.0f);
    trailing = value;
    Show();
}

void ProgressBar::SetValue(float to) {
    value = std::isnan(to) ? 0 : std::clamp(to, 0.0f, 1.0f);
    // A rise takes the trail along at once; after a fall it stays behind for OnFrame to lower.
    if (trailing < value) trailing = value;
    Show();
    // A SetValue from inside onChange still changes and shows the value, but returns here, so
    // listeners can't call each other without end.
    if (telling) return;
    struct Telling {
        bool& on;
        ~Telling() { on = false; }
    } guard{telling = true};
    onChange(value);
}

void ProgressBar::OnFrame() {
    if (!trail || trailing <= value) return;
    // Never falls below the value. From 1 to 0.4 at a speed of 0.5 takes 1.2 seconds.
    trailing = std::max(value, trailing - trailSpeed * Time::Delta());
    trail->fillAmount = trailing;
}

void ProgressBar::Show() {
    if (foreground) {
        foreground->fillDirection = fillDirection;
        foreground->fillAmount = value;
    }
    if (trail) {
        trail->fillDirection = fillDirection;
        trail->fillAmount = trailing;
    }
}

void Slider::OnCreate() {
    ProgressBar::OnCreate();
    auto area = TouchArea::Of(gameObject);
    area->onPress.Add(this, &Slider::Pressed);
    area->onDrag.Add(this, &Slider::Moved);
}

void Slider::SetValue(float to) {
    // With 4 steps 0.6 becomes 2.4, rounds to 2 and gives 0.5. The base clamps the result and
    // turns NaN into 0.
    ProgressBar::SetValue(steps > 0 && !std::isnan(to) ? std::round(to * float(steps)) / float(steps) : to);
}

// Landing on the track already moves the value there; letting go reports the final one.
void Slider::Pressed(Ref<GameObject>, bool down) { down ? Moved() : onDragFinished(value); }

void Slider::Moved() {
    auto* touch = Touches::Current();
    auto track = Get<Widget>();
    if (!touch || !track) return;
    Rect area = track->Area();
    // Into the object's own space, in which the track's area is given. With x from -100 and a
    // width of 200, a touch at 50 gives 0.75. Touches beyond the track are left to SetValue to
    // clamp.
    Vector2 at = gameObject->World().Inverse().Point(touch->On(gameObject));
    SetValue(FromTouch({(at.x - area.x) / std::max(1.0f, area.width), (at.y - area.y) / std::max(1.0f, area.height)}));
}
float Slider::FromTouch(Vector2 part) { return fillDirection == FillDirection::Vertical ? part.y : part.x; }

// Moves the thumb along the fill direction only. Its local place is set in the track's
// coordinates, so its parent must share them.
void Slider::Show() {
    ProgressBar::Show();
    auto track = Get<Widget>();
    if (!thumb || !track) return;
    Rect area = track->Area();
    Vector3 place = thumb->gameObject->LocalPosition();
    if (fillDirection == FillDirection::Vertical) place.y = area.y + area.height * value;
    else place.x = area.x + area.width * value;
    thumb->gameObject->SetLocalPosition(place);
}

void ScrollBar::Show() {
    auto track = Get<Widget>();
    if (!thumb || !track) return;
    Rect area = track->Area();
    Vector3 place = thumb->gameObject->LocalPosition();
    // Keeps at least a twentieth of the track, so the thumb can't shrink to nothing.
    float part = std::clamp(size, 0.05f, 1.0f);
    thumb->pivot = Pivot::Center;
    if (fillDirection == FillDirection::Vertical) {  // 0 is the top
        thumb->height = int(area.height * part);
        // The thumb's centre travels between half its length from either end. With a size of 0.25
        // and a height of 400 it is 100 high, its centre 50 below the top at value 0 and 350 below
        // at 1.
        place.y = area.Top() - area.height * (part / 2 + (1 - part) * value);
    } else {
        thumb->width = int(area.width * part);
        place.x = area.x + area.width * (part / 2 + (1 - part) * value);
    }
    thumb->gameObject->SetLocalPosition(place);
}

// The reverse of Show, so the thumb's centre goes to the finger; both must limit the size alike.
// With a size of 0.25, a touch at 0.5 gives 0.375 / 0.75 = 0.5. A thumb as long as the track has
// nowhere to go and gives 0.
float ScrollBar::FromTouch(Vector2 at) {
    float part = std::clamp(size, 0.05f, 1.0f), along = fillDirection == FillDirection::Vertical ? 1 - at.y : at.x;
    return part < 1 ? (along - part / 2) / (1 - part) : 0;
}

// The header declares these extern, so other units rely on the instances made here.
template const Type* TypeOf<Button>();
template const Type* TypeOf<Ref<Button>>();
template const Type* TypeOf<Toggle>();
template const Type* TypeOf<ProgressBar>();

}
