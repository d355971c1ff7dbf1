#pragma once
#include "engine/scene/scene.h"
#include "game/battle/terms/movement_terms.h"

// Where effects stand and along which curves they fly.
namespace battle {
using namespace engine;

// An offset that was written for one facing, seen from another.
struct RelativePositionFollowCharacterFacingDirection {
    Direction characterCurrentFacingDirection;
    Vector3 relativePosition;
    Direction defaultCharacterFacingDirection = Direction::Right;
    Vector3 Obtain() const;
};

// t is held between 0 and 1.
namespace Bezier {
Vector3 GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, float t);
Vector3 GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t);
Vector3 GetFirstDerivative(Vector3 p0, Vector3 p1, Vector3 p2, float t);
Vector3 GetFirstDerivative(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t);
}

// One bow in the world, from the first point toward the second and on to the third.
struct BezierSpline {
    std::array<Vector3, 3> points;
    Ref<GameObject> transform = {};

    static constexpr int CurveCount = 1;
    Vector3 GetPoint(float t) const;
    Vector3 GetVelocity(float t) const;
    Vector3 GetDirection(float t) const { return GetVelocity(t).Normalized(); }
};

enum class SplineWalkerMode { Once, Loop, PingPong };

// Moves an object along a bow, with its top ahead.
class SplineWalker {
public:
    SplineWalker(BezierSpline spline, float duration, SplineWalkerMode mode, Ref<GameObject> transform);
    void Update(float dt);
    float ShowProgress() const { return progress; }

private:
    void Advance(float step);

    BezierSpline spline;
    float duration;
    SplineWalkerMode mode;
    Ref<GameObject> transform;
    float progress = 0;
    bool goingForward = true;
};

}
