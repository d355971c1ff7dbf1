#pragma once
#include "engine/render.h"
#include "engine/tween.h"

namespace engine {

// A band through points in the world: ropes, beams, links.
class Polyline : public Renderer { RECORD(Polyline, Renderer)
    FIELD(float, width) = 0.1f;
    FIELD(Curve, widthOverLength) = Curve::Linear(0, 1, 1, 1);
    FIELD(Gradient, color);                                      // from its first point to its last
    FIELD(float, pictureLength) = 0;                             // after which the texture begins anew; 0: it is stretched over the whole
    FIELD(float, part) = 1;                                      // how much of it is there, from the first point
    std::vector<Vector3> points;
    void Draw(Canvas& canvas) override;

protected:
    void Band(Canvas& canvas, std::span<const Vector3> along) const;
};

// A band that an object leaves behind as it moves. Only where it was drawn counts, so it may be put elsewhere and back in between.
class Trail : public Polyline { RECORD(Trail, Polyline)
    FIELD(float, time) = 0.3f;                                   // after which it has gone
    FIELD(float, shortest) = 0.05f;                              // way between two points
    FIELD(bool, emitting) = true;
    void Clear() { marks.clear(); }
    void Draw(Canvas& canvas) override;

protected:
    void OnEnable() override { Clear(); Renderer::OnEnable(); }

private:
    struct Mark { Vector3 place; float born; };
    std::vector<Mark> marks;
};

// The arc of light that a swung weapon leaves while the clip says so. It hangs on the weapon's bone.
class WeaponTrail : public Renderer { RECORD(WeaponTrail, Renderer)
    FIELD(Vector2, hilt);                                        // the part of the weapon that shines, in the bone's space
    FIELD(Vector2, tip) = {0, 1.6f};
    FIELD(float, time) = 0.11f;                                  // in which the light fades
    FIELD(std::vector<Color>, colors);                           // from the wide band to the narrow one at the edge
    void Draw(Canvas& canvas) override;

protected:
    void OnEnable() override { marks.clear(); Renderer::OnEnable(); }

private:
    struct Mark { Vector3 origin; float angle, hilt, tip, born; };
    void Remember();
    std::vector<Mark> marks;
    int frame = -1;
};

}
