#pragma once
#include "engine/render/battle_camera.h"
#include "game/battle/skills/core/skill_terms.h"
#include "game/battle/terms/camera_terms.h"

namespace battle {

// What a CameraFx frame asks of the battle camera; the environment plays it.
//     EventFrame::OfCameraFx(time, CameraSlowMotion{{}, timeScale, duration});
struct CameraFx {
    const CameraFxType type;

    // Raises for another kind.
    template <class Kind>
    Kind& As() {
        return RecordAs<Kind>(*this);
    }
    template <class Kind>
    const Kind& As() const {
        return RecordAs<const Kind>(*this);
    }
};

template <CameraFxType Type>
struct CameraFxOf : CameraFx {
    static constexpr CameraFxType kind = Type;
    CameraFxOf() : CameraFx{Type} {}
};

struct CameraShake : CameraFxOf<CameraFxType::Shake> {
    Vector2 strength{};
    float duration = 0;
    int vibrato = 0;
    float smoothness = 0;
    float randomness = 0;
    bool useRandomInitialAngel = false;
    Vector3 rotation{};
    ShakeCameraConfigId configId = ShakeCameraConfigId::Skill;
    CameraAccessLevel cameraAccessLevel = CameraAccessLevel::Skill;
};

struct CameraSlowMotion : CameraFxOf<CameraFxType::SlowMotion> {
    float timeScale = 1;
    float duration = 0;  // real time
};

struct CameraZoomToTarget : CameraFxOf<CameraFxType::ZoomToTarget> {
    CameraZoomToTargetType targetType = CameraZoomToTargetType::Caster;
    Vector2 offset{};  // for a caster facing left
    bool followTargetFacingDirection = false;
    float easingDuration = 0;
    float holdingDuration = 0;
    float zoomLevel = 1;
    float endDuration = 0;
};

struct CameraCinematicMoveToRelativePosition : CameraFxOf<CameraFxType::CinematicMoveToRelativePosition> {
    Vector2 relativePos{};  // for a caster facing right
    CameraEase easeType = CameraEase::EaseInOut;
    float durationInSeconds = 0;
};

}
