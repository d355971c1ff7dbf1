#pragma once
#include "engine/render/world_renderers.h"

namespace engine {

// The soft shadow of a fighter on whatever ground lies below. Where there is no ground, as on a screen, there is none.
class GroundShadow : public SpriteRenderer {
    RECORD(GroundShadow, SpriteRenderer)
    FIELD(float, width) = 1.5f;  // of a fighter who stands
    void Draw(Canvas& canvas) override;
    Bounds WorldBounds() const override { return {}; }
};

}
