#pragma once
#include "engine/core/callback.h"
#include "engine/core/dictionary.h"

namespace app {
using namespace engine;

class StateMachine;

// What a fighter does until it changes to something else.
class State : public RegionObject {
public:
    virtual const std::string& Name() const = 0;
    virtual void Execute(float dt, StateMachine& stateMachine) = 0;
    virtual void Enter(bool resume, const std::string& fromStateName) = 0;  // resume: it goes on where it was left
    virtual void Exit() = 0;
};

// Always in one state. Each state names those it may change to; a history leads back.
class StateMachine : public RegionObject {
public:
    explicit StateMachine(const Ref<State>& startState);
    void DefineState(const std::string& stateName, const Ref<State>& state);
    void DefineTransition(const std::string& stateName, std::vector<std::string> destinationStates) {
        stateTransitionTable[stateName] = std::move(destinationStates);
    }

    void Update(float dt) { currentState->Execute(dt, *this); }
    void ChangeStateWithHistory(const std::string& stateName);  // nothing when it is the current one
    void ReplaceCurrentStateBy(const std::string& stateName);   // which leaves the history
    void GoBackToPreviousState();
    const std::string& GetCurrentStateName() const { return currentState->Name(); }
    const std::vector<std::string>& History() const { return statesStack; }
    bool CanGoBack() const { return statesStack.size() > 1; }

    // With the names of the old and the new state, and whether the new one resumes.
    CallbackList<std::string, std::string, bool> onPreStateTransition, onStateTransition;

private:
    Ref<State> Defined(const std::string& stateName) const;
    void CheckLegal(const std::string& stateName) const;
    void Enter(const Ref<State>& state, bool resume, const std::string& from);
    void ChangeStateWithoutTransitionChecking(const Ref<State>& state);
    Ref<State> currentState;
    std::vector<std::string> statesStack;  // the last is the current one
    OrderedMap<std::vector<std::string>> stateTransitionTable;
    OrderedMap<Ref<State>> definedStates;
};

}
