/*
 * Computes where hit effects appear, from the projectile's position and the bounds of each
 * target's collider. Both public functions run the same loop over the targets and differ in the
 * placing function they hand to it.
 */
#include "game/battle/skills/projectiles/impact_positions.h"
#include "engine/core/guard.h"
#include "engine/scene/physics.h"
#include "game/battle/skills/core/skill_utils.h"

namespace battle {

static Vector3 HalfWay(Vector3 shot, const Bounds& body) { return (shot + body.Center()) / 2; }

// Walks from the body's center toward the shot in steps of a quarter unit and keeps the last point
// still inside. With the center at (0, 0), a size of 2 by 2 and the shot at (3, 0), it stops at
// (1, 0). If even the first step is outside, the half-way point remains.
static Vector3 OnEdge(Vector3 shot, const Bounds& body) {
    Vector3 point = HalfWay(shot, body);
    Vector2 center = body.Center();
    Vector2 extents = body.Size() / 2;
    Vector2 stride = (Vector2(shot) - center).Normalized() / 4;
    // A shot right at the center gives no direction, and with a zero stride the loop would never
    // leave the box.
    if (stride == Vector2{}) return point;
    for (int k = 1;; ++k) {
        Vector2 sample = center + stride * float(k);
        bool isInside = std::abs(sample.x - center.x) <= extents.x && std::abs(sample.y - center.y) <= extents.y;
        if (!isInside) return point;
        point = {sample.x, sample.y, shot.z};
    }
}

static std::vector<Vector3> PointsOn(const Characters& targets, Vector3 shot,
                                     Vector3 (*place)(Vector3, const Bounds&)) {
    // May come out shorter than the targets, so don't pair the two by index.
    std::vector<Vector3> points;
    for (const Ref<Character>& target : targets)
        Guard(LogLevel::Error,
              [&] { points.push_back(place(shot, target->SceneObject()->Get<engine::Collider>()->WorldBounds())); });
    return points;
}

std::vector<Vector3> ImpactPositions(const Ref<Projectile>& projectile, const Characters& hitTargets) {
    return PointsOn(hitTargets, projectile->Position(), HalfWay);
}

std::vector<Vector3> ImpactPosition2(const Ref<Projectile>& projectile, const Characters& hitTargets) {
    return PointsOn(hitTargets, projectile->Position(), OnEdge);
}

}
