#pragma once
#include "engine/render/world_renderers.h"

namespace engine {

// The shadow of a fighter on whatever ground lies below. Where there is no ground, there is none.
class GroundShadow : public SpriteRenderer {
    RECORD(GroundShadow, SpriteRenderer)
    FIELD(float, width) = 1.5f;     // of a fighter who stands
    FIELD(bool, onScreen) = false;  // no ground lies there: the fighter stands where his model is
    void Draw(Canvas& canvas) override;
    Bounds WorldBounds() const override { return {}; }
};

}
