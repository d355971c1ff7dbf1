/*
 * Turns the start of an animation, or the time of a playing clip, into effects at chosen frames.
 * EffectsPlayer looks up a name in the config and starts one coroutine for each effect, shake and
 * slow motion, which waits for its frame by itself. PlayEffectByFrame works without timers: Play
 * fills a queue, and on each frame entries whose clip has come far enough move from there to the
 * list of playing copies, which then follow their parents until they are switched off or recycled.
 */
#include "game/battle/effects/effects_player.h"
#include "engine/core/guard.h"
#include "engine/render/clips.h"
#include "game/app/coroutiner.h"
#include "game/app/signals.h"
#include "game/battle/battle_utils.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/camera/camera_controls.h"
#include "game/battle/effects/spawning.h"
#include "game/ui_services/scene_loader.h"

namespace battle {

using app::VORNCoroutiner;

static Registered<EffectFollowAnimationConfig, PlayEffectByFrame> registered;

// With 30 frames a second, frame 15 gives 0.5 s.
static float TimeOf(int frame) { return float(frame) / Clip::frameRate; }

// ---- What a character's animations bring

std::vector<std::string> EffectFollowAnimationConfig::AnimationNames() const {
    Ref<PosePlayer> player;
    if (animMode == AnimationMode::Skeletal2D) player = GetBelow<SkeletalPlayer>(true);
    else player = GetBelow<ClipPlayer>(true);
    std::vector<std::string> names;
    for (auto& clip : player->clips->clips) names.push_back(clip->name);
    return names;
}

// Searches a list built anew for each call; of equal names the first counts.
int EffectFollowAnimationConfig::IndexOfAnimation(const std::string& name) const {
    auto names = AnimationNames();
    auto found = std::find(names.begin(), names.end(), name);
    if (found == names.end()) Raise(ErrorKind::MissingKey, "Animation not existed: " + name);
    return int(found - names.begin());
}

// Takes its arguments by value, since the coroutine outlives the loop that starts it and a
// reference into the config's list could dangle after the wait.
static Routine Spawn(Ref<EffectFollowAnimationConfig> character, EffectConfig effect) {
    co_yield Seconds{TimeOf(effect.frame)};
    // The character may be gone after the wait. His position too is read only now, so the effect
    // appears where he stands at that frame, not where the animation began.
    if (!character) co_return;
    Vector3 position = character->gameObject->Position();
    if (effect.playOnGround) position = BattleUtils::ClampPositionToGround(position);
    SpawnEffect(effect.vfxPrefabPath, position);
}

static Routine Shake(CameraAnimationConfig::CameraShakeConfig shake) {
    co_yield Seconds{TimeOf(shake.frame)};
    ShakeCameraData data{shake.cameraFxStrength,   shake.cameraFxDuration,    shake.cameraFxVibrato,
                         shake.cameraFxSmoothness, shake.cameraFxRandomness,  shake.cameraFxUseRandomInitialAngel,
                         shake.cameraFxRotation,   ShakeCameraConfigId::Skill};
    if (auto camera = CameraComponent::OfBattle())
        camera->AddControl(Make<ShakeCameraControl>(CameraAccessLevel::God, data));
}

static Routine SlowDown(SlowMotionConfig slow) {
    co_yield Seconds{TimeOf(slow.frame)};
    auto scaleTime = app::SignalManager::Get<ui_services::ScaleGameTimeSignal>();
    scaleTime->Dispatch(slow.timeScale);
    if (slow.timeScale == 0) {
        LogError("Time scale is zero");
        // Game time stands still at scale 0, so a wait in game seconds would not end; this one
        // counts real time.
        co_yield RealSeconds{1};
    } else {
        // The duration is real time but the wait runs in scaled time: 2 s at scale 0.5 are 1 game
        // second, which takes 2 real ones.
        co_yield Seconds{slow.scaleDuration * slow.timeScale};
    }
    scaleTime->Dispatch(1);
}

template <class Config>
static const Config* FirstFor(const std::vector<Config>& configs, const std::string& name) {
    // The first match wins. The pointer leads into the caller's vector and holds only while that
    // stays unchanged.
    auto found = std::find_if(configs.begin(), configs.end(), [&](auto& each) { return each.animationName == name; });
    return found == configs.end() ? nullptr : &*found;
}

void EffectsPlayer::OnAnimationStart(std::string name) {
    if (auto* effects = FirstFor(config->animationConfigs, name))
        for (auto& effect : effects->effectConfigs) VORNCoroutiner::StartCoroutine(Spawn(config, effect));
    auto* camera = FirstFor(config->cameraAnimationConfigs, name);
    if (!camera) return;
    for (auto& shake : camera->cameraShakeConfigs) VORNCoroutiner::StartCoroutine(Shake(shake));
    for (auto& slow : camera->slowMotionConfigs) VORNCoroutiner::StartCoroutine(SlowDown(slow));
}

// ---- Effects at the frames of clips

void PlayEffectByFrame::OnEnable() {
    if (playOnEnable) Play();
}

void PlayEffectByFrame::Play() {
    ani = Get<ClipPlayer>();
    queue.clear();
    playingEffects.clear();
    for (auto& effect : effects)
        for (auto& frame : effect.frames)
            if (frame.fxObj) queue.push_back({effect.clip, frame});
    isPlayEffect = true;
}

// Entries still queued may stay: OnFrame ignores them from now on, and Play builds the queue anew.
void PlayEffectByFrame::Stop() {
    RecycleCopies();
    isPlayEffect = false;
}

bool PlayEffectByFrame::IsPlayingAnimationClip(const Ref<ClipPlayer>& player, std::string_view clip) {
    return player->Playing(clip);
}

void PlayEffectByFrame::OnFrame() {
    if (!isPlayEffect || !ani) return;
    // Must come before FollowParents, which gives new copies their position in the same frame;
    // Spawn sets none.
    SpawnDue();
    FollowParents();
}

void PlayEffectByFrame::SpawnDue() {
    std::vector<QueueAction> due;
    // Takes due entries out first and spawns them afterwards, so listeners of On_Spawn can't
    // disturb the queue while it is walked. An entry whose spawn fails has left the queue and
    // isn't tried again.
    std::erase_if(queue, [&](const QueueAction& action) {
        auto state = ani->Find(action.clip);
        // Compares with "at or past", so a frame that falls between two updates isn't lost: frame
        // 15 is due at 0.52 s if the last update was at 0.48 s. Without a state for its clip the
        // entry keeps waiting.
        if (!state || state->time < TimeOf(action.data.frame)) return false;
        due.push_back(action);
        return true;
    });
    for (auto& action : due) Guard(LogLevel::Error, "effect of a clip", [&] { Spawn(action); });
}

void PlayEffectByFrame::Spawn(QueueAction action) {
    action.copy = BattleUtils::Spawn(action.data.fxObj);
    if (changeLayer) action.copy->SetLayer(gameObject->layer);
    if (!action.data.parent) action.data.parent = gameObject;
    playingEffects.push_back(action);
    On_Spawn(action.copy);
    action.copy->SetActive(true);
}

void PlayEffectByFrame::FollowParents() {
    std::erase_if(playingEffects, [](auto& effect) { return !effect.copy || !effect.copy->ActiveSelf(); });
    // Walks a copy of the list, so that changes to playingEffects during the loop can't invalidate
    // it.
    for (auto& [clip, data, copy] : std::vector(playingEffects)) {
        if (!copy || !data.parent) continue;
        copy->SetPosition(data.parent->Position());
        copy->SetRotation(data.parent->Rotation());
        if (data.removeOnFinishClip && !ani->Playing(clip)) copy->SetActive(false);
    }
}

void PlayEffectByFrame::RecycleCopies() {
    // Empties the member before recycling, so code that runs meanwhile finds no copy to recycle
    // twice.
    for (auto& effect : std::exchange(playingEffects, {})) Recycle(effect.copy);
}

void PlayEffectByFrame::OnDisable() {
    if (disableAllFxWhenParentDisable) RecycleCopies();
}

void PlayEffectByFrame::OnDestroy() {
    isPlayEffect = false;
    effects.clear();
}

}
