/*
 * Declares the link between skills and the components of a fighter's entity. It is built from a
 * Body, a bundle of references that it keeps, and its methods forward to one part of that bundle
 * or another. Its own state is the current CharacterState and the list of those who listen to it.
 * The model is reached through an abstract renderer, so different kinds of fighters can be shown
 * in different ways without a change to this class.
 */
#pragma once
#include "game/battle/skills/core/character.h"

namespace battle {

class Animation;
class CachingComponent;
class CharacterInput;
class CharacterMediatorComponent;
class MovementComponent;

// The Character of every fighter. It never moves him itself: it asks, and the movement system decides in its own turn.
class DefaultSkillCharacter : public Character {
public:
    // Shows and hides the fighter's model.
    class Renderer : public RegionObject {
    public:
        // Makes the surfaces visible; whether particles start with them is up to the subclass.
        virtual void TurnOn() = 0;
        virtual void TurnOff() = 0;
        // Concerns particles alone and must not change whether the surfaces are visible.
        virtual void TurnOnParticles() = 0;
        virtual void TurnOffParticles() = 0;
    };

    // What it is of the fighter's entity.
    struct Body {
        Ref<Animation> animation{};
        // May be null for ChangeToState, which tests it, but the methods that move the fighter use
        // it without a test.
        Ref<MovementComponent> movementComponent{};
        Ref<CharacterMediatorComponent> characterMediatorComponent{};
        Ref<CachingComponent> cachingComponent{};
        Ref<config::AbsHeroData> heroData{};
        std::string group{};
        int id = 0;
        // Read only by Jump, and there only for a signature skill, so a fighter without such
        // skills can do without it.
        Ref<CharacterInput> characterInput{};
        Ref<Renderer> renderer{};
    };

    // Both arguments are taken by value and moved on, so a caller who passes temporaries pays for
    // no copy.
    DefaultSkillCharacter(Ref<battle::SkillFactory> skillFactory, Body body);

    // Listeners hear of every change, also to the state it already has.
    void ListenToCharacterState(Callback<CharacterState> listener) { stateListeners.Add(std::move(listener)); }
    // The listener is found by comparison, so pass a callback equal to the one that was added.
    void UnlistenToCharacterState(const Callback<CharacterState>& listener) { stateListeners.Remove(listener); }

    int Id() const override { return body.id; }
    // Refers to the string inside the body, so it is valid no longer than this character.
    const std::string& Group() const override { return body.group; }
    Ref<config::AbsHeroData> HeroData() const override { return body.heroData; }
    Ref<GameObject> SceneObject() const override;
    CharacterState State() const override { return state; }
    void ChangeToState(CharacterState newState) override;
    void LeaveSkillState() override;  // raises

    Vector3 Position() const override;
    Vector3 TorsoPosition() const override;
    float FacingDirection() const override;
    bool IsOnGround() const override;
    bool IsInTheAir() const override;  // raises

    void Dash(const DashData& dash, const DashOrigin& origin) override;
    void StopDash() override;
    void Jump(const JumpData& jump, const JumpManner& manner) override;
    void InterruptJump() override;
    void DisplaceBy(Vector3 displacement) override;
    void SetPosition(Vector3 position) override;
    void SetMovingDirectionToLeft() override;
    void SetMovingDirectionToRight() override;
    void SetFacingDirectionToLeft() override;
    void SetFacingDirectionToRight() override;

    void PlayAnimation(const std::string& name) override;
    void QueueAnimation(const std::string& name) override;
    bool IsCanPlayAnimationRunInTheAir() const override;
    std::string CurrentAnimationName() const override;
    std::vector<std::string> CurrentAnimationNames() const override;
    float AnimationDuration(const std::string& animationName) const override;
    void FreezeAnimation(int frame) override;
    void PauseAnimation() override;
    void UnpauseAnimation() override;
    void SkipFramesOfCurrentPlayingAnimation(int frames) override;
    void JumpToFrame(int frame) override;
    void AddAnimationSpeed(const std::string& animationName, float bonus) override;
    void AdjustCurrentAnimationSpeed(float speed) override;
    void AdjustAllAnimationSpeed(float speed) override;
    void SetAnimationSpeed(float speed) override;
    float GetAnimationSpeed() const override;
    void TurnVisibility(bool on) override;
    void TurnParticles(bool on) override;

private:
    Body body;
    // The starting state is told to nobody. Whoever begins to listen later hears only of the next
    // change and has to ask State() for the present one.
    CharacterState state = CharacterState::Default;
    CallbackList<CharacterState> stateListeners;
};

}
