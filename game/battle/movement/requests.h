#pragma once
#include "game/battle/movement/gravity_controls.h"
#include "game/battle/movement/movement_data.h"

namespace battle {

class CharacterMediatorComponent;
class Entity;
class MovementComponent;

// A wish to move a character: `movement->AddMovingRequest(Make<DashRequest>(AccessLevel::HighAccess, data))`.
// The one that wins a step drives the velocity until it expires or is replaced.
class AbsRequest : public RegionObject {
public:
    explicit AbsRequest(AccessLevel accessLevel) : accessLevel(accessLevel) {}
    void Attach(const Ref<Entity>& entity);
    virtual void Update(float deltaTime) = 0;
    virtual bool Expired() const = 0;
    virtual void Exit() = 0;           // may come more than once
    virtual int Priority() const = 0;  // among the requests of one step
    virtual bool InfluenceByEnvironment() const { return false; }

    AccessLevel accessLevel;

protected:
    virtual void OnAttach() = 0;
    Ref<Entity> self;
    Ref<MovementComponent> movement;
    Ref<CharacterMediatorComponent> mediator;
};

// Lasts a number of steps, which are not counted anew when it is attached again.
class CountedRequest : public AbsRequest {
public:
    void Update(float) override { --count; }
    bool Expired() const override { return count < 1; }

protected:
    CountedRequest(AccessLevel accessLevel, int steps) : AbsRequest(accessLevel), count(steps) {}

private:
    int count;
};

// Two steps of running. To run on, ask again.
class RunRequest : public CountedRequest {
public:
    RunRequest(AccessLevel accessLevel, RunData runData, Direction dir, bool changeFaceDirection = true,
               bool influenceByEnvironment = false);
    void Exit() override;
    int Priority() const override { return 1; }
    bool InfluenceByEnvironment() const override { return influenceByEnvironment; }

    RunData runData;
    Direction dir;
    bool changeFaceDirection, influenceByEnvironment;

private:
    void OnAttach() override;
};

// The take-off. The jump goes on under its own gravity after the request has ended.
class JumpRequest : public CountedRequest {
public:
    JumpRequest(AccessLevel accessLevel, const JumpData& jumpData, bool jumpFromDash = false,
                float floatingDuration = 0, bool jumpBackward = false);
    void Exit() override {}
    int Priority() const override { return 2; }

    JumpData jumpData;
    bool jumpFromDash;
    float floatingDuration;
    bool jumpBackward;

private:
    void OnAttach() override;
};

// What dashes and drifts share: they run down a time, and a wall ends them in the air.
class SlideRequest : public AbsRequest {
public:
    bool Expired() const override { return time <= 0; }
    void OnCollision(CollisionFlags flags);

    DashData dashData;

protected:
    SlideRequest(AccessLevel accessLevel, DashData dashData);
    void BeginSlide();
    void EndSlide();
    float Progress() const { return (dashData.dashDuration - time) / dashData.dashDuration; }
    float time;  // left
};

class DashRequest : public SlideRequest {
public:
    DashRequest(AccessLevel accessLevel, DashData dashData, bool influenceByEnvironment = false,
                bool isFromUserInput = false);
    Ref<DashRequest> SetForceClearVelocityXWhenFinish();  // else an air dash carries on at its least speed
    void SetGravityControl(const Ref<AbsGravityControl>& control) { gravityControl = control; }
    float GetSpeed() const;

    void Update(float deltaTime) override;
    bool Expired() const override;
    void Exit() override;
    int Priority() const override { return 3; }
    bool InfluenceByEnvironment() const override { return influenceByEnvironment; }

    float minSpeedOnAir = 4;

private:
    void OnAttach() override;
    bool forceClearVelocityXToZeroWhenFinish = false;
    bool influenceByEnvironment, isFromUserInput;
    Ref<AbsGravityControl> gravityControl;
};

// The slide after a run or dash on slippery ground.
class DriftRequest : public SlideRequest {
public:
    DriftRequest(AccessLevel accessLevel, DashData dashData) : SlideRequest(accessLevel, std::move(dashData)) {}
    void Update(float deltaTime) override;
    void Exit() override;
    int Priority() const override { return 0; }

private:
    void OnAttach() override { BeginSlide(); }
};

// Moves by an offset at once and is over in the same step.
class DisplaceByRequest : public CountedRequest {
public:
    DisplaceByRequest(AccessLevel accessLevel, const Vector3& displacement)
        : CountedRequest(accessLevel, 0), displacement(displacement) {}
    void Exit() override;
    int Priority() const override { return 6; }

    Vector3 displacement;

private:
    void OnAttach() override;
};

// Moves to a point at once and holds gravity off for one more step.
class UpdatePositionRequest : public CountedRequest {
public:
    UpdatePositionRequest(AccessLevel accessLevel, const Vector3& targetPosition)
        : CountedRequest(accessLevel, 1), targetPosition(targetPosition) {}
    void Exit() override;
    int Priority() const override { return 1; }

    Vector3 targetPosition;

private:
    void OnAttach() override;
};

// Two steps of flight.
class MoveTwoDirectionRequest : public CountedRequest {
public:
    MoveTwoDirectionRequest(AccessLevel accessLevel, float horizontalSpeed, float verticalSpeed, Direction dir,
                            bool isMoveUp, bool changeFaceDirection);
    void Exit() override;
    int Priority() const override { return 1; }

private:
    void OnAttach() override;
    float horizontalSpeed, verticalSpeed;
    Direction dir;
    bool isMoveUp, changeFaceDirection;
};

}
