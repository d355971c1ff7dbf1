#pragma once
#include "engine/core/ref.h"

namespace battle {
using namespace engine;

// Shapes the vertical velocity of whatever is in the air.
class AbsGravityControl : public RegionObject {
public:
    virtual bool IsExit() const { return false; }  // the default gravity takes over again
    virtual void Update(float /*deltaTime*/) {}
    virtual float CalculateVelocityVertical(float velocityVertical, float deltaTime) = 0;
};

class DefaultGravityControl : public AbsGravityControl {
public:
    explicit DefaultGravityControl(float gravity) : gravity(gravity) {}
    float CalculateVelocityVertical(float velocity, float deltaTime) override { return velocity + gravity * deltaTime; }
    float gravity;
};

class BubbleGravityControl : public DefaultGravityControl {
public:
    using DefaultGravityControl::DefaultGravityControl;
};

class NoneGravityControl : public AbsGravityControl {
public:
    float CalculateVelocityVertical(float velocity, float) override { return velocity; }
};

// One gravity on the way up, another on the way down, and a while of hanging at the apex.
class JumpGravityControl : public AbsGravityControl {
public:
    JumpGravityControl(float gravityBefore, float gravityAfter, float floatingDuration)
        : gravityBefore(gravityBefore), gravityAfter(gravityAfter), floatingDuration(floatingDuration) {}
    float CalculateVelocityVertical(float velocity, float deltaTime) override;

private:
    float gravityBefore, gravityAfter, floatingDuration;
    float elapsedTime = 0;  // since the apex
};

// No gravity until the blend time is over.
class DashGravityControl : public NoneGravityControl {
public:
    explicit DashGravityControl(float blendTime = -1) : blendTime(blendTime) {}
    bool IsExit() const override { return blendTime > 0 && time >= blendTime; }
    void Update(float deltaTime) override { time += deltaTime; }

private:
    float blendTime;
    float time = 0;
};

}
