#pragma once
#include "engine/io/audio.h"
#include "engine/render/clips.h"
#include "engine/scene/tween.h"
#include "game/battle/camera/camera_controls.h"

namespace dungeon {
using namespace engine;
using namespace battle;

// Its moments are frames, at thirty a second.
struct MyShakeCameraData {
    RECORD(MyShakeCameraData)
    FIELD(int, startAtFrame) = 0;
    FIELD(ShakeCameraData, shake);
    bool IsActivated = false;
};

struct SoundFx {
    RECORD(SoundFx)
    FIELD(int, startAtFrame) = 0;
    FIELD(Ref<AudioClip>, sfx);
    FIELD(float, volume) = 1;
    bool IsPlayed = false;
};

struct ShardTuning {
    RECORD(ShardTuning)
    FIELD(int, slowMotionStartFrame) = 0;
    FIELD(int, slowMotionDurationInFrames) = 0;  // of real time
    FIELD(float, slowMotionTimeScale) = 0;

    FIELD(int, moveTowardCornerDurationInFrames) = 0;
    FIELD(float, lookatSpeed) = 0;
    FIELD(Easing, progressFuncName) = Easing::QuadIn;
    FIELD(Easing, xAxisFuncName) = Easing::QuadIn;
    FIELD(Easing, yAxisFuncName) = Easing::QuadIn;
    FIELD(int, moveTowardTargetStartFrame) = 0;
    FIELD(int, moveTowardTargetDurationInFrames) = 0;

    FIELD(int, shakeStartFrame) = 0;
    FIELD(int, shakeDurationInFrames) = 0;
    FIELD(float, shake_intensity) = 0.1f;
    FIELD(float, shake_decay) = 0.002f;
    FIELD(int, scaleStartFrame) = 0;
    FIELD(int, scaleDurationInFrames) = 0;
    FIELD(Vector3, scaleTo);

    FIELD(int, hitVfxPlayAtFrame) = 0;
    FIELD(int, hitVfxLoopPlayAtFrame) = 0;
    FIELD(int, camZoom1AtFrame) = 0;
    FIELD(float, camZoom1EaseInDuration) = 1;
    FIELD(float, camZoom1HoldDuration) = 1;
    FIELD(float, camZoom1Zoom) = 1;
    FIELD(float, camZoom2EaseInDuration) = 1;
    FIELD(float, camZoom2HoldDuration) = 1;
    FIELD(float, camZoom2Zoom) = 1;
    FIELD(float, camZoom1EndDuration) = 1;

    FIELD(int, stopAnimationAtFrame) = 0;
    FIELD(int, stopAnimationTransitionDurationInFrames) = 0;
    FIELD(Vector3, bodyShardScaleFrom);
    FIELD(Vector3, bodyShardScaleTo);
    FIELD(int, bodyShardScaleDurationInFrames) = 0;
    FIELD(int, anchorDisappearAtFrame) = 0;
    FIELD(int, endAtFrame) = 0;

    FIELD(std::vector<MyShakeCameraData>, shakeCameraDatas);
    FIELD(std::vector<SoundFx>, soundFxs);
};

// A memory shard finds the hero: it glides to a corner, draws back and plunges into his chest, while he freezes and the
// camera closes in. For developers the space key plays it again, without slow motion and sounds.
class EaseMove : public Component {
    RECORD(EaseMove, Component)
    FIELD(ShardTuning, tuning);
    FIELD(Vector3, destinationCenterOffset);  // for code that works out the destination
    Ref<GameObject> target;                   // the hero's model
    Ref<GameObject> shard;                    // its first child is what one sees
    Vector3 startPosition;
    Vector3 destination;     // the corner
    Ref<GameObject> camera;  // is shaken in place of the entity's, when there is one
    Ref<Entity> cameraEntity;
    Callback<> onEnd;

    void Replay();
    void MoveTowardCorner(float dt);

protected:
    // A hero who lacks one of the zoom's joints is zoomed at by his chest, and without that by his feet.
    virtual const char* ChestJointName() const { return "spine02_joint"; }
    virtual const char* CamZoom1AtJoint() const { return "spine01_joint"; }
    virtual const char* CamZoom2AtJoint() const { return "R_eye"; }

    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override { EndSlowMotion(); }

private:
    struct Action {
        float duration = 0;
        float elapsed = 0;
        bool finish = false;
        float Progress() const { return duration > 0 ? std::clamp(elapsed / duration, 0.0f, 1.0f) : 1; }
        bool Advance(float dt);  // false once it is over; the step after its end still counts
    };
    // What a replay begins anew.
    struct Take {
        float elapsed = 0;
        Action corner, dive, shake, scale, stop;
        Vector3 lookAtPosition, chest;
        float shakeRadius = 0;
        bool hasHit = false, hasLoop = false, hasZoomed = false, hasReleased = false, hasEnded = false;
    };

    void BeginTake();
    bool IsPast(int frame) const;
    bool PassOnce(int frame, bool& passed) const;  // true at the first call after that frame
    Ref<GameObject> FindJoint(std::string_view name) const;
    Ref<GameObject> Chest() const;
    Ref<ClipPlayer> Clips() const { return target->GetBelow<ClipPlayer>(); }

    void MoveShard(float dt);
    void Dive(float dt);
    void Shake(float dt);
    void OnReachTarget();
    static Routine Scale(Ref<GameObject> object, Vector3 to, float duration);
    void CamZoom();
    void StopAnimation(float dt);
    void ReleaseHero();
    void RemoveEffects();
    void PlayCues();
    Routine SlowMotion();
    void EndSlowMotion();

    Take take;
    Vector3 startUp, startScale;
    Ref<GameObject> appearVfx, hitVfx, hitVfxLoop, anchorPrefab;  // templates
    Ref<GameObject> anchor, hitLoop;
    bool hasAppeared = false, hasSlowed = false;
    std::optional<float> usualTimeScale;  // during the slow motion
};

class EaseMoveChar2 : public EaseMove {
    RECORD(EaseMoveChar2, EaseMove)
protected:
    const char* ChestJointName() const override { return "Chest_M"; }
    const char* CamZoom1AtJoint() const override { return "Hip_R"; }
    const char* CamZoom2AtJoint() const override { return "Eye"; }
};

class EaseMoveChar3 : public EaseMoveChar2 {
    RECORD(EaseMoveChar3, EaseMoveChar2)
protected:
    const char* ChestJointName() const override { return "MemoryShardAnchor"; }
};

}
