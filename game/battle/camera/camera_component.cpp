/*
 * Steers the battle's camera by writing to its BattleCamera controller. SetCamera comes first: it
 * reads the settings that the scene gave the camera and passes them on through the setters. In a
 * fight, methods that take the seconds passed ease the picture: KeepCalm widens the window, Lean
 * shifts the view towards the foes, and LookPastEnds moves the side edges outwards. What they aim
 * at follows from the target, the crowd and a single foe, and LeaveFight takes the shift back at
 * once.
 */
#include "game/battle/camera/camera_component.h"
#include "engine/render/camera.h"
#include "engine/scene/physics.h"
#include "game/app/game_static_data.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/camera/camera_controls.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/models/fighter_model.h"

namespace battle {

static Registered<CameraCacheComponent> registered;

// ---- The settings of a scene's camera

CameraWindowData CameraUtils::GetCameraWindowData(const Ref<Camera>& camera) {
    auto controller = camera->Get<BattleCamera>();
    if (!controller) return {};
    return {controller->window.x, controller->window.y};
}

CameraSmoothData CameraUtils::GetCameraSmoothData(const Ref<Camera>& camera) {
    auto controller = camera->Get<BattleCamera>();
    if (!controller) return {};
    return {controller->followX, controller->followY, controller->smoothness.x, controller->smoothness.y};
}

CameraBoundariesData CameraUtils::GetCameraBoundariesData(const Ref<Camera>& camera) {
    auto controller = camera->Get<BattleCamera>();
    if (!controller) return {};
    auto point = [](const CameraEdge& edge) { return CameraBoundPoint{edge.isUse, edge.position}; };
    // The first value switches the bounds on for a camera that has a controller; each edge still
    // has its own isUse.
    return {true, point(controller->left), point(controller->right), point(controller->top), point(controller->bottom)};
}

void CameraCacheComponent::OnCreate() {
    // Kept, so that OnDestroy withdraws the same camera that the session was given.
    camera = Get<Camera>();
    if (auto& session = app::Session()) session->CacheCamera(camera);
}

void CameraCacheComponent::OnDestroy() {
    if (auto& session = app::Session()) session->RemoveCacheCamera(camera);
}

// ---- The component

Ref<CameraComponent> CameraComponent::OfBattle() {
    auto entity = DungeonService::CameraEntity();
    return entity ? entity->GetComponent<CameraComponent>() : nullptr;
}

void CameraComponent::SetCamera(const Ref<Camera>& to) {
    camera = to;
    // Must be asked before Controller() is called, which would add a BattleCamera and hide that
    // the scene had none.
    centreOnTarget = !camera->Get<BattleCamera>();
    auto window = CameraUtils::GetCameraWindowData(camera);
    auto boundaries = CameraUtils::GetCameraBoundariesData(camera);
    SetBoundaries(boundaries);  // from here on it has a controller
    // Read after the controller exists, so a camera that came without one keeps the new
    // controller's smoothness.
    SetSmooth(CameraUtils::GetCameraSmoothData(camera));
    SetCameraWindow(window);
    ApplyTarget();
}

// Adds a controller if the camera lacks one, so even asking can change the object. None means that
// no camera is set.
Ref<BattleCamera> CameraComponent::Controller() const {
    return camera ? camera->gameObject->GetOrAdd<BattleCamera>() : nullptr;
}

void CameraComponent::SetTarget(const Ref<GameObject>& to, CameraAccessLevel level) {
    // A control of a higher level wins and the request is dropped, not kept for later. An equal
    // level passes.
    if (remote && remote->accessLevel > level) return;
    target = to;
    ApplyTarget();
}

void CameraComponent::ApplyTarget() {
    auto controller = Controller();
    if (!controller) return;
    controller->Follow(target);
    // The jump is made once, at the first real target: while there is none, the flag is left as it
    // is.
    if (target && std::exchange(centreOnTarget, false)) controller->MoveToTargets();
}

static constexpr float halfBoss = 1.6f;

static bool HasHeroFallen() {
    auto hero = DungeonService::MainCharacter();
    auto health = hero ? hero->GetComponent<HealthComponent>() : nullptr;
    return health && !health->IsAlive();
}

void CameraComponent::AddToCrowd(const Ref<GameObject>& monster) {
    // Removes the monster before adding it, so it stands in the list once, and clears out lost
    // ones on the way.
    std::erase_if(crowd, [&](const Ref<GameObject>& other) { return !other || other == monster; });
    crowd.push_back(monster);
    if (foe && !IsAlive(foe)) foe = nullptr;
    besideWalls = 1.2f;
    holdsBoth = false;
}

// Measured at the plane z = 0: a camera at z -10 asks for the view 10 units away.
float CameraComponent::SeenWidth() const { return camera->View(std::abs(camera->gameObject->Position().z)).Size().x; }

bool CameraComponent::IsNear(const Ref<GameObject>& monster) const {
    // Only the distance along x counts. The caller must have checked that there is a target.
    constexpr float near = 8;
    return monster && monster->Active() && std::abs(monster->Position().x - target->Position().x) <= near;
}

bool CameraComponent::HasCrowdNear() const {
    return target && std::ranges::any_of(crowd, [this](const Ref<GameObject>& monster) { return IsNear(monster); });
}

// Among foes a hero turns and dashes all the time.
void CameraComponent::KeepCalm(float seconds) {
    constexpr float freeWay = 1.5f, toCalm = 0.5f, toFollow = 1.5f;  // in seconds, so that the picture never jerks
    const bool isFighting = HasCrowdNear();
    const auto controller = Controller();
    controller->isCalm = isFighting;
    // In 0.1 seconds the window grows by 0.3 in a fight and shrinks by 0.1 after it.
    const float step = freeWay * seconds / (isFighting ? toCalm : -toFollow);
    controller->window.x = std::clamp(controller->window.x + step, 0.0f, freeWay);
}

// In a crowd somebody always comes or falls, so there the picture moves only for fighters whom it would cut off.
float CameraComponent::WantedLean() const {
    constexpr float room = 2;
    if (!target || (HasHeroFallen() && !holdsBoth)) return 0;
    const float hero = target->Position().x;
    const float thrown = foe && holdsBoth ? SeenAside(foe).x + SeenAside(target).x : 0;
    // Half-way between the two: with nothing thrown, a hero at 10 and a foe at 16 give 3.
    if (foe) return (foe->Position().x + thrown - hero) / 2;
    float left = 0, right = 0;
    for (auto& monster : crowd) {
        if (!IsNear(monster)) continue;
        const float apart = monster->Position().x - hero;
        left = std::min(left, apart);
        right = std::max(right, apart);
    }
    // Both are still 0 when no monster is near, so the picture goes back to the hero.
    if (left == right) return 0;
    const float sight = SeenWidth() / 2 - room - Controller()->window.x / 2;  // which the picture may lag behind
    const float least = right - sight, most = left + sight;
    // With 20 units in view and a window of 1, sight is 7.5. Monsters at -2 and 8 from the hero
    // allow leans from 0.5 to 5.5, so 3 stays and 0 becomes 0.5. At -8 and 8 no lean has room for
    // both, and the middle is taken.
    return least > most ? (left + right) / 2 : std::clamp(lean, least, most);
}

float CameraComponent::LeanToShow(float apart, float halfBody) const {
    constexpr float besideOther = 2.4f;
    const float sight = SeenWidth() / 2;
    const float needed = std::abs(apart) + halfBody - sight, possible = sight - besideOther;
    // Past the point where the hero would be 2.4 from the picture's edge, the lean falls again
    // instead of breaking off. With a sight of 10 and half a body of 1.6, distances of 14 and 18
    // both give 5.6. Negative results lose against the values that the callers compare them with.
    return std::min(needed, 2 * possible - needed);
}

float CameraComponent::FarthestLean() const {
    constexpr float usual = 2, besideHeroInCrowd = 3.4f;
    if (holdsBoth) return farthestHold;
    if (!target || besideWalls == 0) return usual;
    if (!foe) return std::max(usual, SeenWidth() / 2 - besideHeroInCrowd);
    return std::max(usual, LeanToShow(foe->Position().x - target->Position().x, halfBoss));
}

float CameraComponent::LeanWithAlly(float alone) const {
    constexpr float halfAlly = 0.8f;
    if (!target || !foe || !ally || holdsBoth || HasFallen(ally)) return alone;
    const float apart = ModelOf(ally)->Position().x - target->Position().x;
    const float withHim = LeanToShow(apart, halfAlly);
    // An ally can widen a lean towards his own side, never narrow or turn it: if he needs 4, a
    // lean of 2 towards him becomes 4, and one away from him stays.
    return apart * alone > 0 && withHim > std::abs(alone) ? std::copysign(withHim, apart) : alone;
}

void CameraComponent::Lean(float seconds) {
    constexpr float calmPace = 5;     // units a second
    constexpr float arrived = 0.03f;  // some skills reckon with the picture, and a duel must begin as its replay does
    if (!foe && crowd.empty() && lean == 0) return;
    const float farthest = FarthestLean(), lag = holdsBoth ? 0.05f : foe ? 0.6f : 0.35f;
    // The ally's share comes after the clamp, so it may exceed farthest.
    const float left = LeanWithAlly(std::clamp(WantedLean(), -farthest, farthest)) - lean;
    const float most = foe ? INFINITY : calmPace * seconds;
    // The last 0.03 is taken in one step, as easing alone would never quite arrive. In a crowd, 4
    // units left and 0.1 seconds would give 1.14, which the pace cuts to 0.5.
    lean += std::abs(left) < arrived ? left : std::clamp(left * std::min(seconds / lag, 1.0f), -most, most);
    Controller()->offset.x = lean;
}

void CameraComponent::LookUp() {
    constexpr float leap = 0.3f, gone = 2.5f, hat = 0.5f, bar = 0.8f;
    const auto feet = foe && IsBoss(foe) ? FeetOf(foe) : nullptr;
    const float height = feet ? feet->Position().y : 0;
    // Only a boss whose feet are between 0.3 and 2.5 up counts. Otherwise the summit becomes
    // -INFINITY, lower than any height.
    const auto body = leap < height && height < gone ? foe->Get<engine::Collider>() : nullptr;
    const float head = body ? body->WorldBounds().most.y - foe->Position().y + height : -INFINITY;
    Controller()->summit = head + hat + bar;
}

void CameraComponent::LeaveFight() {
    foe = nullptr;
    ally = nullptr;
    holdsBoth = false;
    crowd.clear();
    // Endless time makes each easing finish in this call. Foe and crowd must be cleared first, or
    // they would still be aimed at. If the hero has fallen, the ends open fully instead of
    // closing.
    Lean(INFINITY);
    KeepCalm(INFINITY);
    LookPastEnds(INFINITY);
}

// Less where the boss would leave the picture for it.
float CameraComponent::RoomBesideWalls() const {
    constexpr float atWall = 0.7f;
    if (!target) return 0;
    if (!foe) return HasCrowdNear() ? besideWalls : 0;
    const float apart = std::abs(foe->Position().x - target->Position().x);
    // With 20 units in view and the boss 17 away, 0.7 is left; at 18 there is no room.
    return std::clamp(SeenWidth() - atWall - apart - halfBoss, 0.0f, besideWalls);
}

void CameraComponent::LookPastEnds(float seconds) {
    constexpr float halfPicture = 7;
    const float lag = holdsBoth ? 0.1f : 0.6f;
    // Holding hero and foe together opens the ends as far as a defeat does.
    const bool hasFallen = HasHeroFallen() || (holdsBoth && foe);
    const float wanted = hasFallen ? halfPicture : RoomBesideWalls();
    if (wanted == 0 && beyond == 0) return;
    const bool hasRisen = !hasFallen && beyond > besideWalls;
    // More than besideWalls is what a fall or a hold leaves behind; it is dropped at once instead
    // of eased.
    beyond = hasRisen ? wanted : beyond + (wanted - beyond) * std::min(seconds / lag, 1.0f);
    // Reckoned from the stored edges, not the controller's, so that the shifts don't add up from
    // call to call.
    Controller()->left.position = boundariesData.left.position - beyond;
    Controller()->right.position = boundariesData.right.position + beyond;
}

void CameraComponent::SetSmooth(const CameraSmoothData& data) {
    auto controller = Controller();
    if (!controller) return;
    controller->followX = data.followX;
    controller->followY = data.followY;
    controller->smoothness = {data.smoothX, data.smoothY};
}

void CameraComponent::SetCameraWindow(const CameraWindowData& data) {
    if (auto controller = Controller()) controller->window = {data.width, data.height};
}

void CameraComponent::SetBoundaries(const CameraBoundariesData& data, bool smoothChangeLeftBoundary) {
    float leftBefore = boundariesData.left.position;
    boundariesData = data;
    if (smoothChangeLeftBoundary) {
        hasTargetLeftBoundary = true;
        // The old edge stays in force and the new one waits as the target: going from 0 to 30, the
        // left edge is still 0 here.
        targetLeftBoundary = std::exchange(boundariesData.left.position, leftBefore);
    }
    auto controller = Controller();
    if (!controller) return;
    auto edge = [](const CameraBoundPoint& point) { return CameraEdge{point.isUse, point.position}; };
    controller->bounded = boundariesData.enable;
    controller->left = edge(boundariesData.left);
    controller->right = edge(boundariesData.right);
    controller->top = edge(boundariesData.top);
    controller->bottom = edge(boundariesData.bottom);
}

void CameraComponent::AddControl(const Ref<AbsCameraControlData>& control) {
    // An invalid control is dropped without telling the caller; valid ones queue in the order they
    // came.
    if (IsRequestValid(control)) queue.push_back(control);
}

bool CameraComponent::IsRequestValid(const Ref<AbsCameraControlData>& control) const { return control->IsValid(); }

void CameraComponent::SetControl(const Ref<AbsCameraControlData>& control, const Ref<Entity>& entity) {
    // Set before Execute, so that a SetTarget made in its course is measured against this
    // control's level.
    remote = control;
    control->Execute(entity);
}

}
