#pragma once
#include "game/battle/states/action_state.h"
#include "game/battle/terms/action_timing.h"

// The basic attacks of a hero. Their skills deal the blows; the states decide what may follow, and when.
namespace battle {

struct EquippedSkill;

// Casts its skill on entry and remembers what was pressed while it runs.
class AttackState : public ActionState {
public:
    void Enter(bool resume, const std::string& fromStateName) override;
    void Exit() override;

protected:
    AttackState(std::string name, const FighterParts& fighter, const EquippedSkill& skill);

    bool IsActivePartOver() const { return elapsed >= animationFrame.RecoveryFrameStart(); }
    bool IsPastActivePart() const { return elapsed > animationFrame.RecoveryFrameStart(); }
    void RecognizeAttack();  // counts only while the next blow can be asked for
    bool CancelIntoJumpOrDash(app::StateMachine& machine) const;
    void CancelInto(const std::string& stateName, app::StateMachine& machine) const;

    std::string skillId;
    AnimationFrame animationFrame;
    AcceptInputWindow nextBlow;
    IgnoreInputWindow ignoreInputWindow;
    float elapsed = 0;
};

// A blow of the ground combo that leads on to another.
// Attacking during its recovery begins anew with `restartState`, if there is one.
class ComboAttackState : public AttackState {
public:
    ComboAttackState(std::string name, std::string nextState, std::string restartState, const FighterParts& fighter,
                     const EquippedSkill& skill);
    void Enter(bool resume, const std::string& fromStateName) override;
    void Execute(float dt, app::StateMachine& machine) override;

private:
    bool IsNextAttackAvailable() const;

    std::string nextState, restartState;
    bool isInputRunBeforeEnter = false;
};

// The last blow of the combo. Its recovery isn't waited for.
class ComboAttack4State : public AttackState {
public:
    ComboAttack4State(const FighterParts& fighter, const EquippedSkill& skill)
        : AttackState(StateName::COMBO_ATTACK_4, fighter, skill) {}
    void Execute(float dt, app::StateMachine& machine) override;
};

class DashAttack1State : public AttackState {
public:
    DashAttack1State(const FighterParts& fighter, const EquippedSkill& skill)
        : AttackState(StateName::DASH_ATTACK_1, fighter, skill) {}
    void Enter(bool resume, const std::string& fromStateName) override;
    void Execute(float dt, app::StateMachine& machine) override;
};

// An air attack that can be steered, and left by a dash or a landing.
class JumpAttack1State : public AttackState {
public:
    JumpAttack1State(const FighterParts& fighter, const EquippedSkill& skill)
        : AttackState(StateName::JUMP_ATTACK_1, fighter, skill) {}
    void Enter(bool resume, const std::string& fromStateName) override;
    void Execute(float dt, app::StateMachine& machine) override;
    void Exit() override;

protected:
    virtual bool IsNextAttackAvailable() const;

private:
    void OnFallEnd();
    int elapsedFrames = 0;
    bool isFallEnd = false, hasTurnedRound = false;
};

// The second air attack of hero group 2 goes by the rules and the name of the first.
class Character2JumpAttack2State : public JumpAttack1State {
public:
    using JumpAttack1State::JumpAttack1State;

protected:
    bool IsNextAttackAvailable() const override { return false; }
};

// Ends the jump together with itself.
class JumpAttack2State : public AttackState {
public:
    JumpAttack2State(const FighterParts& fighter, const EquippedSkill& skill)
        : AttackState(StateName::JUMP_ATTACK_2, fighter, skill) {}
    void Execute(float dt, app::StateMachine& machine) override;
};

}
