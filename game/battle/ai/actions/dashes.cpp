/*
 * Plays dodges and rushes by pressing a hero's buttons over several steps. When an action wakes,
 * it chooses a fresh logic object, which fixes the target and, for the timed ones, draws a
 * duration; from then on execution, the end test and the exit are passed on to that object. A
 * timed logic is started by OnExecute(), driven by OnExecute(deltaTime) and must get OnExit() to
 * let go of the stick and buttons.
 */
#include "game/battle/ai/actions/dashes.h"
#include "game/battle/ai/triggers/skill_range.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"

namespace battle {

namespace {

constexpr float usualEdgeDistance = 4;

// For a skill that doesn't threaten: it presses nothing and asks to end at once.
struct DefaultEvadeSkill : AbsEvadeSkillLogic {
    bool IsExit() const override { return true; }
};

// Toward the target or away from him, for a drawn time; for a time of 0, until something else ends it.
class TimedEvadeLogic : public AbsEvadeSkillLogic {
public:
    TimedEvadeLogic(const AbsAction& action, bool isApproach)
        : self(action.body),
          target(action.Target()),
          isApproach(isApproach),
          originalDuration(action.config->originalDuration) {}
    void OnAwake() override { randomDuration = AITools::Pick(originalDuration); }
    bool IsExit() const override { return isExit; }

protected:
    // With a duration of 0 the first test returns at once, so isExit stays false. With 0.5 and
    // steps of 0.2, time runs 0.2, 0.4, 0.6 and the third step sets isExit.
    void CountTime(float deltaTime) {
        if (time >= randomDuration) return;
        time += deltaTime;
        if (time < randomDuration) return;
        isExit = true;
        time = 0;
    }
    const AIBody self, target;
    const bool isApproach;
    bool isExit = false;

private:
    const std::vector<float>& originalDuration;
    float randomDuration = 0, time = 0;
};

class DashEvadeSkillLogic : public TimedEvadeLogic {
public:
    DashEvadeSkillLogic(const AbsAction& action, bool isApproach, float edgeDistance = usualEdgeDistance,
                        std::optional<Direction> overrideDirection = {})
        : TimedEvadeLogic(action, isApproach),
          distanceToEdgeChangeDirection(edgeDistance),
          overrideDirection(overrideDirection) {}

    void OnExecute() override {
        if (!target) return;
        // An override wins over the target's side, but a dash away still passes through
        // AvoidEdges() and may be turned.
        direction = overrideDirection.value_or(isApproach ? self.Toward(target) : self.AwayFrom(target));
        if (!isApproach) direction = self.AvoidEdges(direction, distanceToEdgeChangeDirection);
        self.Face(direction);
        timerAction = self.PressAfter<DashParameter>(0.05f, ActionType::DASH);
    }
    void OnExecute(float deltaTime) override {
        timerAction.Update(deltaTime);
        self.PushStick(IntValue(direction));
        // count falls from 5 to 0, so the release comes on the fifth step; after that the first
        // test keeps it from being sent again.
        if (count >= 1 && --count == 0) self.Press(ActionType::DASH_RELEASE);
        CountTime(deltaTime);
    }
    void OnExit() override {
        isExit = false;
        self.ReleaseStick();
        // An exit before the fifth step would otherwise leave the button held.
        self.Press(ActionType::DASH_RELEASE);
    }

private:
    float distanceToEdgeChangeDirection;
    std::optional<Direction> overrideDirection;
    Direction direction{};  // neither way
    TimerAction timerAction;
    int count = 5;  // steps until the button is let go
};

// Runs, and jumps twice.
class DashJumpEvadeSkillLogic : public TimedEvadeLogic {
public:
    using TimedEvadeLogic::TimedEvadeLogic;
    void OnExecute() override {
        if (!target) return;
        Direction direction =
            isApproach ? self.Toward(target) : self.AvoidEdges(self.AwayFrom(target), usualEdgeDistance);
        self.Face(direction);
        self.PushStick(IntValue(direction));
        // Both timers start here and are moved on by OnExecute(deltaTime), so the second jump
        // follows the first by about 0.1 seconds.
        dash = self.PressAfter<JumpParameter>(0.1f, ActionType::JUMP);
        jump = self.PressAfter<JumpParameter>(0.2f, ActionType::JUMP);
    }
    void OnExecute(float deltaTime) override {
        dash.Update(deltaTime);
        jump.Update(deltaTime);
        CountTime(deltaTime);
    }
    void OnExit() override {
        isExit = false;
        self.Press(ActionType::DASH_RELEASE);
        self.Press<JumpParameter>(ActionType::JUMP_RELEASE);
        self.ReleaseStick();
    }

private:
    TimerAction dash, jump;
};

// ---- Their actions

// Toward the target, while he is far.
struct DashAction : EvadingAction {
    using EvadingAction::EvadingAction;
    // A range of 0 switches the test off, so the dash is then enabled at any distance and isn't
    // ended by nearness.
    bool IsNear() const { return config->noTargetInRangeX != 0 && body.IsWithinX(Target(), config->noTargetInRangeX); }
    bool IsEnable() const override { return !IsNear(); }
    bool AwakeCondition() override {
        return AbsAction::AwakeCondition() && (!config->checkisInFrontOf || body.HasInFront(Target()));
    }
    Logic ChooseLogic() override { return std::make_unique<DashEvadeSkillLogic>(*this, true); }
    bool IsExit() const override { return EvadingAction::IsExit() || IsNear(); }
};

struct DashJumpAction : EvadingAction {
    using EvadingAction::EvadingAction;
    void MapValue() override {
        AbsAction::MapValue();
        ResetRange();
    }
    bool AwakeCondition() override {
        if (!AbsAction::AwakeCondition() || !IsFar()) return false;
        // The chance is drawn only when the other conditions hold; a lost draw calls ResetPoint()
        // before it refuses.
        if (AITools::RealChance(config->rate)) return true;
        ResetPoint();
        return false;
    }
    Logic ChooseLogic() override { return std::make_unique<DashJumpEvadeSkillLogic>(*this, true); }
    void OnExecute(float deltaTime) override {
        EvadingAction::OnExecute(deltaTime);
        // The range is drawn anew after each step, so the distance at which IsExit() ends the run
        // can vary while he runs.
        ResetRange();
    }
    bool IsExit() const override { return EvadingAction::IsExit() || !IsFar(); }

