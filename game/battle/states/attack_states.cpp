/*
 * Decides how a basic attack ends and what follows it. Enter casts the skill; Execute adds up the
 * time and tests the ways out in a fixed order, where the first that applies wins; Exit clears
 * what the state gathered, so that it can be entered again. Jumping, dashing or turning away
 * interrupts the skill, while going on to the next blow does not. The request for that blow is
 * kept in the shared userInput.
 */
#include "game/battle/states/attack_states.h"
#include "game/battle/animation/animation.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/fighter/character_move.h"
#include "game/battle/skills/fighter/equipped_skills.h"
#include "game/battle/status/character_events.h"

namespace battle {

AttackState::AttackState(std::string name, const FighterParts& fighter, const EquippedSkill& skill)
    : ActionState(std::move(name), fighter),
      skillId(skill.skillId),
      animationFrame(skill.animationFrame),
      nextBlow(skill.nextBlow),
      ignoreInputWindow(skill.ignoreInputWindow) {}

// The resume flag isn't looked at, so a resumed state casts again.
void AttackState::Enter(bool, const std::string&) { character->CastSkill(skillId); }

void AttackState::Exit() {
    elapsed = 0;
    // The request would otherwise outlive this state and could set off a blow in the next attack.
    userInput->ForgetNextBlow();
}

// A press inside the window is remembered, so it still counts when the active part ends later.
void AttackState::RecognizeAttack() {
    if (nextBlow.IsAccept(elapsed) && userInput->IsInputAttack()) userInput->AskForNextBlow();
}

// Jump is tested first and wins when both are pressed.
bool AttackState::CancelIntoJumpOrDash(app::StateMachine& machine) const {
    if (userInput->IsInputJump()) CancelInto(StateName::JUMP_FALL, machine);
    else if (userInput->IsInputDash()) CancelInto(StateName::DASH, machine);
    else return false;
    return true;
}

void AttackState::CancelInto(const std::string& stateName, app::StateMachine& machine) const {
    // Turning comes first, so the jump or dash starts out in the new direction.
    TurnIfAsked();
    character->InterruptChannelingSkill();
    machine.ReplaceCurrentStateBy(stateName);
}

// ---- On the ground

ComboAttackState::ComboAttackState(std::string name, std::string nextState, std::string restartState,
                                   const FighterParts& fighter, const EquippedSkill& skill)
    : AttackState(std::move(name), fighter, skill),
      nextState(std::move(nextState)),
      restartState(std::move(restartState)) {}

void ComboAttackState::Enter(bool resume, const std::string& fromStateName) {
    // Noted before the blow so that Execute can tell a run that was already held from a new one.
    isInputRunBeforeEnter = userInput->IsInputRun();
    AttackState::Enter(resume, fromStateName);
}

void ComboAttackState::Execute(float dt, app::StateMachine& machine) {
    elapsed += dt;
    RecognizeAttack();
    // A run against the facing that began after entry ends the blow at once. Any other run waits
    // for the end of the window: with nextBlow.end at 0.6, running forward at 0.4 does nothing and
    // at 0.6 leaves. The flag isn't updated during the blow, so letting go and pressing again
    // doesn't shorten the wait.
    bool runs =
        (IsRunningBackwards() && !isInputRunBeforeEnter) || (userInput->IsInputRun() && elapsed >= nextBlow.end);
    bool turns = runs && userInput->IsInputRunInOppositeDirection();

    // Tested before the exits below, so a requested blow beats a jump or dash in the same step. A
    // turn is applied first and the next blow goes the other way.
    if (userInput->IsNextBlowAsked() && IsActivePartOver() && IsNextAttackAvailable()) {
        if (turns) hero->FaceOppositeDirection();
        return machine.ReplaceCurrentStateBy(nextState);
    }
    if (turns) {
        hero->FaceOppositeDirection();
        machine.GoBackToPreviousState();
        return character->InterruptChannelingSkill();
    }
    if (CancelIntoJumpOrDash(machine)) return;
    // Only a forward run gets this far, and it leaves without interrupting the skill. An attack
    // pressed now restarts the combo, if the next blow wasn't taken above. With no input the state
    // lasts the full duration, not just to the recovery.
    if (runs) machine.GoBackToPreviousState();
    else if (userInput->IsInputAttack() && IsActivePartOver() && !restartState.empty())
        machine.ReplaceCurrentStateBy(restartState);
    else if (elapsed >= animationFrame.Duration()) machine.GoBackToPreviousState();
}

// Any other nextState gives false, so such a blow never leads on.
bool ComboAttackState::IsNextAttackAvailable() const {
    if (nextState == StateName::COMBO_ATTACK_2) return hero->IsComboAttack2Available();
    if (nextState == StateName::COMBO_ATTACK_3) return hero->IsComboAttack3Available();
    return nextState == StateName::COMBO_ATTACK_4 && hero->IsComboAttack4Available();
}

void ComboAttack4State::Execute(float dt, app::StateMachine& machine) {
    elapsed += dt;
    RecognizeAttack();
    // The combo loops back to its second blow, with no check of availability. At the first step of
    // the recovery the request still wins, because the plain exit comes last.
    if (userInput->IsNextBlowAsked() && IsActivePartOver())
        return machine.ReplaceCurrentStateBy(StateName::COMBO_ATTACK_2);
    if (IsRunningBackwards()) {
        character->InterruptChannelingSkill();
        return machine.GoBackToPreviousState();
    }
    if (CancelIntoJumpOrDash(machine)) return;
    if (IsPastActivePart()) machine.GoBackToPreviousState();
}

void DashAttack1State::Enter(bool resume, const std::string& fromStateName) {
    // The dash is stopped before the skill is cast.
    character->StopDash();
    AttackState::Enter(resume, fromStateName);
}

// Neither attack nor dash is read here, so only a turn, a jump or the recovery ends it.
void DashAttack1State::Execute(float dt, app::StateMachine& machine) {
    elapsed += dt;
    if (IsRunningBackwards()) {
        hero->FaceOppositeDirection();
        machine.GoBackToPreviousState();
        character->InterruptChannelingSkill();
    } else if (userInput->IsInputJump()) {
        CancelInto(StateName::JUMP_FALL, machine);
    } else if (IsPastActivePart()) {
        machine.GoBackToPreviousState();
    }
}

// ---- In the air

static constexpr int firstFrameOfLanding = 9;  // an attack just above the ground is not cut short

void JumpAttack1State::Enter(bool resume, const std::string& fromStateName) {
    // Exit must unlisten with the same object and method, or the event would go on calling a state
    // that has been left.
    event->ListenToFallEnd({this, &JumpAttack1State::OnFallEnd});
    AttackState::Enter(resume, fromStateName);
}

void JumpAttack1State::Execute(float dt, app::StateMachine& machine) {
    elapsed += dt;
    ++elapsedFrames;
    RecognizeAttack();
    // Noted even while other input is ignored, and kept until Exit: a single step backwards is
    // enough to stop the momentum in the remaining steps.
    if (IsRunningBackwards()) hasTurnedRound = true;
    bool listens = !ignoreInputWindow.IsIgnore(elapsed);
    bool dashes = listens && userInput->IsInputDash();

    // A landing goes before any input, including a blow already asked for.
    if (isFallEnd) {
        animation->PlayFallIdle();
        return machine.GoBackToPreviousState();
    }
    if (listens && userInput->IsInputRun()) movement->Run();
    if (userInput->IsNextBlowAsked() && IsActivePartOver() && IsNextAttackAvailable())
        return machine.ReplaceCurrentStateBy(StateName::JUMP_ATTACK_2);
    if (dashes) {
        character->InterruptChannelingSkill();
        return machine.ReplaceCurrentStateBy(StateName::DASH);
    }
    if (hasTurnedRound) {  // the attack loses its momentum
        movement->ForceStop();
        movement->Resume();
    }
    if (IsPastActivePart()) machine.GoBackToPreviousState();
}

bool JumpAttack1State::IsNextAttackAvailable() const { return hero->IsJumpAttack2Available(); }

void JumpAttack1State::OnFallEnd() {
    // An earlier landing is dropped, not postponed. If it comes after 5 steps, the attack runs on
    // to its recovery; after 9 or more, the next Execute ends it.
    if (elapsedFrames >= firstFrameOfLanding) isFallEnd = true;
}

void JumpAttack1State::Exit() {
    event->UnlistenToFallEnd({this, &JumpAttack1State::OnFallEnd});
    elapsedFrames = 0;
    isFallEnd = false;
    hasTurnedRound = false;
    AttackState::Exit();
}

void JumpAttack2State::Execute(float dt, app::StateMachine& machine) {
    elapsed += dt;
    if (!IsPastActivePart()) return;
    // The first call leaves the attack, the second the state beneath it, if there is one to go
    // back to. No input is read, so the attack can't be cancelled from here.
    machine.GoBackToPreviousState();
    if (machine.CanGoBack()) machine.GoBackToPreviousState();
}

}
