#pragma once
#include "engine/render/render.h"

namespace engine {

// Blurs what its object's camera has drawn, with all that lies below it. What later cameras draw stays sharp.
class CameraBlur : public Component {
    RECORD(CameraBlur, Component)
    FIELD(float, size) = 8;      // pixels over which each point is spread; the next power of two counts
    void ApplyToScreen() const;  // right after its camera has drawn
};

}
