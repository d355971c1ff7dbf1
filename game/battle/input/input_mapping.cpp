/*
 * Holds the action for each of the hero's buttons; a write is dropped unless the entity passed has
 * the same id as the one given to SetMain.
 */
#include "game/battle/input/input_mapping.h"
#include "game/battle/world/entity.h"

namespace battle {

bool InputMappingDataManager::IsMain(const Ref<Entity>& entity) const {
    return main && entity && main->Id == entity->Id;
}

ActionType InputMappingDataManager::GetInputSkill(int inputIndex) const {
    // Outside 0 to 5 the answer is CAST_SKILL10, so an index of 6 never reads past the array.
    return IsButton(inputIndex) ? inputCastSkill[std::size_t(inputIndex)] : ActionType::CAST_SKILL10;
}

void InputMappingDataManager::SetInputAttack(const Ref<Entity>& entity, ActionType action) {
    if (IsMain(entity)) inputAttack = action;
}

void InputMappingDataManager::SetInputDash(const Ref<Entity>& entity, ActionType action) {
    if (IsMain(entity)) inputDash = action;
}

void InputMappingDataManager::SetInputSkill(const Ref<Entity>& entity, int inputIndex, ActionType action) {
    if (IsMain(entity) && IsButton(inputIndex)) inputCastSkill[std::size_t(inputIndex)] = action;
}

}
