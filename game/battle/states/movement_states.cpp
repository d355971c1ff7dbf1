/*
 * Runs the fighter's spawning, standing, running, dashing, jumping and lying dead, one state
 * object for each. Enter starts a clip or casts the move's skill, and callbacks from animation and
 * events only set flags. Execute reads those flags and the input in a fixed order of precedence
 * and asks the machine for at most a change or a step back. A change with history keeps the
 * present state to return to, while a replacement drops it. The objects are reused, so the dash,
 * jump and death states clear their flags in Exit.
 */
#include "game/battle/states/movement_states.h"
#include "game/battle/animation/animation.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/fighter/character_move.h"
#include "game/battle/status/character_events.h"

namespace battle {

// ---- Spawning, standing and running

void SpawnState::Enter(bool, const std::string&) {
    // Subscribes before the clip starts, so that its end cannot be missed. Exit has to name the
    // same object and method to undo this.
    animation->ListenTo(AnimationMoment::SpawnAnimationEnd, {this, &SpawnState::OnSpawnAnimationEnd});
    animation->PlaySpawn();
}

// A stun takes away the clip for whose end the fighter waits, so his spawn is over once the stun has passed.
void SpawnState::Execute(float, app::StateMachine& machine) {
    const bool isHeld = character->State() != CharacterState::Default;
    // The exchange stores this step's value and yields that of the step before. Held and then free
    // gives true for one step; never held gives false.
    const bool isReleased = std::exchange(wasHeld, isHeld) && !isHeld;
    if (isSpawnAnimationEnd || isReleased) machine.ReplaceCurrentStateBy(StateName::IDLE);
}

void SpawnState::Exit() {
    animation->UnlistenTo(AnimationMoment::SpawnAnimationEnd, {this, &SpawnState::OnSpawnAnimationEnd});
}

// A hero who was hit in mid-jump is ready again before he has landed, and may have no jump left.
bool ReadyState::JumpsNow() const {
    // The charge is asked for here because JumpFallState::Enter takes a hero without one for
    // somebody resuming a fall, and would not cast the jump.
    return userInput->IsInputJump() && hero->IsJumpAvailable() && hero->HasEnoughJumpCharge();
}

// Dash goes before jump and jump before attack; a dash that is asked for but not available lets
// the others have their turn. The change keeps IDLE or RUN in the history, so the move ends there.
// After true the caller must do nothing more, since the state has already been left.
bool ReadyState::BeginMove(app::StateMachine& machine) const {
    if (userInput->IsInputDash() && hero->IsDashAvailable()) machine.ChangeStateWithHistory(StateName::DASH);
    else if (JumpsNow()) machine.ChangeStateWithHistory(StateName::JUMP_FALL);
    else if (userInput->IsInputAttack()) machine.ChangeStateWithHistory(StateName::COMBO_ATTACK_2);
    else return false;
    return true;
}

void IdleState::Enter(bool, const std::string&) {
    animation->PlayIdle();
    // Remembered on entering, so that a skill or effect still at work now is noticed when it ends
    // later.
    wasBodyTaken = IsBodyTaken();
}

bool IdleState::IsBodyTaken() const {
    return character->IsChanneling() || character->State() != CharacterState::Default;
}

void IdleState::Execute(float, app::StateMachine& machine) {
    // The left side yields the old value and stores the new one, which the right side then reads.
    // Taken before and free now means that the body has just been released, and the idle clip is
    // started again over whatever was left showing.
    if (std::exchange(wasBodyTaken, IsBodyTaken()) && !wasBodyTaken) animation->PlayIdle();
    // Running goes first, even with a dash pressed in the same step. RunState then begins the dash
    // one step later, and the dash ends in RUN instead of IDLE.
    if (userInput->IsInputRun()) machine.ChangeStateWithHistory(StateName::RUN);
    else BeginMove(machine);
}

void RunState::Execute(float, app::StateMachine& machine) {
    if (!userInput->IsInputRun()) return machine.GoBackToPreviousState();
    // Returns at once, or the run clip would be played over that of the move just begun.
    if (BeginMove(machine)) return;
    // In the air the clip is left alone unless the character allows it, but the movement below
    // still runs.
    if (character->IsOnGround() || character->IsCanPlayAnimationRunInTheAir()) animation->PlayRun();
    movement->Run();
}

// ---- Dashing

DashState::DashState(const FighterParts& fighter, std::string skillId)
    : ActionState(StateName::DASH, fighter), skillId(std::move(skillId)) {}

void DashState::Enter(bool, const std::string&) {
    // Both subscriptions come before the cast, so that nothing the skill reports at once is lost.
    animation->ListenTo(AnimationMoment::DashBrakeBegin, {this, &DashState::OnDashBrakeBegin});
    event->ListenToDashEnd({this, &DashState::OnDashEnd});
    character->CastSkill(skillId);
}

// An air attack's hop that has just begun keeps the movement from dashing, so no end of it comes.
void DashState::Execute(float dt, app::StateMachine& machine) {
    elapsed += dt;
    if (isDashEnd || !character->IsSkillOngoing(skillId)) machine.GoBackToPreviousState();
    else if (CutShort(machine)) character->InterruptSkill(skillId);
}

// On the ground a jump goes before a strike, and a strike before turning round; in the air turning
// round goes before the air attack, and a jump is not taken. Once the brake has begun, an attack
// on the ground is passed over. A follow-up move replaces DASH, so it returns to the state beneath
// the dash.
bool DashState::CutShort(app::StateMachine& machine) const {
    bool inTheAir = movement->IsInTheAir();
    bool attacks = userInput->IsInputAttack();
    if (userInput->IsInputJump() && !inTheAir) machine.ReplaceCurrentStateBy(StateName::JUMP_FALL);
    else if (attacks && !inTheAir && !isDashBrake && hero->IsDashAttackAvailable())
        machine.ReplaceCurrentStateBy(StateName::DASH_ATTACK_1);
    else if (userInput->IsInputRunInOppositeDirection()) machine.GoBackToPreviousState();
    else if (attacks && inTheAir && hero->IsJumpAttack1Available())
        machine.ReplaceCurrentStateBy(StateName::JUMP_ATTACK_1);
    else return false;
    return true;
}

// One that comes sooner is that of the dash before, and bars no strike.
void DashState::OnDashBrakeBegin() {
    constexpr float soonest = 0.45f;
    // A brake reported at 0.3 seconds is ignored, one at 0.5 closes the dash attack for the rest
    // of this dash. Exactly 0.45 still counts as too soon.
    isDashBrake = isDashBrake || elapsed > soonest;
}

void DashState::Exit() {
    animation->UnlistenTo(AnimationMoment::DashBrakeBegin, {this, &DashState::OnDashBrakeBegin});
    event->UnlistenToDashEnd({this, &DashState::OnDashEnd});
    isDashEnd = false;
    isDashBrake = false;
    // OnDashBrakeBegin measures from the start of the dash, so the next one has to begin at zero.
    elapsed = 0;
}

Character3DashState::Character3DashState(const FighterParts& fighter, std::string skillId,
                                         AnimationFrame animationFrame, IgnoreInputWindow ignoreInputWindow)
    : ActionState(StateName::DASH, fighter),
      skillId(std::move(skillId)),
      animationFrame(animationFrame),
      ignoreInputWindow(ignoreInputWindow) {}

void Character3DashState::Enter(bool, const std::string& fromStateName) {
    event->ListenToDashEnd({this, &Character3DashState::OnDashEnd});
    character->CastSkill(skillId);
    // Only a dash straight out of JUMP_FALL counts as an air dash and ends with the movement. A
    // dash from elsewhere is timed by RecoveryFrameStart.
    isFromJump = fromStateName == StateName::JUMP_FALL;
}

void Character3DashState::Execute(float dt, app::StateMachine& machine) {
    elapsed += dt;
    // Time is advanced before the window is tested, so this step's dt already counts. While the
    // window ignores input, only the clock or the end of an air dash can end the state.
    bool listens = !ignoreInputWindow.IsIgnore(elapsed);
    bool isAirDashOver = isFromJump && isDashBrake;
    if (listens && userInput->IsInputAttack() && hero->IsDashAttackAvailable()) isAttackInputRecognized = true;

    if (isAttackInputRecognized && !isAirDashOver) {
        machine.ReplaceCurrentStateBy(StateName::DASH_ATTACK_1);
        character->InterruptSkill(skillId);
    } else if (listens && isDashBrake && userInput->IsInputRun()) {
        machine.GoBackToPreviousState();
    } else if (listens && userInput->IsInputJump() && hero->HasEnoughJumpCharge()) {
        character->InterruptSkill(skillId);
        machine.ReplaceCurrentStateBy(StateName::JUMP_FALL);
    } else if (isAirDashOver || elapsed >= animationFrame.RecoveryFrameStart()) {
        machine.GoBackToPreviousState();
    }
}

void Character3DashState::Exit() {
    event->UnlistenToDashEnd({this, &Character3DashState::OnDashEnd});
    elapsed = 0;
    isDashBrake = false;
    // The flag isFromJump is not cleared, because Enter sets it anew.
    isAttackInputRecognized = false;
}

// ---- Jumping and falling

static constexpr float delayToCheckJumpInput = 0.1f;
// Counts calls of Execute, not seconds or clip frames: the count is raised first, so an attack is
// taken from the fourth step of a visit on.
static constexpr int firstFrameOfAirAttack = 4;

JumpFallState::JumpFallState(const FighterParts& fighter, std::string jumpSkillId, JumpStyle style)
    : ActionState(StateName::JUMP_FALL, fighter), jumpSkillId(std::move(jumpSkillId)), style(std::move(style)) {}

void JumpFallState::Enter(bool resume, const std::string& fromStateName) {
    animation->ListenTo(AnimationMoment::JumpFallAnimationEnd, {this, &JumpFallState::OnJumpFallAnimationEnd});
    event->ListenToFallEnd({this, &JumpFallState::OnFallEnd});
    // A hero who was hit in mid-jump may attack before he lands, and break that off by a jump that he no longer has.
    visit.isResumed = resume || !hero->HasEnoughJumpCharge();
    // After a dash or its attack a resumed fall may still lead to an air attack; FollowInput
    // refuses it after other states.
    visit.isFromDash = fromStateName == StateName::DASH || fromStateName == StateName::DASH_ATTACK_1;
    if (visit.isResumed) ResumeFall();
    else BeginJump(fromStateName == StateName::DASH);
}

void JumpFallState::BeginJump(bool fromDash) {
    // The second skill needs both an earlier jump and a style that names one. With JumpOrder at 1
    // and an empty jump2ndSkillId the first skill is cast again.
    bool isSecondJump = hero->JumpOrder() > 0 && !style.jump2ndSkillId.empty();
    character->CastSkill(isSecondJump ? style.jump2ndSkillId : jumpSkillId);
    visit.jumpDuration = movement->JumpDuration();
    visit.isJumping = true;
    hero->ConsumeJumpCharge();
    animation->PlayJump(fromDash ? style.skippedFramesOfAnimation : 0);
}

void JumpFallState::ResumeFall() {
    // No clip from rising to falling plays in a resumed fall, so its end is taken as given;
    // otherwise Animate would wait for it and never start the loop.
    visit.isJumpFallAnimationEnd = true;
    visit.leaveStateImmediately = !movement->IsInTheAir();
    visit.shouldQueue = std::ranges::count(style.animationToQueue, animation->CurrentAnimationName()) > 0;
}

void JumpFallState::Execute(float dt, app::StateMachine& machine) {
    ++visit.elapsedFrames;
    // A fighter who is already on the ground leaves before Animate, so no fall clip flashes up.
    if (visit.leaveStateImmediately) return machine.GoBackToPreviousState();
    visit.elapsed += dt;
    Animate();
    if (!visit.isFallEnd) return FollowInput(machine);
    animation->PlayFallIdle();
    machine.GoBackToPreviousState();
}

void JumpFallState::Animate() {
    // With a rise of 0.5 seconds and the default offset of 0.09, the clip starts once 0.41 seconds
    // have passed. Clearing isJumping makes this happen once per jump; the loop then waits for the
    // end of the clip.
    if (visit.isJumping && visit.elapsed + style.jumpToFallAnimationOffset >= visit.jumpDuration) {
        visit.isJumping = false;
        animation->PlayJumpFall();
    }
    if (visit.isJumping || !visit.isJumpFallAnimationEnd) return;
    if (visit.shouldQueue) animation->QueueAnimation("Fall_Loop");
    else animation->PlayFallLoop();
}

void JumpFallState::FollowInput(app::StateMachine& machine) {
    if (userInput->IsInputRun()) {
        movement->ChangeJumpXSpeed();
        movement->Run();
    }
    // The delay keeps the press that began this jump from counting as the next one.
    if (visit.elapsed >= delayToCheckJumpInput && userInput->IsInputJump() && hero->HasEnoughJumpCharge()) {
        // Interrupted before the change, since the next visit may cast the very same skill and
        // must not lose it.
        InterruptJumpSkill();
        machine.ReplaceCurrentStateBy(StateName::JUMP_FALL);
        return;
    }
    if (userInput->IsInputDash()) {
        machine.ChangeStateWithHistory(StateName::DASH);
        InterruptJumpSkill();
        return;
    }
    if (visit.elapsedFrames < firstFrameOfAirAttack) return;
    if (!userInput->IsInputAttack() || !hero->IsJumpAttack1Available()) return;
    if (visit.isResumed && !visit.isFromDash) return;
    // A fresh jump pays for its air attack. When that attack returns here, the visit is a resumed
    // one that did not come from a dash, so the line above bars a second attack in the same fall.
    if (!visit.isResumed) hero->ConsumeJumpAttack1Charge();
    machine.ChangeStateWithHistory(StateName::JUMP_ATTACK_1);
    InterruptJumpSkill();
}

void JumpFallState::InterruptJumpSkill() const {
    if (character->IsSkillOngoing(jumpSkillId)) character->InterruptSkill(jumpSkillId);
}

void JumpFallState::Exit() {
    animation->UnlistenTo(AnimationMoment::JumpFallAnimationEnd, {this, &JumpFallState::OnJumpFallAnimationEnd});
    event->UnlistenToFallEnd({this, &JumpFallState::OnFallEnd});
    // Resets the whole visit at once, so a field added to Visit needs no line of its own here.
    visit = {};
}

// ---- Lying dead

void DieState::Enter(bool, const std::string&) {
    event->ListenToResurrection({this, &DieState::OnResurrection});
    animation->PlayDie();
}

void DieState::Execute(float, app::StateMachine& machine) {
    if (!isResurrected) return;
    // DieDecorator keeps only IDLE beneath DIE. Who died in IDLE goes back to it; who died while
    // spawning has nothing beneath and is put into IDLE.
    if (machine.CanGoBack()) machine.GoBackToPreviousState();
    else machine.ReplaceCurrentStateBy(StateName::IDLE);
}

void DieState::Exit() {
    isResurrected = false;
    event->UnlistenToResurrection({this, &DieState::OnResurrection});
}

}
