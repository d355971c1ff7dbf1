/*
 * Plays a scene in which a shard flies to a corner, dives into the target's chest, shackles it and
 * lets it go. OnFrame adds up the time and compares it with frame numbers from the tuning:
 * movements run on from their start frame, single events fire once. The state of one run lies in
 * take, which BeginTake replaces whole; what lies outside it survives a replay unless reset by
 * hand. Slow motion and the anchor's growth run beside this as routines.
 */
#include "game/dungeon/shards/ease_move.h"
#include "engine/core/log.h"
#include "engine/io/input.h"
#include "game/app/build_config.h"
#include "game/app/chance.h"
#include "game/app/signals.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/effects/effect_table.h"
#include "game/ui_services/scene_loader.h"
#include "game/ui_services/sound_manager.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace dungeon {
namespace {

constexpr int byGameClock = 2;

// Tuning counts frames at 30 a second whatever the real frame rate: 45 frames are 1.5 seconds.
float SecondsOf(int frames) { return float(frames) / 30; }

Ref<GameObject> LoadEffect(EffectPathIndex index) {
    return ui_services::Utils::LoadGameObject(HackToolsForEffector::Get()->GetEffectPath(index));
}

Ref<GameObject> ShowEffect(const Ref<GameObject>& prefab, const Vector3& place) {
    // The copy stays inactive until it is placed, so the effect does not start at the prefab's
    // position.
    auto effect = CopyInactive(prefab);
    effect->SetPosition(place);
    effect->SetActive(true);
    return effect;
}

void ScaleTime(float scale) { app::SignalManager::Get<ui_services::ScaleGameTimeSignal>()->Dispatch(scale); }

Ref<GameObject> FindActive(const Ref<GameObject>& object, std::string_view name) {
    if (object->name == name) return object;
    for (auto& child : object->Children())
        if (auto found = child->ActiveSelf() ? FindActive(child, name) : nullptr) return found;
    return {};
}

CinematicTargetData StopAt(const Ref<GameObject>& joint, float easeIn, float hold, float zoom) {
    CinematicTargetData stop(joint->Position());
    stop.EaseInDuration = easeIn;
    stop.HoldDuration = hold;
    stop.Zoom = zoom;
    stop.o->SetParent(joint);
    // Clearing the offset after parenting puts the stop on the joint, which it then follows.
    stop.o->SetLocalPosition({});
    return stop;
}

const Registered<EaseMove, EaseMoveChar2, EaseMoveChar3> registered;

}

// The end is tested before dt is added, so one more step is granted after the duration is reached
// and the final state gets drawn. With duration 0.1 and dt 0.04, four calls return true and the
// fifth false.
bool EaseMove::Action::Advance(float dt) {
    if (finish) return false;
    finish = elapsed >= duration;
    elapsed += dt;
    return true;
}

// ---- The timeline

void EaseMove::OnStart() {
    appearVfx = LoadEffect(EffectPathIndex::MemoryShardAppear);
    hitVfx = LoadEffect(EffectPathIndex::MemoryShardHit);
    hitVfxLoop = LoadEffect(EffectPathIndex::MemoryShardHitLoop);
    anchorPrefab = LoadEffect(EffectPathIndex::MemoryShardAnchor);
    startUp = shard->Up();
    startScale = shard->LocalScale();
    BeginTake();
}

void EaseMove::BeginTake() {
    // Target and chest positions are sampled once, so the shard flies to where the target stood at
    // the start. The flags hasSlowed and hasAppeared are not part of take: a replay does not slow
    // time again.
    take = {.corner = {SecondsOf(tuning.moveTowardCornerDurationInFrames)},
            .dive = {SecondsOf(tuning.moveTowardTargetDurationInFrames)},
            .shake = {SecondsOf(tuning.shakeDurationInFrames)},
            .scale = {SecondsOf(tuning.scaleDurationInFrames)},
            .stop = {SecondsOf(tuning.stopAnimationTransitionDurationInFrames)},
            .lookAtPosition = target->Position(),
            .chest = Chest()->Position(),
            .shakeRadius = tuning.shake_intensity};
    shard->SetUp(startUp);
}

