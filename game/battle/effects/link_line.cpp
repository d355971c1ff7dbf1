/*
 * Runs a line through given points and moves its end objects along; without points these stay put.
 */
#include "game/battle/effects/link_line.h"

namespace battle {

static const Registered<VfxAncient7005Controller> registered;

void VfxAncient7005Controller::SetPath(const std::vector<Vector3>& points) {
    lineRenderer->points = points;
    if (points.empty()) return;
    startPoint->SetPosition(points.front());
    endPoint->SetPosition(points.back());
}

}
