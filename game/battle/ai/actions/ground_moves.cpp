/*
 * Walks a fighter by pushing the stick afresh on each step and lets go of it on exit; the turning
 * actions set the facing instead. In the ranged walks MapValue() draws the range,
 * OnChangeToAwake() the duration of one run, and OnExecute(deltaTime) walks and counts the time
 * down. They begin and end by the squared distance to the target, so the forward and the backward
 * one can share their fields with opposite tests.
 */
#include "engine/scene/physics.h"
#include "game/battle/ai/action.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/movement_component.h"

// Actions that walk, by the stick, and turn. Those without an end of their own need exit conditions to last.

namespace battle {

namespace {

struct StickAction : AbsAction {
    using AbsAction::AbsAction;
    // The steps only push the stick, so the exit has to let it go.
    void OnExit() override { body.ReleaseStick(); }
};

// Never begins during a cast.
struct WalkAction : StickAction {
    using StickAction::StickAction;
    bool AwakeCondition() override { return AbsAction::AwakeCondition() && !body.IsCasting(); }
    void Walk(int x, bool changeFaceDirection, float deltaTime) const {
        body.PushStick(x, changeFaceDirection);
        aiComponent->Moving(deltaTime);
    }
};

struct MoveAction : WalkAction {
    using WalkAction::WalkAction;
    void OnExecute(float deltaTime) override {
        Direction direction = config->moveRight ? Direction::Right : Direction::Left;
        body.Movement().UpdateDirection(direction);
        Walk(IntValue(direction), true, deltaTime);
    }
    void OnExit() override {
        AbsAction::OnExit();
        body.ReleaseStick();
    }
};

// Toward the target, until he is in range or the time is up. Each fighter keeps a range of his own.
class MoveForwardAction : public WalkAction {
public:
    using WalkAction::WalkAction;
    bool AwakeCondition() override {
        if (!WalkAction::AwakeCondition()) return false;
        // Once a range is set, a target nearer than minRange, about 0.45 after the root, keeps him
        // from setting off.
        return randomRange <= 0 || !CheckMinRangeToEnable() || !IsTargetWithin(minRange);
    }

protected:
    void MapValue() override {
        AbsAction::MapValue();
        // IsTargetWithin() works in squares, so a range of 2 to 3 goes to Pick() as 4 and 9. at()
        // throws if fewer than two values are configured.
        float least = config->range.at(0), most = config->range.at(1);
        randomRange = AITools::Pick({least * least, most * most});
    }
    bool IsEnable() const override { return EnableCondition(); }
    void OnChangeToAwake(bool) override {
        randomDuration = AITools::Pick(config->originalDuration);
        dir = body.SideOf(Target());
    }
    void OnExecute() override { moveTime = randomDuration; }
    void OnExecute(float deltaTime) override {
        if (!config->changeDirectionOneTime) dir = body.SideOf(Target());
        moveTime -= deltaTime;
        Walk(dir, true, deltaTime);
    }
    // Losing the target ends it at once; otherwise both the base and ExitCondition() have to
    // agree.
    bool IsExit() const override { return !Target() || (AbsAction::IsExit() && ExitCondition()); }
    void OnExit() override {
        moveTime = randomDuration;
        body.ReleaseStick();
    }

    // These three conditions are what MoveBackwardAction turns round, while the calls around them
    // stay the same.
    virtual bool CheckMinRangeToEnable() const { return true; }
    virtual bool EnableCondition() const { return Target() && (randomRange <= 0 || !IsTargetWithin(randomRange)); }
    virtual bool ExitCondition() const { return IsTimeUp() || (randomRange > 0 && IsTargetWithin(randomRange)); }
    // A duration of 0 sets no limit. With 1 and steps of 0.4, moveTime runs 0.6, 0.2, -0.2 and the
    // third step ends the time.
    bool IsTimeUp() const { return randomDuration > 0 && moveTime < 0; }
    bool IsTargetWithin(float squareRange) const { return body.IsInRangeX(GetCurrentTarget(), squareRange); }

