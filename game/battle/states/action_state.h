#pragma once
#include "game/app/state_machine.h"
#include "game/battle/states/fighter_parts.h"
#include "game/battle/terms/state_name.h"

namespace battle {

// A state of a fighter. What it hears between two steps it only notes; it acts in its next Execute.
class ActionState : public app::State, protected FighterParts {
public:
    const std::string& Name() const override { return name; }
    void Enter(bool, const std::string&) override {}
    void Exit() override {}

protected:
    ActionState(std::string name, const FighterParts& fighter);  // raises when a part is missing

    bool IsRunningBackwards() const;  // run is held against the facing
    void TurnIfAsked() const;

private:
    std::string name;
};

}
