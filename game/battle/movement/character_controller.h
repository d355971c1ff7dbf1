#pragma once
#include "engine/scene/physics.h"
#include <optional>

namespace battle {
using namespace engine;

class BattleCharacterController;

struct CollisionSphere {
    RECORD(CollisionSphere)
    FIELD(Vector2, offset);  // from the model's position, facing right
    FIELD(bool, isFeet) = false;
    FIELD(bool, isHead) = false;
    Vector3 PositionOn(const GameObject& model) const;
};

// On a model or below it: the spheres that keep it out of walls and on the ground.
class ColliderConfigData : public Component {
    RECORD(ColliderConfigData, Component)
    FIELD(bool, debugSpheres) = false;
    FIELD(std::vector<CollisionSphere>, spheres) = {
        {.offset = {0, 0.5f}, .isFeet = true}, {.offset = {0, 1}}, {.offset = {0, 1.5f}, .isHead = true}};
    FIELD(Ref<engine::Collider>, ownCollider);  // never in its way
    FIELD(float, radius) = 0.5f;                // of every sphere

    // The last one of its kind; without one, a sphere at the model's position.
    CollisionSphere GetHeadSphere() const;
    CollisionSphere GetBodySphere() const;
    CollisionSphere GetFeetSphere() const;

protected:
    void OnCreate() override { debugSpheres = false; }
};

// On level geometry that is to be stood on otherwise than all the rest.
class SuperCollisionType : public Component {
    RECORD(SuperCollisionType, Component)
    static constexpr float defaultAngle = 80;
    FIELD(float, StandAngle) = defaultAngle;  // the steepest surface that counts as ground
    FIELD(float, SlopeLimit) = defaultAngle;
};

// What the last probe has found below a character: flat ground, a slope, a ledge, a step or the foot of a wall.
class SuperGround {
public:
    SuperGround(LayerMask walkable, const BattleCharacterController& controller)
        : walkable(walkable), controller(&controller) {}
    void ProbeGround(const Vector3& origin);
    void ResetGrounds();

    bool IsGrounded(float distance) const { return GroundNormal(distance).has_value(); }
    Vector3 Normal(float distance) const { return GroundNormal(distance).value_or(Vector3()); }
    // These raise without a ground.
    Vector3 PrimaryNormal() const { return Primary().normal; }
    float HitDistance() const { return Primary().distance; }
    float Distance() const { return Primary().distance; }

    Ref<SuperCollisionType> superCollisionType;  // of the primary ground; none: the default angles
    Ref<GameObject> transform;                   // its object

private:
    struct GroundHit {
        Vector3 point, normal;
        float distance = 0;
        GroundHit(const RayHit& hit) : point(hit.point), normal(hit.normal), distance(hit.distance) {}
    };
    const GroundHit& Primary() const;
    void StandOn(const RayHit& hit);
    void ProbeAround(const RayHit& hit);
    void ProbeFlush(const RayHit& wall);
    void ProbeStep(const RayHit& nearHit, const Vector3& nearPoint);
    std::optional<GroundHit> SimulateSphereCast(const Vector3& groundNormal) const;
    std::optional<Vector3> GroundNormal(float distance) const;
    bool OnSteadyGround(const Vector3& normal, const Vector3& point) const;
    RayHit Cast(const Vector3& from, const Vector3& direction) const;
    Vector3 ToCenter(const Vector3& point) const;

    LayerMask walkable;
    const BattleCharacterController* controller;
    std::optional<GroundHit> primaryGround, nearGround, farGround, stepGround, flushGround;
};

// Carries out every move of a model: shifts it, pushes it out of what it has run into, and looks for the ground.
// A model without a ColliderConfigData is only shifted.
class BattleCharacterController : public RegionObject {
public:
    static constexpr float Tolerance = 0.05f, TinyTolerance = 0.01f;
    static constexpr int MaxPushbackIterations = 2;
    static constexpr Layer TemporaryLayer = Layer::TempCast;

    BattleCharacterController(const Ref<GameObject>& model, const Ref<ColliderConfigData>& colliderConfigData);
    void UpdateLayer(Layer layer);  // corpses pass through gates
    void IgnoreCollider(const Ref<engine::Collider>& collider) { ignoredColliders.push_back(collider); }
    void RemoveIgnoredCollider(const Ref<engine::Collider>& collider);
    void ClearIgnoredColliders() { ignoredColliders.clear(); }

    void Move(Vector3 delta);
    bool IsGrounded();  // as of the last move that had a vertical part
    bool IsCeiling() const;

    bool HasConfigCollision() const { return bool(colliderConfigData); }
    Vector3 SpherePosition(const CollisionSphere& sphere) const;
    float Radius() const { return colliderConfigData ? colliderConfigData->radius : 0; }
    float Height() const;
    static Vector3 Up() { return {0, 1, 0}; }
    Vector3 Down() const { return -transform->Up(); }
    bool PointBelowHead(const Vector3& point) const;
    bool PointAboveFeet(const Vector3& point) const;

    LayerMask Walkable = 0;
    Ref<GameObject> transform;  // the model
    SuperGround currentGround{0, *this};
    CollisionSphere feet{.isFeet = true}, body, head{.isHead = true};

private:
    class Ignoring;
    float ValidMoveX(const Vector3& delta) const;
    void KeepAboveTerrain();
    bool Pushback();
    bool PushOutOf(const engine::Collider& collider, const CollisionSphere& sphere);

    Ref<ColliderConfigData> colliderConfigData;
    std::vector<Ref<engine::Collider>> ignoredColliders;
    std::vector<Layer> ignoredLayers;  // where they came from, while they are out of the way
    bool isUpdateGround = false, cachedIsGrounded = false;
};

}