    void ResetRange() { randomRange = AITools::Pick(config->rangeX); }
    // False without a target, which both refuses to wake and ends a running action.
    bool IsFar() const {
        AIBody target = Target();
        return target && !body.IsWithinX(target, randomRange);
    }
    float randomRange = 0;
};

// Dashes out of the skill that the target cast last, if he stands in it.
class EvadeSkillAction : public EvadingAction {
public:
    using EvadingAction::EvadingAction;

private:
    void MapValue() override {
        AbsAction::MapValue();
        DungeonService::Observer()->ListenOnCastSkill({this, &EvadeSkillAction::OnCastSkill});
    }
    // Keeps just the latest cast of the target; ChooseLogic() judges it on the next waking.
    void OnCastSkill(int casterId, const std::string& cast) {
        if (IsTarget(casterId)) skillId = cast;
    }
    Logic ChooseLogic() override {
        if (!IsThreatened()) return std::make_unique<DefaultEvadeSkill>();
        return std::make_unique<DashEvadeSkillLogic>(*this, !config->disableApproachTarget);
    }
    bool IsThreatened() const {
        TargetSkillRangeLogic logic(body, Target());
        return logic.IsInRangeSkill(logic.GetSkillHitBoxInfo(skillId));
    }
    std::string skillId;  // empty until the target casts
};

const ActionClasses classes{
    ActionClasses::Of<DashAction>(ActionName::DASH),
    ActionClasses::Of<DashJumpAction>(ActionName::DASH_JUMP),
    ActionClasses::Of<DashLeftTargetAction>(ActionName::DASH_LEFT_TARGET),
    ActionClasses::Of<EvadeSkillAction>(ActionName::EVADE_SKILL),
};

}

// This must run before OnExecute() or IsExit(), which use logic without a test.
void EvadingAction::OnChangeToAwake(bool) {
    logic = ChooseLogic();
    logic->OnAwake();
}

// Before the first waking there is no logic to end.
void EvadingAction::OnExit() {
    if (logic) logic->OnExit();
}

EvadingAction::Logic DashLeftTargetAction::ChooseLogic() {
    // A rate of 0 or less skips the draw and gives a dash away, unless approachTarget is set.
    bool approach = config->approachTarget || (config->rateApproach > 0 && AITools::RealChance(config->rateApproach));
    float edgeDistance = config->distanceToEdgeChangeDirection;
    // A configured distance of 0 stands for the usual 4.
    return std::make_unique<DashEvadeSkillLogic>(*this, approach, edgeDistance == 0 ? usualEdgeDistance : edgeDistance,
                                                 overrideDirection);
}

void DashLeftTargetAction::OnExit() {
    overrideDirection.reset();
    EvadingAction::OnExit();
}

}
