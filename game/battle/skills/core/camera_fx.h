#pragma once
#include "engine/render/battle_camera.h"
#include "game/battle/skills/core/skill_terms.h"
#include "game/battle/skills/data/authored_terms.h"
#include "game/battle/terms/camera_terms.h"

namespace battle {

// What a CameraFx frame or a hit asks of the battle camera; the environment plays it. A skill's text fills the FIELDs,
// and puts "Config" behind the name of a record.
struct CameraFx : Object {
    RECORD(CameraFx)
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

protected:
    explicit CameraFx(CameraFxType type) : type(type) {}
};

template <CameraFxType Type>
struct CameraFxOf : CameraFx {
    static constexpr CameraFxType kind = Type;
    CameraFxOf() : CameraFx(Type) {}
};

struct CameraShake : CameraFxOf<CameraFxType::Shake> {
    RECORD(CameraShake, CameraFx)
    FIELD(Vector2, cameraFxStrength);
    FIELD(float, cameraFxDuration) = 0;
    FIELD(int, cameraFxVibrato) = 0;
    FIELD(float, cameraFxSmoothness) = 0;
    FIELD(float, cameraFxRandomness) = 0;
    FIELD(bool, cameraFxUseRandomInitialAngel) = false;
    FIELD(Vector3, cameraFxRotation);
    CameraAccessLevel cameraAccessLevel = CameraAccessLevel::Skill;
};

struct CameraSlowMotion : CameraFxOf<CameraFxType::SlowMotion> {
    RECORD(CameraSlowMotion, CameraFx)
    FIELD(float, timeScale) = 0;
    FIELD(int, endFrame) = 0;    // of a frame: how many authored frames it lasts
    FIELD(float, duration) = 0;  // real time; of a frame it follows from endFrame
};

struct CameraZoomToTarget : CameraFxOf<CameraFxType::ZoomToTarget> {
    RECORD(CameraZoomToTarget, CameraFx)
    FIELD(CameraZoomToTargetType, targetType, NameOf<CameraZoomToTargetType>{}) = CameraZoomToTargetType::Caster;
    FIELD(Vector2, offset);  // for a caster facing left
    FIELD(bool, followTargetFacingDirection) = false;
    FIELD(float, easingDuration) = 0;
    FIELD(float, holdingDuration) = 0;
    FIELD(float, zoomLevel) = 0;
    FIELD(float, endDuration) = 0;
};

struct CameraCinematicMoveToRelativePosition : CameraFxOf<CameraFxType::CinematicMoveToRelativePosition> {
    RECORD(CameraCinematicMoveToRelativePosition, CameraFx)
    FIELD(Vector2, relativePos);  // for a caster facing right
    FIELD(CameraEase, easeType) = CameraEase::EaseInOut;
    FIELD(float, durationInSeconds) = 0;
};

}
