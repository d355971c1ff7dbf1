#include "game/battle/camera/camera_component.h"
#include "engine/render/camera.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/battle/camera/camera_controls.h"
#include "game/battle/damage/health_component.h"
#include "game/dungeon/dungeon_service.h"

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
    return {true, point(controller->left), point(controller->right), point(controller->top), point(controller->bottom)};
}

void CameraCacheComponent::OnCreate() {
    camera = Get<Camera>();
    if (auto& state = app::Service::Get<app::GameStaticData>()) state->CacheCamera(camera);
}

void CameraCacheComponent::OnDestroy() {
    if (auto& state = app::Service::Get<app::GameStaticData>()) state->RemoveCacheCamera(camera);
}

// ---- The component

Ref<CameraComponent> CameraComponent::OfBattle() {
    auto entity = dungeon::DungeonService::CameraEntity();
    return entity ? entity->GetComponent<CameraComponent>() : nullptr;
}

void CameraComponent::SetCamera(const Ref<Camera>& to) {
    camera = to;
    centreOnTarget = !camera->Get<BattleCamera>();
    auto window = CameraUtils::GetCameraWindowData(camera);
    auto boundaries = CameraUtils::GetCameraBoundariesData(camera);
    SetBoundaries(boundaries);  // from here on it has a controller
    SetSmooth(CameraUtils::GetCameraSmoothData(camera));
    SetCameraWindow(window);
    ApplyTarget();
}

Ref<BattleCamera> CameraComponent::Controller() const {
    return camera ? camera->gameObject->GetOrAdd<BattleCamera>() : nullptr;
}

void CameraComponent::SetTarget(const Ref<GameObject>& to, CameraAccessLevel level) {
    if (remote && remote->accessLevel > level) return;
    target = to;
    ApplyTarget();
}

void CameraComponent::ApplyTarget() {
    auto controller = Controller();
    if (!controller) return;
    controller->Follow(target);
    if (target && std::exchange(centreOnTarget, false)) controller->MoveToTargets();
}

static bool HasHeroFallen() {
    auto hero = dungeon::DungeonService::MainCharacter();
    auto health = hero ? hero->GetComponent<HealthComponent>() : nullptr;
    return health && !health->IsAlive();
}

void CameraComponent::Lean(float seconds) {
    constexpr float most = 2, lag = 0.6f;
    constexpr float arrived = 0.03f;  // some skills reckon with the picture, and a duel must begin as its replay does
    if (!foe && lean == 0) return;
    const float wanted = foe && target && !HasHeroFallen() ? (foe->Position().x - target->Position().x) / 2 : 0;
    const float left = std::clamp(wanted, -most, most) - lean;
    lean += std::abs(left) < arrived ? left : left * std::min(seconds / lag, 1.0f);
    Controller()->offset.x = lean;
}

void CameraComponent::LookAtFallen(float seconds) {
    constexpr float halfPicture = 7, lag = 0.6f;
    const bool hasFallen = HasHeroFallen();
    if (!hasFallen && beyond == 0) return;
    beyond = hasFallen ? beyond + (halfPicture - beyond) * std::min(seconds / lag, 1.0f) : 0;
    Controller()->left.position = boundariesData.left.position - beyond;
    Controller()->right.position = boundariesData.right.position + beyond;
}

void CameraComponent::SetSmooth(const CameraSmoothData& data) {
    smoothData = data;
    auto controller = Controller();
    if (!controller) return;
    controller->followX = data.followX;
    controller->followY = data.followY;
    controller->smoothness = {data.smoothX, data.smoothY};
}

void CameraComponent::SetCameraWindow(const CameraWindowData& data) {
    windowData = data;
    if (auto controller = Controller()) controller->window = {data.width, data.height};
}

void CameraComponent::SetBoundaries(const CameraBoundariesData& data, bool smoothChangeLeftBoundary) {
    float leftBefore = boundariesData.left.position;
    boundariesData = data;
    if (smoothChangeLeftBoundary) {
        hasTargetLeftBoundary = true;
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
    if (IsRequestValid(control)) queue.push_back(control);
}

bool CameraComponent::IsRequestValid(const Ref<AbsCameraControlData>& control) const { return control->IsValid(); }

void CameraComponent::SetControl(const Ref<AbsCameraControlData>& control, const Ref<Entity>& entity) {
    remote = control;
    control->Excute(entity);
}

}
