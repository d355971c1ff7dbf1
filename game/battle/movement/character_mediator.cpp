/*
 * Ties an entity to its model and to the controller that moves it. Construction and a switch of
 * model both run through `InitValues`, which sets up controller, position, layer, box and facing
 * data anew. Movement then goes to the controller, while `UpdateDirection` turns the model itself,
 * by mirroring or by rotation as its configuration says.
 */
#include "game/battle/movement/character_mediator.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/monster_pool.h"
#include "game/battle/movement/character_controller.h"

namespace battle {

static Registered<DirectionConfigData, EntityReference> registered;

CharacterMediatorComponent::CharacterMediatorComponent(const Vector3& position, const Ref<GameObject>& model,
                                                       Layer layerMask)
    : layerMask(layerMask) {
    InitValues(position, model);
}

void CharacterMediatorComponent::InitValues(const Vector3& position, const Ref<GameObject>& to) {
    // This comes first, since the steps below work on the new model and its new controller.
    UpdateModel(to);
    model->SetPosition(position);
    SetLayerMask(layerMask);
    RememberBox();
    directionConfigData = model->Get<DirectionConfigData>();
    original = model;
    originalPos = position;
}

void CharacterMediatorComponent::RememberBox() {
    auto box = model->Get<BoxCollider>();
    if (!box) return;
    // A flat box gets a depth of 1 before it is remembered: 2 by 3 by 0 becomes 2 by 3 by 1. A
    // model without a box leaves the remembered values as they were.
    if (const Vector3 size = box->Size(); size.z <= 0) box->SetSize({size.x, size.y, 1});
    colliderOriginalCenter = box->Center();
    colliderOriginalSize = box->Size();
}

void CharacterMediatorComponent::SetLayerMask(Layer layer) {
    model->SetLayer(layer);
    characterController->UpdateLayer(layer);
}

// Nobody leaves his row, or he would be drawn behind all others from then on.
void CharacterMediatorComponent::Move(const Vector3& delta) { characterController->Move({delta.x, delta.y, 0}); }
bool CharacterMediatorComponent::IsGrounded() const { return characterController->IsGrounded(); }
bool CharacterMediatorComponent::IsCeiling() const { return characterController->IsCeiling(); }

void CharacterMediatorComponent::UpdateDirection(Direction to) {
    auto& config = directionConfigData;
    // A forced direction also replaces the stored one, so `GetDirection` reports what is shown and
    // not what was asked.
    direction = config && config->controlType == FacingControl::Force ? config->forcedDirection : to;
    Vector3 angles = model->LocalEulerAngles();
    if (config && config->mode == FacingMode::Flip) {
        // The absolute value drops the sign of the last flip, so that repeated calls for one
        // direction don't toggle the mirror.
        Vector3 scale = model->LocalScale();
        model->SetLocalScale(
            {std::abs(scale.x) * Sign(direction), scale.y, std::abs(scale.z) * Sign(config->initialDirection)});
        angles.y = Sign(direction) * config->baseAngleY;
    } else {
        // Only y of the additional rotation counts: with 30, the model stands at 30 to the right
        // and at 210 to the left.
        angles.y = additionalRotation.y + (direction == Direction::Left ? 180.0f : 0.0f);
    }
    if (angles != model->LocalEulerAngles()) model->SetLocalEulerAngles(angles);
}

void CharacterMediatorComponent::SwitchToGameObject(const Ref<GameObject>& to, const Vector3& rotation) {
    InitValues(to->Position(), to);
    // The rotation must be stored before `UpdateDirection` reads it. That call is needed because
    // the new model hasn't been turned yet.
    additionalRotation = rotation;
    UpdateDirection(direction);
}

void CharacterMediatorComponent::UpdateModel(const Ref<GameObject>& to) {
    model = to;
    // A controller is built for one model, so it is replaced together with it.
    characterController = Make<BattleCharacterController>(model, model->GetBelow<ColliderConfigData>(true));
}

void CharacterMediatorComponent::DestroyGameObject() {
    if (!model) return;
    auto item = model->Get<MonsterModelItem>();
    auto pool = DungeonService::GetEntry<MonsterPool>(DungeonBlackBoardName::MONSTER_PREFAB_POOL);
    if (item && pool) pool->Return(item, true);
    else model->Destroy();
}

}
