#pragma once
#include "engine/render/render.h"
#include <limits>

namespace engine {

// A shape that queries find as long as its object is active. It follows its object at once, whatever moves, turns,
// mirrors or scales that. The battle is fought in a plane: shapes are flat, and reach to both sides of it in depth.
class Collider : public Component {
    RECORD(Collider, Component)
    FIELD(Vector3, center);
    FIELD(bool, isTrigger) = false;  // felt, but no obstacle
    Bounds WorldBounds() const;
    bool Contains(const Vector3& point) const;
    Vector3 ClosestPoint(const Vector3& to) const;  // on its surface, also from inside

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Physics;
    friend class BoxCollider;
    friend class SphereCollider;
    friend class CapsuleCollider;
    // All points that are no farther than `radius` from the parallelogram center ± a ± b.
    struct Outline {
        Vector2 center, a, b;
        float radius, near, far;
    };
    virtual Outline Now() const = 0;
};

class BoxCollider : public Collider {
    RECORD(BoxCollider, Collider)
    FIELD(Vector3, size) = {1, 1, 1};

private:
    Outline Now() const override;
};
class SphereCollider : public Collider {
    RECORD(SphereCollider, Collider)
    FIELD(float, radius) = 0.5f;

private:
    Outline Now() const override;
};
class CapsuleCollider : public Collider {
    RECORD(CapsuleCollider, Collider)
    FIELD(float, radius) = 0.5f;
    FIELD(float, height) = 2;  // with both round ends
    FIELD(bool, lying) = false;

private:
    Outline Now() const override;
};

// What a cast met first; false for nothing.
struct RayHit {
    Ref<Collider> collider;
    Vector3 point, normal;
    float distance = 0;  // that the ray or sphere has gone
    explicit operator bool() const { return bool(collider); }
};

// What stands where. Everything moved, resized or switched is seen by the next query, triggers too.
// Results come in the order in which the colliders were enabled.
class Physics {
public:
    static constexpr float endless = std::numeric_limits<float>::infinity();
    static std::vector<Ref<Collider>> OverlapBox(const Vector3& center, const Vector3& halfSize,
                                                 const Quaternion& rotation = {}, LayerMask layers = allLayers);
    static std::vector<Ref<Collider>> OverlapSphere(const Vector3& center, float radius, LayerMask layers = allLayers);
    // Casts pass through what they touch at their start.
    static RayHit Raycast(const Vector3& from, const Vector3& direction, float distance = endless,
                          LayerMask layers = allLayers);
    static RayHit SphereCast(const Vector3& from, float radius, const Vector3& direction, float distance = endless,
                             LayerMask layers = allLayers);

private:
    friend class Collider;
    static std::vector<Ref<Collider>> Overlap(const Collider::Outline& area, LayerMask layers);
};

}
