#pragma once
#include "engine/render/clips.h"
#include "game/battle/animation/animation.h"
#include "game/battle/animation/timer_action.h"
#include <deque>

namespace battle {

// Animates a model that has a clip player. Its moments are fixed delays counted in the battle's steps (the end of the
// spawn: by the game's clock). They follow neither the clips nor their speeds, and come after an interruption too.
class CharacterAnimation : public Animation {
public:
    // Raises for a factor whose animation the player lacks, as a swap does.
    explicit CharacterAnimation(const Ref<ClipPlayer>& animation, AnimationScales scaleTimeByAnimationName = {});
    void SwitchTo(const Ref<ClipPlayer>& other, const AnimationScales& scaleTimeByAnimationName);
    void GoBackToOriginalAnimation() { SwitchTo(originalAnimation, originalScaleTimeByAnimationName); }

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
    void PlayDash() override;
    void PlayJump(int skippedFrames) override;
    void PlayJump2() override;
    void PlayJumpLoop() override;
    void PlayJumpFall() override;
    void PlayFallLoop() override;
    void PlayFallIdle() override;
    void PlayDashAttack1() override;
    void PlayJumpAttack1() override;
    void PlayJumpAttack2() override;
    void PlayComboAttack2() override;
    void PlayComboAttack3() override;
    void PlayComboAttack4() override;
    void PlayTier1Skill1() override;
    void PlayTier1Skill3() override;
    void PlayShackle() override;

    void AdjustCurrentAnimationSpeed(float speed) override;
    void AdjustAllAnimationSpeed(float speed) override;
    void SkipFramesOfCurrentPlayingAnimation(int frames) override;
    void AdjustAnimationSpeed(const std::string& animationName, float bonus) override;
    void SetTimeScale(float speed) override;
    float GetTimeScale() const override;
    void JumpToFrame(int frame) override;
    void PauseAnimation() override;
    void UnpauseAnimation() override;
    float Duration(const std::string& name) const override;
    std::string CurrentAnimationName() const override;
    std::vector<std::string> CurrentAnimationNames() const override;
    void Freeze(int frame) override;
    void Update(float deltaTime) override;

protected:
    void PlaySkill(const std::string& name) override;
    Ref<ClipPlayer> originalAnimation;

private:
    void Schedule(AnimationMoment moment, float seconds);
    // When damage is dealt, and the two moments after it.
    void ScheduleAttack(AnimationMoment damageDealingFrame, std::array<float, 3> seconds);
    Routine EndSpawn();
    void Thaw(const Ref<ClipState>& frozen);
    void SetSpeed(ClipState& state, float speed) const;

    Ref<ClipPlayer> animation;
    AnimationScales originalScaleTimeByAnimationName;
    OrderedMap<AnimationSpeedRatio> speedByAnimationName;
    std::deque<TimerAction> timerActions;  // a timer that fires may add others
};

// The animation of the second hero, whose first skill always stops his own model.
class Character2Animation : public CharacterAnimation {
public:
    using CharacterAnimation::CharacterAnimation;

protected:
    void PlaySkill(const std::string& name) override;
};

// For any clip player. The current animation is the first one that plays.
namespace AnimationMethods {
float CurrentAnimationSpeed(const Ref<ClipPlayer>& animation);  // 0 when none does
void SetCurrentAnimationSpeed(const Ref<ClipPlayer>& animation, float speed);
void SetAnimationSpeed(const Ref<ClipPlayer>& animation, std::string_view animationName, float speed);
std::string CurrentAnimationName(const Ref<ClipPlayer>& animation);
std::string_view SourceName(std::string_view name);  // of the clip that a queued copy was made of
}

// Sets the speed of all clips of its object, once.
class AnimationTimeScale : public Component {
    RECORD(AnimationTimeScale, Component)
    FIELD(float, speed) = 1;

protected:
    void OnStart() override;
};

}
