/*
 * Hands a character's latched input to its movement component and answers which moves it may make
 * next. CharacterMove turns each action into a request for that component, which it looks up at
 * first use or is given with a new body. It remembers a ground and an air speed and switches the
 * component's run speed between them. CharacterJump counts jump charges and compares the
 * character's level with the unlock levels in the hero table. Charges change only when a caller
 * consumes or recovers them; asking about a move spends nothing.
 */
#include "game/battle/skills/fighter/character_move.h"
#include "engine/core/text.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/movement/requests.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/config/hero_config.h"

namespace battle {

// ---- Moving

CharacterMove::CharacterMove(const Ref<GameObject>& model, const Ref<Entity>& entity, const Ref<CharacterInput>& input)
    : input(input), entity(entity) {
    TakeAirSpeed(model);
}

// The run speed has to be read before the air speed, which falls back on it. A model without
// MovementConfigData and with a run speed of 5 thus also gets 5 in the air.
void CharacterMove::SwitchToGameObject(const Ref<GameObject>& model, const Ref<MovementComponent>& movementComponent) {
    mc = movementComponent;
    originalRunSpeed = mc->OriginalRunSpeed();
    TakeAirSpeed(model);
}

void CharacterMove::TakeAirSpeed(const Ref<GameObject>& model) {
    auto config = model->Get<MovementConfigData>();
    originalRunSpeedInTheAir = config ? config->jumpXSpeed : originalRunSpeed;
}

// The component may be added to the entity after this object was made.
MovementComponent& CharacterMove::Movement() {
    if (!mc) {
        mc = entity->GetComponent<MovementComponent>();
        // Read together with the component, so that ReturnToOriginalRunSpeed has a value to put
        // back.
        originalRunSpeed = mc->OriginalRunSpeed();
    }
    return *mc;
}

void CharacterMove::Run() {
    Movement().AddMovingRequest(input->runRequest);
    // The request is handed on first, so that even an input which lets go by itself gets its run
    // through.
    if (input->IsAutoReleaseRunInputAfterExecute()) input->ReleaseRunInput();
}

void CharacterMove::Dash() { Movement().AddMovingRequest(input->dashRequest); }

// The duration comes from the same latched request that was just queued, so the two belong to one
// jump.
float CharacterMove::Jump() {
    Movement().AddMovingRequest(input->jumpRequest);
    return JumpDuration();
}

float CharacterMove::JumpDuration() const { return input->jumpRequest->jumpData.jumpDurationReachMaxHeight; }

void CharacterMove::ChangePosition(const Vector3& position) {
    Movement().AddMovingRequest(Make<UpdatePositionRequest>(AccessLevel::HighAccess, position));
}

void CharacterMove::DisplaceBy(const Vector3& displacement) {
    Movement().AddMovingRequest(Make<DisplaceByRequest>(AccessLevel::HighAccess, displacement));
}

void CharacterMove::ForceStop() { Movement().ForceStopMove(); }
void CharacterMove::Resume() { Movement().ResumeLastMove(); }
bool CharacterMove::IsInTheAir() const { return !entity->GetComponent<CharacterMediatorComponent>()->IsGrounded(); }
// The change stays in the component's run data until ReturnToOriginalRunSpeed undoes it.
void CharacterMove::ChangeJumpXSpeed() { Movement().runData.runSpeed = originalRunSpeedInTheAir; }

void CharacterMove::ReturnToOriginalRunSpeed() {
    auto& movement = Movement();  // at its first use this learns the original speed
    // This is kept apart from the line above because an assignment evaluates its right side first.
    // In a single expression, the first use would store the initial 0 instead of the speed just
    // learned.
    movement.runData.runSpeed = originalRunSpeed;
}

// ---- The character

CharacterJump::CharacterJump(const Ref<Entity>& entity, int maxJumpCharge, int groupId, int subId, int level)
    : entity(entity),
      maxJumpCharge(maxJumpCharge),
      jumpCharge(maxJumpCharge),
      groupId(groupId),
      subId(subId),
      level(level) {}

// With two charges, two jumps leave jumpCharge at 0 and JumpOrder at 2; afterwards they are 2 and
// 0 again.
void CharacterJump::RecoverCharge() {
    jumpCharge = maxJumpCharge;
    remainingJumpAttack1Charge = maxJumpAttack1Charge;
}

Vector3 CharacterJump::Position() const { return entity->GetComponent<CharacterMediatorComponent>()->Position(); }

Direction CharacterJump::FacingDirection() const {
    return entity->GetComponent<CharacterMediatorComponent>()->GetDirection();
}

std::string CharacterJump::Group() const { return entity->Group(); }
int CharacterJump::GetAttackPower() const {
    return ToWhole(entity->GetComponent<AttackComponent>()->CurAttackDamage());
}

// Facing and movement direction are held in two components, and each is flipped from its own
// value. Had they differed before, they still differ afterwards.
void CharacterJump::FaceOppositeDirection() {
    entity->GetComponent<CharacterMediatorComponent>()->UpdateDirection(Opposite(FacingDirection()));
    auto movement = entity->GetComponent<MovementComponent>();
    movement->direction = Opposite(movement->direction);
}

// This asks only the character behind the skill component. The charges are a separate question,
// answered by HasEnoughJumpCharge.
bool CharacterJump::IsJumpAvailable() const { return entity->GetComponent<SkillComponent>()->character->IsJumpable(); }

// ---- Unlocked moves

static Ref<config::HeroConfig> Heroes() { return config::GetConfig<config::HeroConfig>(); }

// An id that the table doesn't hold counts as locked. With an unlock level of 5, a character of
// level 5 has the skill and one of level 4 doesn't.
bool CharacterJump::IsUnlocked(const std::string& skillId) const {
    auto* row = Heroes()->signatureSkillStats.Find(skillId);
    return row && (*row)->unlockLevel <= level;
}

// A hero with fewer skills than asked for simply lacks the later ones, so callers needn't check
// the length.
bool CharacterJump::IsUnlocked(const std::vector<std::string>& skillIds, std::size_t index) const {
    return index < skillIds.size() && IsUnlocked(skillIds[index]);
}

// The first attack isn't asked about here, so attack 2 is at index 0, attack 3 at 1 and attack 4
// at 2.
bool CharacterJump::IsComboAttack2Available() const { return IsUnlocked(Heroes()->ListCombos(groupId, subId), 0); }
bool CharacterJump::IsComboAttack3Available() const { return IsUnlocked(Heroes()->ListCombos(groupId, subId), 1); }
bool CharacterJump::IsComboAttack4Available() const { return IsUnlocked(Heroes()->ListCombos(groupId, subId), 2); }
bool CharacterJump::IsDashAttackAvailable() const { return IsUnlocked(Heroes()->DashAtk(groupId, subId)); }
bool CharacterJump::IsDashAvailable() const { return IsUnlocked(Heroes()->Dash(groupId, subId)); }

// Besides being unlocked, this attack needs its own charge, of which there is one until
// RecoverCharge. The second jump attack has no such limit.
bool CharacterJump::IsJumpAttack1Available() const {
    return remainingJumpAttack1Charge > 0 && IsUnlocked(Heroes()->ListJumpAttacks(groupId, subId), 0);
}

bool CharacterJump::IsJumpAttack2Available() const { return IsUnlocked(Heroes()->ListJumpAttacks(groupId, subId), 1); }

}
