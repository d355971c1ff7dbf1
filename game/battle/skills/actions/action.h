#pragma once
#include "game/battle/skills/core/event_frame.h"

namespace battle {
class Character;
class Environment;
}

// What event frames set going. An action often bears the name of the frame's record.
namespace battle::actions {

// Its skill advances it in every step until the skill ends, also when it has nothing left to do.
class Action : public RegionObject {
public:
    virtual void Update(float dt) = 0;
    virtual void Interrupt() {}
    virtual void LetGo() {}  // no step will follow: what would hold a fighter for good is undone
};

}
