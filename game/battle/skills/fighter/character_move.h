#pragma once
#include "engine/scene/scene.h"
#include "game/battle/terms/movement_terms.h"

namespace battle {
using namespace engine;

class CharacterInput;
class Entity;
class MovementComponent;

// How an action state moves its character: it hands on the requests that the input has latched.
class CharacterMove : public RegionObject {
public:
    CharacterMove(const Ref<GameObject>& model, const Ref<Entity>& entity, const Ref<CharacterInput>& input);
    void SwitchToGameObject(const Ref<GameObject>& model, const Ref<MovementComponent>& movementComponent);

    virtual void Run();
    virtual void Dash();
    virtual float Jump();                // answers the next one
    virtual float JumpDuration() const;  // of the latched jump, up to its apex
    virtual void ChangePosition(const Vector3& position);
    virtual void DisplaceBy(const Vector3& displacement);
    virtual void ForceStop();  // no velocity, and no gravity until it resumes
    virtual void Resume();
    virtual bool IsInTheAir() const;
    virtual void ChangeJumpXSpeed();  // runs at its speed in the air from now on
    virtual void ReturnToOriginalRunSpeed();

protected:
    CharacterMove() = default;  // for one without a body, which overrides all of these

private:
    MovementComponent& Movement();
    void TakeAirSpeed(const Ref<GameObject>& model);

    Ref<CharacterInput> input;
    Ref<Entity> entity;
    Ref<MovementComponent> mc;
    float originalRunSpeed = 0, originalRunSpeedInTheAir = 0;
};

// What an action state asks about its character: jumps left, unlocked attacks, place and facing.
class CharacterJump : public RegionObject {
public:
    CharacterJump(const Ref<Entity>& entity, int maxJumpCharge, int groupId, int subId, int level);

    bool HasEnoughJumpCharge() const { return jumpCharge > 0; }
    void ConsumeJumpCharge() { --jumpCharge; }
    void ConsumeJumpAttack1Charge() { --remainingJumpAttack1Charge; }
    void RecoverCharge();
    int JumpOrder() const { return maxJumpCharge - jumpCharge; }  // jumps since the last landing

    Vector3 Position() const;
    const Ref<Entity>& GetEntity() const { return entity; }
    Direction FacingDirection() const;
    std::string Group() const;
    int GetAttackPower() const;
    virtual void FaceOppositeDirection();

    bool IsComboAttack2Available() const;
    bool IsComboAttack3Available() const;
    bool IsComboAttack4Available() const;
    bool IsDashAttackAvailable() const;
    bool IsJumpAttack1Available() const;
    bool IsJumpAttack2Available() const;
    bool IsDashAvailable() const;
    virtual bool IsJumpAvailable() const;

private:
    bool IsUnlocked(const std::string& skillId) const;
    bool IsUnlocked(const std::vector<std::string>& skillIds, std::size_t index) const;

    static constexpr int maxJumpAttack1Charge = 1;
    Ref<Entity> entity;
    int maxJumpCharge, jumpCharge;
    int remainingJumpAttack1Charge = maxJumpAttack1Charge;
    int groupId, subId, level;
};

}
