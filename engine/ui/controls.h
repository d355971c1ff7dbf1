#pragma once
#include "engine/ui/touch.h"

namespace engine {

// A value that is changed for a while. Whatever others set it to in between is what it returns to.
template <class T>
class Borrowed {
public:
    template <class F>
    T Change(const T& now, F&& look) {
        if (!taken || !(now == changed)) usual = now;
        taken = true;
        return changed = look(usual);
    }

private:
    T usual{}, changed{};
    bool taken = false;
};

// How an object looks while it is pressed or cannot be used. Clicks come from its touch area; an unusable button has
// none.
class Button : public Component {
    RECORD(Button, Component)
    // The name and the colour that the sprite on its object takes.
    FIELD(std::string, pressedSprite);
    FIELD(std::string, disabledSprite);
    FIELD(Color, pressedColor);
    FIELD(Color, disabledColor);

    FIELD(float, pressedScale) = 1;
    FIELD(Ref<GameObject>, content);  // moves along with the pressed face
    FIELD(int, contentDrop) = 0;
    FIELD(Color, disabledTextColor) = Color::Hex(0xa9a3c8);  // of a text, when that is the content; all else is faded
    FIELD(bool, usable) = true;                              // change it with SetUsable

    void SetUsable(bool on);
    void LookUsable(bool on);  // looks alone: a tap on it can still say why not
    CallbackList<Ref<GameObject>>& OnClick() { return TouchArea::Of(gameObject)->onClick; }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void Pressed(Ref<GameObject>, bool down);
    void Show();
    bool looksUsable = true;
    Borrowed<std::string> sprite;
    Borrowed<Color> color, textColor;
    Borrowed<Vector3> scale, contentPlace;
    Borrowed<int> contentBottom, contentTop;
    Borrowed<float> contentAlpha;
    float press = 0;  // how far it is pressed, 0 to 1
    bool down = false;
};

// May refuse that a toggle is switched on; it lies on the toggle's object.
class ToggleValidator : public Component {
    RECORD(ToggleValidator, Component)
    virtual bool IsValid(const Ref<GameObject>&) { return true; }
};

// Something that is on or off. Of one group on one panel at most one is on.
class Toggle : public Component {
    RECORD(Toggle, Component)
    FIELD(bool, value) = false;
    FIELD(int, group) = 0;           // 0: by itself
    FIELD(bool, canBeNone) = false;  // a tap may switch off the last one of its group
    FIELD(Ref<Widget>, active);      // shown while on
    FIELD(Ref<Widget>, inactive);    // shown while off
    FIELD(Ref<Label>, label);
    FIELD(Color, activeTextColor);  // of the label, while on
    FIELD(bool, usable) = true;
    CallbackList<Ref<Toggle>> onChange;  // real changes only

    void SetValue(bool on, bool tell = true);
    static Ref<Toggle> ActiveOf(int group, const Ref<Panel>& on = {});  // none: on any panel
protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Tapped();
    void Show();
    Color textColor;
};

// A value from 0 to 1, shown by a sprite that is filled or stretched.
class ProgressBar : public Component {
    RECORD(ProgressBar, Component)
    FIELD(float, value) = 1;  // change it with SetValue
    FIELD(Ref<Sprite>, foreground);
    FIELD(FillDirection, fillDirection) = FillDirection::Horizontal;
    FIELD(Ref<Sprite>, trail);        // what was lost follows slowly
    FIELD(float, trailSpeed) = 0.5f;  // of the whole bar in a second
    CallbackList<float> onChange;     // for every SetValue, but none from inside it

    virtual void SetValue(float to);  // what is no number counts as 0
protected:
    void OnCreate() override;
    void OnFrame() override;
    virtual void Show();
    bool telling = false;
    float trailing = 0;
};

// A progress bar that the player moves by its knob, or anywhere along its track.
class Slider : public ProgressBar {
    RECORD(Slider, ProgressBar)
    FIELD(Ref<Widget>, thumb);
    FIELD(int, steps) = 0;  // 0: any value
    CallbackList<float> onDragFinished;
    void SetValue(float to) override;

protected:
    void OnCreate() override;
    void Show() override;
    virtual float FromTouch(Vector2 part);  // where the finger is on the track, 0 to 1 on both axes
private:
    void Pressed(Ref<GameObject>, bool down);
    void Moved();
};

// Shows which part of a list is seen, and moves it.
class ScrollBar : public Slider {
    RECORD(ScrollBar, Slider)
    FIELD(float, size) = 1;  // of the part seen, 0 to 1
    void SetSize(float to) {
        size = to;
        Show();
    }

protected:
    void Show() override;
    float FromTouch(Vector2 part) override;
};

// One line that the player types.
class TextInput : public Component {
    RECORD(TextInput, Component)
    FIELD(Ref<Label>, label);
    FIELD(std::string, text);  // change it with SetText
    FIELD(std::string, hint);  // shown while it is empty
    FIELD(Color, hintColor) = Color{1, 1, 1, 0.5f};
    FIELD(int, limit) = 0;  // of characters, counted in 16 bits; 0: none
    FIELD(std::string, activeSprite);
    CallbackList<std::string> onChange;
    CallbackList<std::string> onSubmit;  // only what the player entered

    void SetText(std::string to);
    void Select(bool on);
    static Ref<TextInput> Selected();  // the one that takes what is typed
protected:
    void OnCreate() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void Typed(std::string more);
    void ClickedSomething(Ref<GameObject> object);
    void Show();
    std::string normalSprite;
    Color textColor;
    bool caret = false;
};

// A knob that a finger drags around its base. While held it reports in every frame, each axis from -1 to 1.
class Joystick : public Component {
    RECORD(Joystick, Component)
    FIELD(Ref<GameObject>, knob);
    FIELD(Ref<GameObject>, base);
    FIELD(float, radius) = 100;
    FIELD(float, strength) = 10;  // of the spring that takes the knob back
    FIELD(bool, keys) = false;    // the arrows and A and D move it sideways too
    CallbackList<> onStart;
    CallbackList<Vector2> onMove;
    CallbackList<> onFinish;

    Vector2 Value() const { return value; }
    bool Pressed() const { return pressed; }
    void Release();
    static bool AreKeysDown();  // of those that can move one, whether there is one or not

protected:
    void OnCreate() override;
    void OnDisable() override;
    void OnLateFrame() override;
    void Touched(Ref<GameObject>, bool down);
    void Place(Vector2 offset);

private:
    void Dragged();
    bool IsLed() const;  // by a finger that landed on the ring and has moved, from a side by more than a slip
    auto Space() const { return (base->Parent() ? base->Parent() : base)->World(); }
    float WayOf(const Touch& touch) const;
    bool IsSteering(const Touch& touch) const { return WayOf(touch) > radius; }
    const Touch* NextAfter(const Touch& last) const;
    void FollowFinger(int number);
    void PlaceUnderFinger();

    Vector2 value;
    bool pressed = false, byKeys = false;
    int finger = 0;
    float farthest = 0;   // that it has been from where it landed
    std::set<int> sides;  // fingers that have led it from one, like keys that are held
};

extern template const Type* TypeOf<Button>();
extern template const Type* TypeOf<Ref<Button>>();
extern template const Type* TypeOf<Toggle>();
extern template const Type* TypeOf<ProgressBar>();

}
