#pragma once
#include "engine/render/battle_camera.h"
#include "game/battle/terms/camera_terms.h"

namespace battle {
using namespace engine;

class CameraComponent;
class CharacterMediatorComponent;
class Entity;

// Has the camera for a while: `camera->AddControl(Make<ShakeCameraControl>(CameraAccessLevel::Skill, data))`.
class AbsCameraControlData : public RegionObject {
public:
    explicit AbsCameraControlData(CameraAccessLevel accessLevel) : accessLevel(accessLevel) {}
    virtual bool IsValid() const { return true; }        // else it isn't even queued
    virtual bool WaitsItsTurn() const { return false; }  // else it is dropped when another has the camera
    virtual void Execute(const Ref<Entity>& cameraEntity) = 0;
    virtual void Update(float /*deltaTime*/) {}
    virtual bool Finished() const = 0;
    virtual void OnExit() {}

    CameraAccessLevel accessLevel;
};

// Runs when no other does, and draws the left boundary of a new stage up behind the picture.
class DefaultCameraControlData : public AbsCameraControlData {
public:
    using AbsCameraControlData::AbsCameraControlData;
    void Execute(const Ref<Entity>& cameraEntity) override;
    void Update(float deltaTime) override;
    bool Finished() const override { return false; }

private:
    Ref<CameraComponent> cameraComponent;
};

// Opens the right boundary behind a gate, then gives the hero his input back.
class OpenGateCameraControl : public AbsCameraControlData {
public:
    static constexpr float duration = 2, extend = 45;
    using AbsCameraControlData::AbsCameraControlData;
    bool WaitsItsTurn() const override { return true; }
    void Execute(const Ref<Entity>& cameraEntity) override;
    void Update(float deltaTime) override;
    bool Finished() const override;
    void OnExit() override;

private:
    void SetRightBoundary(float position);
    float time = 0, originalPos = 0;
    Ref<CameraComponent> cameraComponent;
    Ref<CharacterMediatorComponent> mainCharacterMediatorComponent;
};

struct ShakeCameraData {
    RECORD(ShakeCameraData)
    FIELD(Vector2, strength);
    FIELD(float, duration) = 0;
    FIELD(int, vibrato) = 0;
    FIELD(float, smoothness) = 0;
    FIELD(float, randomness) = 0;
    FIELD(bool, useRandomInitialAngel) = false;
    FIELD(Vector3, rotation) = {};
    FIELD(ShakeCameraConfigId, configId) = ShakeCameraConfigId::Critical;

    engine::CameraShake ToShake() const {
        return {strength, duration, vibrato, smoothness, randomness, useRandomInitialAngel, rotation};
    }
};

// The shakes that no skill names.
class ShakeCameraConfig : public Object {
    RECORD(ShakeCameraConfig)
    FIELD(std::vector<ShakeCameraConfigId>, names);
    FIELD(std::vector<ShakeCameraData>, dict);  // one for each name

    static Ref<ShakeCameraConfig> Get();
    const ShakeCameraData* GetConfig(ShakeCameraConfigId id) const;  // none when it has no entry
    const ShakeCameraData& AddConfig(ShakeCameraConfigId id);        // unless it has one
    std::vector<ShakeCameraData> GetCameraConfigs();                 // one for every id
};

class ShakeCameraControl : public AbsCameraControlData {
public:
    ShakeCameraControl(CameraAccessLevel accessLevel, const ShakeCameraData& data)
        : AbsCameraControlData(accessLevel), data(data) {}
    bool IsValid() const override;  // a running shake gives way only to a higher one
    void Execute(const Ref<Entity>& cameraEntity) override;
    bool Finished() const override { return isFinish; }
    void OnExit() override;

    ShakeCameraData data;

private:
    bool isFinish = false;
    Ref<CameraComponent> cameraComponent;
};

class ZoomCameraControlData : public AbsCameraControlData {
public:
    ZoomCameraControlData(CameraAccessLevel accessLevel, float zoomAmount, float zoomDuration, CameraEase easeType,
                          Callback<> onStart = {}, Callback<> onFinish = {});
    void Execute(const Ref<Entity>& cameraEntity) override;
    bool Finished() const override { return isFinish; }
    void OnExit() override { onFinish(); }

private:
    float zoomAmount, zoomDuration;
    CameraEase easeType;
    Callback<> onStart, onFinish;
    bool isFinish = false;
};

// A stop of a cinematic.
struct CinematicTargetData {
    explicit CinematicTargetData(const Vector3& position);

    float EaseInDuration = 1, HoldDuration = 1, Zoom = 1;
    CameraEase EaseType = CameraEase::EaseOut;
    Callback<> onReached, OnLeftTarget;
    Ref<GameObject> o;  // marks the place; goes with the cinematic
};

// Rides through its stops and back. Play mode 1 counts the battle's steps, any other the game's clock.
class CinematicCameraControl : public AbsCameraControlData {
public:
    CinematicCameraControl(CameraAccessLevel accessLevel, std::vector<CinematicTargetData> targetDatas,
                           float endDuration, CameraEase endEaseType, Callback<> onFinish = {}, int playMode = 1);
    void Execute(const Ref<Entity>& cameraEntity) override;
    void TurnBack(float seconds);  // past the stops that are left
    void Update(float deltaTime) override;
    bool Finished() const override { return isFinish; }
    void OnExit() override;

private:
    void CinematicFinish();
    std::vector<CinematicTargetData> targetDatas;
    float endDuration;
    CameraEase endEaseType;
    Callback<> onFinish;
    int playMode;
    bool isFinish = false, cinematicFinished = false;
    float time = 0;  // left of the way back
};

}
