/*
 * Moves between named states and keeps a stack of their names. A checked change looks the target
 * up among the defined states and then in the current state's destinations before it alters
 * anything; going back skips that second check. Each change tells onPreStateTransition before the
 * new state's Enter and onStateTransition after it.
 */
#include "game/app/state_machine.h"
#include "game/app/service.h"
#include "engine/core/lists.h"

namespace app {

// The start state is entered here but not defined: DefineState must still be given it, under its
// own Name(), before the first change looks it up.
StateMachine::StateMachine(const Ref<State>& startState) {
    NotNullReference::Check(startState, "startState");
    ChangeStateWithoutTransitionChecking(startState);
}
void StateMachine::DefineState(const std::string& stateName, const Ref<State>& state) {
    NotNullReference::Check(state, "state");
    definedStates[stateName] = state;
}

Ref<State> StateMachine::Defined(const std::string& stateName) const {
    auto* state = definedStates.Find(stateName);
    if (!state) Raise(ErrorKind::NotSupported, "State '" + stateName + "' is not defined");
    return *state;
}
// Destinations are listed under the name of the state being left, so a state without a list can
// only be left by going back.
void StateMachine::CheckLegal(const std::string& stateName) const {
    auto* destinations = stateTransitionTable.Find(GetCurrentStateName());
    if (!destinations)
        Raise(ErrorKind::MissingKey, "Transition table of state '" + GetCurrentStateName() + "' is not defined");
    if (!Holds(*destinations, stateName))
        Raise(ErrorKind::NotSupported,
              "Illegal state transition from " + TypeName(typeid(*currentState.Raw())) + " to " + stateName);
}

void StateMachine::Enter(const Ref<State>& state, bool resume, const std::string& from) {
    state->Enter(resume, from);
    onStateTransition(from, state->Name(), resume);
}
void StateMachine::ChangeStateWithoutTransitionChecking(const Ref<State>& state) {
    // Listeners get this name as the old state when there was none.
    std::string previous = "Undefined";
    if (!statesStack.empty()) {
        auto left = definedStates.At(statesStack.back());
        left->Exit();
        previous = left->Name();
    }
    currentState = state;
    onPreStateTransition(previous, state->Name(), false);
    // Pushed before Enter, so a state that starts another change from its Enter is already on the
    // stack as the one to leave.
    statesStack.push_back(state->Name());
    Enter(state, false, previous);
}

void StateMachine::ChangeStateWithHistory(const std::string& stateName) {
    auto state = Defined(stateName);
    // Tested before the legality check, so asking for the current state does not raise even if its
    // list lacks itself.
    if (state->Name() == GetCurrentStateName()) return;
    CheckLegal(stateName);
    ChangeStateWithoutTransitionChecking(state);
}
// Swaps the top of the stack: with Idle, Run on it, replacing by Jump leaves Idle, Jump, and going
// back then leads to Idle. The listeners of onPreStateTransition are told while the old state is
// still current and has not exited.
void StateMachine::ReplaceCurrentStateBy(const std::string& stateName) {
    auto state = Defined(stateName);
    CheckLegal(stateName);
    std::string previous = statesStack.back();
    statesStack.pop_back();
    onPreStateTransition(previous, stateName, false);
    definedStates.At(previous)->Exit();
    statesStack.push_back(stateName);
    currentState = state;
    Enter(state, false, previous);
}
void StateMachine::GoBackToPreviousState() {
    if (!CanGoBack()) Raise(ErrorKind::NotSupported, "There isn't any state left to go back");
    std::string previous = statesStack.back();
    statesStack.pop_back();
    std::string next = statesStack.back();
    onPreStateTransition(previous, next, false);
    currentState->Exit();
    currentState = definedStates.At(next);
    // The state was left on the stack, not entered anew, so it is told to resume.
    Enter(currentState, true, previous);
}

}
