/*
 * Builds the action states and allowed transitions of a fighter's app::StateMachine, with one
 * recipe per character class and one for monsters. States are wrapped in decorators that look for
 * death, a skill request and a control effect before the wrapped state acts, and the nesting
 * settles which of them wins. A constructor first creates the machine through StartIn or
 * StartInSpawn, then defines states by name, then the transitions. Afterwards Update drives the
 * current state and, where advancesAnimation is set, the animation after it. Tables and decorators
 * must agree: a change forward has to be named in the row of the state that asks for it.
 */
#include "game/battle/states/hero_state_machine.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "game/battle/animation/animation.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/skills/fighter/equipped_skills.h"
#include "game/battle/states/attack_states.h"
#include "game/battle/states/movement_states.h"
#include "game/battle/states/skill_states.h"
#include "game/config/hero_config.h"

namespace battle {
using namespace StateName;

namespace {

// Bounds the loop in ChangeToIdleState, so that it ends even when no step back leads to IDLE.
constexpr int mostStepsBack = 100;

// Where each state may lead. Going back through the history is always allowed.
struct Transitions {
    // Held by reference while the targets are copies, so the name bound here has to live as long
    // as the row.
    const std::string& from;
    std::vector<std::string> to;
};

// JUMP_FALL leads to itself because a further jump in the air replaces the state by a fresh visit.
// DASH_ATTACK_1 has no way to MODIFIER, in step with DefineFirstAttacks, which gives it no
// control-effect decorator. SKILL does not name JUMP_FALL: SkillState first goes back and then
// jumps from the state beneath.
const Transitions heroTransitions[] = {
    {SPAWN, {IDLE, DIE}},
    {IDLE, {RUN, DASH, JUMP_FALL, COMBO_ATTACK_2, SKILL, MODIFIER, DIE}},
    {RUN, {IDLE, DASH, JUMP_FALL, COMBO_ATTACK_2, SKILL, MODIFIER, DIE}},
    {JUMP_FALL, {JUMP_FALL, DASH, JUMP_ATTACK_1, SKILL, MODIFIER, DIE}},
    {DASH, {JUMP_FALL, DASH_ATTACK_1, JUMP_ATTACK_1, SKILL, MODIFIER, DIE}},
    {DASH_ATTACK_1, {JUMP_FALL, SKILL, DIE}},
    {JUMP_ATTACK_1, {JUMP_ATTACK_2, DASH, SKILL, MODIFIER, DIE}},
    {JUMP_ATTACK_2, {SKILL, MODIFIER, DIE}},
    {COMBO_ATTACK_2, {COMBO_ATTACK_2, COMBO_ATTACK_3, RUN, JUMP_FALL, DASH, SKILL, MODIFIER, DIE}},
    {COMBO_ATTACK_3, {COMBO_ATTACK_2, COMBO_ATTACK_4, RUN, JUMP_FALL, DASH, SKILL, MODIFIER, DIE}},
    {COMBO_ATTACK_4, {COMBO_ATTACK_2, JUMP_FALL, DASH, SKILL, MODIFIER, DIE}},
    {SKILL, {MODIFIER, DIE}},
    {MODIFIER, {DIE}},
    {DIE, {IDLE}},  // for one who died before he stood
};

// Monsters use the same IdleState and RunState as heroes, whose BeginMove can ask for DASH,
// JUMP_FALL or COMBO_ATTACK_2. None of these is listed here, so a monster's input must not ask for
// them.
const Transitions monsterTransitions[] = {
    {SPAWN, {IDLE, DIE}},
    {IDLE, {RUN, SKILL, MODIFIER, DIE}},
    {RUN, {IDLE, SKILL, MODIFIER, DIE}},
    {SKILL, {IDLE, MODIFIER, DIE}},
    {MODIFIER, {DIE}},
    {DIE, {IDLE}},
};

Ref<Character3DashState> TimedDash(const FighterParts& fighter, const EquippedSkill& dash) {
    return Make<Character3DashState>(fighter, dash.skillId, dash.animationFrame, dash.ignoreInputWindow);
}

// Gives the frame of the first Jump event in the order the config returns them. Character2 skips
// that many frames of the jump clip out of a dash: with the event on frame 5, the clip starts at
// 5.
int FrameOfTakeOff(const EquippedSkill& jump) {
    auto frames = jump.skillConfig->FindAllEventFrameConfigsOf(EventType::Jump);
    if (frames.empty()) Raise(ErrorKind::Index, "Jump skill '" + jump.skillId + "' has no Jump frame");
    return frames.front()->frame;
}

}

// Leaves stateMachine empty. The derived constructor has to call StartIn or StartInSpawn before it
// defines a state, and before anyone calls Update or asks for the current state.
HeroStateMachine::HeroStateMachine(Unbuilt, const FighterParts& fighter, const Ref<EquippedSkills>& equippedSkills)
    : fighter(fighter), equippedSkills(equippedSkills) {}

HeroStateMachine::HeroStateMachine(const FighterParts& fighter, const Ref<EquippedSkills>& equippedSkills)
    : HeroStateMachine(Unbuilt(), fighter, equippedSkills) {
    // The empty style means one jump skill, no skipped frames and the default fall offset; None
    // means that no skill can be cast under a control effect.
    BuildWithBaseMoves({}, WhiteList::None());
}

void HeroStateMachine::ListenToStateTransition(TransitionListener listener) {
    stateMachine->onStateTransition.Add(std::move(listener));
}

void HeroStateMachine::ListenToPreStateTransition(TransitionListener listener) {
    stateMachine->onPreStateTransition.Add(std::move(listener));
}

void HeroStateMachine::Update(float dt) {
    // The state acts first, so a clip that it starts is advanced in the same step. A moment that
    // the animation then reports only sets a flag, which the state reads in the next step.
    stateMachine->Update(dt);
    if (advancesAnimation) fighter.animation->Update(dt);
}

const std::string& HeroStateMachine::GetCurrentStateName() const { return stateMachine->GetCurrentStateName(); }

const std::vector<std::string>& HeroStateMachine::History() const { return stateMachine->History(); }

void HeroStateMachine::CutSpawnShort() {
    // Replaces rather than stacks, so that SPAWN does not stay in the history. Outside SPAWN the
    // call does nothing and may come late.
    if (GetCurrentStateName() == SPAWN) stateMachine->ReplaceCurrentStateBy(IDLE);
}

void HeroStateMachine::ChangeToIdleState() {
    // Unwinds one state at a time: with a history of IDLE, RUN, DASH it takes two steps, by way of
    // RUN.
    for (int steps = 0; steps < mostStepsBack && GetCurrentStateName() != IDLE; ++steps)
        stateMachine->GoBackToPreviousState();
}

// ---- The pieces of which the machines are built

void HeroStateMachine::BuildWithBaseMoves(const JumpStyle& jump, const WhiteList& underControlEffects) {
    // Has to come first, because it creates the machine into which the later calls define their
    // states.
    StartInSpawn(true);
    DefineIdleAndRun();
    DefineAction(DASH, Make<DashState>(fighter, equippedSkills->GetDash().skillId));
    DefineAction(JUMP_FALL, Make<JumpFallState>(fighter, equippedSkills->GetJump().skillId, jump));
    DefineFirstAttacks();
    DefineAction(JUMP_ATTACK_2, Make<JumpAttack2State>(fighter, equippedSkills->GetJumpAtk(2)));
    DefineCombo();
    // SkillState needs no cast check around it, as it switches skills by itself. The
    // control-effect state gets one, limited to the skills in underControlEffects.
    DefineEnds(Make<SkillState>(fighter), Castable(Make<SkillModifierState>(fighter), underControlEffects));
    DefineHeroTransitions();
    // The shared table lets MODIFIER lead only to DIE. SKILL is named here as well, or a
    // whitelisted skill could not leave the control effect.
    stateMachine->DefineTransition(MODIFIER, {SKILL, DIE});
}

// Makes a new machine, so a second call would drop the states, transitions and listeners of the
// first.
void HeroStateMachine::StartIn(const State& state) { stateMachine = Make<app::StateMachine>(state); }

void HeroStateMachine::StartInSpawn(bool seesDeath) {
    State spawn = Make<SpawnState>(fighter);
    State mortal = Make<DieDecorator>(spawn, fighter);
    // Both choices hold the same SpawnState. Without seesDeath the machine starts in the bare one,
    // which does not listen for death; the one registered under SPAWN listens in either case.
    StartIn(seesDeath ? mortal : spawn);
    stateMachine->DefineState(SPAWN, mortal);
}

void HeroStateMachine::Define(const std::string& name, const State& state) {
    // Death is the outermost layer, so it is looked at before skills, control effects and the
    // state's own work.
    stateMachine->DefineState(name, Make<DieDecorator>(state, fighter));
}

void HeroStateMachine::DefineAction(const std::string& name, const State& state) {
    // IDLE stays in the history under a control effect, so that the fighter can come back to it.
    // Others are replaced: a hit in RUN over IDLE leaves IDLE, MODIFIER, and the way back leads to
    // IDLE.
    bool isReplaced = name != IDLE;
    // The cast check lies outside the control-effect check, so a castable skill wins when both
    // come in the same step. MonsterStateMachine nests IDLE and RUN the other way round.
    Define(name, Castable(Make<SkillModifierDecorator>(state, fighter, isReplaced), WhiteList::Any()));
}

HeroStateMachine::State HeroStateMachine::Castable(const State& state, const WhiteList& whiteList) const {
    // For monsters equippedSkills is null; the decorator then has no moves to interrupt.
    return Make<SkillDecorator>(state, fighter, whiteList, equippedSkills);
}

void HeroStateMachine::DefineIdleAndRun() {
    DefineAction(IDLE, Make<IdleState>(fighter));
    DefineAction(RUN, Make<RunState>(fighter));
}

void HeroStateMachine::DefineFirstAttacks() {
    Define(DASH_ATTACK_1, Castable(Make<DashAttack1State>(fighter, equippedSkills->GetDashAtk()), WhiteList::Any()));
    DefineAction(JUMP_ATTACK_1, Make<JumpAttack1State>(fighter, equippedSkills->GetJumpAtk(1)));
}

void HeroStateMachine::DefineCombo() {
    // State names run one ahead of the blow's order: blow 1 is COMBO_ATTACK_2, blow 2 is
    // COMBO_ATTACK_3 and blow 3 is COMBO_ATTACK_4.
    auto defineBlow = [this](int order, const std::string& name, const std::string& next) {
        DefineAction(name,
                     Make<ComboAttackState>(name, next, COMBO_ATTACK_2, fighter, equippedSkills->GetCombo(order)));
    };
    defineBlow(1, COMBO_ATTACK_2, COMBO_ATTACK_3);
    defineBlow(2, COMBO_ATTACK_3, COMBO_ATTACK_4);
    DefineAction(COMBO_ATTACK_4, Make<ComboAttack4State>(fighter, equippedSkills->GetCombo(3)));
}

void HeroStateMachine::DefineEnds(const State& skill, const State& modifier) {
    Define(SKILL, skill);
    Define(MODIFIER, modifier);
    // Defined without decorators, so that a dead fighter neither dies again nor casts nor reacts
    // to control effects.
    stateMachine->DefineState(DIE, Make<DieState>(fighter));
}

void HeroStateMachine::DefineHeroTransitions() {
    for (auto& row : heroTransitions) stateMachine->DefineTransition(row.from, row.to);
}

// ---- The other machines

Character2StateMachine::Character2StateMachine(const FighterParts& fighter, const Ref<EquippedSkills>& equippedSkills)
    : HeroStateMachine(Unbuilt(), fighter, equippedSkills) {
    advancesAnimation = false;
    // Build creates the machine before it looks up a move, so stateMachine is set even when a
    // missing move ends the build.
    Guard(LogLevel::Error, [&] { Build(); });
}

void Character2StateMachine::Build() {
    StartInSpawn(false);
    DefineIdleAndRun();
    DefineAction(DASH, Make<DashState>(fighter, equippedSkills->GetDash().skillId));
    auto& jump = equippedSkills->GetJump();
    // The frames are skipped only when the jump comes out of DASH. When a fall is resumed during
    // one of the two named clips, the fall loop is queued behind it instead of cutting it off.
    JumpStyle style{.skippedFramesOfAnimation = FrameOfTakeOff(jump), .animationToQueue = {"Skill3_Air", "Skill4_Air"}};
    DefineAction(JUMP_FALL, Make<JumpFallState>(fighter, jump.skillId, style));
    DefineFirstAttacks();
    DefineAction(JUMP_ATTACK_2, Make<Character2JumpAttack2State>(fighter, equippedSkills->GetJumpAtk(2)));
    DefineCombo();
    DefineEnds(Make<SkillState>(fighter), Make<SkillModifierState>(fighter));
    DefineHeroTransitions();
}

Character3StateMachine::Character3StateMachine(const FighterParts& fighter, const Ref<EquippedSkills>& equippedSkills)
    : HeroStateMachine(Unbuilt(), fighter, equippedSkills) {
    advancesAnimation = false;
    StartInSpawn(false);
    DefineIdleAndRun();
    DefineAction(DASH, TimedDash(fighter, equippedSkills->GetDash()));
    auto& jump = equippedSkills->GetJump();
    JumpStyle style{.jump2ndSkillId = equippedSkills->Get2ndJump().skillId};
    DefineAction(JUMP_FALL, Make<JumpFallState>(fighter, jump.skillId, style));
    DefineFirstAttacks();
    DefineAction(JUMP_ATTACK_2, Make<JumpAttack2State>(fighter, equippedSkills->GetJumpAtk(2)));
    DefineCombo();
    State skill = Castable(Make<SkillState>(fighter), WhiteList::Any());
    // Death is looked at first, then the arcane rules, then the cast check, then SkillState. The
    // arcane rules must precede SkillState, which would leave SKILL as soon as a blast ends.
    DefineEnds(Make<Character3SkillDecorator>(skill, fighter), Make<SkillModifierState>(fighter));
    DefineHeroTransitions();
}

Character3Sub2StateMachine::Character3Sub2StateMachine(const FighterParts& fighter,
                                                       const Ref<EquippedSkills>& equippedSkills)
    : HeroStateMachine(Unbuilt(), fighter, equippedSkills) {
    advancesAnimation = false;
    try {
        Build();
    } catch (const std::exception& error) {
        LogException(error);
        // Thrown on after logging, so the caller never receives a half-built machine.
        throw;
    }
}

void Character3Sub2StateMachine::Build() {
    StartIn(Make<IdleState>(fighter));
    DefineIdleAndRun();
    DefineAction(DASH, TimedDash(fighter, equippedSkills->GetDash()));
    DefineEnds(Make<SkillState>(fighter), Make<SkillModifierState>(fighter));
    DefineHeroTransitions();
}

Character4StateMachine::Character4StateMachine(const FighterParts& fighter, const Ref<EquippedSkills>& equippedSkills)
    : HeroStateMachine(Unbuilt(), fighter, equippedSkills) {
    // With a rise of 0.5 seconds the fall clip starts at 0.1 instead of the default 0.41. A rise
    // of 0.4 or less starts it in the first step.
    BuildWithBaseMoves({.jumpToFallAnimationOffset = 0.4f}, WhiteList::One(config::blessingOfDawn));
}

MonsterStateMachine::MonsterStateMachine(const FighterParts& fighter) : HeroStateMachine(Unbuilt(), fighter, nullptr) {
    auto controllable = [&](const State& state, bool isReplaced) {
        return Make<SkillModifierDecorator>(state, fighter, isReplaced);
    };
    StartInSpawn(true);
    Define(IDLE, controllable(Castable(Make<IdleState>(fighter), WhiteList::Any()), false));
    Define(RUN, controllable(Castable(Make<RunState>(fighter), WhiteList::Any()), true));
    // SkillState tests for the end of the channeling before it tests for a control effect. The
    // wrapper turns this round for monsters, so an effect that also ended the skill leads straight
    // to MODIFIER.
    DefineEnds(controllable(Make<SkillState>(fighter), true), Make<SkillModifierState>(fighter));
    for (auto& row : monsterTransitions) stateMachine->DefineTransition(row.from, row.to);
}

Ref<HeroStateMachine> CreateHeroStateMachine(int groupId, int subId, const FighterParts& fighter,
                                             const Ref<EquippedSkills>& equippedSkills) {
    // A number that matches no case lands in default and raises. Only the third class looks at
    // subId, and its Raise must not return, or control would run on into the next case.
    switch (config::CharacterName(groupId)) {
        case config::CharacterName::Max: return Make<HeroStateMachine>(fighter, equippedSkills);
        case config::CharacterName::Dodid: return Make<Character2StateMachine>(fighter, equippedSkills);
        case config::CharacterName::Revad:
            if (subId == 1) return Make<Character3StateMachine>(fighter, equippedSkills);
            if (subId == config::arcaneFormSubId) return Make<Character3Sub2StateMachine>(fighter, equippedSkills);
            Raise(ErrorKind::NotSupported, fmt::format("Undefined state machine for char of group 3 sub {}", subId));
        case config::CharacterName::Char4: return Make<Character4StateMachine>(fighter, equippedSkills);
        default: Raise(ErrorKind::NotSupported, fmt::format("Undefined state machine for char of group {}", groupId));
    }
}

}
