/*
 * Keeps the data by which a character moves: speeds and jumps from its configuration, modifiers on
 * top of them, waiting requests, the move state and the gravity in force. A configuration sets the
 * default gravity, and a jump or dash may put another control in its place until that ends or is
 * reset. Access levels are counted by holder, so that the minimum follows the highest level still
 * held. Changes of state are announced through the enter and exit callbacks.
 */
#include "game/battle/movement/movement_component.h"
#include "game/battle/movement/requests.h"
#include "game/battle/status/character_status.h"

namespace battle {

// An entity without a status component can't move on command, whereas one without a
// `MovementComponent` merely counts as not held.
bool IsAvailableInputMove(const Ref<Entity>& entity) {
    auto status = entity->GetComponent<CharacterStatusComponent>();
    auto movement = entity->GetComponent<MovementComponent>();
    return status && status->Is(Status::Default) && !(movement && movement->isHeld);
}

// ---- Configuration

MovementComponent::MovementComponent(const Ref<SimpleMovementConfigData>& configData, float movementSpeedBonus,
                                     Direction direction, bool movable, bool clampPositionToGround, float maxRunSpeed)
    : direction(direction),
      clampPositionToGround(clampPositionToGround),
      movable(movable),
      maxRunSpeed(maxRunSpeed),
      originalConfigData(configData),
      originalMovementSpeedBonus(movementSpeedBonus) {
    InitWithConfig(configData, movementSpeedBonus);
    // `InitWithConfig` sets only the default control, so the current one has to be pointed at it
    // here. A later change of configuration likewise leaves the control in use until the next
    // reset.
    gravityControl = defaultGravityControl;
}

void MovementComponent::InitWithConfig(const Ref<SimpleMovementConfigData>& config, float movementSpeedBonus) {
    static constexpr float gravityOfWalkers = -43;
    // The bonus is in hundredths and is added, not multiplied: 50 on a `moveSpeed` of 3 gives 3.5.
    runData = {movementSpeedBonus / 100 + config->moveSpeed};
    if (auto full = Cast<MovementConfigData>(config)) {
        jumpData = {full->jumpHeight, full->jumpDurationMaxHeight, full->jumpDistance, full->jumpDurationLandGround};
        dashJumpData = {full->dashJumpHeight, full->dashJumpDurationMaxHeight, full->dashJumpDistance,
                        full->dashJumpDurationLandGround};
        dashData = {full->dashDistance, full->dashDuration, full->dashBlendTime};
        // A full configuration falls by its own jump's figures, whether or not the character is
        // clamped to the ground. Only a simple one distinguishes walkers from fliers, whose
        // vertical velocity no gravity changes.
        defaultGravityControl = Make<DefaultGravityControl>(jumpData.GetGravityFallGround());
    } else if (clampPositionToGround) {
        defaultGravityControl = Make<DefaultGravityControl>(gravityOfWalkers);
    } else {
        defaultGravityControl = Make<NoneGravityControl>();
    }
}

void MovementComponent::ChangeMovementConfigDataTo(const Ref<SimpleMovementConfigData>& newData) {
    InitWithConfig(newData, 0);
}

void MovementComponent::ReturnToOriginalMovementConfigData() {
    InitWithConfig(originalConfigData, originalMovementSpeedBonus);
}

// ---- Requests

void MovementComponent::AddMovingRequest(const Ref<AbsRequest>& request) {
    if (movable && request) movingRequestQueue.push_back(request);
}

void MovementComponent::DeleteMovingRequest() {
    movingRequestQueue.clear();
    // This reference keeps the request alive through its `Exit`, even if `currentRequest` is
    // changed meanwhile. The queue is already empty by then, so whatever `Exit` adds to it stays;
    // requests that were still waiting are dropped without an `Exit`.
    auto request = currentRequest;
    if (!request) return;
    RemoveAccessLevel(request->accessLevel);
    request->Exit();
    currentRequest = nullptr;
}

void MovementComponent::AddAccessLevel(AccessLevel level) {
    int& holders = accessLevelCount[std::size_t(level)];
    if (holders == 0 && minimumAccessLevel < level) minimumAccessLevel = level;
    ++holders;
}

void MovementComponent::RemoveAccessLevel(AccessLevel level) {
    int& holders = accessLevelCount[std::size_t(level)];
    // A removal without a matching add stops at 0, so it can't cancel out a later holder.
    holders = std::max(holders - 1, 0);
    // The minimum can only fall when the last holder of that very level goes.
    if (holders > 0 || level != minimumAccessLevel) return;
    // Scans down for the highest level still held: with holders at 1 and 3, removing the one at 3
    // brings the minimum to 1. If nobody holds any, the minimum stays as it was.
    for (int held = int(AccessLevel::GodAccess); held >= 0; --held) {
        if (accessLevelCount[std::size_t(held)] == 0) continue;
        minimumAccessLevel = AccessLevel(held);
        return;
    }
}

// ---- Speed

static float Limited(float speed, float most) { return speed < 0 ? 0 : std::min(speed, most); }

float MovementComponent::OriginalRunSpeed() const { return Limited(runData.runSpeed, maxRunSpeed); }

// The base is limited before the modifiers are added, and the sum once more. With a maximum of 10,
// a base of 12 and a modifier of -3 give 7, not 9.
float MovementComponent::RunSpeed() const {
    float bonus = 0;
    for (auto& modifier : runSpeedModifiers) bonus += modifier.value;
    return Limited(OriginalRunSpeed() + bonus, maxRunSpeed);
}

MovementComponent::RunSpeedModifier MovementComponent::AddRunSpeedModifier(float value) {
    // The caller gets a copy and needs its id to remove the modifier. Velocity modifiers count
    // from the same start, so ids of the two kinds can coincide and must not be mixed up.
    runSpeedModifiers.push_back({value, ++runSpeedModifierId});
    return runSpeedModifiers.back();
}

bool MovementComponent::RemoveRunSpeedModifier(int id) {
    return std::erase_if(runSpeedModifiers, [id](auto& modifier) { return modifier.id == id; }) > 0;
}

bool MovementComponent::VelocityModifier::IsType(VelocityModifierType type) const {
    return std::find(types.begin(), types.end(), type) != types.end();
}

MovementComponent::VelocityModifier MovementComponent::AddVelocityModifier(Vector2 valueRight, Vector2 valueLeft,
                                                                           std::vector<VelocityModifierType> types) {
    velocityModifiers.push_back({++velocityModifierId, valueRight, valueLeft, std::move(types)});
    return velocityModifiers.back();
}

bool MovementComponent::RemoveVelocityModifier(int id) {
    return std::erase_if(velocityModifiers, [id](auto& modifier) { return modifier.id == id; }) > 0;
}

// The side is chosen at each call, so turning round switches every modifier's value without adding
// it again.
Vector2 MovementComponent::GetVelocityModifiedValue(VelocityModifierType type) const {
    Vector2 sum;
    for (auto& modifier : velocityModifiers)
        if (modifier.IsType(type)) sum += direction == Direction::Right ? modifier.valueRight : modifier.valueLeft;
    return sum;
}

VelocityModifierType MovementComponent::Convert(MoveState state) {
    switch (state) {
        case MoveState::OnGround: return VelocityModifierType::Run;
        case MoveState::JumpFall: return VelocityModifierType::Jump;
        case MoveState::Dash: return VelocityModifierType::Dash;
    }
    return VelocityModifierType::None;
}

// ---- State and gravity

void MovementComponent::SetState(MoveState to) {
    if (to == moveState) return;
    // Exit callbacks still see the old state and enter callbacks the new one. From `Dash` to
    // `JumpFall`, `onExitDash` runs first, then the state changes, then `onEnterJump` runs.
    if (moveState == MoveState::JumpFall) onExitJump();
    else if (moveState == MoveState::Dash) onExitDash();
    moveState = to;
    if (to == MoveState::JumpFall) onEnterJump();
    else if (to == MoveState::Dash) onEnterDash();
}

const Ref<AbsGravityControl>& MovementComponent::GetGravityControl() {
    // An ended control is replaced only when somebody asks for it. The result refers to the member
    // itself, so it changes with the next `SetGravityControl`; copy it to hold on to a control.
    if (!gravityControl || gravityControl->IsExit()) ResetToDefaultGravityControl();
    return gravityControl;
}

void MovementComponent::ResetOnGround() {
    isDashJump = false;
    dashRemaining = MaxDashOnAir();
    // Landing thus undoes the switch-off by `ForceStopMove`, unless the cached value is false too.
    isApplyGravity = cacheIsApplyGravity;
    ResetToDefaultGravityControl();
}

void MovementComponent::ForceStopMove() {
    // The velocity isn't saved: `ResumeLastMove` turns gravity back on, but the character starts
    // from rest.
    velocity = {};
    isApplyGravity = false;
}

}
