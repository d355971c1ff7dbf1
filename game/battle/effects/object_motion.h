#pragma once
#include "engine/render/render.h"

namespace engine {
class ParticleSystem;
}

// Components for templates that turn, move, bob or scroll their object, all in game time.
namespace battle {
using namespace engine;

ENUM(MotionSpace, World = 0, Self)

// An even motion that begins anew from its first place whenever its object is shown.
class BaseTransformation : public Component {
    RECORD(BaseTransformation, Component)
    FIELD(Vector3, axis);
    FIELD(MotionSpace, space) = MotionSpace::Self;
    FIELD(float, duration) = 0;
    FIELD(Ref<GameObject>, trans);  // none: its own object

protected:
    void OnEnable() override;
    void OnStart() override;
    bool InWorld() const { return space == MotionSpace::World; }
    float PerSecond(float amount) const { return duration != 0 ? amount / duration : 0; }
    virtual void Remember() = 0;
    virtual void Restore() = 0;

private:
    bool isCreated = false;
};

class RotateTransform : public BaseTransformation {
    RECORD(RotateTransform, BaseTransformation)
    FIELD(float, cycles) = 0;  // in each duration

protected:
    void Remember() override;
    void Restore() override;
    void OnFrame() override;

private:
    float speed = 0;
    Quaternion startRot;
};

class MoveTransform : public BaseTransformation {
    RECORD(MoveTransform, BaseTransformation)
    FIELD(float, distance) = 0;  // in each duration

protected:
    void Remember() override;
    void Restore() override;
    void OnFrame() override;

private:
    float speed = 0;
    Vector3 startPos;
};

// Turns about its upright axis.
class RotationAround : public Component {
    RECORD(RotationAround, Component)
    FIELD(float, rotationSpeed) = 0;  // quarter turns a second

protected:
    void OnFrame() override;
};

// Turns slowly about its upright axis, as on a display stand.
class Show : public Component {
    RECORD(Show, Component)
protected:
    void OnFrame() override;
};

class MoveAroundPoint : public Component {
    RECORD(MoveAroundPoint, Component)
    FIELD(float, RotateSpeed) = 5;  // radians a second, clockwise
    FIELD(float, Radius) = 0.1f;
    FIELD(Vector2, center);

protected:
    void OnFrame() override;

private:
    float angle = 0;
};

// Stands upright however its parents are turned, so that what falls from it falls down.
class KeepUpright : public Component {
    RECORD(KeepUpright, Component)
protected:
    void OnLateFrame() override { gameObject->SetRotation({}); }
};

// Bobs about the height at which it starts.
class FloatBehavior : public Component {
    RECORD(FloatBehavior, Component)
    FIELD(float, floatStrength) = 0.3f;
    FIELD(float, speedMultiply) = 1;
    FIELD(bool, enable) = true;
    FIELD(float, time) = 0;
    void DisableFloating() { enable = false; }

protected:
    void OnStart() override { startHeight = gameObject->Position().y; }
    void OnFrame() override;

private:
    float startHeight = 0;
};

// Scrolls a sprite, and takes it back to the right when it has left the view.
class BackgroundRepeater : public Component {
    RECORD(BackgroundRepeater, Component)
    FIELD(Vector3, velocity) = Vector3(-2, 0, 0);

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    Vector3 size;
    float spriteWidth = 0;
};

// The speed of its object's default clip.
class AnimationSpeedControl : public Component {
    RECORD(AnimationSpeedControl, Component)
    FIELD(float, speed) = 2;

protected:
    void OnCreate() override;
};

// Plays the start animation of the skeletal player below it once, whenever it is shown.
class AutoRestartAnimation : public Component {
    RECORD(AutoRestartAnimation, Component)
protected:
    void OnEnable() override;
};

// For trying an effect out: the space key shows it until its particles have died.
class PlayAnimOnKeyUp : public Component {
    RECORD(PlayAnimOnKeyUp, Component)
    FIELD(Ref<GameObject>, mainProjectile);
    FIELD(Ref<ParticleSystem>, mainParticleSystem);

protected:
    void OnFrame() override;
};

}
