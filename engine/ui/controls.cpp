#include "engine/ui/interface.h"
#include "engine/scene/loop.h"
#include "engine/core/text.h"
#include "engine/ui/controls.h"
#include <SDL.h>

namespace engine {

static Registered<Button> button;
static Registered<ToggleValidator> validator;
static Registered<Toggle> toggle;
static Registered<ProgressBar> progressBar;
static Registered<Slider> slider;
static Registered<ScrollBar> scrollBar;
static Registered<TextInput> textInput;
static Registered<Joystick> joystick;

// ---- Button

static constexpr float pressTime = 0.06f, fadedContent = 0.45f;

void Button::OnCreate() { TouchArea::Of(gameObject)->onPress.Add(this, &Button::Pressed); }
void Button::OnEnable() { SetUsable(usable); }
void Button::OnDisable() {
    down = false;
    press = 0;
    Show();
}
void Button::Pressed(Ref<GameObject>, bool on) { down = on && usable; }

void Button::SetUsable(bool on) {
    usable = on;
    TouchArea::Of(gameObject)->answersClicks = on;
    if (!on) down = false;
    Show();
}

void Button::OnFrame() {
    float wanted = down ? 1 : 0;
    if (press == wanted) return;
    float step = Time::RealDelta() / pressTime;
    press = down ? 1 : std::max(0.0f, press - step);  // down at once, up softly
    Show();
}

void Button::Show() {
    bool pressed = press > 0.5f;
    const std::string none, &face = !usable ? disabledSprite : pressed ? pressedSprite : none;
    if (auto own = Get<Sprite>())
        own->sprite = sprite.Change(own->sprite, [&](auto& usual) { return face.empty() ? usual : face; });
    if (auto own = Get<Widget>())
        own->color = color.Change(own->color, [&](auto& usual) {
            return usual * (usable ? Lerp(Color(), pressedColor, press) : disabledColor);
        });
    if (pressedScale != 1)
        gameObject->SetLocalScale(
            scale.Change(gameObject->LocalScale(), [&](auto& usual) { return usual * Lerp(1, pressedScale, press); }));
    if (!content) return;
    auto widget = content->Get<Widget>();
    if (Cast<Label>(widget))
        widget->color =
            textColor.Change(widget->color, [&](auto& usual) { return usable ? usual : disabledTextColor; });
    else if (widget)
        widget->alpha =
            contentAlpha.Change(widget->alpha, [&](float usual) { return usable ? usual : usual * fadedContent; });
    int drop = pressed ? contentDrop : 0;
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
    if (label) textColor = label->color;
    Show();
}
void Toggle::OnEnable() {
    toggles.push_back(this);
    Show();
}
void Toggle::OnDisable() { std::erase(toggles, this); }

Ref<Toggle> Toggle::ActiveOf(int group, const Ref<Panel>& on) {
    for (auto* t : toggles)
        if (t->group == group && t->value && (!on || Panel::Of(t->gameObject) == on)) return Ref(t);
    return {};
}

void Toggle::Tapped() {
    if (!usable || (value && group != 0 && !canBeNone)) return;
    if (auto check = Get<ToggleValidator>(); check && !value && !check->IsValid(gameObject)) return;
    SetValue(!value);
}

void Toggle::SetValue(bool on, bool tell) {
    if (value == on) return;
    Ref<Toggle> keep(this);
    value = on;
    if (on && group != 0) {
        auto panel = Panel::Of(gameObject);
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
    value = std::isnan(value) ? 0 : std::clamp(value, 0.0f, 1.0f);
    trailing = value;
    Show();
}

void ProgressBar::SetValue(float to) {
    value = std::isnan(to) ? 0 : std::clamp(to, 0.0f, 1.0f);
    if (trailing < value) trailing = value;
    Show();
    if (telling) return;
    struct Telling {
        bool& on;
        ~Telling() { on = false; }
    } guard{telling = true};
    onChange(value);
}

void ProgressBar::OnFrame() {
    if (!trail || trailing <= value) return;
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
    ProgressBar::SetValue(steps > 0 && !std::isnan(to) ? std::round(to * float(steps)) / float(steps) : to);
}

void Slider::Pressed(Ref<GameObject>, bool down) { down ? Moved() : onDragFinished(value); }

void Slider::Moved() {
    auto* touch = Touches::Current();
    auto track = Get<Widget>();
    if (!touch || !track) return;
    Rect area = track->Area();
    Vector2 at = gameObject->World().Inverse().Point(touch->On(gameObject));
    SetValue(FromTouch({(at.x - area.x) / std::max(1.0f, area.width), (at.y - area.y) / std::max(1.0f, area.height)}));
}
float Slider::FromTouch(Vector2 part) { return fillDirection == FillDirection::Vertical ? part.y : part.x; }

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
    float part = std::clamp(size, 0.05f, 1.0f);
    thumb->pivot = Pivot::Center;
    if (fillDirection == FillDirection::Vertical) {  // 0 is the top
        thumb->height = int(area.height * part);
        place.y = area.Top() - area.height * (part / 2 + (1 - part) * value);
    } else {
        thumb->width = int(area.width * part);
        place.x = area.x + area.width * (part / 2 + (1 - part) * value);
    }
    thumb->gameObject->SetLocalPosition(place);
}

float ScrollBar::FromTouch(Vector2 at) {
    float part = std::clamp(size, 0.05f, 1.0f), along = fillDirection == FillDirection::Vertical ? 1 - at.y : at.x;
    return part < 1 ? (along - part / 2) / (1 - part) : 0;
}

// ---- Text input

static Ref<TextInput> selected;
static bool isAllMarked = false;  // what is typed next replaces its text
static constexpr float blink = 0.5f;
static constexpr Color markColor{1, 0.77f, 0.42f, 1};

Ref<TextInput> TextInput::Selected() { return selected; }

void TextInput::OnCreate() {
    if (auto sprite = Get<Sprite>()) normalSprite = sprite->sprite;
    if (label) {
        label->literal = true;
        textColor = label->color;
    }
    Touches::onClick.Add(this, &TextInput::ClickedSomething);
    Input::onText.Add(this, &TextInput::Typed);
    TouchArea::Of(gameObject);
    Show();
}
void TextInput::OnDisable() { Select(false); }
void TextInput::ClickedSomething(Ref<GameObject> object) {
    if (ActiveAndEnabled()) Select(object == gameObject);
}

void TextInput::Select(bool on) {
    if ((selected.Raw() == this && selected) == on) return;
    isAllMarked = false;
    if (on) {
        if (selected) selected->Select(false);
        selected = Ref(this);
        SDL_StartTextInput();
    } else {
        selected = nullptr;
        SDL_StopTextInput();
    }
    if (auto sprite = Get<Sprite>(); sprite && !activeSprite.empty()) sprite->sprite = on ? activeSprite : normalSprite;
    Show();
}

void TextInput::SetText(std::string to) {
    text = limit > 0 ? Substring(to, 0, limit) : std::move(to);
    Show();
    onChange(text);
}

void TextInput::Typed(std::string more) {
    if (selected.Raw() != this || !selected) return;
    const bool replaces = std::exchange(isAllMarked, false);
    if (more == "\n") {
        Select(false);
        onSubmit(text);
    } else if (replaces) {
        SetText(more == "\b" ? "" : more);
    } else if (more == "\b") {
        auto letters = ToLetters(text);
        if (!letters.empty()) letters.pop_back();
        SetText(FromLetters(letters));
    } else if (limit == 0 || Length(text) < limit) SetText(text + more);
}

static bool IsCtrlHeld() { return Input::Held("Left Ctrl") || Input::Held("Right Ctrl"); }

void TextInput::OnFrame() {
    const bool editing = selected.Raw() == this && selected;
    if (editing && IsCtrlHeld() && Input::Pressed("A")) {
        isAllMarked = !text.empty();
        Show();
    }
    bool on = editing && std::fmod(Time::Real(), 2 * blink) < blink;
    if (on != caret) Show();
}

void TextInput::Show() {
    bool editing = selected.Raw() == this && selected;
    caret = editing && std::fmod(Time::Real(), 2 * blink) < blink;
    if (!label) return;
    bool empty = text.empty() && !editing;
    label->text = empty ? hint : text + (caret ? "|" : "");
    label->color = empty ? textColor * hintColor : editing && isAllMarked ? markColor : textColor;
}

// ---- Joystick

void Joystick::OnCreate() {
    auto area = TouchArea::Of(gameObject);
    area->onPress.Add(this, &Joystick::Touched);
    area->onDrag.Add(this, &Joystick::Dragged);
}
void Joystick::OnDisable() {
    if (pressed) Release();
    Place({});
}

// Puts the knob so far from the base, but not beyond the rim.
void Joystick::Place(Vector2 offset) {
    if (offset.Length() > radius) offset = offset.Normalized() * radius;
    value = radius > 0 ? offset / radius : Vector2();
    if (knob && base) knob->SetLocalPosition(base->LocalPosition() + Vector3(offset));
}

void Joystick::Touched(Ref<GameObject>, bool down) {
    if (!down) {
        Release();
        return;
    }
    pressed = true;
    byKeys = false;
    onStart();
    Dragged();
}

void Joystick::Dragged() {
    auto* touch = Touches::Current();
    if (!touch || !base || !pressed) return;
    auto around = base->Parent() ? base->Parent() : base;
    Place(around->World().Inverse().Point(touch->On(base)) - base->LocalPosition());
}

void Joystick::Release() {
    if (!std::exchange(pressed, false)) return;
    byKeys = false;
    onFinish();
}

// Of two keys against each other, the later one counts.
static float WayOfKeys(float before) {
    bool left = Input::Held("Left") || Input::Held("A");
    bool right = Input::Held("Right") || Input::Held("D");
    if (!left || !right) return float(right) - float(left);
    if (Input::Pressed("Left") || Input::Pressed("A")) return -1;
    return Input::Pressed("Right") || Input::Pressed("D") || before > 0 ? 1 : -1;
}

void Joystick::OnLateFrame() {
    if (keys && !TextInput::Selected()) {
        Vector2 wanted{WayOfKeys(value.x), 0};
        if (wanted != Vector2() && !pressed) {
            pressed = byKeys = true;
            onStart();
        }
        if (byKeys && wanted == Vector2()) Release();
        else if (byKeys) Place(wanted * radius);
    }
    if (pressed) onMove(value);
    else if (value != Vector2()) {
        Vector2 rest = value * std::exp(-strength * Time::RealDelta());
        Place(rest.Length() < 0.001f ? Vector2() : rest * radius);
    }
}

template const Type* TypeOf<Button>();
template const Type* TypeOf<Ref<Button>>();
template const Type* TypeOf<Toggle>();
template const Type* TypeOf<ProgressBar>();

}
