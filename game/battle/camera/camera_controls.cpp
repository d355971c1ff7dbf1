/*
 * Moves the battle camera while a control has it: two controls shift the left or right boundary
 * themselves, and the others hand a shake, a zoom or a ride to the BattleCamera controller.
 * Execute must come first, since it finds the component or the controller that the later calls
 * rely on. The controller reports back through callbacks, which set the flag behind Finished at
 * once or, for a cinematic, after a countdown. OnExit then completes the change or clears up after
 * it.
 */
#include "game/battle/camera/camera_controls.h"
#include "engine/render/camera.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"

namespace battle {

// ---- Between stages

void DefaultCameraControlData::Execute(const Ref<Entity>& cameraEntity) {
    cameraComponent = cameraEntity->GetComponent<CameraComponent>();
}

void DefaultCameraControlData::Update(float) {
    if (!cameraComponent->hasTargetLeftBoundary || !DungeonService::MainCharacter()) return;
    auto& camera = cameraComponent->camera;
    // The picture's left edge in world units, measured on the plane z = 0: the depth passed in is
    // the camera's own distance from that plane.
    float left = camera->ViewportToWorld({0, 0, std::abs(camera->gameObject->Position().z)}).x;
    // With a target of 40, an edge at 36 puts the boundary at 36; an edge at 41 puts it at exactly
    // 40 and ends the pursuit.
    if (left >= cameraComponent->targetLeftBoundary) {
        cameraComponent->hasTargetLeftBoundary = false;
        left = cameraComponent->targetLeftBoundary;
    }
    auto boundaries = cameraComponent->GetBoundaries();
    boundaries.left.position = left;
    cameraComponent->SetBoundaries(boundaries);
}

void OpenGateCameraControl::Execute(const Ref<Entity>& cameraEntity) {
    cameraComponent = cameraEntity->GetComponent<CameraComponent>();
    // Kept from the start, because Update moves the boundary itself and must count from a fixed
    // place.
    originalPos = cameraComponent->boundariesData.right.position;
    if (auto hero = DungeonService::MainCharacter())
        mainCharacterMediatorComponent = hero->GetComponent<CharacterMediatorComponent>();
}

void OpenGateCameraControl::Update(float deltaTime) {
    // From 32, the boundary is at 54.5 after one second and stays at 77 from the second one on.
    SetRightBoundary(originalPos + std::min(time / duration, 1.0f) * extend);
    time += deltaTime;
}

// Doesn't wait for the duration: it is enough that the hero is in the left half of the picture or
// past the old boundary. Without a hero it ends at once.
bool OpenGateCameraControl::Finished() const {
    if (!mainCharacterMediatorComponent) return true;
    Vector3 hero = mainCharacterMediatorComponent->Position();
    return cameraComponent->camera->WorldToViewport(hero).x <= 0.5f || hero.x > originalPos;
}

void OpenGateCameraControl::OnExit() {
    if (auto hero = DungeonService::MainCharacter())
        if (auto validator = hero->GetComponent<InputValidatorComponent>()) validator->enableInput = true;
    // The control may end early, with the boundary still on its way, so this puts it at its full
    // extent.
    SetRightBoundary(originalPos + extend);
}

void OpenGateCameraControl::SetRightBoundary(float position) {
    cameraComponent->SetBoundaries(cameraComponent->GetBoundaries().SetRightPoint(true, position));
}

// ---- Shakes

static Registered<ShakeCameraConfig> shakeCameraConfig;

Ref<ShakeCameraConfig> ShakeCameraConfig::Get() { return Assets::Settings<ShakeCameraConfig>(); }

// Names and shakes belong together by index; the shorter list sets the limit. The pointer leads
// into dict, so it may dangle once AddConfig has added an entry.
const ShakeCameraData* ShakeCameraConfig::GetConfig(ShakeCameraConfigId id) const {
    for (std::size_t i = 0; i < std::min(names.size(), dict.size()); ++i)
        if (names[i] == id) return &dict[i];
    return nullptr;
}

const ShakeCameraData& ShakeCameraConfig::AddConfig(ShakeCameraConfigId id) {
    if (auto* known = GetConfig(id)) return *known;
    names.push_back(id);
    dict.push_back({{0.1f, 0.1f}, 10, 10, 0.01f, 0, false});
    return dict.back();
}

std::vector<ShakeCameraData> ShakeCameraConfig::GetCameraConfigs() {
    std::vector<ShakeCameraData> all;
    // Copies each entry at once, as the next AddConfig may move them all. Missing ids stay in the
    // config with the default shake.
    for (auto id : EnumMembers<ShakeCameraConfigId>()) all.push_back(AddConfig(id));
    return all;
}

// While a shake is marked as running, a new one needs a higher level than the current control; an
// equal level is refused.
bool ShakeCameraControl::IsValid() const {
    auto camera = CameraComponent::OfBattle();
    if (!camera || !camera->isShaking) return true;
    return camera->remote && camera->remote->accessLevel < accessLevel;
}

void ShakeCameraControl::Execute(const Ref<Entity>& cameraEntity) {
    cameraComponent = cameraEntity->GetComponent<CameraComponent>();
    cameraComponent->Controller()->Shake(data.ToShake(), {this, [this] { isFinish = true; }});
    cameraComponent->isShaking = true;
}

// Also runs when a higher control cuts the shake short, so the controller must be stopped here. If
// the mark stayed, IsValid would go on refusing shakes.
void ShakeCameraControl::OnExit() {
    cameraComponent->Controller()->StopShake();
    cameraComponent->isShaking = false;
}

// ---- Zooms and cinematics

ZoomCameraControlData::ZoomCameraControlData(CameraAccessLevel accessLevel, float zoomAmount, float zoomDuration,
                                             CameraEase easeType, Callback<> onStart, Callback<> onFinish)
    : AbsCameraControlData(accessLevel),
      zoomAmount(zoomAmount),
      zoomDuration(zoomDuration),
      easeType(easeType),
      onStart(std::move(onStart)),
      onFinish(std::move(onFinish)) {}

void ZoomCameraControlData::Execute(const Ref<Entity>& cameraEntity) {
    onStart();
    auto controller = cameraEntity->GetComponent<CameraComponent>()->Controller();
    // Only marks the end; onFinish waits for OnExit and so is also called when another control
    // takes over.
    controller->Zoom(zoomAmount, zoomDuration, easeType, {this, [this] { isFinish = true; }});
}

CinematicTargetData::CinematicTargetData(const Vector3& position) : o(GameObject::New("CameraTargetData")) {
    if (auto camera = Camera::Main()) o->layer = camera->gameObject->layer;
    o->SetPosition(position);
}

CinematicCameraControl::CinematicCameraControl(CameraAccessLevel accessLevel, std::vector<CinematicTargetData> targets,
                                               float endDuration, CameraEase endEaseType, Callback<> onFinish,
                                               int playMode)
    : AbsCameraControlData(accessLevel),
      targetDatas(std::move(targets)),
      endDuration(endDuration),
      endEaseType(endEaseType),
      onFinish(std::move(onFinish)),
      playMode(playMode) {
    // Without stops there is nothing to wait for, so the countdown of the way back begins here.
    if (targetDatas.empty()) CinematicFinish();
}

void CinematicCameraControl::Execute(const Ref<Entity>& cameraEntity) {
    std::vector<CinematicTarget> stops;
    for (auto& stop : targetDatas)
        stops.push_back({stop.o, stop.EaseInDuration, stop.HoldDuration, stop.Zoom, stop.EaseType, stop.onReached,
                         stop.OnLeftTarget});
    auto controller = cameraEntity->GetComponent<CameraComponent>()->Controller();
    controller->bounded = true;
    controller->Ride(std::move(stops), endDuration, endEaseType, {this, &CinematicCameraControl::CinematicFinish},
                     playMode != 1);
}

void CinematicCameraControl::TurnBack(float seconds) {
    // Must be set before the ride, since CinematicFinish takes the countdown from it.
    endDuration = seconds;
    CameraComponent::OfBattle()->Controller()->Ride({}, endDuration, endEaseType,
                                                    {this, &CinematicCameraControl::CinematicFinish}, playMode != 1);
}

void CinematicCameraControl::CinematicFinish() {
    // Only the first call counts; a later one can't start the countdown again.
    if (!std::exchange(cinematicFinished, true)) time = endDuration;
}

void CinematicCameraControl::Update(float deltaTime) {
    if (!cinematicFinished) return;
    // With 1 second left and steps of 0.4, the third step goes below zero and finishes. Exactly
    // zero is not yet the end.
    time -= deltaTime;
    if (time < 0) isFinish = true;
}

void CinematicCameraControl::OnExit() {
    onFinish();
    for (auto& stop : targetDatas)
        if (stop.o) stop.o->Destroy();
}

}
