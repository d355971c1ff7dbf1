/*
 * Computes mirrored offsets and Bezier curves, and walks an object along such a curve. In each
 * update SplineWalker first moves its progress by the share of the duration that has passed, then
 * asks the spline for that point, and last turns and places the object.
 */
#include "game/battle/effects/paths.h"

namespace battle {

Vector3 RelativePositionFollowCharacterFacingDirection::Obtain() const {
    float side = characterCurrentFacingDirection == defaultCharacterFacingDirection ? 1 : -1;
    return {relativePosition.x * side, relativePosition.y, relativePosition.z};
}

Vector3 Bezier::GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    float rest = 1 - t;
    // The weights add up to 1: halfway they are 0.25, 0.5 and 0.25.
    return p0 * (rest * rest) + p1 * (2 * rest * t) + p2 * (t * t);
}

Vector3 Bezier::GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    float rest = 1 - t;
    return p0 * (rest * rest * rest) + p1 * (3 * rest * rest * t) + p2 * (3 * rest * t * t) + p3 * (t * t * t);
}

Vector3 Bezier::GetFirstDerivative(Vector3 p0, Vector3 p1, Vector3 p2, float t) {
    return Lerp(p1 - p0, p2 - p1, t) * 2;
}

Vector3 Bezier::GetFirstDerivative(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) {
    // The slope of a cubic curve is three times the quadratic curve through the differences of its
    // points.
    return GetPoint(p1 - p0, p2 - p1, p3 - p2, t) * 3;
}

Vector3 BezierSpline::GetPoint(float t) const { return Bezier::GetPoint(points[0], points[1], points[2], t); }

Vector3 BezierSpline::GetVelocity(float t) const {
    return Bezier::GetFirstDerivative(points[0], points[1], points[2], t) - transform->Position();
}

SplineWalker::SplineWalker(BezierSpline spline, float duration, SplineWalkerMode mode, Ref<GameObject> transform)
    : spline(std::move(spline)), duration(duration), mode(mode), transform(std::move(transform)) {}

void SplineWalker::Update(float dt) {
    // Without a positive duration a single update covers the whole curve.
    Advance(duration > 0 ? dt / duration : 1);
    Vector3 place = spline.GetPoint(progress);
    // The heading needs the old position, so it is set before the move.
    transform->SetUp(Vector2(place - transform->Position()).Normalized());
    transform->SetPosition(place);
}

void SplineWalker::Advance(float step) {
    progress += goingForward ? step : -step;
    if (!goingForward && progress < 0) {
        progress = -progress;
        goingForward = true;
    } else if (goingForward && progress > 1) {
        // From 0.9 a step of 0.3 leads to 1.2, which becomes 1 for Once, 0.2 for Loop and 0.8, now
        // going back, for PingPong.
        if (mode == SplineWalkerMode::Once) progress = 1;
        else if (mode == SplineWalkerMode::Loop) progress -= 1;
        else progress = 2 - progress;
        goingForward = mode != SplineWalkerMode::PingPong;
    }
}

}
