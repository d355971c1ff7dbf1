#pragma once
#include "engine/core/math.h"
#include "game/battle/terms/action_type.h"

namespace battle {
using namespace engine;

// A request to a fighter. While it can't be carried out, it is tried again for so many more steps.
class AbsInputParameter : public RegionObject {
public:
    explicit AbsInputParameter(int entityId = 0, int bufferFrames = 0)
        : entityId(entityId), bufferFrames(bufferFrames) {}
    bool IsBuffer() const { return bufferFrames > 0; }
    void CountBuffer() { --bufferFrames; }

    int entityId, bufferFrames;
};

class JoyStickMoveParameter : public AbsInputParameter {
public:
    JoyStickMoveParameter(int entityId, Vector2 dir, bool changeFaceDirection = true)
        : AbsInputParameter(entityId), dir(dir), changeFaceDirection(changeFaceDirection) {}

    Vector2 dir;  // only the sign of x counts; 0 keeps the direction
    bool changeFaceDirection;
};

class JoyStickMoveEndParameter : public AbsInputParameter {
public:
    using AbsInputParameter::AbsInputParameter;
};
class JumpParameter : public AbsInputParameter {
public:
    using AbsInputParameter::AbsInputParameter;
};
class DashParameter : public AbsInputParameter {
public:
    using AbsInputParameter::AbsInputParameter;
};
class EmptyParameter : public AbsInputParameter {
public:
    using AbsInputParameter::AbsInputParameter;
};

}
