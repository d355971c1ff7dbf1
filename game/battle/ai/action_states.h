/*
 * Defines the steps of an action as states, and a machine that moves between them by type. Callers
 * register the legal ways, then ask SetState() for each change, which calls OnExit() on the old
 * state and OnEnter() on the new. The first state needs no registered way.
 */
#pragma once
#include <optional>
#include <typeindex>
#include <vector>

// The states through which a mind's action passes, and the machine that knows the legal ways between them.
namespace battle::ai {

class IState {
public:
    virtual ~IState() = default;
    virtual void OnEnter() = 0;
    virtual void OnExit(IState* nextState) = 0;
};

// Fixes the public calls and leaves the lower-case hooks to subclasses, which override only what
// they need.
class ActionState : public IState {
public:
    void OnEnter() override { onEnter(); }
    void OnExit(IState* nextState) override { onExit(nextState); }
    void Update(float deltaTime) { onUpdate(deltaTime); }

protected:
    virtual void onEnter() {}
    virtual void onUpdate(float) {}
    virtual void onExit(IState*) {}
};
class AwakeState : public ActionState {};
class PrepareState : public ActionState {};
class ExecuteState : public ActionState {};
class ExitState : public ActionState {};
class InterruptState : public ActionState {};

// It doesn't own its states.
class StateMachine {
public:
    void SetLegalTransition(std::type_index fromType, std::type_index toType);
    void SetLegalTransition(std::type_index wildcardType) {  // from and to any
        wildcardStates.push_back(wildcardType);
    }
    template <class... State>
    void SetLegalTransition() {
        // One type picks the wildcard overload, two pick the one for a from-to pair.
        SetLegalTransition(typeid(State)...);
    }

    bool IsLegalTransition(const IState* state) const;
    bool SetState(IState* state);  // false: refused
    IState* CurrentState() const { return curState; }
    std::optional<std::type_index> PreviousStateType() const { return prevStateType; }

private:
    IState* curState = nullptr;
    // Empty until a second state is entered.
    std::optional<std::type_index> prevStateType;
    std::vector<std::pair<std::type_index, std::type_index>> legalTransitions;
    std::vector<std::type_index> wildcardStates;
};

}
