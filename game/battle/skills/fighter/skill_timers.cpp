#include "game/battle/skills/fighter/skill_timers.h"
#include "game/battle/skills/core/character.h"

namespace battle {

void VornWaitForSeconds::Update(float dt) {
    if (finish) return;
    elapsed += dt;
    if (elapsed < waitTimeInSeconds) return;
    finish = true;
    auto due = callback;  // it may add timers to the list that holds this one
    due();
}

void SkillAnimationController::Update(float dt) {
    elapsed += dt;
    if (state == State::Startup && elapsed >= animConfig.startLoopTime) {
        state = State::Loop;
        character->PlayAnimation(animConfig.animLoop);
    }
    if (state == State::Loop && elapsed > animConfig.recoveryTime) {
        state = State::Recovery;
        character->PlayAnimation(animConfig.animRecovery);
    }
}

}
