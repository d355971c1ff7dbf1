/*
 * Turns the chosen request into velocity, direction and gravity on the character's
 * MovementComponent. Attach fetches the components and must come before Update or Exit, which use
 * them. Runs, flights and jumps write the velocity once and then only count steps, whereas dashes
 * and drifts compute it anew from their remaining time. What a request changes for its own
 * duration, such as the collision handler or the gravity switch, its Exit puts back.
 */
#include "game/battle/movement/requests.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/movement/movement_system.h"

namespace battle {

void AbsRequest::Attach(const Ref<Entity>& entity) {
    self = entity;
    movement = entity->GetComponent<MovementComponent>();
    mediator = entity->GetComponent<CharacterMediatorComponent>();
    OnAttach();
}

// ---- Running, flying, jumping

RunRequest::RunRequest(AccessLevel accessLevel, RunData runData, Direction dir, bool changeFaceDirection,
                       bool influenceByEnvironment)
    : CountedRequest(accessLevel, 2),
      runData(runData),
      dir(dir),
      changeFaceDirection(changeFaceDirection),
      influenceByEnvironment(influenceByEnvironment) {}

// Leaves the vertical velocity alone, so a character steered in the air keeps rising or falling.
void RunRequest::OnAttach() {
    movement->direction = dir;
    movement->velocity.x = runData.runSpeed * Sign(dir);
    if (changeFaceDirection) mediator->UpdateDirection(dir);
}

void RunRequest::Exit() { movement->velocity.x = 0; }

MoveTwoDirectionRequest::MoveTwoDirectionRequest(AccessLevel accessLevel, float horizontalSpeed, float verticalSpeed,
                                                 Direction dir, bool isMoveUp, bool changeFaceDirection)
    : CountedRequest(accessLevel, 2),
      horizontalSpeed(horizontalSpeed),
      verticalSpeed(verticalSpeed),
      dir(dir),
      isMoveUp(isMoveUp),
      changeFaceDirection(changeFaceDirection) {}

// The vertical speed is a size without sign: 3 becomes -3 when isMoveUp is false.
void MoveTwoDirectionRequest::OnAttach() {
    movement->direction = dir;
    movement->velocity = {horizontalSpeed * Sign(dir), isMoveUp ? verticalSpeed : -verticalSpeed};
    if (changeFaceDirection) mediator->UpdateDirection(dir);
}

void MoveTwoDirectionRequest::Exit() { movement->velocity = {}; }

JumpRequest::JumpRequest(AccessLevel accessLevel, const JumpData& jumpData, bool jumpFromDash, float floatingDuration,
                         bool jumpBackward)
    : CountedRequest(accessLevel, 1),
      jumpData(jumpData),
      jumpFromDash(jumpFromDash),
      floatingDuration(floatingDuration),
      jumpBackward(jumpBackward) {}

void JumpRequest::OnAttach() {
    // Without a duration for both legs, or with gravity off, the request changes nothing and
    // merely runs out.
    bool hasArc = jumpData.jumpDurationReachMaxHeight != 0 && jumpData.jumpDurationLandGround != 0;
    if (!movement->isApplyGravity || !hasArc) return;
    movement->SetGravityControl(
        Make<JumpGravityControl>(jumpData.GetGravityJump(), jumpData.GetGravityFallGround(), floatingDuration));
    float forward = jumpData.GetVelocityHorizontalInitial() * Sign(movement->direction);
    movement->velocity = {jumpBackward ? -forward : forward, jumpData.GetVelocityVerticalInitial()};
    // The take-off step moves at the full initial velocity; gravity begins in the step after.
    movement->frameDelayToApplyGravity = 1;
    if (jumpFromDash) movement->isDashJump = true;
}

// ---- Dashes and drifts

SlideRequest::SlideRequest(AccessLevel accessLevel, DashData data)
    : AbsRequest(accessLevel), dashData(std::move(data)), time(dashData.dashDuration) {}

// EndSlide must follow, or the collision handler stays registered for a request that is over.
void SlideRequest::BeginSlide() {
    movement->velocity.y = MovementSystem::GROUND_VELOCITY_MAGIC_NUMBER;
    mediator->OnCollision.Add(this, &SlideRequest::OnCollision);
    movement->SetState(MoveState::Dash);
}

void SlideRequest::EndSlide() {
    mediator->OnCollision.Remove(this, &SlideRequest::OnCollision);
    movement->isDash = false;
}

void SlideRequest::OnCollision(CollisionFlags flags) {
    // On the ground a wall does not end the slide. In the air the zeroed time makes the next
    // Expired check true.
    if (flags == CollisionFlags::Sides && !mediator->IsGrounded()) time = 0;
}

DashRequest::DashRequest(AccessLevel accessLevel, DashData data, bool influenceByEnvironment, bool isFromUserInput)
    : SlideRequest(accessLevel, std::move(data)),
      influenceByEnvironment(influenceByEnvironment),
      isFromUserInput(isFromUserInput) {}

Ref<DashRequest> DashRequest::SetForceClearVelocityXWhenFinish() {
    forceClearVelocityXToZeroWhenFinish = true;
    return this;
}

void DashRequest::OnAttach() {
    movement->canDashJump = isFromUserInput;
    // Set before the first Expired check, which would otherwise end the dash at once.
    movement->isDash = true;
    if (isFromUserInput || !mediator->IsGrounded()) movement->CountDash();  // a blow's step on the ground costs no dash
    if (gravityControl) movement->SetGravityControl(gravityControl);
    else movement->SetGravityControl(Make<DashGravityControl>(dashData.blendTime));
    BeginSlide();
}

// With distance 4, duration 0.5 and no curve the speed is 16 at the start and 8 halfway.
float DashRequest::GetSpeed() const {
    if (dashData.curve) return dashData.curve->At(Progress()) * dashData.maxSpeed;
    return EaseOutSpeed(dashData.dashDistance, dashData.dashDuration, Progress());
}

static Ref<MovementInfluenceByEnvironmentConfig> SlipperyGround() {
    auto cache = DungeonService::ConfigCache();
    if (!cache) return {};
    auto& config = cache->GetMovementInfluenceByEnvironmentConfig();
    return config && config->enableInfluence ? config : nullptr;
}

void DashRequest::Update(float deltaTime) {
    float speed = GetSpeed();
    if (!mediator->IsGrounded()) {
        // A dash of 4 units in 0.5 seconds would be down to 1.6 at nine tenths of its time; in the
        // air the floor of 4 holds it up.
        speed = std::max(speed, minSpeedOnAir);
    } else if (influenceByEnvironment) {
        if (auto ground = SlipperyGround()) speed = std::max(speed, ground->GetStartSpeed());
    }
    float forward = speed * Sign(movement->direction);
    movement->velocity.x = dashData.backward ? -forward : forward;
    // Compares the time already spent: with a duration of 0.5 and a blend time of 0.35 the dash
    // jump is lost once 0.15 seconds or less remain.
    if (dashData.blendTime > 0 && dashData.blendTime <= dashData.dashDuration - time) movement->canDashJump = false;
    time -= deltaTime;
}

// Clearing isDash from elsewhere is thus enough to end a dash early.
bool DashRequest::Expired() const { return SlideRequest::Expired() || !movement->isDash; }

void DashRequest::Exit() {
    EndSlide();
    movement->ResetToDefaultGravityControl();
    bool stops = forceClearVelocityXToZeroWhenFinish || mediator->IsGrounded();
    movement->velocity.x = stops ? 0 : minSpeedOnAir * Sign(movement->direction);
}

// Has to write the speed in every step, since a drift does not set isDash and CheckGround clears
// the velocity when it leaves the Dash state.
void DriftRequest::Update(float deltaTime) {
    float speed = EaseOutSpeed(dashData.dashDistance, dashData.dashDuration, Progress());
    movement->velocity.x = speed * Sign(movement->direction);
    time -= deltaTime;
}

void DriftRequest::Exit() {
    EndSlide();
    movement->velocity.x = 0;
}

// ---- Moves at once

void DisplaceByRequest::OnAttach() {
    // Gravity stays off until Exit. The displacement goes straight to the mediator, so neither
    // step time nor velocity modifiers scale it.
    movement->isApplyGravity = false;
    mediator->Move(displacement);
}

void DisplaceByRequest::Exit() { movement->isApplyGravity = true; }

void UpdatePositionRequest::OnAttach() {
    movement->isApplyGravity = false;
    mediator->MoveTo(targetPosition);
}

void UpdatePositionRequest::Exit() { movement->isApplyGravity = true; }

}
