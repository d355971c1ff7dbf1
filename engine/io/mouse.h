#pragma once
#include "engine/core/math.h"

namespace engine {

// Whether somebody has moved the mouse since the last key went down. The pointer is seen only then.
bool IsMouseInHand();
Vector2 MousePlace();  // pixels, as Input counts them

}
