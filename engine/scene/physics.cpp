#include "engine/scene/physics.h"

namespace engine {

static Registered<BoxCollider, SphereCollider, CapsuleCollider> registered;

struct Enabled {
    Collider* collider;
    GameObject* object;
};
static std::vector<Enabled> colliders;

void Collider::OnEnable() { colliders.push_back({this, gameObject.Raw()}); }
void Collider::OnDisable() {
    std::erase_if(colliders, [&](auto& e) { return e.collider == this; });
}

// ---- Shapes in the plane

static constexpr float skin = 0.0001f;  // what is closer touches

static float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
static float Cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }
static Vector2 Size(Vector2 a, Vector2 b) { return {std::abs(a.x) + std::abs(b.x), std::abs(a.y) + std::abs(b.y)}; }

// The corners of the inner parallelogram, counterclockwise; of a line or a point, its ends.
struct Corners {
    Vector2 at[4];
    int count;
    Corners(Vector2 center, Vector2 a, Vector2 b) {
        float area = Cross(a, b);
        if (area < 0) std::swap(a, b);
        if (area != 0)
            at[0] = center - a - b, at[1] = center + a - b, at[2] = center + a + b, at[3] = center - a + b, count = 4;
        else if (Vector2 half = a + b; half != Vector2{}) at[0] = center - half, at[1] = center + half, count = 2;
        else at[0] = center, count = 1;
    }
    Vector2 After(int i) const { return at[i + 1 < count ? i + 1 : 0]; }
    bool Contains(Vector2 p) const {
        if (count < 4) return false;
        for (int i = 0; i < 4; ++i)
            if (Cross(After(i) - at[i], p - at[i]) < 0) return false;
        return true;
    }
    Vector2 Closest(Vector2 to) const {  // on the edges
        Vector2 best = at[0];
        float least = FLT_MAX;
        for (int i = 0; i < (count == 4 ? 4 : 1); ++i) {
            Vector2 edge = After(i) - at[i], p = at[i];
            if (float length = Dot(edge, edge); length > 0)
                p = p + edge * std::clamp(Dot(to - at[i], edge) / length, 0.0f, 1.0f);
            if (float d = Dot(to - p, to - p); d < least) least = d, best = p;
        }
        return best;
    }
    float Distance(Vector2 to) const { return Contains(to) ? 0 : (to - Closest(to)).Length(); }
};

static bool Apart(const Corners& one, const Corners& other) {
    for (int i = 0; i < one.count; ++i) {
        Vector2 edge = one.After(i) - one.at[i];
        bool beyond = edge != Vector2{};
        for (int k = 0; beyond && k < other.count; ++k) beyond = Cross(edge, other.at[k] - one.at[i]) < 0;
        if (beyond) return true;
    }
    return false;
}
static float Distance(const Corners& one, const Corners& other) {
    if (other.count == 1) return one.Distance(other.at[0]);
    if (one.count == 1) return other.Distance(one.at[0]);
    if (!Apart(one, other) && !Apart(other, one)) return 0;
    float least = FLT_MAX;
    for (int i = 0; i < one.count; ++i) least = std::min(least, other.Distance(one.at[i]));
    for (int i = 0; i < other.count; ++i) least = std::min(least, one.Distance(other.at[i]));
    return least;
}

// ---- Colliders

Collider::Outline BoxCollider::At(const Matrix& place) const {
    Vector3 c = place.Point(center);
    float depth =
        (std::abs(place.right.z * size.x) + std::abs(place.up.z * size.y) + std::abs(place.forward.z * size.z)) / 2;
    return {c, Vector2(place.right) * (size.x / 2), Vector2(place.up) * (size.y / 2), 0, c.z - depth, c.z + depth};
}
Collider::Outline SphereCollider::At(const Matrix& place) const {
    Vector3 c = place.Point(center);
    float r = radius * std::max({place.right.Length(), place.up.Length(), place.forward.Length()});
    return {c, {}, {}, r, c.z - r, c.z + r};
}
Collider::Outline CapsuleCollider::At(const Matrix& place) const {
    Vector3 c = place.Point(center), along = lying ? place.right : place.up;
    float r = radius * (lying ? place.up : place.right).Length(), length = along.Length(),
          half = std::max(height / 2 * length - r, 0.0f);
    return {c, length > 0 ? Vector2(along) * (half / length) : Vector2{}, {}, r, c.z - r, c.z + r};
}

