#pragma once
#include "game/battle/animation/animation.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/skills/core/skill.h"
#include "game/battle/skills/fighter/character_move.h"
#include "game/battle/skills/fighter/skill_character.h"
#include "game/battle/status/character_events.h"
#include "game/fighters/templates/model_setup.h"

namespace battle {
class HeroStateMachine;
}

// A fighter without a battle, whose state machine can be tried by itself: keys press his buttons, clocks stand for his
// clips and moves, and the log tells what he does.
namespace devtools {
using namespace engine;

// A key of the keyboard and the button it holds. Some buttons count for one frame of each press.
struct FighterKey {
    const char* key;
    void (*press)(battle::CharacterInput&);
    void (*release)(battle::CharacterInput&);
    bool isHeld = false;
};

class TestUserInput : public battle::CharacterInput {
public:
    explicit TestUserInput(std::vector<FighterKey> keys) : keys(std::move(keys)) {}
    void Poll();
    void EndFrame();
    void OnSkillCastingRequestConsumed() override {}  // the key still holds it

private:
    const std::vector<FighterKey> keys;
};

// The key Delete hits him.
class TestEvent : public battle::CharacterEvent {
public:
    void Poll();
};

// Dashes and jumps last a second each; a dash in the air interrupts the jump.
class TestMovement : public battle::CharacterMove {
public:
    explicit TestMovement(const Ref<TestEvent>& event);
    void Update(float dt);

    void Run() override;
    void Dash() override;
    float Jump() override;
    float JumpDuration() const override { return 0.5f; }
    void ChangePosition(const Vector3& newPosition) override { position->SetPosition(newPosition); }
    void DisplaceBy(const Vector3& displacement) override;
    void ForceStop() override {}
    void Resume() override {}
    bool IsInTheAir() const override { return isJumping || dashWhileJump; }
    void ChangeJumpXSpeed() override {}
    void ReturnToOriginalRunSpeed() override {}

    Ref<GameObject> position;  // stands for him

private:
    const Ref<TestEvent> event;
    bool isRunning = false, hasRun = false, isDashing = false, isJumping = false, dashWhileJump = false;
    float dashingElapsed = 0, jumpingElapsed = 0;
};

// Knows every move, and has one jump until he lands.
class TestHero : public battle::CharacterJump {
public:
    TestHero();
    bool IsJumpAvailable() const override { return HasEnoughJumpCharge(); }
    void FaceOppositeDirection() override;
};

// Tells the moments of each clip at fixed times.
class TestAnimation : public battle::Animation {
public:
    void Update(float dt) override;

    void PlaySpawn() override {}
    void PlayIdle() override { Play("IDLE"); }
    void PlayRun() override { Play("RUN"); }
    void PlayBeHit() override;
    void PlayDie() override { Play("DIE"); }
    void PlayKnockdown() override { Play("KNOCKDOWN"); }
    void PlayStun() override { Play("STUN"); }
    void PlayDash() override { Play("DASH"); }
    void PlayJump(int skippedFrames) override;
    void PlayJumpLoop() override { Play("JUMP_LOOP"); }
    void PlayJumpFall() override { Play("JUMP_FALL", JumpFall); }
    void PlayFallLoop() override { Play("FALL_LOOP"); }
    void PlayFallIdle() override { Play("FALL_IDLE"); }
    void PlayDashAttack1() override { Play("DASH_ATTACK_1", DashAttack1); }
    void PlayJumpAttack1() override { Play("jump attack 1", JumpAttack1); }
    void PlayJumpAttack2() override { Play("jump attack 2"); }
    void PlayComboAttack1() override { Play("combo attack 1", ComboAttack1); }
    void PlayComboAttack2() override { Play("combo attack 2", ComboAttack2); }
    void PlayComboAttack3() override { Play("combo attack 3", ComboAttack3); }
    void PlayComboAttack4() override { Play("combo attack 4", ComboAttack4); }
    void PlayWildcardAnimation(const std::string& aniName) override { Play(aniName); }
    void QueueAnimation(const std::string& animationName) override { Play(animationName); }

    void AdjustAnimationSpeed(const std::string&, float) override {}
    void SetTimeScale(float) override {}
    float GetTimeScale() const override { return 1; }
    void JumpToFrame(int) override {}
    void PauseAnimation() override {}
    void UnpauseAnimation() override {}
    float Duration(const std::string&) const override { return 1; }
    std::string CurrentAnimationName() const override { return current; }

protected:
    void PlaySkill(const std::string& name) override { Play(name); }

private:
    enum Clock {
        BeHit,
        Jump,
        JumpFall,
        DashAttack1,
        JumpAttack1,
        ComboAttack1,
        ComboAttack2,
        ComboAttack3,
        ComboAttack4,
        ClockCount
    };
    struct State {
        bool isRunning = false;
        float elapsed = 0;
        std::size_t told = 0;  // of its moments
    };
    void Play(const std::string& name, std::optional<Clock> clock = {});
    void Advance(Clock clock, float dt);
    std::string current;
    float spawnElapsed = 0;
    std::array<State, ClockCount> states;
};

// His moves and skills go to the doubles above instead of a body.
class TestCharacter : public battle::DefaultSkillCharacter {
public:
    TestCharacter(const Ref<battle::SkillFactory>& factory, const Ref<battle::Animation>& animation,
                  const Ref<TestMovement>& movement);

    Ref<GameObject> SceneObject() const override { return movement->position; }
    Vector3 Position() const override { return movement->position->Position(); }
    Vector3 TorsoPosition() const override { return Position(); }
    float FacingDirection() const override { return 1; }
    bool IsOnGround() const override { return !movement->IsInTheAir(); }
    bool IsInTheAir() const override { return movement->IsInTheAir(); }
    void Dash(const battle::DashData&, const battle::DashOrigin&) override { movement->Dash(); }
    void StopDash() override {}
    void Jump(const battle::JumpData&, const battle::JumpManner&) override { movement->Jump(); }
    void InterruptJump() override {}
    void DisplaceBy(Vector3 displacement) override { movement->DisplaceBy(displacement); }
    void SetPosition(Vector3 position) override { movement->ChangePosition(position); }
    void SetMovingDirectionToLeft() override {}
    void SetMovingDirectionToRight() override {}
    void SetFacingDirectionToLeft() override {}
    void SetFacingDirectionToRight() override {}
    bool IsCanPlayAnimationRunInTheAir() const override { return false; }

private:
    const Ref<TestMovement> movement;
};

// Makes plain skills of authored ones: they play their clip and move, but hit nobody.
class TestSkillFactory : public battle::SkillFactory {
public:
    TestSkillFactory(battle::SkillConfigs skillConfigs, const Ref<battle::CharacterEvent>& event);
    Ref<battle::Skill> Create(const std::string& skillId) override;  // of an unknown id the first one

private:
    const battle::SkillConfigs skillConfigs;
    const Ref<battle::CharacterEvent> event;
};

}
