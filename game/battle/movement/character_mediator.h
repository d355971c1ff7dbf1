#pragma once
#include "engine/scene/scene.h"
#include "game/battle/terms/movement_terms.h"
#include "game/battle/world/entity.h"

namespace battle {

class BattleCharacterController;

// On a model that is turned otherwise than by half a turn, or never.
class DirectionConfigData : public Component {
    RECORD(DirectionConfigData, Component)
    FIELD(FacingMode, mode) = FacingMode::Rotation;
    FIELD(Direction, initialDirection) = Direction::Right;
    FIELD(float, baseAngleY) = 0;
    FIELD(FacingControl, controlType) = FacingControl::Auto;
    FIELD(Direction, forcedDirection) = Direction::Left;
};

// On a model: the way from its collider back to its entity.
class EntityReference : public Component {
    RECORD(EntityReference, Component)
    void Attach(const Ref<Entity>& to) { entity = to; }
    Ref<Entity> entity;
};

// An entity's bridge to its model: where it stands, which way it looks, and the moves that mind walls and ground.
class CharacterMediatorComponent : public IComponent {
public:
    CharacterMediatorComponent(const Vector3& position, const Ref<GameObject>& model, Layer layerMask);
    const Ref<GameObject>& GetGameObject() const { return model; }
    void SetLayerMask(Layer layer);

    Vector3 Position() const { return model ? model->Position() : Vector3(); }
    void SetPosition(const Vector3& to) { model->SetPosition(to); }
    void Move(const Vector3& delta);
    void MoveTo(const Vector3& position) { Move(position - Position()); }
    bool IsGrounded() const;
    bool IsCeiling() const;

    // The model's facing. To turn a character, also turn its MovementComponent.
    Direction GetDirection() const { return direction; }
    void UpdateDirection(Direction to);

    void SwitchToGameObject(const Ref<GameObject>& to, const Vector3& rotation);  // on this layer, facing this way
    void UpdateModel(const Ref<GameObject>& to);                                  // as it is
    void DestroyGameObject();                                                     // a pooled monster's goes back

    CallbackList<CollisionFlags> OnCollision;
    Ref<BattleCharacterController> characterController;
    Vector3 colliderOriginalCenter, colliderOriginalSize;  // of its box, for skills that reshape it
    Ref<GameObject> original;
    Vector3 originalPos;

private:
    void InitValues(const Vector3& position, const Ref<GameObject>& to);
    void RememberBox();

    Ref<GameObject> model;
    Layer layerMask;
    Vector3 additionalRotation;
    Ref<DirectionConfigData> directionConfigData;
    Direction direction = Direction::Right;
};

}
