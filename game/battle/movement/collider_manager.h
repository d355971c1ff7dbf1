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
    using IValidator = bool (*)(const Collider& collider);
    static bool EntityValidator(const Collider& collider);    // of a character that is alive and can be beaten
    static bool ObstacleValidator(const Collider& collider);  // neither of a character nor of the interface
    static bool DefaultValidator(const Collider& collider);   // not of the interface

    // A character is listed once for each of its colliders.
    static std::vector<Ref<Entity>> GetEntitiesCollide(const Vector3& position, const ICollider& collider);
    static std::vector<Ref<Collider>> GetObstacleCollide(const Vector3& position, const ICollider& collider);
    static std::vector<Ref<Collider>> ColliderOverlap(const Vector3& position, const ICollider& collider,
                                                      IValidator validator);
    static std::vector<Ref<Collider>> BoxOverlap(const Vector3& position, const RectangleCollider& rectangle);
    static std::vector<Ref<Collider>> CircleOverlap(const Vector3& position, const CircleCollider& circle);
};

}
