/*
 * Casts skills, holds the fighter under control effects and wraps other states so that death, a
 * skill or an effect can take over from them. A decorator hands Enter and Exit on to its origin,
 * and in Execute either asks the machine for a change or lets the origin run. Events only set
 * flags, which the next Execute acts on, so a state is not changed from within a callback. SKILL
 * reads the requested skill from the input on entering and goes back when the channeling ends, and
 * MODIFIER goes back when the character's state is Default again.
 */
#include "game/battle/states/skill_states.h"
#include "engine/core/log.h"
#include "game/battle/animation/animation.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/skill.h"
#include "game/battle/skills/fighter/character_move.h"
#include "game/battle/skills/fighter/equipped_skills.h"
#include "game/battle/status/character_events.h"

namespace battle {

StateDecorator::StateDecorator(Ref<app::State> decorated, const FighterParts& fighter)
    : FighterParts(fighter), origin(std::move(decorated)) {}

// ---- The way to death

void DieDecorator::Enter(bool resume, const std::string& fromStateName) {
    // Subscribes before the origin enters, so that a death during its Enter is noticed in the
    // first Execute.
    event->ListenToDie({this, &DieDecorator::OnDie});
    origin->Enter(resume, fromStateName);
}

void DieDecorator::Execute(float dt, app::StateMachine& machine) {
    // The origin no longer runs once death is known. IDLE is kept in the history for a
    // resurrection to return to, while another state is replaced, so that nobody rises into the
    // middle of a run or a blow.
    if (!isDie) origin->Execute(dt, machine);
    else if (machine.GetCurrentStateName() == StateName::IDLE) machine.ChangeStateWithHistory(StateName::DIE);
    else machine.ReplaceCurrentStateBy(StateName::DIE);
}

void DieDecorator::Exit() {
    event->UnlistenToDie({this, &DieDecorator::OnDie});
    // The object serves later visits too; a flag left set would kill the fighter again as soon as
    // he returned.
    isDie = false;
    origin->Exit();
}

// ---- The way to a skill

bool WhiteList::Contains(const std::string& skillId) const { return any || std::ranges::count(skillIds, skillId) > 0; }

// Such a state is not taken up again after a skill, whether that or a hit has cut its move short.
static bool IsMoveState(const std::string& name) {
    using namespace StateName;
    // IDLE, RUN and JUMP_FALL are left out: they stay in the history, so a skill cast in mid-air
    // is followed by the rest of the fall.
    static const std::string names[] = {DASH,           DASH_ATTACK_1,  COMBO_ATTACK,  COMBO_ATTACK_1, COMBO_ATTACK_2,
                                        COMBO_ATTACK_3, COMBO_ATTACK_4, JUMP_ATTACK_1, JUMP_ATTACK_2};
    return std::ranges::count(names, name) > 0;
}

SkillDecorator::SkillDecorator(Ref<app::State> origin, const FighterParts& fighter, WhiteList whiteList,
                               Ref<EquippedSkills> equippedSkills)
    : StateDecorator(std::move(origin), fighter),
      whiteList(std::move(whiteList)),
      equippedSkills(std::move(equippedSkills)) {
    // Written with this, because the parameter of the same name has been moved from. The equipped
    // skills are not checked, since monsters have none.
    app::NotNullReference::Check(this->origin, "Origin state");
    app::NotNullReference::Check(userInput, "user input");
    app::NotNullReference::Check(character, "character");
}

void SkillDecorator::Execute(float dt, app::StateMachine& machine) {
    if (!IsCastRequested()) return origin->Execute(dt, machine);
    // InterruptMoves has to be the left operand, because it does work: in JUMP_FALL or RUN it must
    // still stop the moves, though the name test then fails and the state is kept.
    if (InterruptMoves() && IsMoveState(machine.GetCurrentStateName())) machine.ReplaceCurrentStateBy(StateName::SKILL);
    else machine.ChangeStateWithHistory(StateName::SKILL);
    // Consumed only after the change, as SkillState::Enter still reads the id of the requested
    // skill.
    userInput->OnSkillCastingRequestConsumed();
}

bool SkillDecorator::IsCastRequested() const {
    if (!userInput->IsInputSkill()) return false;
    std::string skillId = userInput->SkillId();
    return whiteList.Contains(skillId) && character->IsSkillCastable(skillId);
}

// Stops the equipped moves that are still running and tells whether a move state may be dropped.
// Without equipped skills the answer is false, and without a dash attack it is true only if a dash
// was really stopped.
bool SkillDecorator::InterruptMoves() const {
    if (!equippedSkills) return false;
    bool hasCutShort = false;
    auto interrupt = [&](const EquippedSkill& move) {
        if (!character->IsSkillOngoing(move.skillId)) return;
        character->InterruptSkill(move.skillId);
        hasCutShort = true;
    };
    if (equippedSkills->HasDash()) interrupt(equippedSkills->GetDash());
    if (!equippedSkills->HasDashAtk()) return hasCutShort;  // a form without one finishes its blows
    interrupt(equippedSkills->GetDashAtk());
    for (int order = 1; order <= equippedSkills->JumpAtkCount(); ++order) interrupt(equippedSkills->GetJumpAtk(order));
    for (int order = 1; order <= equippedSkills->ComboCount(); ++order) interrupt(equippedSkills->GetCombo(order));
    // True even when nothing was running, because a hit may have ended the move before this
    // request came.
    return true;
}

void ComboAttackDecorator::Execute(float dt, app::StateMachine& machine) {
    // The attack is cast as a skill: SkillState::Enter takes the id from the input, so the input
    // has to supply one for the attack as well.
    if (userInput->IsInputAttack()) machine.ChangeStateWithHistory(StateName::SKILL);
    else origin->Execute(dt, machine);
}

// ---- Casting

void SkillState::Enter(bool, const std::string&) {
    event->ListenToModifierState({this, &SkillState::OnModifierState});
    event->ListenToFallEnd({this, &SkillState::OnFallEnd});
    // Keeps the id with which this visit began. SwitchSkill compares against it, and Cast does not
    // alter it.
    skillId = userInput->SkillId();
    Cast(skillId);
}

void SkillState::Cast(const std::string& id) {
    auto [start, end] = character->CastSkill(id)->InputIgnoreWindow();
    ignoreInputWindow = {start, end};
}

void SkillState::Execute(float dt, app::StateMachine& machine) {
    elapsed += dt;
    // Comes before the test for a control effect. If the effect also ended the channeling, the
    // fighter goes back, and the SkillModifierDecorator there finds the effect in its Enter.
    if (!character->IsChanneling()) return machine.GoBackToPreviousState();
    if (isStateChangedToModifier) return machine.ReplaceCurrentStateBy(StateName::MODIFIER);
    // Inside the window no input counts, not even for running or jumping along with the skill.
    if (ignoreInputWindow.IsIgnore(elapsed)) return;
    // Breaking off goes before switching, and either one ends the step, so the movement below does
    // not act on the same input.
    if (character->IsChannelingSkillInterruptible() && (BreakOff(machine) || SwitchSkill())) return;
    MoveWhileChanneling();
}

bool SkillState::BreakOff(app::StateMachine& machine) {
    bool jumps = userInput->IsInputJump();
    if (!jumps && !IsRunningBackwards()) return false;
    // Runs before the channeling is interrupted, so the turn starts in this step.
    if (!jumps) movement->Run();
    character->InterruptChannelingSkill();
    machine.GoBackToPreviousState();
    // SKILL has no transition to JUMP_FALL, while IDLE, RUN and JUMP_FALL have one. Hence the step
    // back comes first and the jump starts from the state beneath.
    if (jumps) machine.ChangeStateWithHistory(StateName::JUMP_FALL);
    return true;
}

bool SkillState::SwitchSkill() {
    if (!userInput->IsInputSkill()) return false;
    std::string requested = userInput->SkillId();
    if (requested == character->ShowChannelingSkillId()) {
        Log("Skill to cast is the same as channeling skill. Skip casting");
        // True although nothing was cast: the request counts as dealt with, and the fighter does
        // not move in this step.
        return true;
    }
    // If the visit began with A and switched to B, a request for A is refused here until SKILL is
    // entered anew, and one for B ends in the branch above.
    if (!character->IsSkillCastable(requested) || requested == skillId) return false;
    character->InterruptChannelingSkill();
    Cast(requested);
    return true;
}

void SkillState::MoveWhileChanneling() const {
    if (userInput->IsInputJump() && character->IsChannelingSkillJumpable()) {
        movement->Jump();
        // The state stays SKILL during this hop, so the landing is reported by OnFallEnd, not by
        // JumpFallState.
        character->NotifyJumpBegin();
    } else if (userInput->IsInputRun() && character->IsChannelingSkillMoveable()) {
        movement->Run();
    }
}

void SkillState::OnModifierState(CharacterState newState) {
    // Only ever set here, never cleared. An effect that has passed before the next Execute still
    // leads to MODIFIER, which then goes back at once.
    if (newState != CharacterState::Default) isStateChangedToModifier = true;
}

void SkillState::OnFallEnd() { character->NotifyJumpEnd(); }

void SkillState::Exit() {
    event->UnlistenToModifierState({this, &SkillState::OnModifierState});
    event->UnlistenToFallEnd({this, &SkillState::OnFallEnd});
    isStateChangedToModifier = false;
    elapsed = 0;
}

// ---- Casting in the arcane form

void Character3SkillDecorator::Execute(float dt, app::StateMachine& machine) {
    // Remembered while the blast runs, because by the time it has ended the character can no
    // longer be asked.
    if (character->IsSkillOngoing(ARCANE_BLAST_SKILL_ID)) isArcaneBlastSkillOngoing = true;
    if (character->IsSkillOngoing(ARCANE_DASH_SKILL_ID) && BreakOffDash(machine)) return;
    // Must come before the origin: after the blast nothing is channeled, and SkillState would
    // leave SKILL before the ray could follow.
    if (FollowBlastWithRay()) return;
    origin->Execute(dt, machine);
}

bool Character3SkillDecorator::BreakOffDash(app::StateMachine& machine) {
    if (userInput->IsInputRunInOppositeDirection()) {
        machine.GoBackToPreviousState();
        character->InterruptSkill(ARCANE_DASH_SKILL_ID);
        return true;
    }
    if (!userInput->IsInputSkill()) return false;
    std::string requested = userInput->SkillId();
    if (requested != ARCANE_RAY_SKILL_ID && requested != ARCANE_BLAST_SKILL_ID) return false;
    if (!character->IsSkillCastable(requested)) return false;
    character->InterruptSkill(ARCANE_DASH_SKILL_ID);
    // Restarts the wrapped state without asking the machine, so SKILL stays current and the
    // history is untouched. Exit clears the old timing and flags, and Enter casts the skill that
    // the input now requests.
    origin->Exit();
    origin->Enter(false, StateName::SKILL);
    return true;
}

bool Character3SkillDecorator::FollowBlastWithRay() {
    if (!isArcaneBlastSkillOngoing || character->IsChanneling()) return false;
    // Cleared before the input is looked at, so each blast gives one chance for a ray. Holding the
    // attack for either the blast or the ray casts the ray.
    isArcaneBlastSkillOngoing = false;
    const std::string held = userInput->IsHoldingAttack() ? userInput->SkillId() : "";
    if (held != ARCANE_RAY_SKILL_ID && held != ARCANE_BLAST_SKILL_ID) return false;
    character->CastSkill(ARCANE_RAY_SKILL_ID);
    return true;
}

void Character3SkillDecorator::Exit() {
    origin->Exit();
    isArcaneBlastSkillOngoing = false;
}

// ---- Control effects

SkillModifierDecorator::SkillModifierDecorator(Ref<app::State> origin, const FighterParts& fighter,
                                               bool isReplaceCurrentState)
    : StateDecorator(std::move(origin), fighter), isReplaceCurrentState(isReplaceCurrentState) {
    app::NotNullReference::Check(this->origin, "origin");
    app::NotNullReference::Check(character, "character");
    app::NotNullReference::Check(event, "event");
    // An effect already present at construction does not count as new on the first visit.
    characterState = character->State();
}

void SkillModifierDecorator::Enter(bool resume, const std::string& fromStateName) {
    event->ListenToModifierState({this, &SkillModifierDecorator::OnModifierState});
    // Exit leaves characterState at Default, so an effect that is active on a later entry counts
    // as new, and the first Execute leads to MODIFIER without running the origin.
    OnModifierState(character->State());  // it may have taken him out of a skill
    origin->Enter(resume, fromStateName);
}

void SkillModifierDecorator::OnModifierState(CharacterState newState) {
    // Only the step from Default to an effect triggers. Going from one effect to another does not,
    // and a return to Default does not take the trigger back.
    if (newState != CharacterState::Default && characterState == CharacterState::Default) isModifierTriggered = true;
    characterState = newState;
}

void SkillModifierDecorator::Execute(float dt, app::StateMachine& machine) {
    if (!isModifierTriggered) origin->Execute(dt, machine);
    else if (isReplaceCurrentState) machine.ReplaceCurrentStateBy(StateName::MODIFIER);
    else machine.ChangeStateWithHistory(StateName::MODIFIER);
}

void SkillModifierDecorator::Exit() {
    event->UnlistenToModifierState({this, &SkillModifierDecorator::OnModifierState});
    origin->Exit();
    isModifierTriggered = false;
    characterState = CharacterState::Default;
}

void SkillModifierState::Enter(bool, const std::string&) {
    // Subscribes on the first visit only. Exit keeps this subscription, so a further one on each
    // visit would pile up; the fields it writes are set afresh below.
    if (!std::exchange(isListening, true)) event->ListenToModifierState({this, &SkillModifierState::OnModifierState});
    currentState = character->State();
    previousState = currentState;
    isReturnToDefaultState = currentState == CharacterState::Default;  // the effect may be over already
    isBeHitInTheAir = movement->IsInTheAir();
    event->ListenToFallEnd({this, &SkillModifierState::OnFallEnd});
}

void SkillModifierState::OnModifierState(CharacterState newState) {
    // Holds the state before the latest change: going from an effect to Default leaves the effect
    // in previousState, which Execute needs to recognise a landing after a hit.
    previousState = std::exchange(currentState, newState);
    isReturnToDefaultState = newState == CharacterState::Default;
}

void SkillModifierState::Execute(float, app::StateMachine& machine) {
    if (!isReturnToDefaultState) return;
    // Worked out before going back, because Exit clears two of the flags it reads. The idle clip
    // follows the change, so that it replaces the one the resumed state may have started.
    bool hasLanded = previousState != CharacterState::Default && isBeHitInTheAir && isFallEnd;
    machine.GoBackToPreviousState();
    if (hasLanded) animation->PlayIdle();
}

void SkillModifierState::Exit() {
    event->UnlistenToFallEnd({this, &SkillModifierState::OnFallEnd});
    isReturnToDefaultState = false;
    isBeHitInTheAir = false;
    isFallEnd = false;
}

}
