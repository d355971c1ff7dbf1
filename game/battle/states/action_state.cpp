/*
 * Gives the fighter's states their checked parts and two helpers for a run held against the
 * facing.
 */
#include "game/battle/states/action_state.h"
#include "game/app/service.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/skills/fighter/character_move.h"

namespace battle {

// The parts are checked once here, so the states use them without testing for null.
ActionState::ActionState(std::string name, const FighterParts& fighter) : FighterParts(fighter), name(std::move(name)) {
    app::NotNullReference::Check(userInput, "userInput");
    app::NotNullReference::Check(animation, "animation");
    app::NotNullReference::Check(movement, "movement");
    app::NotNullReference::Check(event, "event");
    app::NotNullReference::Check(hero, "hero");
    app::NotNullReference::Check(character, "character");
}

bool ActionState::IsRunningBackwards() const {
    return userInput->IsInputRun() && userInput->IsInputRunInOppositeDirection();
}

// Unlike IsRunningBackwards, this doesn't ask separately whether run is held.
void ActionState::TurnIfAsked() const {
    if (userInput->IsInputRunInOppositeDirection()) hero->FaceOppositeDirection();
}

}