Bounds Collider::WorldBounds() const {
    auto& o = Now();
    Vector2 half = Size(o.a, o.b) + Vector2{o.radius, o.radius};
    Bounds bounds;
    bounds.Add({o.center.x - half.x, o.center.y - half.y, o.near});
    bounds.Add({o.center.x + half.x, o.center.y + half.y, o.far});
    return bounds;
}
bool Collider::Contains(const Vector3& point) const {
    auto& o = Now();
    return point.z >= o.near && point.z <= o.far && Corners(o.center, o.a, o.b).Distance(point) <= o.radius;
}
Vector3 Collider::ClosestPoint(const Vector3& to) const {
    auto& o = Now();
    Vector2 inner = Corners(o.center, o.a, o.b).Closest(to);
    if (o.radius > 0) {
        Vector2 way = (Vector2(to) - inner).Normalized();
        inner += (way == Vector2{} ? Vector2{0, 1} : way) * o.radius;
    }
    return {inner.x, inner.y, to.z};
}

// ---- Queries

std::vector<Ref<Collider>> Physics::Overlap(const Collider::Outline& area, LayerMask layers) {
    std::vector<Ref<Collider>> found;
    Vector2 half = Size(area.a, area.b);
    Corners corners(area.center, area.a, area.b);
    for (auto& [collider, object] : colliders) {
        if (!(layers >> int(object->layer) & 1)) continue;
        auto& o = collider->Now();
        Vector2 reach = Size(o.a, o.b) + half, way = o.center - area.center;
        float radii = o.radius + area.radius;
        if (std::abs(way.x) > reach.x + radii || std::abs(way.y) > reach.y + radii || o.near > area.far ||
            o.far < area.near)
            continue;
        if (Distance(corners, Corners(o.center, o.a, o.b)) <= radii) found.push_back(Ref(collider));
    }
    return found;
}
std::vector<Ref<Collider>> Physics::OverlapBox(const Vector3& center, const Vector3& half, const Quaternion& rotation,
                                               LayerMask layers) {
    return Overlap({center, rotation * Vector3{half.x, 0, 0}, rotation * Vector3{0, half.y, 0}, 0, center.z - half.z,
                    center.z + half.z},
                   layers);
}
std::vector<Ref<Collider>> Physics::OverlapSphere(const Vector3& center, float radius, LayerMask layers) {
    return Overlap({center, {}, {}, radius, center.z - radius, center.z + radius}, layers);
}

RayHit Physics::Raycast(const Vector3& from, const Vector3& direction, float distance, LayerMask layers) {
    return SphereCast(from, 0, direction, distance, layers);
}

// The sphere meets a shape where its centre enters that shape, grown by the sphere's radius: through a moved edge, or
// round a corner.
RayHit Physics::SphereCast(const Vector3& from, float radius, const Vector3& direction, float distance,
                           LayerMask layers) {
    RayHit hit;
    Vector2 start = from, way = Vector2(direction).Normalized();
    if (way == Vector2{}) return hit;
    for (auto& [collider, object] : colliders) {
        if (!(layers >> int(object->layer) & 1)) continue;
        auto& o = collider->Now();
        float grown = o.radius + radius;
        Vector2 to = o.center - start, reach = Size(o.a, o.b) + Vector2{grown, grown};
        if (o.near > from.z + radius || o.far < from.z - radius) continue;
        if (std::abs(Cross(way, to)) > std::abs(way.y) * reach.x + std::abs(way.x) * reach.y) continue;
        if (float middle = Dot(way, to), half = std::abs(way.x) * reach.x + std::abs(way.y) * reach.y;
            middle + half < 0 || middle - half > distance)
            continue;
        Corners corners(o.center, o.a, o.b);
        if (corners.Distance(start) <= grown + skin) continue;
        auto meet = [&](float gone, Vector2 normal) {
            if (gone < 0 || gone > distance || (hit && gone >= hit.distance)) return;
            Vector2 point = start + way * gone - normal * radius;
            hit = {Ref(collider), {point.x, point.y, from.z}, normal, gone};
        };
        for (int i = 0; i < corners.count; ++i) {
            Vector2 corner = corners.at[i], edge = corners.After(i) - corner,
                    normal = Vector2{edge.y, -edge.x}.Normalized();
            if (float speed = -Dot(way, normal); speed > 0) {
                float gone = (Dot(start - corner, normal) - grown) / speed,
                      along = Dot(start + way * gone - corner, edge);
                if (along >= 0 && along <= Dot(edge, edge)) meet(gone, normal);
            }
            if (grown <= 0) continue;
            float middle = Dot(corner - start, way), off = Cross(way, corner - start), half = grown * grown - off * off;
            if (half < 0) continue;
            float gone = middle - std::sqrt(half);
            meet(gone, (start + way * gone - corner).Normalized());
        }
    }
    return hit;
}

}
