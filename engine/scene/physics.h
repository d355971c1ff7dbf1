#pragma once
#include "engine/render/render.h"
#include <limits>

namespace engine {

// A shape that queries find as long as its object is active. It follows its object at once, whatever moves, turns,
// mirrors or scales that. The battle is fought in a plane: shapes are flat, and reach to both sides of it in depth.
class Collider : public Component {
    RECORD(Collider, Component)
    FIELD(bool, isTrigger) = false;  // felt, but no obstacle
    const Vector3& Center() const { return center; }
    void SetCenter(const Vector3& to) {
        center = to;
        Reshaped();
    }
    Bounds WorldBounds() const;
    bool Contains(const Vector3& point) const;
    Vector3 ClosestPoint(const Vector3& to) const;  // on its surface, also from inside

protected:
    // All points that are no farther than `radius` from the parallelogram center ± a ± b.
    struct Outline {
        Vector2 center, a, b;
        float radius, near, far;
    };
    virtual Outline At(const Matrix& place) const = 0;
    void Reshaped() { outlined = 0; }
    void OnEnable() override;
    void OnDisable() override;
    FIELD(Vector3, center);

private:
    friend class Physics;
    // Kept until the object moves or the shape changes.
    const Outline& Now() const {
        if (unsigned placing = gameObject->Placing(); outlined != placing) {
            outline = At(gameObject->World());
            outlined = placing;
        }
        return outline;
    }
    mutable Outline outline{};
    mutable unsigned outlined = 0;  // the object's placing that the outline belongs to
};

class BoxCollider : public Collider {
    RECORD(BoxCollider, Collider)
    const Vector3& Size() const { return size; }
    void SetSize(const Vector3& to) {
        size = to;
        Reshaped();
    }

private:
    Outline At(const Matrix& place) const override;
    FIELD(Vector3, size) = {1, 1, 1};
};
class SphereCollider : public Collider {
    RECORD(SphereCollider, Collider)
    void SetRadius(float to) {
        radius = to;
        Reshaped();
    }

private:
    Outline At(const Matrix& place) const override;
    FIELD(float, radius) = 0.5f;
};
class CapsuleCollider : public Collider {
    RECORD(CapsuleCollider, Collider)
    void SetShape(float toRadius, float toHeight, bool toLying = false) {
        radius = toRadius, height = toHeight, lying = toLying;
        Reshaped();
    }

private:
    Outline At(const Matrix& place) const override;
    FIELD(float, radius) = 0.5f;
    FIELD(float, height) = 2;  // with both round ends
    FIELD(bool, lying) = false;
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
