/*
 * Plays a skeletal player's clips and reports the end of those started directly. Each clip has its
 * own speed, an origin plus a bonus, which Begin puts on the player when the clip starts; a second
 * speed, common to all clips, goes on the clip's entry. Play starts a clip at once and hooks its
 * end to OnComplete, while Queue lets it follow the current one without that hook. The speed table
 * is filled first in the constructor, because playing, queueing and the choice of names look clips
 * up there.
 */
#include "game/battle/animation/skeletal_animation.h"

namespace battle {

using enum AnimationMoment;

SkeletalAnimation::SkeletalAnimation(const Ref<SkeletalPlayer>& player, const AnimationScales& scaleTimeByAnimationName)
    : skeletonAnimation(player) {
    for (auto& clip : player->clips->clips) {
        auto* factor = scaleTimeByAnimationName.Find(clip->name);
        // The factor is kept as a bonus over the player's speed at this moment: with a time scale
        // of 1, a factor of 1.5 gives 1 + 0.5. Clips without a factor get no bonus.
        speedByAnimationName[clip->name] = {player->timeScale, factor ? *factor - 1 : 0};
    }
    if (speedByAnimationName.Contains("Die") && speedByAnimationName.Contains("Spawn"))
        player->SetMix("Die", "Spawn", 0);
    beHitName = NameOf("Behit", "BeHit");
    attackName = NameOf("ComboAttack1", "Attack1");
}

// A boss may use the clips of a rig that it shares with lesser monsters.
std::string SkeletalAnimation::NameOf(const char* own, const char* shared) const {
    // With neither clip present the own name is returned, so that is the one the log reports as
    // missing.
    return !speedByAnimationName.Contains(own) && speedByAnimationName.Contains(shared) ? shared : own;
}

// ---- Listeners

void SkeletalAnimation::Listen(Callback<std::string> onStart, Callback<std::string> onEnd) {
    onAnimationStart = std::move(onStart);
    onAnimationEnd = std::move(onEnd);
}

// The two frames of the attack may be listened to, but never come.
static bool IsKnown(AnimationMoment moment) {
    return moment == SpawnAnimationEnd || moment == BeHitAnimationEnd || moment == ComboAttack1AnimationEnd ||
           moment == ComboAttack1DamageDealingFrame || moment == ComboAttack1ActiveFrameEnd;
}

void SkeletalAnimation::ListenTo(AnimationMoment moment, Callback<> listener) {
    if (!IsKnown(moment)) NotSupported();
    Animation::ListenTo(moment, std::move(listener));
}

void SkeletalAnimation::UnlistenTo(AnimationMoment moment, const Callback<>& listener) {
    if (!IsKnown(moment)) NotSupported();
    Animation::UnlistenTo(moment, listener);
}

void SkeletalAnimation::OnComplete(const std::string& name) {
    // Listeners of the moment are called before the general end callback.
    if (name == "Spawn") Listeners(SpawnAnimationEnd)();
    else if (name == beHitName) Listeners(BeHitAnimationEnd)();
    else if (name == attackName) Listeners(ComboAttack1AnimationEnd)();
    onAnimationEnd(name);
}

// ---- Playing

void SkeletalAnimation::Begin(const std::string& name) {
    auto& ratio = speedByAnimationName.At(name);
    skeletonAnimation->timeScale = ratio.origin + ratio.bonus;
    skeletonAnimation->flip = true;
}

void SkeletalAnimation::Play(const std::string& name, bool loop) {
    try {
        // Must come before Set: if the lookup in Begin raises, the clip that is playing has not
        // been replaced.
        Begin(name);
        auto entry = skeletonAnimation->Set(name, loop);
        entry->timeScale = speedOfAll;
        entry->onComplete.Add(this, [this, name] { OnComplete(name); });
        // Spawn and death cut in at once instead of blending with the pose before them.
        if (name == "Spawn" || name == "Die") entry->mixDuration = 0;
        onAnimationStart(name);
    } catch (const Error&) {
        LogError("Missing animation {} in {}", name, skeletonAnimation->gameObject->name);
    }
}

void SkeletalAnimation::Queue(const std::string& name, bool loop) {
    if (speedByAnimationName.Contains(name))
        skeletonAnimation->Add(name, loop)->onStart.Add(this, [this, name] {
            // The speed belongs to the whole player, so it waits until the queued clip starts; set
            // earlier, it would alter the clip still playing.
            Begin(name);
            AdjustCurrentAnimationSpeed(speedOfAll);
        });
    else LogError("Missing animation {} in {}", name, skeletonAnimation->gameObject->name);
}

void SkeletalAnimation::PlaySpawn() { Play("Spawn"); }
void SkeletalAnimation::PlayBeHit() { Play(beHitName); }
void SkeletalAnimation::PlayDie() { Play("Die"); }
void SkeletalAnimation::PlayComboAttack1() { Play(attackName); }
void SkeletalAnimation::PlayKnockdown() { Play("Knockdown"); }
void SkeletalAnimation::PlayStun() { Play("Stun", true); }
void SkeletalAnimation::PlayWildcardAnimation(const std::string& aniName) { Play(aniName); }
void SkeletalAnimation::QueueAnimation(const std::string& animationName) { Queue(animationName, false); }

void SkeletalAnimation::PlayIdle() {
    // A paused player has to run again first, or the current clip would not reach its end and let
    // the queued Idle begin.
    if (skeletonAnimation->timeScale == 0) UnpauseAnimation();
    auto current = skeletonAnimation->Current();
    if (!current || current->Completed()) Play("Idle", true);
    else Queue("Idle", true);
}

void SkeletalAnimation::PlayRun() {
    // Done even while Run is already playing, so a changed bonus takes effect without restarting
    // the loop.
    if (auto* ratio = speedByAnimationName.Find("Run")) SetTimeScale(ratio->origin + ratio->bonus);
    if (CurrentAnimationName() != "Run") Play("Run", true);
}

// ---- Time

void SkeletalAnimation::AdjustAnimationSpeed(const std::string& animationName, float bonus) {
    // Bonuses add up, so +0.2 is taken back with -0.2. A clip already playing keeps its speed
    // until it is started again, except Run, which PlayRun refreshes.
    if (auto* ratio = speedByAnimationName.Find(animationName)) ratio->bonus += bonus;
}

void SkeletalAnimation::AdjustCurrentAnimationSpeed(float speed) {
    if (auto current = skeletonAnimation->Current()) current->timeScale = speed;
}

void SkeletalAnimation::AdjustAllAnimationSpeed(float speed) {
    // Remembered for clips that start later; the current one is changed right away.
    speedOfAll = speed;
    AdjustCurrentAnimationSpeed(speed);
}

void SkeletalAnimation::SetTimeScale(float speed) { skeletonAnimation->timeScale = speed; }
float SkeletalAnimation::GetTimeScale() const { return skeletonAnimation->timeScale; }
void SkeletalAnimation::PauseAnimation() { prePauseTimeScale = std::exchange(skeletonAnimation->timeScale, 0); }
void SkeletalAnimation::UnpauseAnimation() { SetTimeScale(prePauseTimeScale); }

void SkeletalAnimation::JumpToFrame(int frame) {
    if (auto current = skeletonAnimation->Current()) current->time = float(frame) / Clip::frameRate;
}

float SkeletalAnimation::Duration(const std::string& name) const {
    auto clip = skeletonAnimation->clips->Find(name);
    // Length at normal speed, whatever the bonuses; an unknown clip counts as one second.
    return clip ? clip->length : 1;
}

std::string SkeletalAnimation::CurrentAnimationName() const {
    auto current = skeletonAnimation->Current();
    return current ? current->Name() : "";
}

}
