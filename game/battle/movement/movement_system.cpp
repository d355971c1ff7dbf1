/*
 * Advances a character by one step: queued requests compete, the winner steers the velocity,
 * gravity bends it, the mediator moves the model, and a landing resets the state. All of it passes
 * through MovementComponent, whose velocity and current request outlive the step. The order
 * matters: gravity must act on the velocity a request has just written, and the ground is tested
 * only after the move.
 */
#include "game/battle/movement/movement_system.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/movement/requests.h"
#include "game/battle/status/character_events.h"

namespace battle {

// A fall counts only below this velocity. A rise cut by a ceiling is set to exactly this value, so
// the JumpFall state waits until gravity has pulled further.
static constexpr float slowestFall = -0.1f;

struct MovementSystem::Mover {
    const Ref<Entity>& entity;
    MovementComponent& movement;
    CharacterMediatorComponent& mediator;

    Ref<AbsRequest> TakeBestRequest() const;
    void ApplyGravity(float deltaTime) const;
    void Move(float deltaTime) const;
    void CheckGround() const;
};

// The access level decides who may replace the current request, the priority which of this step's requests does.
Ref<AbsRequest> MovementSystem::Mover::TakeBestRequest() const {
    Ref<AbsRequest> best;
    auto& current = movement.currentRequest;
    for (auto& request : movement.movingRequestQueue) {
        if (Cast<JumpRequest>(request)) movement.notifyFallEnd = true;
        // An equal level is enough, so a character can renew his run with another run request.
        bool usable = !current || request->accessLevel >= current->accessLevel;
        if (usable && (!best || request->Priority() > best->Priority())) best = request;
    }
    movement.movingRequestQueue.clear();
    return best;
}

void MovementSystem::Mover::ApplyGravity(float deltaTime) const {
    if (mediator.IsGrounded()) return;
    float& vertical = movement.velocity.y;
    if (movement.isApplyGravity && movement.frameDelayToApplyGravity < 1) {
        movement.GetGravityControl()->Update(deltaTime);
        vertical = movement.GetGravityControl()->CalculateVelocityVertical(vertical, deltaTime);
        if (vertical > 0 && mediator.IsCeiling()) vertical = slowestFall;
    }
    // Stands outside the gravity test, so a downward flight set by a request counts as a fall too.
    if (vertical < slowestFall) {
        movement.SetState(MoveState::JumpFall);
        movement.notifyFallEnd = true;
    }
}

void MovementSystem::Mover::Move(float deltaTime) const {
    if (movement.velocity != Vector2()) {
        Vector2 ofState = movement.GetVelocityModifiedValue(MovementComponent::Convert(movement.CurState()));
        Vector2 always = movement.GetVelocityModifiedValue(VelocityModifierType::All);
        mediator.Move((movement.velocity + ofState + always) * deltaTime);
    }
    if (movement.frameDelayToApplyGravity > 0) --movement.frameDelayToApplyGravity;
}

void MovementSystem::Mover::CheckGround() const {
    if (!mediator.IsGrounded()) return;
    if (movement.notifyFallEnd) {
        if (auto events = entity->GetComponent<CharacterEventComponent>()) {
            events->NotifyExitFall();
            movement.notifyFallEnd = false;
        }
    }
    if (movement.isDash) return;
    // Only the change to the ground clears the velocity; a runner already on it keeps his.
    if (movement.CurState() != MoveState::OnGround) movement.velocity = {0, GROUND_VELOCITY_MAGIC_NUMBER};
    movement.SetState(MoveState::OnGround);
    movement.ResetOnGround();
}

MovementSystem::MovementSystem(bool subscribeSimTime)
    : EntityProcessingSystemWithTime(Aspect::All<MovementComponent, CharacterMediatorComponent>(), subscribeSimTime) {}

void MovementSystem::Process(const Ref<Entity>& entity, float deltaTime) {
    auto movement = entity->GetComponent<MovementComponent>();
    if (!movement->enable) return;
    auto mediator = entity->GetComponent<CharacterMediatorComponent>();
    Mover mover{entity, *movement, *mediator};
    ProcessMovingRequestQueue(mover);
    RunCurrentRequest(mover, deltaTime);
    mover.ApplyGravity(deltaTime);
    mover.Move(deltaTime);
    mover.CheckGround();
}

void MovementSystem::ProcessMovingRequestQueue(const Mover& mover) {
    auto best = mover.TakeBestRequest();
    if (!best) return;
    // The old request must exit before the new one attaches, because Exit writes the velocity that
    // OnAttach then sets.
    if (auto replaced = mover.movement.currentRequest) {
        replaced->Exit();
        OnExitRequest(mover, *replaced);
    }
    mover.movement.DeleteMovingRequest();
    best->Attach(mover.entity);
    mover.movement.AddAccessLevel(best->accessLevel);
    mover.movement.currentRequest = best;
}

void MovementSystem::RunCurrentRequest(const Mover& mover, float deltaTime) {
    auto request = mover.movement.currentRequest;
    if (!request) return;
    // Exit alone does not remove a request: a dash clears isDash and so expires right here, while
    // a run just loses its velocity and keeps counting.
    if (request->accessLevel <= AccessLevel::UserAccess && !IsAvailableInputMove(mover.entity)) request->Exit();
    if (request->Expired()) {
        mover.movement.DeleteMovingRequest();
        OnExitRequest(mover, *request);
    } else {
        // A fresh request is updated in the step that attached it: a count of 2 falls to 1 now and
        // to 0 in the next step, and expires in the third.
        request->Update(deltaTime);
    }
}

void MovementSystem::OnExitRequest(const Mover& mover, const AbsRequest& request) {
    auto& ground = movementInfluenceByEnvironmentConfig;
    if (!ground || !ground->enableInfluence || !request.InfluenceByEnvironment() || !mover.mediator.IsGrounded())
        return;
    DashData slide{ground->influenceDistance, ground->influenceDuration, -1};
    mover.movement.AddMovingRequest(Make<DriftRequest>(AccessLevel::AIAccess, slide));
}

}
