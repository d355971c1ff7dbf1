/*
 * Carries out what skills ask of a fighter by calling the components of his entity. Larger moves
 * become requests with an access level that are handed to the movement component, while
 * directions, the end of a dash and the interruption of a jump are passed on directly. Clips are
 * chosen by name, and showing or hiding is left to the renderer. A change of state is stored,
 * copied to movement and then told to the listeners.
 */
#include "game/battle/skills/fighter/skill_character.h"
#include "game/battle/animation/animation.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/movement/requests.h"
#include "game/battle/skills/data/animation_name.h"

namespace battle {

namespace {

// The clips that the animation treats in a way of their own.
constexpr std::pair<std::string_view, void (Animation::*)()> namedPlays[] = {
    {AnimationName::IDLE, &Animation::PlayIdle},
    {AnimationName::BE_HIT, &Animation::PlayBeHit},
    {AnimationName::DASH, &Animation::PlayDash},
    {AnimationName::JUMP_2, &Animation::PlayJump2},
    {AnimationName::JUMP_FALL, &Animation::PlayJumpFall},
    {AnimationName::FALL_LOOP, &Animation::PlayFallLoop},
    {AnimationName::FALL_IDLE, &Animation::PlayFallIdle},
    {AnimationName::DASH_ATTACK1, &Animation::PlayDashAttack1},
    {AnimationName::JUMP_ATTACK1, &Animation::PlayJumpAttack1},
    {AnimationName::JUMP_ATTACK2, &Animation::PlayJumpAttack2},
    {AnimationName::ATTACK1, &Animation::PlayComboAttack1},
    {AnimationName::ATTACK2, &Animation::PlayComboAttack2},
    {AnimationName::ATTACK3, &Animation::PlayComboAttack3},
    {AnimationName::ATTACK4, &Animation::PlayComboAttack4},
    {AnimationName::SKILL_1, &Animation::PlaySkill1},
    {AnimationName::SKILL_2, &Animation::PlaySkill2},
    {AnimationName::SKILL_3, &Animation::PlaySkill3},
    {AnimationName::SKILL_4, &Animation::PlaySkill4},
    {AnimationName::SKILL_5, &Animation::PlaySkill5},
    {AnimationName::SKILL_6, &Animation::PlaySkill6},
    {AnimationName::SKILL_7, &Animation::PlaySkill7},
    {AnimationName::TIER_1_SKILL_1, &Animation::PlayTier1Skill1},
    {AnimationName::TIER_1_SKILL_3, &Animation::PlayTier1Skill3},
    {AnimationName::KNOCKDOWN, &Animation::PlayKnockdown},
    {AnimationName::STUN, &Animation::PlayStun},
    {AnimationName::SHACKLE, &Animation::PlayShackle},
};

// Being noreturn lets a method with a return type, such as IsInTheAir, consist of this call alone.
[[noreturn]] void NotImplemented() { Raise(ErrorKind::NotImplemented, "The method or operation is not implemented."); }

}

DefaultSkillCharacter::DefaultSkillCharacter(Ref<battle::SkillFactory> skillFactory, Body body)
    : Character(std::move(skillFactory)), body(std::move(body)) {}

Ref<GameObject> DefaultSkillCharacter::SceneObject() const { return body.characterMediatorComponent->GetGameObject(); }

void DefaultSkillCharacter::ChangeToState(CharacterState newState) {
    // Both the state and the copy for movement are set before the listeners run, so a listener
    // that asks for State() or starts a move already meets the new state.
    state = newState;
    // Movement lies below skills and can't ask for his state: this is its copy.
    if (body.movementComponent) body.movementComponent->isHeld = CharacterStateMethods::IsInputBlocked(newState);
    stateListeners(newState);
}

void DefaultSkillCharacter::LeaveSkillState() { NotImplemented(); }

// ---- Where it is

Vector3 DefaultSkillCharacter::Position() const { return body.characterMediatorComponent->Position(); }
Vector3 DefaultSkillCharacter::TorsoPosition() const { return body.cachingComponent->GetBodyPosition(); }
bool DefaultSkillCharacter::IsOnGround() const { return body.characterMediatorComponent->IsGrounded(); }
bool DefaultSkillCharacter::IsInTheAir() const { NotImplemented(); }

float DefaultSkillCharacter::FacingDirection() const {
    // The sign can be multiplied with a distance along the x axis; whatever isn't Left counts as
    // right.
    return body.characterMediatorComponent->GetDirection() == Direction::Left ? -1 : 1;
}

// ---- How it moves

void DefaultSkillCharacter::Dash(const DashData& dash, const DashOrigin& origin) {
    // A dash from an event frame asks with UserAccess, one started in another way with HighAccess.
    const auto access = origin.isInvokedFromEventFrame ? AccessLevel::UserAccess : AccessLevel::HighAccess;
    auto request = Make<DashRequest>(access, dash, origin.isFromUserInput, origin.isFromUserInput);
    if (origin.isInvokedFromEventFrame) {
        request->SetForceClearVelocityXWhenFinish();
        // Zero lifts the lower limit on speed in the air. The flag counts only for dashes from
        // event frames; for others it has no effect.
        if (origin.ignoreMinSpeedOnAir) request->minSpeedOnAir = 0;
    }
    // The request is complete before it is handed over, because the movement component may read it
    // from here on.
    body.movementComponent->AddMovingRequest(request);
}

void DefaultSkillCharacter::StopDash() { body.movementComponent->isDash = false; }

void DefaultSkillCharacter::Jump(const JumpData& jump, const JumpManner& manner) {
    auto access = AccessLevel::HighAccess;
    // A copy, since the distance may be set to zero below while the caller's data must stay as it
    // is.
    JumpData data = jump;
    if (manner.isFromSignatureSkill) {  // the player's choice between upward, forward and out of a dash holds
        // A signature skill needs a jump request in the character input, because its fields are
        // read without a test for null.
        auto asked = body.characterInput->jumpRequest;
        // A jump out of a dash is passed on as the player made it: the skill's own jump data,
        // floating duration and backward flag are dropped.
        if (asked->jumpFromDash) return body.movementComponent->AddMovingRequest(asked);
        access = asked->accessLevel;
        // Only a distance of zero is taken over. If the skill jumps 3 far and the player asked for
        // 0, the jump goes straight up with the skill's other values; if he asked for 2, the
        // skill's 3 stays.
        if (asked->jumpData.jumpDistance == 0) data.jumpDistance = 0;
    }
    body.movementComponent->AddMovingRequest(
        Make<JumpRequest>(access, data, false, manner.floatingDuration, manner.jumpBackward));
}

void DefaultSkillCharacter::InterruptJump() { body.movementComponent->InterruptJump(); }

void DefaultSkillCharacter::DisplaceBy(Vector3 displacement) {
    // Only asks for the move, so Position() may still give the old place right after this call.
    // The same holds for SetPosition.
    body.movementComponent->AddMovingRequest(Make<DisplaceByRequest>(AccessLevel::HighAccess, displacement));
}

void DefaultSkillCharacter::SetPosition(Vector3 position) {
    body.movementComponent->AddMovingRequest(Make<UpdatePositionRequest>(AccessLevel::HighAccess, position));
}

// Sets the direction of movement, which is kept apart from facing: FacingDirection() reads the
// mediator's direction, and that is what the SetFacing methods update.
void DefaultSkillCharacter::SetMovingDirectionToLeft() { body.movementComponent->direction = Direction::Left; }
void DefaultSkillCharacter::SetMovingDirectionToRight() { body.movementComponent->direction = Direction::Right; }

void DefaultSkillCharacter::SetFacingDirectionToLeft() {
    body.characterMediatorComponent->UpdateDirection(Direction::Left);
}

void DefaultSkillCharacter::SetFacingDirectionToRight() {
    body.characterMediatorComponent->UpdateDirection(Direction::Right);
}

// ---- How it looks

void DefaultSkillCharacter::PlayAnimation(const std::string& name) {
    Animation& animation = *body.animation;
    // Handled before the table because PlayJump takes an argument and so doesn't fit the table's
    // pointer type.
    if (name == AnimationName::JUMP) return animation.PlayJump(0);
    for (auto& [clip, play] : namedPlays)
        if (clip == name) return (animation.*play)();
    // A name without an entry in the table is played as it is, so a new clip needs an entry only
    // if Animation has a method of its own for it.
    animation.PlayWildcardAnimation(name);
}

bool DefaultSkillCharacter::IsCanPlayAnimationRunInTheAir() const {
    return body.movementComponent->IsCanPlayAnimationRuneInTheAir();
}

std::string DefaultSkillCharacter::CurrentAnimationName() const { return body.animation->CurrentAnimationName(); }

std::vector<std::string> DefaultSkillCharacter::CurrentAnimationNames() const {
    return body.animation->CurrentAnimationNames();
}

float DefaultSkillCharacter::AnimationDuration(const std::string& name) const { return body.animation->Duration(name); }
void DefaultSkillCharacter::QueueAnimation(const std::string& name) { body.animation->QueueAnimation(name); }
void DefaultSkillCharacter::FreezeAnimation(int frame) { body.animation->Freeze(frame); }
void DefaultSkillCharacter::PauseAnimation() { body.animation->PauseAnimation(); }
void DefaultSkillCharacter::UnpauseAnimation() { body.animation->UnpauseAnimation(); }
void DefaultSkillCharacter::JumpToFrame(int frame) { body.animation->JumpToFrame(frame); }
// Sets the same time scale that GetAnimationSpeed reads back; the Adjust methods go through other
// calls of Animation.
void DefaultSkillCharacter::SetAnimationSpeed(float speed) { body.animation->SetTimeScale(speed); }
float DefaultSkillCharacter::GetAnimationSpeed() const { return body.animation->GetTimeScale(); }
void DefaultSkillCharacter::AdjustAllAnimationSpeed(float speed) { body.animation->AdjustAllAnimationSpeed(speed); }

void DefaultSkillCharacter::SkipFramesOfCurrentPlayingAnimation(int frames) {
    body.animation->SkipFramesOfCurrentPlayingAnimation(frames);
}

void DefaultSkillCharacter::AddAnimationSpeed(const std::string& animationName, float bonus) {
    body.animation->AdjustAnimationSpeed(animationName, bonus);
}

void DefaultSkillCharacter::AdjustCurrentAnimationSpeed(float speed) {
    body.animation->AdjustCurrentAnimationSpeed(speed);
}

void DefaultSkillCharacter::TurnVisibility(bool on) {
    // What happens to particles depends on the renderer: turning on starts them with
    // CharacterRenderer but clears them with MonsterRenderer. Turning off clears them with both.
    if (on) body.renderer->TurnOn();
    else body.renderer->TurnOff();
}

void DefaultSkillCharacter::TurnParticles(bool on) {
    // Leaves the surfaces alone, so a monster that was just made visible can get its particles
    // back through this call.
    if (on) body.renderer->TurnOnParticles();
    else body.renderer->TurnOffParticles();
}

}
