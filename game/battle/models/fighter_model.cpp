#include "game/battle/models/fighter_model.h"
#include "engine/render/clips.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"

namespace battle {

const Ref<GameObject>& ModelOf(const Ref<Entity>& entity) {
    return entity->GetComponent<CharacterMediatorComponent>()->GetGameObject();
}

Ref<ClipPlayer> ClipsOf(const Ref<Entity>& fighter) {
    auto& model = ModelOf(fighter);
    return model ? model->GetBelow<ClipPlayer>() : nullptr;
}

void Face(const Ref<Entity>& fighter, Direction direction) {
    fighter->GetComponent<MovementComponent>()->UpdateDirection(direction);
    fighter->GetComponent<CharacterMediatorComponent>()->UpdateDirection(direction);
}

}
