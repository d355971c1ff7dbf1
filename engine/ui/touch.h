#pragma once
#include "engine/io/input.h"
#include "engine/ui/widgets.h"

namespace engine {

ENUM(TouchShape, Box = 0, Circle)

// Makes an object feel fingers. Only the topmost area under a finger does: by camera, then panel, then widget depth.
// The area that got the press also gets the release, wherever the finger is by then. Each listener is given the object.
class TouchArea : public Component {
    RECORD(TouchArea, Component)
    FIELD(TouchShape, shape) = TouchShape::Box;
    FIELD(Vector2, center);
    FIELD(Vector2, size);      // 0: as large as the widget on the object; x is a circle's diameter
    FIELD(float, margin) = 0;  // so far beyond its edge it takes a finger that would hit nothing; the nearest does
    FIELD(int, depth) = 0;     // where the object has no widget
    FIELD(bool, answersClicks) = true;
    FIELD(bool, trigger) = true;
    FIELD(std::string, key);            // this key on a keyboard presses it like a finger
    FIELD(bool, takesWaiting) = false;  // also a press that began while something covered it

    static Ref<TouchArea> Of(const Ref<GameObject>& object);  // an object without one gets one
    static const std::vector<TouchArea*>& Live();
    CallbackList<Ref<GameObject>> onClick;        // released where it was pressed, without dragging
    CallbackList<Ref<GameObject>, bool> onPress;  // true: down, false: up
    CallbackList<Ref<GameObject>> onDragStart;
    CallbackList<Ref<GameObject>, Vector2> onDrag;  // by how much, in interface units
    CallbackList<Ref<GameObject>> onDragEnd;
    CallbackList<Ref<GameObject>, float> onScroll;

    bool Holds(const Vector3& worldPoint);
    Vector2 Size();  // in its own space
    bool Pressed() const;

protected:
    void OnEnable() override;
    void OnDisable() override;  // fingers on it count as released
};

// Shorthand for the one thing that most objects are touched for.
inline CallbackList<Ref<GameObject>>& OnClick(const Ref<GameObject>& object) { return TouchArea::Of(object)->onClick; }

// A finger on its way through the interface.
struct Touch {
    int finger = 0;
    Vector2 position, start;  // pixels
    Ref<TouchArea> area;      // that took it; may be none
    bool dragged = false, canClick = true;
    Vector3 On(const Ref<GameObject>& object) const;  // where it hits the plane of this object, in the world
};

// Gives fingers to touch areas. Its notices come for every touch, before the object's own listeners; the object may be
// none.
class Touches {
public:
    static inline CallbackList<Ref<GameObject>> onClick;
    static inline CallbackList<Ref<GameObject>, bool> onPress;
    static inline CallbackList<Ref<GameObject>, Vector2> onDrag;

    static Touch* Current();  // the one now being told of; none outside touch events
    static const std::vector<Touch>& All();
    static Ref<TouchArea> At(Vector2 position);  // the topmost one under a pixel
    // Whether a touch that begins here now may be a mistake: it follows another in haste, and something else has opened
    // or come to light here since; or the scene has changed while the player was tapping. Such a touch presses and
    // drags, but doesn't click.
    static bool IsHasty(Vector2 position);
    static void Click(const Ref<GameObject>& object);  // as if it had been tapped

    static void Route();  // once a frame, by the loop
};

extern template const Type* TypeOf<TouchArea>();

}
