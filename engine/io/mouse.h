#pragma once

namespace engine {

// Whether the mouse has moved since the last key went down. The pointer is seen only then.
bool IsMouseInHand();

}
