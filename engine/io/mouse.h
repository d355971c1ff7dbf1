#pragma once

namespace engine {

// Whether somebody has moved the mouse since the last key went down. The pointer is seen only then.
bool IsMouseInHand();

}
