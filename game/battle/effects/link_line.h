#pragma once
#include "engine/render/trail.h"

namespace battle {
using namespace engine;

// The Red Thread between a hero and his foe, with a knot at each end.
class VfxAncient7005Controller : public Component {
    RECORD(VfxAncient7005Controller, Component)
    FIELD(Ref<Polyline>, lineRenderer);
    FIELD(Ref<GameObject>, startPoint);
    FIELD(Ref<GameObject>, endPoint);
    FIELD(Curve, widthCurve) = Curve::Linear(0, 1, 1, 1);  // by how far it is stretched

    void SetPath(const std::vector<Vector3>& points);
    void SetRange(float percent) { lineRenderer->width = originalWidth * widthCurve.At(percent); }

protected:
    void OnCreate() override { originalWidth = lineRenderer->width; }

private:
    float originalWidth = 0;
};

}
