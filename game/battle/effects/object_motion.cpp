/*
 * Turns, shifts, bobs and scrolls objects a little in each frame, by amounts scaled with
 * Time::Delta(). The two motions built on BaseTransformation note their speed and first pose on
 * starting, and go back to that pose when they are enabled again. The other movers keep little
 * more than a running angle, a time or a measured size. The last three components drive clips, a
 * skeletal animation and particles instead of a place.
 */
#include "game/battle/effects/object_motion.h"
#include "engine/core/time.h"
#include "engine/io/input.h"
#include "engine/render/camera.h"
#include "engine/render/clips.h"
#include "engine/render/particles.h"
#include "engine/render/world_renderers.h"

namespace battle {

static Registered<RotateTransform, MoveTransform, RotationAround, Show, MoveAroundPoint, KeepUpright, FloatBehavior,
                  BackgroundRepeater, AnimationSpeedControl, AutoRestartAnimation, PlayAnimOnKeyUp>
    registered;

void BaseTransformation::OnEnable() {
    if (!trans) trans = gameObject;
    // On the first enabling no pose has been remembered yet, so restoring would overwrite the
    // object's placement with the default one.
    if (isCreated) Restore();
}

void BaseTransformation::OnStart() {
    Remember();
    isCreated = true;
}

void RotateTransform::Remember() {
    // Two cycles in a duration of 4 make 720 / 4 = 180 degrees a second; a duration of 0 gives no
    // motion.
    speed = PerSecond(cycles * 360);
    startRot = InWorld() ? trans->Rotation() : trans->LocalRotation();
}

void RotateTransform::Restore() {
    if (InWorld()) trans->SetRotation(startRot);
    else trans->SetLocalRotation(startRot);
}

void RotateTransform::OnFrame() { trans->Rotate(axis, speed * Time::Delta(), InWorld()); }

void MoveTransform::Remember() {
    speed = PerSecond(distance);
    startPos = InWorld() ? trans->Position() : trans->LocalPosition();
}

void MoveTransform::Restore() {
    if (InWorld()) trans->SetPosition(startPos);
    else trans->SetLocalPosition(startPos);
}

void MoveTransform::OnFrame() {
    Vector3 way = axis * (speed * Time::Delta());
    // In Self space the way follows the present rotation, so an object that also turns flies a
    // curve. axis is not normalized here: its length multiplies the speed.
    trans->SetPosition(trans->Position() + (InWorld() ? way : trans->Rotation() * way));
}

void RotationAround::OnFrame() { gameObject->Rotate({0, 1, 0}, Time::Delta() * rotationSpeed * 90); }

void Show::OnFrame() { gameObject->Rotate({0, 1, 0}, Time::Delta() * 50); }

void MoveAroundPoint::OnFrame() {
    angle += RotateSpeed * Time::Delta();
    gameObject->SetLocalPosition(center + Vector2{std::sin(angle), std::cos(angle)} * Radius);
}

void FloatBehavior::OnFrame() {
    if (!enable) return;
    time += Time::Delta() * speedMultiply;
    Vector3 place = gameObject->Position();
    // Only the height is overwritten; x and z are read afresh, so something else may move the
    // object sideways meanwhile.
    gameObject->SetPosition({place.x, startHeight + floatStrength * std::sin(time), place.z});
}

void BackgroundRepeater::OnStart() {
    auto sprite = Get<SpriteRenderer>();
    spriteWidth = sprite->Size().x * gameObject->LocalScale().x;
    size = sprite->WorldBounds().Size();
}

void BackgroundRepeater::OnFrame() {
    Vector3 place = gameObject->Position();
    Bounds bounds;
    bounds.Add(place - size / 2);
    bounds.Add(place + size / 2);
    auto camera = Camera::Main();
    // A sprite 10 wide jumps 16 to the right. Without a main camera it just goes on scrolling.
    if (camera && !camera->Sees(bounds)) place.x += spriteWidth * 1.6f;
    gameObject->SetPosition(place + velocity * Time::Delta());
}

void AnimationSpeedControl::OnCreate() {
    auto player = Get<ClipPlayer>();
    player->Find(player->DefaultName())->speed = speed;
}

void AutoRestartAnimation::OnEnable() {
    auto player = GetBelow<SkeletalPlayer>(true);
    if (player && !player->startAnimation.empty()) player->Set(player->startAnimation, false);
}

void PlayAnimOnKeyUp::OnFrame() {
    if (Input::Released("Space")) mainProjectile->SetActive(true);
    if (!mainParticleSystem->IsAlive()) mainProjectile->SetActive(false);
}

}
