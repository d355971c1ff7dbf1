#pragma once
#include "engine/ui/controls.h"

namespace battle {
using namespace engine;

// The stick of the battle's controls. `onStart` and `onFinish` tell of press and release.
class JoyStick : public Joystick {
    RECORD(JoyStick, Joystick)
    FIELD(float, scrollWheelFactor) = 0;  // how hard the wheel flicks the free knob
    FIELD(Vector3, scale) = {1, 1, 1};    // of that flick, on each axis

    void SetEnableJoystick(bool shown);
    void EnableWithPosition(const Vector3& worldPoint);
    void OnPress(bool down);  // as if a finger had come or gone

    // In each frame while it is held, each axis from -1 to 1. A finger that hasn't left the exact middle yet is not
    // reported, and one under a window is told as `onFinish`.
    CallbackList<Vector2> onDragDelegate;

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    void Report(Vector2 position);
    void Scrolled(Ref<GameObject>, float delta);
    Vector3 momentum;
    float scroll = 0;
    bool hasSteered = false;  // since it was pressed
};

}
