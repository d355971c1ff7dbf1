#pragma once
#include "engine/scene/physics.h"
#include <variant>

namespace battle {
using namespace engine;

class Entity;

struct CircleCollider {
    float radius = 0;
};
struct RectangleCollider {
    Vector2 size;
    Quaternion rotation = {};
};
using ICollider = std::variant<std::monostate, CircleCollider, RectangleCollider>;  // no shape meets nothing

enum class CollideObjectType { Entity, Obstacle };

// What a hit box meets, in the order of the physics queries.
class ColliderManager {
public:
    using Colliders = std::vector<Ref<engine::Collider>>;
    using IValidator = bool (*)(const engine::Collider& collider);
    static bool EntityValidator(const engine::Collider& collider);    // of a character that is alive and can be beaten
    static bool ObstacleValidator(const engine::Collider& collider);  // neither of a character nor of the interface
    static bool DefaultValidator(const engine::Collider& collider);   // not of the interface

    // A character is listed once for each of its colliders.
    static std::vector<Ref<Entity>> GetEntitiesCollide(const Vector3& position, const ICollider& collider);
    static Colliders GetObstacleCollide(const Vector3& position, const ICollider& collider);
    static Colliders ColliderOverlap(const Vector3& position, const ICollider& collider, IValidator validator);
    static Colliders BoxOverlap(const Vector3& position, const RectangleCollider& rectangle);
    static Colliders CircleOverlap(const Vector3& position, const CircleCollider& circle);
};

}
