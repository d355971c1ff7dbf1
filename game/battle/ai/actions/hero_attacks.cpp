/*
 * Steers a fighter through attacks and jumps by sending button presses and releases through his
 * AIBody. The plain OnExecute sets a move up, the one with deltaTime carries it on step by step,
 * and IsExit decides when OnExit may let go of the buttons. The dash attack runs on float
 * countdowns, while the jumping moves fill a list of timers that JumpAction advances. The table at
 * the end ties the classes that can be chosen to their ActionName.
 */
#include "game/battle/ai/action.h"
#include "game/battle/movement/movement_component.h"

// Actions that attack and jump by a hero's buttons. A monster's state machine has none of these moves.

namespace battle {

namespace {

using enum ActionType;

// Holds the button until its exit conditions end it.
struct AttackAction : AbsAction {
    using AbsAction::AbsAction;
    void MapValue() override {
        AbsAction::MapValue();
        AITools::DrawTenth();  // replays count on this draw
    }
    void OnExecute() override { body.Face(body.Toward(Target())); }
    // The press is sent anew in each step and the release comes only from OnExit, so the button
    // stays down in between.
    void OnExecute(float) override { body.Press(ATTACK); }
    void OnExit() override { body.Press(ATTACK_RELEASE); }
};

// Runs, perhaps jumps, dashes, and strikes once the target is within reach.
class DashAttackAction : public AbsAction {
public:
    using AbsAction::AbsAction;

private:
    void OnChangeToAwake(bool) override {
        hasDash = enableExit = hasJump = false;
        // The direction is taken once and kept, so he runs on the same way even if the target
        // slips past him.
        direction = body.Toward(Target());
        timerReleasejump.Reset();
    }
    void OnExecute() override {
        delayDash = 0.06f;
        delayAttack = 0.04f;
        delayExit = 0.02f;
        timeReleaseDash = 0.4f;
    }
    // With steps of 0.03 and no jump, delayDash goes from 0.06 to 0.03 to 0, so he dashes in the
    // second step. CountDash runs in that same step, taking delayExit below zero and delayAttack
    // to 0.01, so he may strike from the third.
    void OnExecute(float deltaTime) override {
        body.PushStick(IntValue(direction));
        // This must come before the dash countdown, because the first call puts the dash off by
        // 0.15. The other way round, a long first step could send the dash before the jump.
        if (config->enableJump) Jump(deltaTime);
        if (RunsOut(delayDash, deltaTime)) {
            body.Press<DashParameter>(DASH);
            hasDash = true;
        }
        if (hasDash) CountDash(deltaTime);
        if (IsTargetInReach() && delayAttack <= 0) body.Press(ATTACK);
    }
    // The base's exit conditions are not asked here; the dash itself decides, once delayExit has
    // run out after it.
    bool IsExit() const override { return enableExit && !body.Movement().isDash; }
    void OnExit() override {
        body.Press(JUMP_RELEASE);
        body.Press(ATTACK_RELEASE);
        body.Press<DashParameter>(DASH_RELEASE);
        body.ReleaseStick();
        body.Press(JUMP_RELEASE);
    }

    // True only in the step in which the countdown crosses zero; after that the first test fails,
    // so each press hung on it is sent once.
    static bool RunsOut(float& left, float deltaTime) { return left > 0 && (left -= deltaTime) <= 0; }
    void Jump(float deltaTime) {
        if (!hasJump) {
            delayDash += 0.15f;
            body.Press<JumpParameter>(JUMP);
            hasJump = true;
        }
        timerReleasejump.Update(deltaTime);
    }
    void CountDash(float deltaTime) {
        delayAttack -= deltaTime;
        if (RunsOut(delayExit, deltaTime)) enableExit = true;
        if (RunsOut(timeReleaseDash, deltaTime)) body.Press<DashParameter>(DASH_RELEASE);
    }
    bool IsTargetInReach() const {
        AIBody target = Target();
        // A configured height of 0 means the default of 1.5, not a reach of nothing.
        float reachY = config->hasTargetInRangeY == 0 ? 1.5f : config->hasTargetInRangeY;
        // IsWithinX is false without a target, and that keeps the next line from asking a missing
        // target for its position.
        return body.IsWithinX(target, config->hasTargetInRangeX) &&
               std::abs(target.Position().y - body.Position().y) <= reachY;
    }

