#pragma once
#include "engine/scene/scene.h"

namespace battle {
using namespace engine;

// On a fighter: the dust that he raises when he comes down, and a little when he turns or stops in full run.
class FootDust : public Component {
    RECORD(FootDust, Component)
    FIELD(bool, isHeavy) = false;      // the ground trembles below him, unless he only helps the player
    FIELD(bool, isOneOfMany) = false;  // he raises none as he turns or stops: a crowd would do nothing else

protected:
    void OnEnable() override;
    void OnStep() override;

private:
    bool IsOnGround() const;
    void Land();
    void FollowRun();
    Vector3 place, speed;  // as of the last step
    float run = 0;         // the speed of his run, until he has stopped
    int slowFor = 0;       // steps
};

}
