/*
 * Mirrors an effect or aims it along a velocity, by changing its transform or the start values of
 * its first particle system. Flip works on the present values, while Undo writes back those noted
 * at creation or at the last replacement. A flip therefore has to be undone before the next one,
 * or the second would cancel the first or save an already flipped value.
 */
#include "game/battle/effects/particle_rotation.h"

namespace battle {

static Registered<ParticleRotation> registered;

void ParticleRotation::OnCreate() {
    restScale = gameObject->LocalScale();
    restAngles = gameObject->LocalEulerAngles();
}

void ParticleRotation::Flip() {
    Vector3 scale = gameObject->LocalScale(), angles = gameObject->LocalEulerAngles();
    switch (mode) {
        case FLIP_MODE::FLIP: return gameObject->SetLocalScale({-scale.x, scale.y, scale.z});
        case FLIP_MODE::ROTATION_TRANSFORM: return gameObject->SetLocalEulerAngles(angles + Vector3(0, 180));
        case FLIP_MODE::ROTATION_PARTICLE:
        case FLIP_MODE::ROTATION_WITH_STARTSPEED: return FlipParticles();
        case FLIP_MODE::FLIP_SCALE_AND_ROTATION:
            gameObject->SetLocalScale(Scale(scale, axisFlip));
            return gameObject->SetLocalEulerAngles(angles + axisRotation * 180);
        case FLIP_MODE::NATIVE_BONE_FOLLOWER: return;
    }
}

void ParticleRotation::FlipParticles() {
    auto system = GetBelow<ParticleSystem>();
    if (!system) return;
    if (mode == FLIP_MODE::ROTATION_WITH_STARTSPEED)
        return startSpeed.Replace(system, &ParticleSystem::startSpeed, system->startSpeed * -1);
    // Start rotation about x or y marks a system that turns in space; there the half turn goes to
    // the y part, otherwise to the plain rotation. The old range is replaced, not added to.
    bool inSpace = system->startRotationX != Range{} || system->startRotationY != Range{};
    auto turned = inSpace ? &ParticleSystem::startRotationY : &ParticleSystem::startRotation;
    startRotation.Replace(system, turned, {180, 180});
}

void ParticleRotation::Rotate(Vector2 velocity) {
    gameObject->SetEulerAngles({});
    auto system = GetBelow<ParticleSystem>();
    if (!system) return;
    float angle = Angle({-1, 0}, velocity);
    // Flying up and left at (-1, 1) gives an angle of 45 and a turn of -45, which tilts the
    // left-pointing effect upward.
    float turn = velocity.y > 0 ? -angle : angle;
    bool toTheRight = velocity.x > 0;
    if (!toTheRight || system->kind == ParticleKind::Stretched) return gameObject->SetEulerAngles({0, 0, turn});
    // For (1, 1) the turn is -135, so the mesh is turned about y and tilted by -45.
    if (system->kind == ParticleKind::Mesh) return gameObject->SetEulerAngles({0, 180, -(turn + 180)});
    gameObject->SetEulerAngles({0, 0, -turn});
    // ROTATION_TRANSFORM would add a half turn to the angles just set, so it is left out.
    if (mode != FLIP_MODE::ROTATION_TRANSFORM) Flip();
}

void ParticleRotation::ResetAllFlips() {
    // Stops before NATIVE_BONE_FOLLOWER, for which Flip changes nothing. Going through the other
    // modes also clears the angles that Rotate has set.
    for (int each = 0; each < int(FLIP_MODE::NATIVE_BONE_FOLLOWER); ++each) Undo(FLIP_MODE(each));
}

void ParticleRotation::Undo(FLIP_MODE of) {
    bool both = of == FLIP_MODE::FLIP_SCALE_AND_ROTATION;
    if (both || of == FLIP_MODE::FLIP) gameObject->SetLocalScale(restScale);
    if (both || of == FLIP_MODE::ROTATION_TRANSFORM) gameObject->SetLocalEulerAngles(restAngles);
    if (of == FLIP_MODE::ROTATION_PARTICLE) startRotation.Restore();
    if (of == FLIP_MODE::ROTATION_WITH_STARTSPEED) startSpeed.Restore();
}

void ParticleRotation::Saved::Replace(const Ref<ParticleSystem>& of, Range ParticleSystem::*which, Range with) {
    system = of;
    member = which;
    value = std::exchange((*of).*which, with);
}

void ParticleRotation::Saved::Restore() const {
    if (system) (*system).*member = value;
}

}
