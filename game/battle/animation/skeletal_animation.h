#pragma once
#include "engine/render/clips.h"
#include "game/battle/animation/animation.h"

namespace battle {

// Animates a model that has a skeletal player, as bosses do: one animation at a time, whose end is the end of its clip.
class SkeletalAnimation : public Animation {
public:
    explicit SkeletalAnimation(const Ref<SkeletalPlayer>& skeletonAnimation,
                               const AnimationScales& scaleTimeByAnimationName = {});
    // Told the names of all that is played, but not of what is queued. A loop ends in every round.
    void Listen(Callback<std::string> onStart, Callback<std::string> onEnd);

    void PlaySpawn() override;
    void PlayIdle() override;
    void PlayRun() override;
    void PlayBeHit() override;
    void PlayDie() override;
    void PlayComboAttack1() override;
    void PlayKnockdown() override;
    void PlayStun() override;
    void PlayWildcardAnimation(const std::string& aniName) override;
    void QueueAnimation(const std::string& animationName) override;

    void AdjustAnimationSpeed(const std::string& animationName, float bonus) override;
    void AdjustCurrentAnimationSpeed(float speed) override;
    void AdjustAllAnimationSpeed(float speed) override;
    void SetTimeScale(float speed) override;
    float GetTimeScale() const override;
    void JumpToFrame(int frame) override;
    void PauseAnimation() override;
    void UnpauseAnimation() override;
    float Duration(const std::string& name) const override;
    std::string CurrentAnimationName() const override;

    void ListenTo(AnimationMoment moment, Callback<> listener) override;
    void UnlistenTo(AnimationMoment moment, const Callback<>& listener) override;

protected:
    void PlaySkill(const std::string& name) override { Play(name); }

private:
    void Play(const std::string& name, bool loop = false);
    void Queue(const std::string& name, bool loop);
    void Begin(const std::string& name);
    void OnComplete(const std::string& name);
    std::string NameOf(const char* own, const char* shared) const;

    Ref<SkeletalPlayer> skeletonAnimation;
    Callback<std::string> onAnimationStart, onAnimationEnd;
    OrderedMap<AnimationSpeedRatio> speedByAnimationName;
    float speedOfAll = 1;
    std::string beHitName, attackName;
    float prePauseTimeScale = 0;
};

}
