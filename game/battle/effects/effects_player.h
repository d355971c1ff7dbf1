#pragma once
#include "engine/scene/scene.h"

namespace engine {
class ClipPlayer;
}

namespace battle {
using namespace engine;

// Frames count from the start of an animation, 30 a second.
struct EffectConfig {
    RECORD(EffectConfig)
    FIELD(int, frame) = 0;
    FIELD(std::string, vfxPrefabPath);
    FIELD(bool, playOnGround) = false;
};

struct AnimationConfig {
    RECORD(AnimationConfig)
    FIELD(std::string, animationName);
    FIELD(std::vector<EffectConfig>, effectConfigs);
};

struct SlowMotionConfig {
    RECORD(SlowMotionConfig)
    FIELD(int, frame) = 0;
    FIELD(float, timeScale) = 1;
    FIELD(float, scaleDuration) = 1;  // in real time
};

struct CameraAnimationConfig {
    RECORD(CameraAnimationConfig)
    struct CameraShakeConfig {
        RECORD(CameraShakeConfig)
        FIELD(int, frame) = 0;
        FIELD(Vector2, cameraFxStrength);
        FIELD(float, cameraFxDuration) = 0;
        FIELD(int, cameraFxVibrato) = 0;
        FIELD(float, cameraFxSmoothness) = 0;
        FIELD(float, cameraFxRandomness) = 0;
        FIELD(bool, cameraFxUseRandomInitialAngel) = false;
        FIELD(Vector3, cameraFxRotation);
    };
    FIELD(std::string, animationName);
    FIELD(std::vector<CameraShakeConfig>, cameraShakeConfigs);
    FIELD(std::vector<SlowMotionConfig>, slowMotionConfigs);
};

ENUM(AnimationMode, Skeletal2D = 0, Animation3D)

// On a character: the effects, shakes and slow motions of its animations. A clip player's model tells only of "Die".
class EffectFollowAnimationConfig : public Component {
    RECORD(EffectFollowAnimationConfig, Component)
    FIELD(AnimationMode, animMode) = AnimationMode::Skeletal2D;
    FIELD(std::vector<AnimationConfig>, animationConfigs);
    FIELD(std::vector<CameraAnimationConfig>, cameraAnimationConfigs);

    std::vector<std::string> AnimationNames() const;
    int IndexOfAnimation(const std::string& name) const;  // raises
};

// Plays all that. What one start has scheduled comes even if another animation has begun since.
class EffectsPlayer : public RegionObject {
public:
    explicit EffectsPlayer(const Ref<EffectFollowAnimationConfig>& config) : config(config) {}
    void OnAnimationStart(std::string name);
    void OnAnimationEnd(std::string) {}

private:
    Ref<EffectFollowAnimationConfig> config;
};

struct EffectFrameData {
    RECORD(EffectFrameData)
    FIELD(int, frame) = 0;
    FIELD(Ref<GameObject>, fxObj);
    FIELD(Ref<GameObject>, parent);  // whom the copy follows; none: the player's own object
    FIELD(bool, removeOnFinishClip) = false;
};

struct ClipEffectData {
    RECORD(ClipEffectData)
    FIELD(std::string, clip);
    FIELD(std::vector<EffectFrameData>, frames);
};

// Beside a clip player: copies effects when clips reach their frames, each once for every Play.
class PlayEffectByFrame : public Component {
    RECORD(PlayEffectByFrame, Component)
    FIELD(bool, playOnEnable) = true;
    FIELD(bool, changeLayer) = false;  // copies go onto this object's layer
    FIELD(bool, disableAllFxWhenParentDisable) = true;
    FIELD(std::vector<ClipEffectData>, effects);

    void Play();
    void Stop();
    static bool IsPlayingAnimationClip(const Ref<ClipPlayer>& player, std::string_view clip);
    CallbackList<Ref<GameObject>> On_Spawn;

protected:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    struct QueueAction {
        std::string clip;
        EffectFrameData data;
        Ref<GameObject> copy = {};
    };
    void SpawnDue();
    void Spawn(QueueAction action);
    void FollowParents();
    void RecycleCopies();

    Ref<ClipPlayer> ani;
    std::vector<QueueAction> queue, playingEffects;
    bool isPlayEffect = false;
};

}
