#pragma once
#include "engine/core/dictionary.h"
#include "game/battle/animation/timer_action.h"
#include "game/battle/world/entity.h"
#include <map>

namespace battle {

class AbsRequest;
class DashRequest;
class JumpRequest;

// The buttons that a character holds, as its action states read them, with the movement requests made of them.
class CharacterInput : public RegionObject {
public:
    // What the input system latches.
    void Run(const Ref<AbsRequest>& request, bool autoReleaseAfterExecute);
    void Dash(const Ref<DashRequest>& request, int frame);
    void Jump(const Ref<JumpRequest>& request);
    void Attack() { isAttack = true; }
    void AskForNextBlow() { isNextBlowAsked = true; }                    // it follows the one that is being struck
    virtual bool CastSkill(int skillOrder, const std::string& skillId);  // one request is in flight at a time
    void SetIsChangeDirection(bool on) { isChangeDirection = on; }
    void SetAutoReleaseRunInputAfterExecute(bool on) { autoReleaseRunInputAfterExecute = on; }

    // What the states ask.
    bool IsInputRun() const { return isRun; }
    bool IsInputDash() const { return isDash; }
    bool IsInputJump() const { return isJump; }
    bool IsInputAttack() const { return isAttack; }
    bool IsNextBlowAsked() const { return isNextBlowAsked; }
    bool IsInputSkill() const { return IsProcessingSkillCastingRequest() && IsHoldingAttack(); }
    bool IsHoldingAttack() const;  // some skill's button is down
    std::string SkillId() const;   // of the lowest order that is held; raises when none is
    bool IsProcessingSkillCastingRequest() const { return processingSkillCastingRequestId != noRequest; }
    bool IsChangeDirection() const { return isChangeDirection; }
    bool IsInputRunInOppositeDirection() const { return isChangeDirection; }
    bool IsAutoReleaseRunInputAfterExecute() const { return autoReleaseRunInputAfterExecute; }
    int GetDashInputFrame() const { return dashInputFrame; }
    virtual void OnSkillCastingRequestConsumed() { processingSkillCastingRequestId = noRequest; }

    // Letting go.
    void ReleaseRunInput() { isRun = false; }
    void ReleaseInputDash() { isDash = false; }
    void ReleaseInputJump() { isJump = false; }
    void ReleaseInputAttack() { isAttack = false; }
    void ForgetNextBlow() { isNextBlowAsked = false; }
    virtual void ReleaseCastSkill(int skillOrder);
    void ReleaseCastSkillAfter(float seconds, int skillOrder);  // of the battle's time
    void ReleaseAllInput();                                     // and forgets a skill asked for but not cast yet
    void Update(float deltaTime);                               // lets go of what is due

    Ref<AbsRequest> runRequest;
    Ref<DashRequest> dashRequest;
    Ref<JumpRequest> jumpRequest;

protected:
    void LatchSkill(int skillOrder, const std::string& skillId);
    void ReleaseSkills() { heldSkills.clear(); }

private:
    static constexpr int noRequest = -1;
    bool isRun = false, isDash = false, isJump = false, isAttack = false, isNextBlowAsked = false;
    bool isChangeDirection = false;  // the latched run goes against the facing
    bool autoReleaseRunInputAfterExecute = false;
    std::map<int, std::string> heldSkills;  // their ids, by order
    int processingSkillCastingRequestId = noRequest, requestId = 0;
    int dashInputFrame = 0;
    std::vector<TimerAction> releases;
};

// A pet's input: a skill with a priority takes the place of a lesser one.
class PrioritizedCharacterInput : public CharacterInput {
public:
    void AddPriority(const std::string& skillId, int priority) { priorityBySkillId[skillId] = priority; }
    bool CastSkill(int skillOrder, const std::string& skillId) override;
    void OnSkillCastingRequestConsumed() override;
    void ReleaseCastSkill(int skillOrder) override;

private:
    OrderedMap<int> priorityBySkillId;
    std::string inUseSkillId;
    bool isCastingPrioritized = false;
};

class CharacterInputComponent : public IComponent {
public:
    explicit CharacterInputComponent(const Ref<CharacterInput>& characterInput) : characterInput(characterInput) {}
    Ref<CharacterInput> characterInput;
};

class InputValidatorComponent : public IComponent {
public:
    bool enableInput = true;  // else the entity's requests are dropped
};

}
