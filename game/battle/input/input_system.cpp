/*
 * Queues what characters are told to do and, once in a step, turns it into held input on their
 * CharacterInput. CallBack looks up the entity and stores it with the request; Process moves the
 * clocks on, tells the listeners and then runs the queue in order, where Execute checks the entity
 * and hands over to Latching. A request that asks for another try waits in bufferedRequests for
 * the next step. CharacterInputSystem updates the held input of each character and lets go of a
 * dash that has grown stale.
 */
#include "game/battle/input/input_system.h"
#include "game/battle/battle_utils.h"
#include "game/battle/input/input_log.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/movement/requests.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/world/entity_world.h"
#include "game/config/hero_config.h"

namespace battle {

namespace {

// These can be cast under any control effect.
bool IsWhiteListed(std::string_view skillId) { return skillId == config::blessingOfDawn || skillId == "4001_1_2"; }

// Turns what a character is told into what it holds.
struct Latching {
    const Ref<Entity>& entity;
    CharacterInput& input;

    void Run(const JoyStickMoveParameter& stick) const;
    void Jump() const;
    bool Dash(const AbsInputParameter& parameter) const;
    void Skill(ActionType action) const;

private:
    MovementComponent& Movement() const { return *entity->GetComponent<MovementComponent>(); }
    bool HasAccess() const { return Movement().minimumAccessLevel <= AccessLevel::UserAccess; }
    bool MayMove() const { return IsAvailableInputMove(entity); }
    bool Slips() const { return entity->Tag() == BattleUtils::MAIN_CHARACTER_TAG; }
    void PressSkill(int order) const;
};

void Latching::Run(const JoyStickMoveParameter& stick) const {
    if (!MayMove() || !HasAccess()) return;
    auto& movement = Movement();
    Direction direction = movement.direction;
    if (stick.dir.x > 0) direction = Direction::Right;
    if (stick.dir.x < 0) direction = Direction::Left;
    // During a dash only a turn gets through; a stick held the way the dash already goes changes
    // nothing.
    if (movement.isDash && direction == movement.direction) return;

    // Steering after a dash jump keeps that jump's horizontal speed, where RunSpeed() would
    // replace it.
    bool keepsMomentum = movement.isDashJump && !movement.isDash;
    RunData run{keepsMomentum ? movement.dashJumpData.GetVelocityHorizontalInitial() : movement.RunSpeed()};
    // Compared with the mediator's direction, not with movement.direction, from which `direction`
    // started. So the flag can be set even with a stick x of 0, if the two differ.
    input.SetIsChangeDirection(entity->GetComponent<CharacterMediatorComponent>()->GetDirection() != direction);
    input.Run(Make<RunRequest>(AccessLevel::UserAccess, run, direction, stick.changeFaceDirection, Slips()), false);
}

void Latching::Jump() const {
    if (!MayMove() || !HasAccess()) return;
    auto& movement = Movement();
    const bool fromDash = movement.CanJumpOutOfDash();
    JumpData jump = fromDash ? movement.dashJumpData : movement.jumpData;
    // With no run held the jump goes straight up. `jump` is a copy, so the movement's own jumpData
    // keeps its distance. A jump out of a dash keeps its distance either way.
    if (!fromDash && !input.IsInputRun()) jump.jumpDistance = 0;
    input.Jump(Make<JumpRequest>(AccessLevel::UserAccess, jump, fromDash));
}

bool Latching::Dash(const AbsInputParameter& parameter) const {
    if (!MayMove()) return false;
    auto& movement = Movement();
    // With bufferFrames at 2, a dash that can't start is tried in this step and the next two: the
    // count goes 2, 1, 0, and at 0 the answer is false. A character that may not move loses the
    // request at once, whatever is left of the buffer.
    if (!movement.CanDash()) return parameter.IsBuffer();
    if (HasAccess() && !input.IsInputDash())
        input.Dash(Make<DashRequest>(AccessLevel::UserAccess, movement.dashData, Slips(), true), BattleUtils::frame);
    return false;
}

void Latching::Skill(ActionType action) const {
    int order = EquippedSkills::OrderOf(action);
    // Execute sends every action without a case of its own here, so one with no skill order has to
    // drop out.
    if (order == 0) return;
    // A release isn't held back by control effects, so a skill pressed earlier can still be let go
    // under one.
    if (IsPress(action)) PressSkill(order);
    else input.ReleaseCastSkill(order);
}

void Latching::PressSkill(int order) const {
    auto component = entity->GetComponent<SkillComponent>();
    auto* skill = component && component->equippedSkills ? component->equippedSkills->FindByOrder(order) : nullptr;
    if (!skill || skill->skillId.empty()) return;
    if (IsWhiteListed(skill->skillId) || MayMove()) input.CastSkill(order, skill->skillId);
}

}

bool UniversalInputSystem::Request::Execute(int frame) const {
    // If a request raises, Process leaves its emptied slots in the queue; they have no entity and
    // drop out here in the next step.
    if (!entity) return false;
    auto validator = entity->GetComponent<InputValidatorComponent>();
    auto component = entity->GetComponent<CharacterInputComponent>();
    if ((validator && !validator->enableInput) || !component) return false;
    // Logged before anything is latched, so refused requests are in the log too, and a buffered
    // dash is there once for each try.
    if (auto log = entity->GetComponent<InputLogDataComponent>()) log->Input(frame, actionType, absInputParameter);

    auto& input = *component->characterInput;
    Latching latch{entity, input};
    switch (actionType) {
        // JOYSTICK_MOVE must come with a JoyStickMoveParameter, as Run reads its `dir`.
        case ActionType::JOYSTICK_MOVE: latch.Run(*Cast<JoyStickMoveParameter>(absInputParameter)); break;
        case ActionType::JOYSTICK_END:
            input.SetIsChangeDirection(false);
            input.ReleaseRunInput();
            break;
        case ActionType::JUMP: latch.Jump(); break;
        case ActionType::JUMP_RELEASE: input.ReleaseInputJump(); break;
        case ActionType::DASH: return latch.Dash(*absInputParameter);
        case ActionType::DASH_RELEASE: input.ReleaseInputDash(); break;
        case ActionType::ATTACK: input.Attack(); break;
        case ActionType::ATTACK_RELEASE: input.ReleaseInputAttack(); break;
        default: latch.Skill(actionType);
    }
    return false;
}

void UniversalInputSystem::CallBack(ActionType actionType, const Ref<AbsInputParameter>& parameter) {
    if (!enable) return;
    auto& entities = entityWorld->entityManager->ActiveEntities;
    int id = parameter->entityId;
    // The entity is taken now, not when the request runs, so an id that passes to another entity
    // in between doesn't redirect it.
    if (id >= 0 && id < entities.Capacity() && entities[id]) requests.push_back({entities[id], actionType, parameter});
}

void UniversalInputSystem::Process(float deltaTime) {
    if (!enableUpdate) return;
    ++frame;
    ++BattleUtils::frame;
    BattleUtils::time += deltaTime;
    onUpdate(float(frame));
    onEnterFrame(frame);

    if (!enable) requests.clear();  // a press from just before would hold on, since its release is dropped
    // Goes by index and asks for the size each time, because a CallBack during Execute may append
    // to `requests`. Such a request still runs in this step.
    for (std::size_t i = 0; i < requests.size(); ++i) {
        Request request = std::exchange(requests[i], {});  // one that raises must not come again in every step
        if (!request.Execute(frame)) continue;
        request.absInputParameter->CountBuffer();
        bufferedRequests.push_back(std::move(request));
    }
    requests.clear();
    // The retries become the head of the next step's queue, ahead of new calls, and
    // bufferedRequests gets the emptied vector.
    requests.swap(bufferedRequests);
}

CharacterInputSystem::CharacterInputSystem() : EntityProcessingSystemWithTime(Aspect::All<CharacterInputComponent>()) {}

void CharacterInputSystem::Process(const Ref<Entity>& entity, float deltaTime) {
    auto& input = *entity->GetComponent<CharacterInputComponent>()->characterInput;
    input.Update(deltaTime);
    // A dash latched in frame 10 is kept in frame 11, as 11 < 11 is false, and let go in frame 12.
    if (input.IsInputDash() && input.GetDashInputFrame() + 1 < BattleUtils::frame) input.ReleaseInputDash();
}

}
