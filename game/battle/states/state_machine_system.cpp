/*
 * Passes the delta time on to the state machines of entities that carry all three components named
 * here.
 */
#include "game/battle/states/state_machine_system.h"
#include "engine/core/guard.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/states/state_machine_component.h"
#include "game/battle/status/character_events.h"

namespace battle {

// Process touches only the state machine, yet an entity that lacks input or events isn't advanced
// at all.
CharacterStateMachineSystem::CharacterStateMachineSystem(bool subscribeSimTime)
    : EntityProcessingSystemWithTime(
          Aspect::All<CharacterStateMachineComponent, CharacterInputComponent, CharacterEventComponent>(),
          subscribeSimTime) {}

void CharacterStateMachineSystem::Process(const Ref<Entity>& entity, float deltaTime) {
    Guard(
        LogLevel::Error, [&] { return "state machine of " + entity->ToString(); },
        [&] { entity->GetComponent<CharacterStateMachineComponent>()->Update(deltaTime); });
}

}
