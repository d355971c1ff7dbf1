/*
 * Keeps the list of legal changes between states and carries out the changes asked for. SetState()
 * checks with IsLegalTransition() before it touches anything, so a refused change leaves the
 * current state running.
 */
#include "game/battle/ai/action_states.h"
#include "engine/core/lists.h"
#include <algorithm>

namespace battle::ai {

void StateMachine::SetLegalTransition(std::type_index fromType, std::type_index toType) {
    std::pair way(fromType, toType);
    engine::AddOnce(legalTransitions, way);
}

bool StateMachine::IsLegalTransition(const IState* state) const {
    if (!state) return false;
    if (!curState) return true;
    std::type_index from = typeid(*curState), to = typeid(*state);
    if (std::ranges::count(wildcardStates, from) > 0 || std::ranges::count(wildcardStates, to) > 0) return true;
    return std::ranges::find(legalTransitions, std::pair(from, to)) != legalTransitions.end();
}

bool StateMachine::SetState(IState* state) {
    if (!IsLegalTransition(state)) return false;
    if (curState) {
        // The old state is still current during its OnExit(), and its type is noted before
        // curState moves on.
        curState->OnExit(state);
        prevStateType = typeid(*curState);
    }
    curState = state;
    curState->OnEnter();
    return true;
}

}
