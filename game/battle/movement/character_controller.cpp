/*
 * Moves a model made of collision spheres and finds out what it stands on. Move shifts the model,
 * pushes its spheres out of what they overlap, and after a vertical move probes below the feet.
 * The probe stores up to five hits: the primary one, two beside it, and the foot of a step or of a
 * wall. GroundNormal later picks the one that bears the model at a given distance, and IsGrounded
 * rests on whether there is one. Probing must come after the pushing, since it starts from the
 * final position.
 */
#include "game/battle/movement/character_controller.h"
#include "game/battle/battle_utils.h"

namespace battle {

static Registered<ColliderConfigData, SuperCollisionType> registered;

static constexpr float tolerance = BattleCharacterController::Tolerance;
static constexpr float tinyTolerance = BattleCharacterController::TinyTolerance;
static const Vector3 up = BattleCharacterController::Up();

// ---- Spheres

static const CollisionSphere* LastOf(const ColliderConfigData& config, bool (*fits)(const CollisionSphere&)) {
    // The search runs from the end, so the last match wins. The result points into the config's
    // own list.
    auto found = std::find_if(config.spheres.rbegin(), config.spheres.rend(), fits);
    return found == config.spheres.rend() ? nullptr : &*found;
}
static bool IsHead(const CollisionSphere& sphere) { return sphere.isHead; }
static bool IsFeet(const CollisionSphere& sphere) { return sphere.isFeet; }
static bool IsBody(const CollisionSphere& sphere) { return !sphere.isHead && !sphere.isFeet; }

CollisionSphere ColliderConfigData::GetHeadSphere() const {
    auto* found = LastOf(*this, IsHead);
    return found ? *found : CollisionSphere{.isHead = true};
}
CollisionSphere ColliderConfigData::GetBodySphere() const {
    auto* found = LastOf(*this, IsBody);
    return found ? *found : CollisionSphere{};
}
CollisionSphere ColliderConfigData::GetFeetSphere() const {
    auto* found = LastOf(*this, IsFeet);
    return found ? *found : CollisionSphere{.isFeet = true};
}

// ---- Probing the ground

static float Slope(const Vector3& normal) { return Angle(normal, up); }
static float StandAngleOf(const Ref<SuperCollisionType>& type) {
    return type ? type->StandAngle : SuperCollisionType::defaultAngle;
}
// This is the part of down that lies in the plane: for the normal (0.6, 0.8, 0) it is (0.48,
// -0.36, 0). On level ground it is zero.
static Vector3 DownSlope(const Vector3& normal, const Vector3& down) { return Cross(Cross(normal, down), normal); }
static Vector3 Level(const Vector3& v) { return {v.x, 0, v.z}; }

RayHit SuperGround::Cast(const Vector3& from, const Vector3& direction) const {
    return Physics::Raycast(from, direction, Physics::endless, walkable);
}

// Height is left out, so the length is how far off the centre a contact lies.
Vector3 SuperGround::ToCenter(const Vector3& point) const { return Level(controller->transform->Position() - point); }

const SuperGround::GroundHit& SuperGround::Primary() const {
    if (!primaryGround) RaiseNone();
    return *primaryGround;
}

void SuperGround::ResetGrounds() { primaryGround = nearGround = farGround = stepGround = flushGround = std::nullopt; }

void SuperGround::StandOn(const RayHit& hit) {
    superCollisionType = hit.collider->Get<SuperCollisionType>();
    transform = hit.collider->gameObject;
    primaryGround = hit;
}

void SuperGround::ProbeGround(const Vector3& origin) {
    ResetGrounds();
    // The start is raised a little, so that a sphere already touching the ground does not begin
    // inside it.
    Vector3 from = origin + up * tolerance;
    Vector3 down = controller->Down();
    float radius = controller->Radius() - tolerance * tolerance;  // clear of the walls that it touches
    if (auto hit = Physics::SphereCast(from, radius, down, Physics::endless, walkable)) {
        StandOn(hit);
        // A contact within 0.01 of the centre needs no side rays. The far ground then stays empty,
        // and GroundNormal takes the primary normal as it is.
        if (ToCenter(hit.point).Length() >= tinyTolerance) ProbeAround(hit);
    } else if (auto below = Cast(from, down)) {
        StandOn(below);
        // The ray hit stands in for the sphere's contact; if the simulated cast finds nothing, it
        // remains the primary ground.
        if (auto resting = SimulateSphereCast(below.normal)) primaryGround = resting;
    } else {
        LogError("[BattleCharacterComponent]: No ground was found below the player; player has escaped level");
    }
}

// A contact off the centre is a slope, a ledge or a wall; a ray to either side of it tells which.
void SuperGround::ProbeAround(const RayHit& hit) {
    Vector3 toCenter = ToCenter(hit.point).Normalized() * tinyTolerance;
    // Turned by 80 degrees, this points mostly up and slightly outward: three times its length
    // starts the far ray about 0.03 above the contact but just 0.005 beyond it.
    Vector3 awayFromCenter = Quaternion::AngleAxis(-80, Cross(toCenter, up).Normalized()) * -toCenter;
    Vector3 nearPoint = hit.point + toCenter + up * tinyTolerance;
    RayHit nearHit = Cast(nearPoint, controller->Down());
    nearGround = nearHit;
    farGround = Cast(hit.point + awayFromCenter * 3, controller->Down());

    float standAngle = StandAngleOf(superCollisionType);
    // A contact too steep to stand on is treated as a wall, and its foot may still carry the
    // model.
    if (Slope(hit.normal) > standAngle) ProbeFlush(hit);
    // A near surface that is too steep or more than 0.05 below the ray's start means an edge, so
    // the ground beneath it is sought.
    if (Slope(nearHit.normal) > standAngle || nearHit.distance > tolerance) ProbeStep(nearHit, nearPoint);
}

void SuperGround::ProbeFlush(const RayHit& wall) {
    // The ray starts just off the wall, so as not to hit it, and runs down along it.
    auto foot = Cast(wall.point + wall.normal * tinyTolerance, DownSlope(wall.normal, controller->Down()));
    if (foot) flushGround = SimulateSphereCast(foot.normal);
}

void SuperGround::ProbeStep(const RayHit& nearHit, const Vector3& nearPoint) {
    auto type = nearHit ? nearHit.collider->Get<SuperCollisionType>() : nullptr;
    // The near surface is judged by its own stand angle, which may differ from that of the primary
    // ground. If it is too steep, a ray follows it down to whatever lies at its end.
    if (Slope(nearHit.normal) <= StandAngleOf(type)) stepGround = nearHit;
    else if (auto foot = Cast(nearPoint, DownSlope(nearHit.normal, controller->Down()))) stepGround = foot;
}

// Where a sphere of the controller's radius would rest on a plane with this normal.
std::optional<SuperGround::GroundHit> SuperGround::SimulateSphereCast(const Vector3& groundNormal) const {
    float angle = Slope(groundNormal) * toRadians;
    Vector3 origin = controller->transform->Position() + up * tolerance;
    // On level ground there is no uphill direction to normalize.
    if (angle > 0.000001f) {
        Vector3 uphill = Level(-DownSlope(groundNormal, controller->Down())).Normalized();
        // A sphere touches a slope uphill of its centre and above its lowest point. At 30 degrees
        // and radius 0.5 that is 0.25 to the side and 0.067 up.
        origin += uphill * (std::sin(angle) * controller->Radius());
        origin += up * ((1 - std::cos(angle)) * controller->Radius());
    }
    RayHit hit = Cast(origin, controller->Down());
    if (!hit) return {};
    // Takes back the tolerance by which the start was raised.
    hit.distance -= tolerance;
    return hit;
}

// An empty result means that nothing within the distance bears the model. The order of the tests
// matters: the far ground decides first whether this is a wall, then whether the contact itself is
// steady, and after that the near ground and the step get their turn.
std::optional<Vector3> SuperGround::GroundNormal(float distance) const {
    if (!primaryGround || distance < primaryGround->distance) return {};
    if (!farGround) return primaryGround->normal;
    float standAngle = StandAngleOf(superCollisionType);
    auto bears = [&](const std::optional<GroundHit>& ground) {
        return ground && ground->distance < distance && Slope(ground->normal) < standAngle;
    };
    if (Slope(farGround->normal) > standAngle) {
        // Against a wall just the ground at its foot counts; the wall's own normal is not
        // returned.
        if (bears(flushGround)) return flushGround->normal;
        return {};
    }
    // The far side is fit to stand on, and the contact lies close enough to the centre to rest
    // there.
    if (OnSteadyGround(farGround->normal, primaryGround->point)) return farGround->normal;
    if (bears(nearGround) && !OnSteadyGround(nearGround->normal, nearGround->point)) return nearGround->normal;
    if (bears(stepGround)) return stepGround->normal;
    return {};
}

// The steeper the ground, the farther off the centre it may touch.
bool SuperGround::OnSteadyGround(const Vector3& normal, const Vector3& point) const {
    static constexpr float groundingUpperBoundAngle = 60;
    static constexpr float groundingMinPercentFromCenter = 0.5f, groundingMaxPercentFromCenter = 0.85f;
    float steepness = Slope(normal) / groundingUpperBoundAngle;
    // With radius 0.5, level ground may touch up to 0.25 off the centre, a slope of 30 degrees up
    // to 0.3375 and one of 60 degrees up to 0.425.
    float limit = Lerp(groundingMinPercentFromCenter, groundingMaxPercentFromCenter, steepness);
    return ToCenter(point).Length() <= limit * controller->Radius();
}

// ---- The controller

// While it lives, no query meets the ignored colliders.
class BattleCharacterController::Ignoring {
public:
    explicit Ignoring(BattleCharacterController& controller) : controller(controller) {
        // Dead references go first, because the layers are matched to the colliders by index. The
        // list must not change while this object lives.
        std::erase(controller.ignoredColliders, nullptr);
        for (auto& collider : controller.ignoredColliders)
            controller.ignoredLayers.push_back(std::exchange(collider->gameObject->layer, TemporaryLayer));
    }
    ~Ignoring() {
        // Going from back to front matters for a collider listed twice: its second entry saved the
        // temporary layer, and the first, restored last, brings back the real one.
        for (auto& layers = controller.ignoredLayers; !layers.empty(); layers.pop_back())
            controller.ignoredColliders[layers.size() - 1]->gameObject->layer = layers.back();
    }

private:
    BattleCharacterController& controller;
};

BattleCharacterController::BattleCharacterController(const Ref<GameObject>& model,
                                                     const Ref<ColliderConfigData>& config)
    : transform(model), colliderConfigData(config) {
    // Without a config the walkable mask stays 0 and no ground is ever probed.
    if (!config) return;
    if (config->ownCollider) IgnoreCollider(config->ownCollider);
    feet = config->GetFeetSphere();
    body = config->GetBodySphere();
    head = config->GetHeadSphere();
    if (!LastOf(*config, IsFeet)) LogError("[BattleCharacterController] Feet not found on controller");
    if (!LastOf(*config, IsHead)) LogError("[BattleCharacterController] Head not found on controller");
    UpdateLayer(model->layer);
}

void BattleCharacterController::UpdateLayer(Layer layer) {
    Walkable = Mask(Layer::HardBlock, Layer::SoftBlock, Layer::Default);
    if (layer != Layer::Corpse) Walkable |= Mask(Layer::Gate);
    // The new ground starts empty, so what was found before is forgotten until the next vertical
    // move.
    currentGround = SuperGround(Walkable, *this);
}

void BattleCharacterController::RemoveIgnoredCollider(const Ref<engine::Collider>& collider) {
    auto found = std::find(ignoredColliders.begin(), ignoredColliders.end(), collider);
    // Removes one entry; a collider ignored twice stays ignored until it is removed twice.
    if (found != ignoredColliders.end()) ignoredColliders.erase(found);
}

void BattleCharacterController::Move(Vector3 delta) {
    delta.x = ValidMoveX(delta);
    transform->SetPosition(transform->Position() + delta);
    // A drop of more than 1 in a single move could end below the floor, where the pushing would
    // come too late.
    if (delta.y < -1) KeepAboveTerrain();
    // A level move skips the probe, and IsGrounded then repeats its last answer.
    isUpdateGround = delta.y != 0;
    if (!colliderConfigData) return;
    // Stays in force to the end of the move, so the ground probe passes over the ignored colliders
    // too.
    Ignoring ignoring(*this);
    // Leaving one collider can lead into another, so there are up to three passes, ending early at
    // the first without contact.
    for (int depth = 0; depth <= MaxPushbackIterations; ++depth)
        if (!Pushback()) break;
    if (isUpdateGround) currentGround.ProbeGround(SpherePosition(feet));
}

// A long move would pass through a wall before anything could push it back.
float BattleCharacterController::ValidMoveX(const Vector3& delta) const {
    static constexpr float gapToWall = 0.1f;
    float length = std::abs(delta.x);
    if (length < 1) return delta.x;
    auto walls = Mask(Layer::Gate, Layer::HardBlock, Layer::SoftBlock);
    auto hit = Physics::Raycast(transform->Position(), delta, length, walls);
    // For a move of -5 and a wall at distance 3 this gives -2.9.
    return hit ? std::copysign(1.0f, delta.x) * (hit.distance - gapToWall) : delta.x;
}

void BattleCharacterController::KeepAboveTerrain() {
    Vector3 position = transform->Position();
    float ground = BattleUtils::ClampPositionToGround(position).y;
    if (position.y < ground) transform->SetPosition({position.x, ground, position.z});
}

bool BattleCharacterController::Pushback() {
    bool contact = false;
    for (auto& sphere : colliderConfigData->spheres)
        for (auto& collider : Physics::OverlapSphere(SpherePosition(sphere), Radius(), Walkable))
            if (!collider->isTrigger && PushOutOf(*collider, sphere)) contact = true;
    return contact;
}

bool BattleCharacterController::PushOutOf(const engine::Collider& collider, const CollisionSphere& sphere) {
    Vector3 center = SpherePosition(sphere);
    Vector3 toSurface = collider.ClosestPoint(center) - center;
    float distance = toSurface.Length();
    // A centre exactly on the surface gives no direction to push in.
    if (distance == 0) return false;
    // The collider's own depth is used, so that x and y alone decide whether the centre is inside.
    bool inside = collider.Contains({center.x, center.y, collider.WorldBounds().Center().z});
    if (!inside && distance >= Radius()) return false;
    // The push runs along the line to the surface. With radius 0.5 and distance 0.2, a centre
    // inside goes 0.7 forward, out through the surface; one outside goes -0.3, away from it.
    float push = inside ? Radius() + distance : distance - Radius();
    transform->SetPosition(transform->Position() + toSurface / distance * push);
    return true;
}

bool BattleCharacterController::IsGrounded() {
    static constexpr float groundDistance = 0.12f;
    if (isUpdateGround) cachedIsGrounded = colliderConfigData && currentGround.IsGrounded(groundDistance);
    return cachedIsGrounded;
}

bool BattleCharacterController::IsCeiling() const {
    return colliderConfigData && Physics::Raycast(SpherePosition(head), up, Radius(), Walkable);
}

Vector3 CollisionSphere::PositionOn(const GameObject& model) const {
    // A turn about y by whatever angle counts as facing left and flips the x offset.
    const bool isMirrored = model.LocalEulerAngles().y != 0;
    return model.Position() + Vector3(isMirrored ? -offset.x : offset.x, offset.y);
}

Vector3 BattleCharacterController::SpherePosition(const CollisionSphere& sphere) const {
    return sphere.PositionOn(*transform);
}

float BattleCharacterController::Height() const {
    // A radius is added above the head's centre and one below the feet's: the default spheres are
    // 1 apart with radius 0.5, which makes 2.
    return engine::Distance(SpherePosition(head), SpherePosition(feet)) + Radius() * 2;
}

bool BattleCharacterController::PointBelowHead(const Vector3& point) const {
    // The limit is 89 and not 90 degrees, so a point level with the head's centre, or up to one
    // degree above, still counts as below.
    return Angle(point - SpherePosition(head), up) > 89;
}

bool BattleCharacterController::PointAboveFeet(const Vector3& point) const {
    return Angle(point - SpherePosition(feet), Down()) > 89;
}

}
