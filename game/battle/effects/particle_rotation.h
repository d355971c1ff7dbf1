#pragma once
#include "engine/scene/scene.h"

namespace battle {
using namespace engine;

ENUM(FLIP_MODE, FLIP = 0, ROTATION_TRANSFORM, ROTATION_PARTICLE, ROTATION_WITH_STARTSPEED, FLIP_SCALE_AND_ROTATION,
     NATIVE_BONE_FOLLOWER)

// On an effect: how it is turned toward its caster's facing.
// TODO(fight): flipping, turning along a velocity, and the registration for templates
class ParticleRotation : public Component {
    RECORD(ParticleRotation, Component)
    FIELD(FLIP_MODE, mode) = FLIP_MODE::FLIP;
    FIELD(Vector3, axisFlip) = Vector3(-1, 1, 1);
    FIELD(Vector3, axisRotation) = Vector3(0, 1, 0);
};

}