    float delayDash = 9999, delayAttack = 9999, delayExit = 0.2f, timeReleaseDash = 0;
    bool hasDash = false, enableExit = false, hasJump = false;
    Direction direction = Direction::Right;
    TimerAction timerReleasejump = body.PressAfter(0.04f, JUMP_RELEASE);
};

// Jumps as it begins, then presses what its timers say.
struct JumpAction : AbsAction {
    using AbsAction::AbsAction;
    // Replaces the timers of an earlier run with fresh ones, so the same action can be carried out
    // again.
    void Jump(std::initializer_list<TimerAction> then) {
        body.Press<JumpParameter>(JUMP);
        timers = then;
    }
    void OnExecute(float deltaTime) override {
        for (TimerAction& timer : timers) timer.Update(deltaTime);
    }
    std::vector<TimerAction> timers;
};

struct DouleJumpAction : JumpAction {
    using JumpAction::JumpAction;
    using JumpAction::OnExecute;
    void OnExecute() override {
        // The button has to come up at 0.04 before it can go down again at 0.3 for the second
        // jump.
        Jump({body.PressAfter(0.04f, JUMP_RELEASE), body.PressAfter(0.3f, JUMP), body.PressAfter(0.34f, JUMP_RELEASE)});
    }
};

struct AirAttackAction : JumpAction {
    using JumpAction::JumpAction;
    void Aim() const {
        // In a dash or dash jump he keeps his facing, so aiming doesn't turn him against the way
        // he is carried.
        bool isCarried = body.Movement().isDash || body.Movement().isDashJump;
        body.Face(isCarried ? body.Facing() : body.Toward(Target()));
    }
    void OnExit() override {
        body.Press(ATTACK_RELEASE);
        body.Press<JumpParameter>(JUMP_RELEASE);
    }
};

// It ends on the ground, so it comes to something only when it begins in the air.
struct DoubleJumpAttackAction : AirAttackAction {
    using AirAttackAction::AirAttackAction;
    using AirAttackAction::OnExecute;
    void OnExecute() override {
        Aim();
        Jump({body.PressAfter<JumpParameter>(0.04f, JUMP_RELEASE), body.PressAfter<JumpParameter>(0.2f, JUMP),
              body.PressAfter<JumpParameter>(0.24f, JUMP_RELEASE), body.PressAfter(0.24f, ATTACK)});
    }
    bool IsExit() const override { return !Target() || body.IsGrounded(); }
};

// Jumps, and strikes until he has landed.
struct MeleeAttackOnAirAction : AirAttackAction {
    using AirAttackAction::AirAttackAction;
    void OnExecute() override {
        Aim();
        enableExit = false;
        t = 0;
        // He may still stand on the ground in the first steps, as the press takes a step to
        // arrive. Without this 0.1 of grace IsExit would take that for his landing.
        Jump({TimerAction(0.1f, [this] { enableExit = true; })});
    }
    void OnExecute(float deltaTime) override {
        constexpr float jumpHeld = 0.4f;
        body.Press(ATTACK);
        JumpAction::OnExecute(deltaTime);
        // Once t has reached jumpHeld this return keeps the release from being sent again. With
        // steps of 0.15, t becomes 0.15, 0.3 and 0.45, and the release goes out in the third.
        if (t >= jumpHeld) return;
        t += deltaTime;
        if (t >= jumpHeld) body.Press<JumpParameter>(JUMP_RELEASE);
    }
    bool IsExit() const override { return !Target() || (body.IsGrounded() && enableExit); }
    float t = 0;
    bool enableExit = false;
};

const ActionClasses classes{
    ActionClasses::Of<AttackAction>(ActionName::ATTACK),
    ActionClasses::Of<DashAttackAction>(ActionName::DASH_ATTACK),
    ActionClasses::Of<DouleJumpAction>(ActionName::DOUBLE_JUMP),
    ActionClasses::Of<DoubleJumpAttackAction>(ActionName::DOUBLE_JUMP_ATTACK),
    ActionClasses::Of<MeleeAttackOnAirAction>(ActionName::MELEE_ATTACK_ON_AIR),
};

}

}
