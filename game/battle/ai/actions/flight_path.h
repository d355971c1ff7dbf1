#pragma once
#include "engine/core/math.h"
#include <array>

namespace battle {
using namespace engine;

// A way of cubic curves, flown with a soft start and a soft stop.
class FlightPath {
public:
    // Each four points are a curve: its start, the handle of its end, that of its start, its end.
    FlightPath(const std::vector<Vector3>& points, float speed);
    bool Advance(float deltaTime);  // true at its end
    Vector3 Position() const;

private:
    struct Segment {
        static constexpr int pieces = 20;
        explicit Segment(const Vector3* points);
        Vector3 At(float parameter) const;
        Vector3 After(float distance) const;
        float Length() const { return lengthUpTo.back(); }

        Vector3 start, startHandle, endHandle, end;
        std::array<float, pieces + 1> lengthUpTo{};
    };
    std::vector<Segment> segments;
    float length = 0, duration = 0, passed = 0;
};

}
