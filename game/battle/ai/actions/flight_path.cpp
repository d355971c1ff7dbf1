/*
 * Flies a chain of cubic Bezier curves. The constructor measures each curve in 20 straight pieces;
 * Advance() adds up time, and Position() eases it into a distance, finds the curve in which that
 * falls and looks up the point. It needs at least four points and a speed above 0.
 */
#include "game/battle/ai/actions/flight_path.h"
#include "engine/scene/tween.h"

namespace battle {

FlightPath::Segment::Segment(const Vector3* points)
    : start(points[0]), startHandle(points[2]), endHandle(points[1]), end(points[3]) {
    for (int i = 1; i <= pieces; ++i)
        lengthUpTo[i] = lengthUpTo[i - 1] + Distance(At(float(i - 1) / pieces), At(float(i) / pieces));
}

Vector3 FlightPath::Segment::At(float t) const {
    float u = 1 - t;
    return start * (u * u * u) + startHandle * (3 * u * u * t) + endHandle * (3 * u * t * t) + end * (t * t * t);
}

Vector3 FlightPath::Segment::After(float distance) const {
    for (int i = 0; i < pieces; ++i) {
        if (distance >= lengthUpTo[i + 1]) continue;
        // With lengths 2 and 2.5 around a distance of 2.1, within is 0.2. The divisor can't be 0,
        // as the distance lies at or past the first length and short of the second.
        float within = (distance - lengthUpTo[i]) / (lengthUpTo[i + 1] - lengthUpTo[i]);
        return At((float(i) + within) / pieces);
    }
    return end;
}

FlightPath::FlightPath(const std::vector<Vector3>& points, float speed) {
    for (std::size_t first = 0; first + 4 <= points.size(); first += 4)
        length += segments.emplace_back(&points[first]).Length();
    duration = length / speed;
}

bool FlightPath::Advance(float deltaTime) {
    passed += deltaTime;
    return passed >= duration;
}

Vector3 FlightPath::Position() const {
    if (passed >= duration) return segments.back().end;
    float distance = Ease(Easing::QuadInOut, passed / duration) * length;
    for (const Segment& segment : segments) {
        if (distance < segment.Length()) return segment.After(distance);
        distance -= segment.Length();
    }
    return segments.back().end;
}

}
