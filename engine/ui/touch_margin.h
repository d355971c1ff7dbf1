#pragma once
#include "engine/ui/widgets.h"

namespace engine {

// On a touch area: so far beyond its edge it takes a finger that would hit nothing. Of several, the nearest does.
class TouchMargin : public Component {
    RECORD(TouchMargin, Component)
    FIELD(float, width) = 0;  // in the area's own space
};

}