void EaseMove::OnFrame() {
    const float dt = Time::Delta();
    // Time is added first, so the checks below see this frame included. A long frame may pass
    // several marks at once; their events still fire, in the order written here.
    take.elapsed += dt;
    if (PassOnce(tuning.slowMotionStartFrame, hasSlowed)) StartTask(SlowMotion());
    if (!std::exchange(hasAppeared, true)) ShowEffect(appearVfx, startPosition);
    MoveShard(dt);
    if (PassOnce(tuning.hitVfxPlayAtFrame, take.hasHit)) ShowEffect(hitVfx, Chest()->Position());
    if (PassOnce(tuning.hitVfxLoopPlayAtFrame, take.hasLoop)) hitLoop = ShowEffect(hitVfxLoop, target->Position());
    if (PassOnce(tuning.camZoom1AtFrame, take.hasZoomed)) CamZoom();
    if (IsPast(tuning.stopAnimationAtFrame)) StopAnimation(dt);
    if (PassOnce(tuning.anchorDisappearAtFrame, take.hasReleased)) ReleaseHero();
    PlayCues();
    if (PassOnce(tuning.endAtFrame, take.hasEnded)) onEnd();
    if (Input::Released("Space") && app::BuildConfig::IsDevelopment()) Replay();
}

void EaseMove::Replay() {
    Clips()->Play("Idle");
    RemoveEffects();
    shard->Child(0)->SetActive(true);
    BeginTake();
    shard->SetLocalScale(startScale);
    ShowEffect(appearVfx, startPosition);
    // These flags live in the tuning, so a new take does not clear them.
    for (auto& cue : tuning.shakeCameraDatas) cue.IsActivated = false;
}

bool EaseMove::IsPast(int frame) const { return take.elapsed > SecondsOf(frame); }
// The flag is set only once the time has come, for && stops at a mark not yet reached. A mark at
// 30 fires on the first frame whose elapsed time exceeds 1 second.
bool EaseMove::PassOnce(int frame, bool& passed) const { return IsPast(frame) && !std::exchange(passed, true); }

Ref<GameObject> EaseMove::FindJoint(std::string_view name) const {
    auto joint = FindActive(target, name);
    // Chest in turn falls back to the target itself, so a missing joint shifts the view instead of
    // giving null.
    return joint ? joint : Chest();
}

Ref<GameObject> EaseMove::Chest() const {
    auto chest = FindActive(target, ChestJointName());
    return chest ? chest : target;
}

// ---- The shard

void EaseMove::MoveShard(float dt) {
    // Order counts where phases overlap: both moves set the absolute position, so Dive overrides
    // the corner move.
    MoveTowardCorner(dt);
    if (IsPast(tuning.moveTowardTargetStartFrame)) Dive(dt);
    if (IsPast(tuning.shakeStartFrame)) Shake(dt);
    if (IsPast(tuning.scaleStartFrame) && take.scale.Advance(dt))
        shard->SetLocalScale(Lerp(startScale, tuning.scaleTo, take.scale.Progress()));
}

void EaseMove::MoveTowardCorner(float dt) {
    Action& move = take.corner;
    if (move.finish) return;
    move.elapsed += dt;
    move.finish = move.elapsed >= move.duration;
    // Easing is applied to the time first, then to x and y separately; z gets only the first. The
    // turn uses the raw progress: with lookatSpeed 2 its blend reaches 1 half way.
    const float progress = Ease(tuning.progressFuncName, move.Progress());
    shard->SetPosition({Ease(tuning.xAxisFuncName, startPosition.x, destination.x, progress),
                        Ease(tuning.yAxisFuncName, startPosition.y, destination.y, progress),
                        Lerp(startPosition.z, destination.z, progress)});
    shard->SetUp(Lerp(startUp, take.lookAtPosition - destination, move.Progress() * tuning.lookatSpeed));
}

void EaseMove::Dive(float dt) {
    take.dive.elapsed += dt;
    const float progress = take.dive.Progress();
    const float cubed = progress * progress * progress;
    shard->SetPosition(destination + (take.chest - destination) * Ease(Easing::BackInFar, cubed));
    // Cubing delays the dive: at half time cubed is 0.125. The test for exactly 1 relies on
    // Progress stopping at 1. OnReachTarget runs once, while the position is still set on later
    // frames.
    if (cubed == 1 && !std::exchange(take.dive.finish, true)) OnReachTarget();
}

