#pragma once
#include "engine/render/render.h"
#include "engine/scene/tween.h"

namespace engine {

// A line through points of the world, or of its object's space. No points: nothing.
class Polyline : public Renderer {
    RECORD(Polyline, Renderer)
    FIELD(std::vector<Vector3>, points);
    FIELD(bool, inWorld) = true;
    FIELD(float, width) = 0.1f;
    FIELD(Curve, widthOverLength) = Curve::Linear(0, 1, 1, 1);
    FIELD(Gradient, colors);  // from its first point to its last
    FIELD(Color, color);
    FIELD(float, shown) = 1;  // the part of its length that is drawn
    FIELD(float, tile) = 0;   // length after which the material's texture repeats; 0: it is stretched

    float Length() const;
    void Draw(Canvas& canvas) override;
};

// What a moving object leaves behind for a moment. With an edge it is the light of a blade: all that the line from
// `from` to `to` has swept. Places are taken when a frame is drawn, so an object may be moved to and fro before.
class Trail : public Renderer {
    RECORD(Trail, Renderer)
    FIELD(float, time) = 0.3f;
    FIELD(bool, emitting) = true;
    FIELD(Vector2, from);  // in the object's space
    FIELD(Vector2, to);
    FIELD(float, width) = 0.2f;  // without an edge
    // The share of the width, from the object to the end; a blade's light draws back to `to`.
    FIELD(Curve, widthOverLength) = Curve::Linear(0, 1, 1, 0);
    FIELD(Gradient, colors);            // from the object to the end
    FIELD(std::vector<Color>, across);  // bands of equal width from `from` to `to`, crisp as paper
    FIELD(float, glow) = 0;             // 0 covers what lies behind, 1 only adds light

    void Clear() { places.clear(); }
    void Draw(Canvas& canvas) override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Trails;
    void Take();
    struct Place {
        Vector3 from, to;
        double when;
    };
    std::vector<Place> places;  // the latest last
};

}
