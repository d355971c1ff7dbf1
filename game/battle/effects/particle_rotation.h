#pragma once
#include "engine/render/particles.h"

namespace battle {
using namespace engine;

ENUM(FLIP_MODE, FLIP = 0, ROTATION_TRANSFORM, ROTATION_PARTICLE, ROTATION_WITH_STARTSPEED, FLIP_SCALE_AND_ROTATION,
     NATIVE_BONE_FOLLOWER)

// On an effect: turns it toward its caster's facing or along its flight, and back before it is used again.
class ParticleRotation : public Component {
    RECORD(ParticleRotation, Component)
    FIELD(FLIP_MODE, mode) = FLIP_MODE::FLIP;
    FIELD(Vector3, axisFlip) = Vector3(-1, 1, 1);     // factors of the scale
    FIELD(Vector3, axisRotation) = Vector3(0, 1, 0);  // half turns, for FLIP_SCALE_AND_ROTATION

    void Flip();
    void Rotate(Vector2 velocity);  // unturned, it flies to the left
    void ResetFlip() { Undo(mode); }
    void ResetAllFlips();

protected:
    void OnCreate() override;

private:
    // A value of the first particle system as it was before the last flip.
    struct Saved {
        Ref<ParticleSystem> system;
        Range ParticleSystem::*member = nullptr;
        Range value;
        void Replace(const Ref<ParticleSystem>& of, Range ParticleSystem::*which, Range with);
        void Restore() const;
    };
    void Undo(FLIP_MODE of);
    void FlipParticles();

    Vector3 restScale{1, 1, 1}, restAngles;
    Saved startRotation, startSpeed;
};

}