void EaseMove::Shake(float dt) {
    Action& shake = take.shake;
    shake.elapsed += dt;
    if (shake.finish) return;
    shake.finish = shake.elapsed >= shake.duration;
    if (shake.finish) return shard->Child(0)->SetLocalPosition({});
    // The offset goes to the child, not to the shard, so the shaking does not disturb the flight
    // path.
    shard->Child(0)->SetLocalPosition(app::RandomEx::InsideUnitSphere() * take.shakeRadius);
    take.shakeRadius -= tuning.shake_decay;
}

// ---- The hero

void EaseMove::OnReachTarget() {
    shard->Child(0)->SetActive(false);
    // Searched without Chest's fallback: if the joint is missing, no anchor is attached, yet the
    // animation still changes.
    if (auto chest = FindActive(target, ChestJointName())) {
        anchor = Copy(anchorPrefab, chest);
        anchor->SetLocalPosition({});
        anchor->SetLocalEulerAngles({});
        anchor->SetLocalScale(tuning.bodyShardScaleFrom);
        StartTask(Scale(anchor, tuning.bodyShardScaleTo, SecondsOf(tuning.bodyShardScaleDurationInFrames)));
    }
    Clips()->CrossFade("Shackle", 0.1f);
}

Routine EaseMove::Scale(Ref<GameObject> object, Vector3 to, float duration) {
    const Vector3 from = object->LocalScale();
    Action growth{duration};
    do {
        co_yield EndOfFrame{};
        // RemoveEffects may have destroyed the anchor during the wait.
        if (!object) co_return;
        growth.elapsed += Time::Delta();
        object->SetLocalScale(Lerp(from, to, growth.Progress()));
    } while (growth.elapsed < duration);
}

void EaseMove::StopAnimation(float dt) {
    if (take.stop.Advance(dt)) Clips()->Find("Shackle")->speed = Lerp(1, 0, take.stop.Progress());
}

void EaseMove::ReleaseHero() {
    RemoveEffects();
    Clips()->CrossFade("Idle");
    ShowEffect(LoadEffect(EffectPathIndex::MemoryShardDisappear), Chest()->Position());
}

void EaseMove::RemoveEffects() {
    for (auto& effect : {anchor, hitLoop})
        if (effect) effect->Destroy();
}

// ---- Camera, sound and time

void EaseMove::CamZoom() {
    if (!cameraEntity) return;
    std::vector stops{StopAt(FindJoint(CamZoom1AtJoint()), tuning.camZoom1EaseInDuration, tuning.camZoom1HoldDuration,
                             tuning.camZoom1Zoom),
                      StopAt(FindJoint(CamZoom2AtJoint()), tuning.camZoom2EaseInDuration, tuning.camZoom2HoldDuration,
                             tuning.camZoom2Zoom)};
    cameraEntity->GetComponent<CameraComponent>()->AddControl(Make<CinematicCameraControl>(
        CameraAccessLevel::Skill, stops, tuning.camZoom1EndDuration, CameraEase::EaseOut, Callback<>(), byGameClock));
}

void EaseMove::PlayCues() {
    for (auto& cue : tuning.shakeCameraDatas) {
        if (!PassOnce(cue.startAtFrame, cue.IsActivated)) continue;
        auto own = camera ? camera->Get<BattleCamera>() : nullptr;
        (own ? own : cameraEntity->GetComponent<CameraComponent>()->Controller())->Shake(cue.shake.ToShake());
    }
    for (auto& cue : tuning.soundFxs) {
        if (!PassOnce(cue.startAtFrame, cue.IsPlayed)) continue;
        app::Service::Get<ui_services::SoundManager>()->PlaySfx(cue.sfx->path, cue.volume);
        Log("play sfx");
    }
}

Routine EaseMove::SlowMotion() {
    usualTimeScale = ui_services::GameTimeScale::WithoutSlowMotion();  // a killing blow's may still run
    ScaleTime(tuning.slowMotionTimeScale);
    // Waits in real time, since game time is itself slowed: 30 frames last 1 second at whatever
    // scale.
    co_yield RealSeconds{SecondsOf(tuning.slowMotionDurationInFrames)};
    EndSlowMotion();
}

void EaseMove::EndSlowMotion() {
    // Emptying the saved value makes a second call do nothing.
    if (auto scale = std::exchange(usualTimeScale, {})) ScaleTime(*scale);
}

}
