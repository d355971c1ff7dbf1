#pragma once

namespace engine {

class GameObject;

// Whether it lies on a screen below a popup that darkens it. What moves there without end stands still, for nobody
// looks at it, and each of its movements would have the popup drawn anew. A fight never waits for this.
bool IsStill(const GameObject& object);

// Off for a fight that will be in no picture at all. What costs most of what only pictures show isn't worked out then:
// poses, particles, outlines, places between two steps and in a crowd.
inline bool isMotionSeen = true;

}