    static constexpr float minRange = 0.2f;  // squared
    float randomRange = 0;                   // squared
    float randomDuration = 0, moveTime = 0;
    int dir = 0;
};

struct MoveBackwardAction : MoveForwardAction {
    using MoveForwardAction::MoveForwardAction;
    // He starts while the target is near, so the least distance must not hold him back.
    bool CheckMinRangeToEnable() const override { return false; }
    bool EnableCondition() const override { return IsTargetWithin(randomRange); }
    bool ExitCondition() const override { return IsTimeUp() || !IsTargetWithin(randomRange); }
    void OnExecute(float deltaTime) override {
        moveTime -= deltaTime;
        // The side is asked for on each step, so he still backs away if the target passes him.
        Walk(-body.SideOf(Target()), config->changeFaceDirection, deltaTime);
    }
    void OnExit() override {
        MoveForwardAction::OnExit();
        // Walking back without turning may leave the movement pointing against the facing; this
        // brings the two together before the stick is let go for good.
        body.Movement().direction = body.Facing();
        body.PushStick(IntValue(body.Facing()), false);
        body.ReleaseStick();
    }
};

struct MoveForward2Action : WalkAction {
    using WalkAction::WalkAction;
    void Aim() {
        AIBody target = Target();
        // Without a target he walks the way he faces.
        dir = target ? body.SideOf(target) : IntValue(body.Facing());
    }
    void OnChangeToAwake(bool) override { Aim(); }
    void OnExecute(float deltaTime) override {
        if (!config->changeDirectionOneTime) Aim();
        Walk(dir, true, deltaTime);
    }
    int dir = 0;
};

struct MoveBackward2Action : MoveForward2Action {
    using MoveForward2Action::MoveForward2Action;
    void OnExecute(float deltaTime) override { Walk(-body.SideOf(Target()), false, deltaTime); }
    bool IsExit() const override { return !Target() || AbsAction::IsExit(); }
    void OnExit() override {
        body.ReleaseStick();
        body.Movement().direction = body.Facing();
        body.ReleaseStick();
    }
};

// To the right end of the stage, to the left, then right for good, until a target is seen.
struct SeekAction : StickAction {
    using StickAction::StickAction;
    // He is looking for a target, so he can't need one to begin.
    bool IsRequireTarget() const override { return false; }
    void OnExecute() override { changeFaceCount = 0; }
    void OnExecute(float) override {
        constexpr Direction directions[] = {Direction::Right, Direction::Left, Direction::Right};
        // A turn takes a few steps, in which he still faces the same end.
        const bool hasTurned = body.Facing() == directions[changeFaceCount];
        // Facing right at the right end, the count goes to 1 and the stick to the left. While he
        // still faces right hasTurned is false, so the same end isn't counted twice; the left end
        // makes it 2. It stops there, which also keeps the index within the array.
        if (changeFaceCount < 2 && hasTurned && IsAtEnd()) ++changeFaceCount;
        body.PushStick(IntValue(directions[changeFaceCount]));
    }
    // A closed gate stops him before the picture ends.
    bool IsAtEnd() const {
        constexpr float reach = 1.5f;
        const Vector2 ahead{float(body.Facing()), 0};
        return body.FacesEdge() || Physics::Raycast(body.Position(), ahead, reach, Mask(Layer::Gate));
    }
    bool IsExit() const override { return bool(GetCurrentTarget(true)); }
    int changeFaceCount = 0;
};

struct RunAroundAction : StickAction {
    using StickAction::StickAction;
    void OnExecute() override {
        // The draw is 0 or 1. The way is chosen once for the run, and only a run away from the
        // target is checked against the edges.
        bool toward = BattleUtils::RandomRangeInteger(0, 2) == 1;
        direction = toward ? body.Toward(Target()) : body.AvoidEdges(body.AwayFrom(Target()), 4);
    }
    void OnExecute(float) override { body.PushStick(IntValue(direction)); }
    bool IsExit() const override { return !Target() || AbsAction::IsExit(); }
    Direction direction = Direction::Right;
};

// A walker turns only on the ground.
struct TurningAction : AbsAction {
    using AbsAction::AbsAction;
    bool AwakeCondition() override {
        // A fighter whose position isn't clamped to the ground may turn in the air.
        return AbsAction::AwakeCondition() && (!body.Movement().clampPositionToGround || body.IsGrounded());
    }
    // The timer is made once with the action, so each waking has to wind it back.
    void OnChangeToAwake(bool) override { timerAction.Reset(); }
    void OnExecute(float deltaTime) override { timerAction.Update(deltaTime); }
    TimerAction timerAction = body.PressAfter<JoyStickMoveEndParameter>(0.1f, ActionType::JOYSTICK_END);
};

struct RotateAction : TurningAction {
    using TurningAction::OnExecute;
    using TurningAction::TurningAction;
    void OnExecute() override {
        Direction toward = body.Toward(Target());
        // Compared before Face(), which would change the facing.
        body.Input().SetIsChangeDirection(toward != body.Facing());
        body.Face(config->turnBack ? Opposite(toward) : toward);
    }
};

struct TurnAction : TurningAction {
    using TurningAction::OnExecute;
    using TurningAction::TurningAction;
    void OnExecute() override { body.Face(config->turnRight ? Direction::Right : Direction::Left); }
};

using enum ActionName;
const ActionClasses classes{
    ActionClasses::Of<MoveAction>(MOVE),
    ActionClasses::Of<MoveForwardAction>(FORWARD),
    ActionClasses::Of<MoveBackwardAction>(MOVE_BACKWARD),
    ActionClasses::Of<MoveForward2Action>(MOVE_FORWARD2),
    ActionClasses::Of<MoveBackward2Action>(MOVE_BACKWARD2),
    ActionClasses::Of<SeekAction>(SEEK),
    ActionClasses::Of<RunAroundAction>(RUN_AROUND),
    ActionClasses::Of<RotateAction>(ROTATE),
    ActionClasses::Of<TurnAction>(TURN),
};

}

}
