#pragma once
#include "engine/core/describe.h"

namespace battle {

// Who may take the camera from whom: higher levels win.
ENUM(CameraAccessLevel, AI = 0, Manual, Skill, God)

ENUM(ShakeCameraConfigId, Critical = 0, Skill, Resurrection, BossAppearInTutorial)

}
