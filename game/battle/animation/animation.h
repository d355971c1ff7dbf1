/*
 * Sets out how game code plays animations without knowing which player a model uses. What each
 * model must offer is pure virtual, while moves that need a clip player raise an error unless
 * overridden. Progress is reported the other way: callers register with ListenTo for an
 * AnimationMoment, and a subclass calls the list that Listeners returns for it.
 */
#pragma once
#include "engine/core/callback.h"
#include "engine/core/dictionary.h"
#include <array>

namespace battle {
using namespace engine;

// The order matters. Where an attack has three moments they stand together as damage, end of the
// active frames and end of the animation, and CharacterAnimation::ScheduleAttack reaches them by
// adding 0, 1 and 2 to the first. A value put between them would make it fire the wrong moment.
enum class AnimationMoment {
    SpawnAnimationEnd,
    BeHitAnimationEnd,
    DieAnimationStart,
    JumpAnimationEnd,
    JumpFallAnimationEnd,
    DashBrakeBegin,
    DashAttack1DamageDealingFrame,
    DashAttack1AnimationEnd,
    JumpAttack1DamageDealingFrame,
    JumpAttack1ActiveFrameEnd,
    JumpAttack1AnimationEnd,
    ComboAttack1DamageDealingFrame,
    ComboAttack1ActiveFrameEnd,
    ComboAttack1AnimationEnd,
    ComboAttack2DamageDealingFrame,
    ComboAttack2ActiveFrameEnd,
    ComboAttack2AnimationEnd,
    ComboAttack3DamageDealingFrame,
    ComboAttack3ActiveFrameEnd,
    ComboAttack3AnimationEnd,
    ComboAttack4DamageDealingFrame,
    ComboAttack4ActiveFrameEnd,
    ComboAttack4AnimationEnd,
    // Must stay last: it gives the number of listener lists, and a moment behind it would index
    // past their end.
    Count
};

// Factors for the speed of single animations, by name.
using AnimationScales = OrderedMap<float>;

// The bonus is a share of origin that is added to a speed: origin 1.2 and bonus 0.5 add 0.6, so a
// clip at its origin speed runs at 1.8.
struct AnimationSpeedRatio {
    float origin = 1, bonus = 0;
};

// How action states and skills animate a character, whichever player its model has. Frames count 30 a second.
class Animation : public RegionObject {
public:
    virtual void PlaySpawn() = 0;
    virtual void PlayIdle() = 0;
    virtual void PlayRun() = 0;
    virtual void PlayBeHit() = 0;
    virtual void PlayDie() = 0;
    virtual void PlayComboAttack1() = 0;
    virtual void PlayKnockdown() = 0;
    virtual void PlayStun() = 0;
    virtual void PlayWildcardAnimation(const std::string& aniName) = 0;
    virtual void QueueAnimation(const std::string& animationName) = 0;
    // These seven go through the virtual PlaySkill, so a model that overrides it changes them all.
    void PlaySkill1() { PlaySkill("Skill1"); }
    void PlaySkill2() { PlaySkill("Skill2"); }
    void PlaySkill3() { PlaySkill("Skill3"); }
    void PlaySkill4() { PlaySkill("Skill4"); }
    void PlaySkill5() { PlaySkill("Skill5"); }
    void PlaySkill6() { PlaySkill("Skill6"); }
    void PlaySkill7() { PlaySkill("Skill7"); }

    // Bonuses add up, so one is taken back by passing the same value with a minus sign.
    virtual void AdjustAnimationSpeed(const std::string& animationName, float bonus) = 0;
    virtual void SetTimeScale(float speed) = 0;
    virtual float GetTimeScale() const = 0;
    virtual void JumpToFrame(int frame) = 0;
    virtual void PauseAnimation() = 0;
    virtual void UnpauseAnimation() = 0;
    virtual float Duration(const std::string& name) const = 0;
    virtual std::string CurrentAnimationName() const = 0;
    // Does nothing by default, unlike the moves below that raise, so it can be called on each
    // model.
    virtual void Freeze(int /*frame*/) {}  // holds what plays for so many frames
    virtual void Update(float /*deltaTime*/) {}

    virtual void ListenTo(AnimationMoment moment, Callback<> listener) { Listeners(moment).Add(std::move(listener)); }
    virtual void UnlistenTo(AnimationMoment moment, const Callback<>& listener) { Listeners(moment).Remove(listener); }

    // Only models with a clip player can do these; others raise.
    virtual void PlayDash() { NotSupported(); }
    virtual void PlayJump(int /*skippedFrames*/) { NotSupported(); }
    virtual void PlayJump2() { NotSupported(); }
    virtual void PlayJumpLoop() { NotSupported(); }
    virtual void PlayJumpFall() { NotSupported(); }
    virtual void PlayFallLoop() { NotSupported(); }
    virtual void PlayFallIdle() { NotSupported(); }
    virtual void PlayDashAttack1() { NotSupported(); }
    virtual void PlayJumpAttack1() { NotSupported(); }
    virtual void PlayJumpAttack2() { NotSupported(); }
    virtual void PlayComboAttack2() { NotSupported(); }
    virtual void PlayComboAttack3() { NotSupported(); }
    virtual void PlayComboAttack4() { NotSupported(); }
    virtual void PlayTier1Skill1() { NotSupported(); }
    virtual void PlayTier1Skill3() { NotSupported(); }
    virtual void PlayShackle() { NotSupported(); }
    virtual void AdjustCurrentAnimationSpeed(float /*speed*/) { NotSupported(); }
    virtual void AdjustAllAnimationSpeed(float /*speed*/) { NotSupported(); }
    virtual void SkipFramesOfCurrentPlayingAnimation(int /*frames*/) { NotSupported(); }
    virtual std::vector<std::string> CurrentAnimationNames() const { NotSupported(); }

protected:
    virtual void PlaySkill(const std::string& name) = 0;
    CallbackList<>& Listeners(AnimationMoment moment) { return listeners[std::size_t(moment)]; }
    // Being noreturn, it lets CurrentAnimationNames go without a return value.
    [[noreturn]] static void NotSupported() {
        Raise(ErrorKind::NotImplemented, "The method or operation is not implemented.");
    }

private:
    std::array<CallbackList<>, std::size_t(AnimationMoment::Count)> listeners;
};

}
