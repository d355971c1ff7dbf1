/*
 * Passes the stick's position on to the battle and lets the mouse wheel flick the knob. Moves go
 * through Report, which decides whether they count as steering; Scrolled gathers wheel motion, and
 * OnLateFrame turns that into a momentum that dies away, or drops both while the knob is held.
 */
#include "game/battle/input/joy_stick.h"
#include "engine/ui/key_touch.h"

namespace battle {

static Registered<JoyStick> registered;

void JoyStick::OnCreate() {
    Joystick::OnCreate();
    onMove.Add(this, &JoyStick::Report);
    onFinish.Add(this, [this] { hasSteered = false; });
    TouchArea::Of(gameObject)->onScroll.Add(this, &JoyStick::Scrolled);
    SetEnableJoystick(true);
}

void JoyStick::SetEnableJoystick(bool shown) {
    if (knob) knob->SetActive(shown);
    if (base) base->SetActive(shown);
    if (shown) Place({});
    else Release();
}

void JoyStick::EnableWithPosition(const Vector3& worldPoint) {
    SetEnableJoystick(true);
    if (knob) knob->SetPosition(worldPoint);
}

void JoyStick::OnPress(bool down) {
    if (!ActiveAndEnabled() || !knob) return;
    if (down) Touched(gameObject, true);
    else Release();
}

// A thumb that lies on it as a window opens doesn't steer behind that.
void JoyStick::Report(Vector2 position) {
    hasSteered = hasSteered || position != Vector2();
    if (!hasSteered || (knob && !knob->ActiveSelf())) return;
    if (KeyTouch::Reaches(Get<TouchArea>())) onDragDelegate(position);
    else onFinish();
}

void JoyStick::Scrolled(Ref<GameObject>, float delta) {
    // Turning the wheel back takes effect at once, instead of first working off what was gathered
    // the other way.
    if ((scroll < 0) != (delta < 0)) scroll = 0;
    scroll += scrollWheelFactor * delta;
}

void JoyStick::OnLateFrame() {
    Joystick::OnLateFrame();
    momentum += scale * (-scroll * 0.05f);
    scroll *= std::exp(-20 * Time::RealDelta());
    if (Pressed() || momentum.Length() <= 0.0001f) {
        momentum = {};
        scroll = 0;
        return;
    }
    // The knob moves by just what the momentum loses in this frame: after 0.1 s about 41% is left,
    // so 59% is spent on `Place`.
    Vector3 left = momentum * std::exp(-9 * Time::RealDelta());
    Place(Value() * radius + Vector2(momentum - left));
    momentum = left;
}

}
