#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/ui/controls.h"
#include <SDL.h>

namespace engine {

static Registered<TextInput> registered;

static Ref<TextInput> selected;
static bool isAllMarked = false;  // what is typed next replaces its text
static constexpr float blink = 0.5f;
static constexpr Color markColor{1, 0.77f, 0.42f, 1};

Ref<TextInput> TextInput::Selected() { return selected; }
static bool IsSelected(const TextInput* input) { return selected && selected.Raw() == input; }
static bool CaretShines() { return std::fmod(Time::Real(), 2 * blink) < blink; }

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
    if (IsSelected(this) == on) return;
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
    if (!IsSelected(this)) return;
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
    const bool editing = IsSelected(this);
    if (editing && IsCtrlHeld() && Input::Pressed("A")) {
        isAllMarked = !text.empty();
        Show();
    }
    if (caret != (editing && CaretShines())) Show();
}

void TextInput::Show() {
    const bool editing = IsSelected(this);
    caret = editing && CaretShines();
    if (!label) return;
    bool empty = text.empty() && !editing;
    label->text = empty ? hint : text + (caret ? "|" : "");
    label->color = empty ? textColor * hintColor : editing && isAllMarked ? markColor : textColor;
}

}
