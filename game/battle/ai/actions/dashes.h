#pragma once
#include "game/battle/ai/action.h"
#include <memory>

namespace battle {

// The buttons of one dodge or rush of a hero. It keeps the target that it was made with.
class AbsEvadeSkillLogic {
public:
    virtual ~AbsEvadeSkillLogic() = default;
    virtual void OnAwake() {}
    virtual void OnExecute() {}
    virtual void OnExecute(float /*deltaTime*/) {}
    virtual bool IsExit() const = 0;
    virtual void OnExit() {}
};

// An action that makes such a logic each time it wakes, and leaves the rest to that.
class EvadingAction : public AbsAction {
public:
    using AbsAction::AbsAction;

protected:
    using Logic = std::unique_ptr<AbsEvadeSkillLogic>;
    virtual Logic ChooseLogic() = 0;
    void OnChangeToAwake(bool cancelAnimation) override;
    void OnExecute() override { logic->OnExecute(); }
    void OnExecute(float deltaTime) override { logic->OnExecute(deltaTime); }
    bool IsExit() const override { return logic->IsExit(); }
    void OnExit() override;

private:
    Logic logic;
};

// Dashes away from the target and from the ends of the stage.
class DashLeftTargetAction : public EvadingAction {
public:
    using EvadingAction::EvadingAction;
    void SetDirection(Direction direction) { overrideDirection = direction; }  // until its next exit

private:
    bool IsEnable() const override { return bool(GetCurrentTarget()); }
    Logic ChooseLogic() override;
    void OnExit() override;
    std::optional<Direction> overrideDirection;
};

}
