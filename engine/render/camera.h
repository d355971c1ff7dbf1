#pragma once
#include "engine/render/render.h"

namespace engine {

ENUM(ClearMode, Nothing = 0, Depth, Color)

// Draws the objects of its layers. Lower orders first. It looks along its object's forward axis; an object's scale
// doesn't matter. Screen and viewport points count from the left bottom corner; z is the distance in front of the
// camera.
class Camera : public Component {
    RECORD(Camera, Component)
    FIELD(int, layers) = int(allLayers & ~Mask(Layer::UI0, Layer::UI, Layer::UI2, Layer::UI3, Layer::UI4,
                                               Layer::ShopDraw3d, Layer::Ghost));  // the world
    FIELD(int, order) = 0;
    FIELD(bool, orthographic) = true;
    FIELD(float, size) = 360;      // half the height it shows, in world units
    FIELD(float, leastWidth) = 0;  // half the width it shows at least: on a taller screen it sees more above and below
    FIELD(float, fieldOfView) = 60;  // degrees, when not orthographic
    FIELD(ClearMode, clear) = ClearMode::Nothing;
    FIELD(Color, background);
    FIELD(Rect, viewport) = Rect{0, 0, 1, 1};

    static Ref<Camera> Main();                         // the enabled camera tagged "MainCamera"
    static Ref<Camera> For(Layer layer);               // the enabled camera that draws this layer, topmost first
    static const std::vector<Ref<Camera>>& Enabled();  // in drawing order
    bool Draws(Layer layer) const { return layers >> int(layer) & 1; }
    Vector3 WorldToViewport(const Vector3& point) const;  // 0 to 1
    Vector3 ViewportToWorld(const Vector3& point) const;
    Vector3 WorldToScreen(const Vector3& point) const;  // pixels
    Vector3 ScreenToWorld(Vector2 pixel, float distance = 0) const;
    Bounds View(float distance = 0) const;  // the corners of what it shows
    float PixelsPerUnit(const Vector3& point) const;
    bool Sees(const Bounds& bounds) const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Canvas;
    struct Eye {
        Vector3 right, up, forward, origin;
        float halfWidth, halfHeight;  // at distance 1, or everywhere
    };
    Eye Look() const;
};

extern template const Type* TypeOf<Camera>();

}
