#pragma once
#include "game/battle/states/action_state.h"
#include "game/battle/terms/action_timing.h"

// The states in which a fighter moves without attacking.
namespace battle {

class SpawnState : public ActionState {
public:
    explicit SpawnState(const FighterParts& fighter) : ActionState(StateName::SPAWN, fighter) {}
    void Enter(bool resume, const std::string& fromStateName) override;
    void Execute(float dt, app::StateMachine& machine) override;
    void Exit() override;

private:
    void OnSpawnAnimationEnd() { isSpawnAnimationEnd = true; }
    bool isSpawnAnimationEnd = false, wasHeld = false;
};

// What standing and running share: a dash, a jump or the combo may begin.
class ReadyState : public ActionState {
protected:
    using ActionState::ActionState;
    bool BeginMove(app::StateMachine& machine) const;  // false when none is asked for

private:
    bool JumpsNow() const;
};

class IdleState : public ReadyState {
public:
    explicit IdleState(const FighterParts& fighter) : ReadyState(StateName::IDLE, fighter) {}
    void Enter(bool resume, const std::string& fromStateName) override;
    void Execute(float dt, app::StateMachine& machine) override;

private:
    bool IsBodyTaken() const;  // by a skill that a blow has left running, or by a control effect
    bool wasBodyTaken = false;
};

class RunState : public ReadyState {
public:
    explicit RunState(const FighterParts& fighter) : ReadyState(StateName::RUN, fighter) {}
    void Execute(float dt, app::StateMachine& machine) override;
};

// Lasts as long as the movement dashes, unless a jump, an attack or turning round cuts it short.
class DashState : public ActionState {
public:
    DashState(const FighterParts& fighter, std::string skillId);
    void Enter(bool resume, const std::string& fromStateName) override;
    void Execute(float dt, app::StateMachine& machine) override;
    void Exit() override;

private:
    bool CutShort(app::StateMachine& machine) const;
    void OnDashBrakeBegin();
    void OnDashEnd() { isDashEnd = true; }

    std::string skillId;
    bool isDashEnd = false, isDashBrake = false;
    float elapsed = 0;
};

// The dash of hero group 3: on the ground it lasts by the clock, in the air as long as the movement dashes.
class Character3DashState : public ActionState {
public:
    Character3DashState(const FighterParts& fighter, std::string skillId, AnimationFrame animationFrame,
                        IgnoreInputWindow ignoreInputWindow);
    void Enter(bool resume, const std::string& fromStateName) override;
    void Execute(float dt, app::StateMachine& machine) override;
    void Exit() override;

private:
    void OnDashEnd() { isDashBrake = true; }

    std::string skillId;
    AnimationFrame animationFrame;
    IgnoreInputWindow ignoreInputWindow;
    float elapsed = 0;
    bool isFromJump = false, isDashBrake = false, isAttackInputRecognized = false;
};

// How the jumps of the hero classes differ.
struct JumpStyle {
    std::string jump2ndSkillId;                 // none: every jump is the same skill
    int skippedFramesOfAnimation = 0;           // out of a dash
    std::vector<std::string> animationToQueue;  // a fall that goes on lets these play to their end
    float jumpToFallAnimationOffset = 0.09f;    // seconds before the top at which the figure begins to fall
};

// A jump when it is entered, the rest of a fall when it is resumed. It ends with the landing.
class JumpFallState : public ActionState {
public:
    JumpFallState(const FighterParts& fighter, std::string jumpSkillId, JumpStyle style);
    void Enter(bool resume, const std::string& fromStateName) override;
    void Execute(float dt, app::StateMachine& machine) override;
    void Exit() override;

private:
    void BeginJump(bool fromDash);
    void ResumeFall();
    void Animate();
    void FollowInput(app::StateMachine& machine);
    void InterruptJumpSkill() const;
    void OnJumpFallAnimationEnd() { visit.isJumpFallAnimationEnd = true; }
    void OnFallEnd() { visit.isFallEnd = true; }

    struct Visit {
        float elapsed = 0, jumpDuration = 0;
        int elapsedFrames = 0;
        bool isResumed = false, isFromDash = false;  // from a dash or its attack
        bool isJumping = false, isJumpFallAnimationEnd = false, isFallEnd = false;
        bool leaveStateImmediately = false, shouldQueue = false;
    };
    std::string jumpSkillId;
    JumpStyle style;
    Visit visit;
};

// Only a resurrection leads out of it.
class DieState : public ActionState {
public:
    explicit DieState(const FighterParts& fighter) : ActionState(StateName::DIE, fighter) {}
    void Enter(bool resume, const std::string& fromStateName) override;
    void Execute(float dt, app::StateMachine& machine) override;
    void Exit() override;

private:
    void OnResurrection() { isResurrected = true; }
    bool isResurrected = false;
};

}
