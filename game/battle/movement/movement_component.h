#pragma once
#include "game/battle/movement/gravity_controls.h"
#include "game/battle/movement/movement_data.h"
#include "game/battle/world/entity.h"
#include <array>
#include <climits>

namespace battle {

class AbsRequest;

// Whether a fighter moves on command: he is neither dying nor held.
bool IsAvailableInputMove(const Ref<Entity>& entity);

// How a character moves: its velocity, its gravity and the requests that wait for the next step.
// Others ask with requests (requests.h) and leave velocity and position to the MovementSystem.
class MovementComponent : public IComponent {
public:
    struct RunSpeedModifier {
        float value;
        int id;
    };
    struct VelocityModifier {
        int id;
        Vector2 valueRight, valueLeft;  // by the way it faces
        std::vector<VelocityModifierType> types;
        bool IsType(VelocityModifierType type) const;
    };

    MovementComponent(const Ref<SimpleMovementConfigData>& configData, float movementSpeedBonus, Direction direction,
                      bool movable, bool clampPositionToGround, float maxRunSpeed);
    void ChangeMovementConfigDataTo(const Ref<SimpleMovementConfigData>& newData);  // for another model
    void ReturnToOriginalMovementConfigData();

    // Requests.
    void AddMovingRequest(const Ref<AbsRequest>& request);  // dropped unless `movable`
    void DeleteMovingRequest();                             // the current one and all that wait
    void AddAccessLevel(AccessLevel level);
    void RemoveAccessLevel(AccessLevel level);

    // Speed.
    float OriginalRunSpeed() const;
    float RunSpeed() const;  // with its modifiers
    RunSpeedModifier AddRunSpeedModifier(float value);
    bool RemoveRunSpeedModifier(int id);
    VelocityModifier AddVelocityModifier(Vector2 valueRight, Vector2 valueLeft,
                                         std::vector<VelocityModifierType> types);
    bool RemoveVelocityModifier(int id);
    Vector2 GetVelocityModifiedValue(VelocityModifierType type) const;
    static VelocityModifierType Convert(MoveState state);

    // The move state. A rising jump is still "on ground".
    MoveState CurState() const { return moveState; }
    void SetState(MoveState to);
    void ListenToEnterJump(Callback<> action) { onEnterJump.Add(std::move(action)); }
    void ListenToEnterDash(Callback<> action) { onEnterDash.Add(std::move(action)); }
    void ListenToExitDash(Callback<> action) { onExitDash.Add(std::move(action)); }
    CallbackList<> onEnterJump, onExitJump, onEnterDash, onExitDash;

    // Gravity, jumps and dashes.
    const Ref<AbsGravityControl>& GetGravityControl();  // the default once the current one has ended
    void SetGravityControl(const Ref<AbsGravityControl>& control) { gravityControl = control; }
    void ResetToDefaultGravityControl() { gravityControl = defaultGravityControl; }
    void ResetOnGround();
    void InterruptJump() { velocity.y = 0; }
    void ForceStopMove();
    void ResumeLastMove() { isApplyGravity = true; }
    void CountDash() { --dashRemaining; }
    bool CanDash() const { return dashRemaining > 0; }
    bool CanJumpOutOfDash() const { return isDash && canDashJump; }
    static constexpr int MaxDashOnAir() { return 1; }
    bool IsCanPlayAnimationRuneInTheAir() const { return !clampPositionToGround; }
    void UpdateDirection(Direction to) { direction = to; }

    RunData runData;
    JumpData jumpData, dashJumpData;
    DashData dashData;
    bool isDash = false;
    bool canDashJump = false;  // out of this dash; not out of a mere step into a blow
    bool isDashJump = false;   // the current jump began in a dash
    Vector2 velocity;
    std::vector<Ref<AbsRequest>> movingRequestQueue;
    Ref<AbsRequest> currentRequest;
    AccessLevel minimumAccessLevel = AccessLevel::InvalidAccess;  // what a player's input is measured against
    Direction direction;                                          // of velocities; the mediator has the model's facing
    bool notifyFallEnd = false;                                   // at the next landing
    bool isApplyGravity = true;
    bool cacheIsApplyGravity = true;  // what that returns to at each landing
    int frameDelayToApplyGravity = 0;
    bool clampPositionToGround;  // it walks; else it flies, unless it has a jump
    int dashRemaining = MaxDashOnAir();
    bool enable = true;   // else the system skips it
    bool isHeld = false;  // by a stun or the like: he doesn't move on command. His Character keeps it up to date
    bool movable;
    float maxRunSpeed;

private:
    void InitWithConfig(const Ref<SimpleMovementConfigData>& config, float movementSpeedBonus);

    Ref<AbsGravityControl> gravityControl, defaultGravityControl;
    std::array<int, 10> accessLevelCount{0, 1};  // holders of each level; the mind always holds its own
    Ref<SimpleMovementConfigData> originalConfigData;
    float originalMovementSpeedBonus;
    MoveState moveState = MoveState::OnGround;
    int runSpeedModifierId = INT_MIN, velocityModifierId = INT_MIN;
    std::vector<RunSpeedModifier> runSpeedModifiers;
    std::vector<VelocityModifier> velocityModifiers;
};

}
