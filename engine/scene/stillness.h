#pragma once

namespace engine {

class GameObject;

// Whether it lies on a screen below a popup that darkens it. What moves there without end stands still, for nobody
// looks at it, and each of its movements would have the popup drawn anew. A fight never waits for this.
bool IsStill(const GameObject& object);

}
