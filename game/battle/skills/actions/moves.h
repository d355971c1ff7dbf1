#pragma once
#include "game/battle/skills/actions/action.h"

namespace engine {
class BoxCollider;
}
namespace battle {
class CharacterInput;
class MovementComponent;
class SkillComponent;
}

namespace battle::actions {

// How far a blow may step without entering a foe's body. A caster who stands in one steps back a little.
float StepUpToFoe(Environment& environment, const Ref<Character>& caster, float distance);

// Dashes along the facing from the moment it is made, if need be with another body box.
class Dash : public Action {
public:
    Dash(const Ref<EventFrame>& ef, Ref<Character> caster, float distance, bool ignoreMinSpeedOnAir);
    void Update(float dt) override;
    bool IsFinish() const { return elapsed >= duration; }
    void Interrupt() override;
    bool IgnoreMinSpeedOnAir() const { return ignoreMinSpeedOnAir; }

private:
    void ShapeBox(Vector2 center, Vector2 size);
    void RestoreBox();

    Ref<Character> caster;
    Ref<BoxCollider> casterBoxCollider;
    Vector3 originalCenter, originalSize;  // of that box: the caster may change his body while he dashes
    float duration;
    float elapsed = 0;
    bool ignoreMinSpeedOnAir;
};

// A series of jumps, each as the one before is due to land.
class Jump : public Action {
public:
    Jump(const Ref<EventFrame>& eventFrame, Ref<Character> character)
        : jump(eventFrame->jump), character(std::move(character)) {}
    void Update(float dt) override;
    bool IsFinish() const { return isThisJumpDisabled || jumpCount >= jump->count; }
    void Interrupt() override;

private:
    Payload<battle::Jump> jump;
    Ref<Character> character;
    float elapsed = 0;
    int jumpCount = 0;
    float timeOfNextJump = 0;
    bool isThisJumpDisabled = false;
};

// A rush at the target, as fast and as long as the band of its distance says.
class MoveTowardDirection : public Action {
public:
    MoveTowardDirection(Ref<Character> character, Payload<battle::MoveTowardDirection> move, Vector3 direction,
                        Vector3 targetPosition);
    void Update(float dt) override;
    bool IsFinish() const { return elapsed >= chosenDuration; }

    float ChosenSpeed() const { return chosenSpeed; }
    float ChosenDuration() const { return chosenDuration; }
    Vector3 Direction() const { return direction; }
    void AdjustDirection(Vector3 to) { direction = to; }

private:
    std::size_t BandOf(float distance) const;
    void ChoosePace(float distance);
    void PlayEndAnimation();

    Ref<Character> character;
    Payload<battle::MoveTowardDirection> move;
    Vector3 direction;
    float chosenSpeed = 0;
    float chosenDuration = 0;
    float elapsed = 0;
    bool isAnimPlayed = false;
};

// A run along the facing that gathers speed, perhaps after turning round.
class MoveUsingSpeed : public Action {
public:
    MoveUsingSpeed(Ref<Character> character, float acceleration, float startSpeed, float maxSpeed, float distance,
                   float moveDelay, bool changeFacingDirection, std::string animationName);
    void Update(float dt) override;
    bool IsFinish() const { return traveledDistance >= distance; }

private:
    void TurnRound();

    Ref<Character> character;
    float acceleration;
    float previousSpeed;
    float maxSpeed;
    float distance;
    float moveDelay;
    bool mustTurnRound;
    std::string animationName;
    float traveledDistance = 0;
    float elapsed = 0;
};

// Rises back to a height.
class FlyUpward : public Action {
public:
    FlyUpward(Ref<Character> character, float duration, float originalY);
    void AdjustDelayFly(float seconds) { delayFly = seconds; }
    void Update(float dt) override;
    bool IsFinish() const;

private:
    Ref<Character> character;
    float duration;
    float originalY;
    float speed = 0;
    float delayFly = 0;
    float elapsed = 0;
};

// Leaps backward to the edge of the map and, once landed, presses the button of another skill.
class CornerJump : public Action {
public:
    CornerJump(Ref<EventFrame> eventFrame, Ref<Character> character, Ref<Environment> environment);
    void Update(float dt) override;

private:
    void Leap();
    void CastNextSkill();
    void ReleaseButton();
    int SkillOrder() const;

    Ref<EventFrame> eventFrame;
    Ref<Character> character;
    Ref<Environment> environment;
    Ref<CharacterInput> characterInput;
    Ref<SkillComponent> skillComponent;
    float elapsed = 0;
    float jumpDuration = 0;
    bool jumped = false;
    bool skillCast = false;
    int frameCount = 0;  // steps since the cast
};

// Holds an enemy at a point beside the caster.
class Drag : public Action {
public:
    // The first enemy within the radius; with none it does nothing.
    Drag(const Ref<Character>& caster, const Ref<Environment>& environment, float duration, float radius,
         Vector2 offset, const Ref<EntityWorld>& entityWorld);
    Drag(Ref<Character> caster, float duration, Vector2 offset, Ref<Character> target,
         const Ref<EntityWorld>& entityWorld);
    void Update(float dt) override;
    bool IsFinish();  // a holy target breaks free, and ends the caster's healing again in every step
    void Interrupt() override { LetGo(); }
    void LetGo() override;

private:
    void Tilt(float degrees);

    Ref<Character> caster;
    float duration;
    Vector2 offset;
    Ref<Character> target;
    Ref<MovementComponent> targetMovementComponent;
    Ref<GameObject> go;
    float elapsed = 0;
    bool isHeld = false;
    bool isTilted = false;
};

// Keeps the caster on the spot. Without a duration it does so in every step until the skill ends.
class ForceStopMove : public Action {
public:
    ForceStopMove(float durationInSeconds, const Ref<EntityWorld>& entityWorld, Ref<Character> caster);
    void Update(float dt) override;
    bool IsFinish() const { return elapsed >= durationInSeconds; }
    void Interrupt() override;
    void LetGo() override;

private:
    float durationInSeconds;
    Ref<Character> caster;
    Ref<MovementComponent> movementComponent;
    float elapsed = 0;
    bool isHeld = false;
};

}
