#pragma once
#include "engine/ui/widgets.h"

namespace ui_services {
using namespace engine;

// What the letters cover of a label's area.
Rect Letters(const Ref<Label>& label);

// How far up a notice must move from its usual place, or down, to cover no text, button or bar of the screen in front.
// Where there is no such place, it covers as little as it can. The area is in interface units from the screen's middle.
float WayToFreePlace(const Rect& usual, const Ref<GameObject>& notice);

}
