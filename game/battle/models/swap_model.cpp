/*
 * Replaces an entity's model by a copy of another prefab. Act loads the prefab before it touches
 * anything, so a failed load changes nothing; then it carries over the old model's transform and
 * layer and hands the copy to the mediator.
 */
#include "game/battle/models/swap_model.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/world/entity.h"

namespace battle {

SwapModelLogic::SwapModelLogic(Ref<Entity> entity, int groupId, int subId)
    : entity(std::move(entity)), groupId(groupId), subId(subId) {}

Ref<GameObject> SwapModelLogic::Act() const {
    auto mediator = entity->GetComponent<CharacterMediatorComponent>();
    auto old = mediator->GetGameObject();
    auto source = Assets::Load<GameObject>(GetCharacterPrefabPath(groupId, subId));
    if (!source) {
        LogError("There is no model of group {} and sub id {}", groupId, subId);
        return old;
    }
    auto model = Copy(source);
    model->SetLocalPosition(old->LocalPosition());
    model->SetLocalEulerAngles(old->LocalEulerAngles());
    model->SetLocalScale(old->LocalScale());
    model->layer = old->layer;
    // The old model is switched off, not destroyed, before the mediator takes the new one.
    old->SetActive(false);
    mediator->UpdateModel(model);
    return model;
}

}
