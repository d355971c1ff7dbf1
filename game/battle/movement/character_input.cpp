/*
 * Latches a character's buttons, movement requests and skills until they are let go. A skill cast
 * lives in two places: its id in `heldSkills` under its order, and a request id that marks the
 * cast as in flight. Delayed releases go off only as `Update` is fed time. The prioritized input
 * adds the id in use and a flag, so that a stronger skill can take over a cast.
 */
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/requests.h"

namespace battle {

void CharacterInput::Run(const Ref<AbsRequest>& request, bool autoReleaseAfterExecute) {
    runRequest = request;
    isRun = true;
    autoReleaseRunInputAfterExecute = autoReleaseAfterExecute;
}

void CharacterInput::Dash(const Ref<DashRequest>& request, int frame) {
    dashRequest = request;
    isDash = true;
    dashInputFrame = frame;
}

void CharacterInput::Jump(const Ref<JumpRequest>& request) {
    jumpRequest = request;
    isJump = true;
}

bool CharacterInput::CastSkill(int skillOrder, const std::string& skillId) {
    if (IsProcessingSkillCastingRequest()) return false;
    LatchSkill(skillOrder, skillId);
    return true;
}

void CharacterInput::LatchSkill(int skillOrder, const std::string& skillId) {
    // The id is raised before use, so the first is 1 and doesn't clash with `noRequest`, which is
    // -1.
    processingSkillCastingRequestId = ++requestId;
    heldSkills[skillOrder] = skillId;
}

bool CharacterInput::IsHoldingAttack() const { return !heldSkills.empty(); }

std::string CharacterInput::SkillId() const {
    if (heldSkills.empty())
        Raise(ErrorKind::InvalidOperation,
              "Cannot find skill id because there is no skill is input in array 'isInputSkill'");
    // The map is sorted by order: with 2 and 0 held, this is the skill of 0.
    return heldSkills.begin()->second;
}

void CharacterInput::ReleaseCastSkill(int skillOrder) {
    heldSkills.erase(skillOrder);
    processingSkillCastingRequestId = noRequest;
}

void CharacterInput::ReleaseCastSkillAfter(float seconds, int skillOrder) {
    // The call is virtual and is made when due, so a prioritized cast under way by then ignores
    // it.
    releases.emplace_back(seconds, [this, skillOrder] { ReleaseCastSkill(skillOrder); });
}

void CharacterInput::Update(float deltaTime) {
    // An action must not schedule another release from here, as a growing vector would invalidate
    // this loop. Finished ones are erased only afterwards for the same reason.
    for (TimerAction& release : releases) release.Update(deltaTime);
    std::erase_if(releases, [](const TimerAction& release) { return release.IsDone(); });
}

void CharacterInput::ReleaseAllInput() {
    isChangeDirection = isRun = isDash = isJump = isAttack = false;
    ReleaseSkills();
    OnSkillCastingRequestConsumed();
}

// ---- Skills with priorities

bool PrioritizedCharacterInput::CastSkill(int skillOrder, const std::string& skillId) {
    if (auto* priority = priorityBySkillId.Find(skillId)) {
        auto* inUse = priorityBySkillId.Find(inUseSkillId);
        // An equal priority doesn't interrupt: against 2 in use, another 2 is refused and 3 gets
        // through. A skill in use without a priority yields to any that has one.
        if (inUse && *inUse >= *priority) return false;
        isCastingPrioritized = true;
        // `SkillId` takes the lowest order, so an old skill left at 0 would hide a new one at 2.
        ReleaseSkills();
    } else if (IsProcessingSkillCastingRequest() || isCastingPrioritized) {
        return false;
    }
    LatchSkill(skillOrder, skillId);
    inUseSkillId = skillId;
    return true;
}

void PrioritizedCharacterInput::OnSkillCastingRequestConsumed() {
    CharacterInput::OnSkillCastingRequestConsumed();
    isCastingPrioritized = false;
    inUseSkillId.clear();
}

void PrioritizedCharacterInput::ReleaseCastSkill(int skillOrder) {
    // While a prioritized cast is pending, letting go of the button neither drops its skill nor
    // ends its request.
    if (!isCastingPrioritized) CharacterInput::ReleaseCastSkill(skillOrder);
}

}
