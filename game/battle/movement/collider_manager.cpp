/*
 * Finds the colliders that overlap a hit shape and keeps those that a validator accepts.
 * `ColliderOverlap` picks the physics query by the kind of shape, then filters its result; the
 * entity and obstacle queries differ in the validator they pass. No state is kept between calls.
 */
#include "game/battle/movement/collider_manager.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/movement/character_mediator.h"

namespace battle {

// An entity without a health component can't be hit, just like a dead one.
bool ColliderManager::EntityValidator(const engine::Collider& collider) {
    auto reference = collider.Get<EntityReference>();
    if (!reference || !reference->entity) return false;
    auto health = reference->entity->GetComponent<HealthComponent>();
    return health && health->IsAlive() && health->IsBeatable();
}

bool ColliderManager::ObstacleValidator(const engine::Collider& collider) {
    // The mere presence of an `EntityReference` rules a collider out, so a dead character's body
    // is no obstacle, and one whose reference is empty is neither target nor obstacle.
    return !collider.Get<EntityReference>() && DefaultValidator(collider);
}

bool ColliderManager::DefaultValidator(const engine::Collider& collider) {
    return !(Mask(collider.gameObject->layer) & Mask(Layer::UI, Layer::UI2, Layer::UI3, Layer::UI4));
}

std::vector<Ref<Entity>> ColliderManager::GetEntitiesCollide(const Vector3& position, const ICollider& collider) {
    std::vector<Ref<Entity>> entities;
    for (auto& body : ColliderOverlap(position, collider, EntityValidator))
        entities.push_back(body->Get<EntityReference>()->entity);
    // The validator has already made sure that each body has a reference with an entity, hence no
    // null checks in the loop.
    return entities;
}

ColliderManager::Colliders ColliderManager::GetObstacleCollide(const Vector3& position, const ICollider& collider) {
    return ColliderOverlap(position, collider, ObstacleValidator);
}

ColliderManager::Colliders ColliderManager::ColliderOverlap(const Vector3& position, const ICollider& collider,
                                                            IValidator validator) {
    Colliders found;
    // An empty variant matches neither branch and leaves the result empty.
    if (auto* rectangle = std::get_if<RectangleCollider>(&collider)) found = BoxOverlap(position, *rectangle);
    else if (auto* circle = std::get_if<CircleCollider>(&collider)) found = CircleOverlap(position, *circle);
    std::erase_if(found, [&](auto& candidate) { return !validator(*candidate); });
    return found;
}

ColliderManager::Colliders ColliderManager::BoxOverlap(const Vector3& position, const RectangleCollider& rectangle) {
    // The query is given half sizes: a rectangle of 4 by 2 becomes 2 by 1, with 1 to either side
    // in depth.
    return Physics::OverlapBox(position, {rectangle.size.x / 2, rectangle.size.y / 2, 1}, rectangle.rotation);
}

ColliderManager::Colliders ColliderManager::CircleOverlap(const Vector3& position, const CircleCollider& circle) {
    return Physics::OverlapSphere(position, circle.radius);
}

}
