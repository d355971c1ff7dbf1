/*
 * Carries out the moves of skills: dashes, jumps, paced flights, drags and halts. A dash or jump
 * is handed to the character and runs on in his own movement, while the paced moves and the drag
 * shift a position themselves step by step. Time is summed from dt in Update, though a flight
 * upward ends by height. Where an action borrows something, such as the collider's shape, a tilt
 * or a hold on movement, it keeps what it needs to give that back.
 */
#include "game/battle/skills/actions/moves.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "engine/scene/physics.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/environment.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/world/entity_world.h"

namespace battle::actions {

namespace {

// Seconds before CornerJump first looks for the landing, however short the jump.
constexpr float cornerJumpDelay = 0.2f;
constexpr int stepsOfButtonPress = 3;
constexpr float dragTilt = 21;

template <class Part>
Ref<Part> PartOf(const Ref<Character>& character, const Ref<EntityWorld>& world) {
    return world->GetEntity(character->Id())->GetComponent<Part>();
}

void HeadBackward(Character& character) {
    if (character.FacesLeft()) character.SetMovingDirectionToRight();
    else character.SetMovingDirectionToLeft();
}

void HeadForward(Character& character) {
    if (character.FacesLeft()) character.SetMovingDirectionToLeft();
    else character.SetMovingDirectionToRight();
}

}

// ---- Dash

static float BodyWidth(const Character& character) {
    auto box = character.SceneObject()->Get<BoxCollider>();
    return box ? box->Size().x : 0;
}

// Shortens a step so that the two bodies end 0.3 apart. With a distance of 3, a foe 2.5 ahead and
// both bodies 1 wide it gives 2.5 - 1 - 0.3 = 1.2. If the foe stands too close the result is
// negative, at worst -0.3, which Dash takes as a step back.
float StepUpToFoe(Environment& environment, const Ref<Character>& caster, float distance) {
    using enum FindingFilter;
    constexpr float widestBody = 4, height = 1.5f, gap = 0.3f, farthestBack = 0.3f;
    // Reaches further than the dash, because a foe whose centre lies beyond it may still have his
    // near side in the way.
    const Vector2 within{2 * (distance + widestBody), 2 * height};
    for (auto& foe : environment.FindCharactersWithIn(caster, caster->Position(), within,
                                                      {ExcludeAllies, ExcludeDead, ExcludeMe})) {
        float ahead = (foe->Position().x - caster->Position().x) * caster->FacingDirection();
        if (ahead > 0) distance = std::min(distance, ahead - (BodyWidth(*foe) + BodyWidth(*caster)) / 2 - gap);
    }
    return std::max(distance, -farthestBack);
}

Dash::Dash(const Ref<EventFrame>& ef, Ref<Character> dasher, float distance, bool ignoreMinSpeedOnAir)
    : caster(std::move(dasher)), duration(ef->move->endFrame - ef->Frame()), ignoreMinSpeedOnAir(ignoreMinSpeedOnAir) {
    const Move& move = *ef->move;
    bool backward = move.moveTowardTarget ? caster->FacesLeft() : move.moveBackward;
    if (distance < 0) {  // he still heads forward, and so will his next dash
        HeadForward(*caster);
        // The sign goes into the flag: -0.3 becomes a dash of 0.3 the other way.
        backward = !backward;
    }
    caster->Dash({.dashDistance = std::abs(distance),
                  .dashDuration = duration,
                  .blendTime = move.blendTime,
                  .backward = backward,
                  .curve = move.useCurve ? std::optional(move.curve) : std::nullopt,
                  .maxSpeed = move.maxSpeed},
                 {.isInvokedFromEventFrame = true,
                  .isFromUserInput = move.isFromUserInput,
                  .ignoreMinSpeedOnAir = ignoreMinSpeedOnAir});

    casterBoxCollider = caster->SceneObject()->Get<BoxCollider>();
    if (!casterBoxCollider) return;
    // The mediator's measures are used because the box itself may still have the shape of another
    // dash.
    auto mediator = PartOf<CharacterMediatorComponent>(caster, ef->entityWorld);
    originalCenter = mediator->colliderOriginalCenter;
    originalSize = mediator->colliderOriginalSize;
    if (move.adjustCollider) ShapeBox(move.moveColliderCenter, move.moveColliderSize);
}

void Dash::Update(float dt) {
    if (IsFinish()) return;
    elapsed += dt;
    if (IsFinish()) RestoreBox();
}

void Dash::Interrupt() {
    caster->StopDash();
    RestoreBox();
}

void Dash::ShapeBox(Vector2 center, Vector2 size) {
    casterBoxCollider->SetCenter({center.x, center.y, originalCenter.z});
    casterBoxCollider->SetSize({size.x, size.y, originalSize.z});
}

void Dash::RestoreBox() {
    if (casterBoxCollider) ShapeBox(originalCenter, originalSize);
}

// ---- Jump

void Jump::Update(float dt) {
    if (IsFinish()) return;
    elapsed = float(ToWhole((elapsed + dt) * 1000)) / 1000;
    if (jumpCount > 0 && elapsed < timeOfNextJump) return;
    if (jump->disableOnGround && character->IsOnGround()) {
        isThisJumpDisabled = true;
        return;
    }
    ++jumpCount;
    character->Jump({.jumpHeight = jump->height,
                     .jumpDurationReachMaxHeight = jump->durationReachMaxHeight,
                     .jumpDistance = jump->distance,
                     .jumpDurationLandGround = jump->durationLandGround},
                    {.isFromSignatureSkill = jump->isFromSignatureSkill,
                     .floatingDuration = jump->floatingDuration,
                     .jumpBackward = jump->jumpBackward});
    // The next jump is due when this arc ends: 0.35 up and 0.28 down make 0.63 seconds.
    timeOfNextJump = elapsed + jump->durationReachMaxHeight + jump->durationLandGround;
}

void Jump::Interrupt() { character->InterruptJump(); }

// ---- MoveTowardDirection

MoveTowardDirection::MoveTowardDirection(Ref<Character> mover, Payload<battle::MoveTowardDirection> record,
                                         Vector3 direction, Vector3 targetPosition)
    : character(std::move(mover)), move(std::move(record)), direction(direction) {
    // Without distance bands the pace is not derived from the target. This test also keeps BandOf
    // from an empty list.
    if (!move->distance.empty()) ChoosePace(Vector2(targetPosition - character->Position()).Length());
}

// Picks the first positive threshold not below the distance. With 2 and 5, a distance of 3 gives
// band 1, and 9, beyond both, gives the last band, also 1. If the last threshold is not positive,
// such a distance falls to band 0.
std::size_t MoveTowardDirection::BandOf(float distance) const {
    const std::vector<float>& thresholds = move->distance;
    for (std::size_t band = 0; band < thresholds.size(); ++band)
        if (thresholds[band] > 0 && thresholds[band] >= distance) return band;
    return thresholds.back() > 0 ? thresholds.size() - 1 : 0;
}

void MoveTowardDirection::ChoosePace(float distance) {
    std::size_t band = BandOf(distance);
    // Both lists need an entry for the chosen band, since at() throws past the end.
    chosenSpeed = move->speed.at(band);
    chosenDuration = move->duration.at(band);
    if (!move->moveUntilReachTarget) return;
    if (!move->moveUntilReachBySpeed) {
        // Time is fixed and speed follows: 6 units in 0.5 seconds make 12. Without a duration he
        // stays put.
        chosenSpeed = chosenDuration > 0 ? distance / chosenDuration : 0;
        return;
    }
    // Speed is fixed and time follows, with the way rounded up to the next threshold. At
    // thresholds 2 and 5, distance 3, speed 10 and duration 1, the way is min(3, 10) = 3, becomes
    // 5, and takes 0.5 seconds. With no threshold above it, the way is not rounded.
    float travel = std::min(distance, chosenDuration * chosenSpeed);
    auto bandEnd =
        std::ranges::find_if(move->distance, [&](float threshold) { return threshold > 0 && threshold > travel; });
    if (bandEnd != move->distance.end()) travel = *bandEnd;
    chosenDuration = chosenSpeed != 0 ? travel / chosenSpeed : 0;
}

void MoveTowardDirection::Update(float dt) {
    if (IsFinish()) return PlayEndAnimation();
    elapsed += dt;
    character->DisplaceBy(direction * chosenSpeed * dt);
}

void MoveTowardDirection::PlayEndAnimation() {
    // While the animation to skip is playing nothing is marked, so the end animation can still
    // come in a later step.
    if (isAnimPlayed || character->CurrentAnimationName() == move->skipAnimationName) return;
    // Marked before playing, so a failure is not tried again in each step.
    isAnimPlayed = true;
    if (move->animationName.empty()) return;
    Guard(LogLevel::Warning, [&] { character->PlayAnimation(move->animationName); });
}

// ---- MoveUsingSpeed

MoveUsingSpeed::MoveUsingSpeed(Ref<Character> character, float acceleration, float startSpeed, float maxSpeed,
                               float distance, float moveDelay, bool changeFacingDirection, std::string animationName)
    : character(std::move(character)),
      acceleration(acceleration),
      previousSpeed(startSpeed),
      maxSpeed(maxSpeed),
      distance(distance),
      moveDelay(moveDelay),
      mustTurnRound(changeFacingDirection),
      animationName(std::move(animationName)) {}

void MoveUsingSpeed::Update(float dt) {
    if (IsFinish()) return;
    elapsed += dt;
    if (std::exchange(mustTurnRound, false)) TurnRound();
    if (elapsed < moveDelay) return;
    // Speed rises before it is used: from 2 with acceleration 10 a step of 0.1 runs at 3 and
    // covers 0.3, if the maximum allows.
    float speed = std::min(maxSpeed, previousSpeed + acceleration * dt);
    previousSpeed = speed;
    character->DisplaceBy({speed * dt * character->FacingDirection(), 0, 0});
    traveledDistance += speed * dt;
}

void MoveUsingSpeed::TurnRound() {
    if (character->FacesLeft()) character->SetFacingDirectionToRight();
    else character->SetFacingDirectionToLeft();
    character->PlayAnimation(animationName);
}

// ---- FlyUpward

FlyUpward::FlyUpward(Ref<Character> flier, float duration, float originalY)
    : character(std::move(flier)), duration(duration), originalY(originalY) {
    // Set once from the gap: 3 units in 0.5 seconds make 6. Without a duration Update covers the
    // whole gap in one step.
    if (duration > 0) speed = (originalY - character->Position().y) / duration;
}

void FlyUpward::Update(float dt) {
    if (IsFinish()) return;
    elapsed += dt;
    if (elapsed < delayFly) return;
    character->DisplaceBy({0, duration > 0 ? speed * dt : originalY - character->Position().y, 0});
}

// Height ends the flight, not time, so someone who starts at or above the target does not move.
bool FlyUpward::IsFinish() const { return character->Position().y >= originalY; }

// ---- CornerJump

CornerJump::CornerJump(Ref<EventFrame> ef, Ref<Character> jumper, Ref<Environment> environment)
    : eventFrame(std::move(ef)),
      character(std::move(jumper)),
      environment(std::move(environment)),
      characterInput(PartOf<CharacterInputComponent>(character, eventFrame->entityWorld)->characterInput),
      skillComponent(PartOf<SkillComponent>(character, eventFrame->entityWorld)) {}

// Runs through its stages over many steps: leap, wait until the jump is over and he stands, cast
// the next skill, then hold the button for a few steps and release it.
void CornerJump::Update(float dt) {
    elapsed += dt;
    if (!std::exchange(jumped, true)) return Leap();
    if (elapsed < cornerJumpDelay) return;
    if (skillCast) ReleaseButton();
    else if (elapsed >= jumpDuration && character->IsOnGround()) CastNextSkill();
}

void CornerJump::Leap() {
    const std::vector<CornerJumpElement>& bands = eventFrame->cornerJump->jumpByDistance;
    if (bands.empty()) return;
    HeadBackward(*character);
    // He leaps backward, so the edge is the one behind his back.
    float edge = character->FacesLeft() ? environment->MostRightOfMap() : environment->MostLeftOfMap();
    float distance = std::abs(character->Position().x - edge);
    // Relies on bands in rising order of threshold; a distance beyond them all uses the last.
    auto found =
        std::ranges::find_if(bands, [&](const CornerJumpElement& band) { return band.distanceThreshold >= distance; });
    const CornerJumpElement& band = found != bands.end() ? *found : bands.back();
    jumpDuration = band.durationReachMaxHeight + band.durationLandGround;
    // Fits the animation to the time before the frame plus the jump: 1.2 seconds of it over 0.2 +
    // 0.6 play at 1.5 times the speed. CastNextSkill sets it back to 1.
    character->SetAnimationSpeed(character->AnimationDuration("Skill4") / (eventFrame->Frame() + jumpDuration));
    character->Jump({.jumpHeight = band.height,
                     .jumpDurationReachMaxHeight = band.durationReachMaxHeight,
                     .jumpDistance = distance,
                     .jumpDurationLandGround = band.durationLandGround});
}

void CornerJump::CastNextSkill() {
    int order = SkillOrder();
    character->SetAnimationSpeed(1);
    characterInput->CastSkill(order, skillComponent->equippedSkills->GetActive(order).skillId);
    skillCast = true;
}

void CornerJump::ReleaseButton() {
    if (++frameCount >= stepsOfButtonPress) characterInput->ReleaseCastSkill(SkillOrder());
    HeadForward(*character);
}

int CornerJump::SkillOrder() const { return ToNumber<int>(eventFrame->cornerJump->skillNumber); }

// ---- Drag

namespace {

Ref<Character> FirstEnemyWithin(float radius, const Ref<Character>& caster, Environment& environment) {
    Characters enemies =
        environment.FindNearbyCharacters(caster, {}, radius, {FindingFilter::ExcludeAllies, FindingFilter::ExcludeMe});
    return enemies.empty() ? nullptr : enemies.front();
}

}

Drag::Drag(const Ref<Character>& caster, const Ref<Environment>& environment, float duration, float radius,
           Vector2 offset, const Ref<EntityWorld>& entityWorld)
    : Drag(caster, duration, offset, FirstEnemyWithin(radius, caster, *environment), entityWorld) {}

Drag::Drag(Ref<Character> dragger, float duration, Vector2 offset, Ref<Character> dragged,
           const Ref<EntityWorld>& entityWorld)
    : caster(std::move(dragger)), duration(duration), offset(offset), target(std::move(dragged)) {
    if (!target) return;
    targetMovementComponent = PartOf<MovementComponent>(target, entityWorld);
    go = target->SceneObject();
    targetMovementComponent->ForceStopMove();
    isHeld = true;
    // Remembered, because either may have turned round by the time the tilt is undone.
    isTilted = caster->FacingDirection() == target->FacingDirection();
    if (isTilted) Tilt(-dragTilt);
}

void Drag::Update(float dt) {
    if (IsFinish()) return LetGo();
    elapsed += dt;
    Vector3 point = caster->Position() + caster->Mirrored(offset);
    target->SetPosition({point.x, point.y, target->Position().z});
}

// More than a question: when the target turns Holy, it also breaks off the caster's Hp and
// InstantHp modifiers.
bool Drag::IsFinish() {
    if (!target || elapsed >= duration) return true;
    if (!target->HasModifier(ModifierType::Holy)) return false;
    caster->InterruptOngoingModifiersOfType(ModifierType::Hp);
    caster->InterruptOngoingModifiersOfType(ModifierType::InstantHp);
    return true;
}

void Drag::LetGo() {
    // The flag lets only the first call through, so movement is resumed and the tilt taken back
    // just once.
    if (!std::exchange(isHeld, false)) return;
    if (targetMovementComponent) targetMovementComponent->ResumeLastMove();
    if (isTilted && go) Tilt(dragTilt);
}

void Drag::Tilt(float degrees) { go->SetLocalEulerAngles(go->LocalEulerAngles() + Vector3(0, 0, degrees)); }

// ---- ForceStopMove

ForceStopMove::ForceStopMove(float durationInSeconds, const Ref<EntityWorld>& entityWorld, Ref<Character> stopped)
    : durationInSeconds(durationInSeconds),
      caster(std::move(stopped)),
      movementComponent(PartOf<MovementComponent>(caster, entityWorld)) {}

void ForceStopMove::Update(float dt) {
    if (elapsed == 0) {
        // Without a duration the present dash and request are dropped as well, not just held.
        if (durationInSeconds <= 0) {
            caster->StopDash();
            movementComponent->DeleteMovingRequest();
        }
        movementComponent->ForceStopMove();
        isHeld = true;
    }
    if (IsFinish()) return;
    elapsed += dt;
    if (IsFinish()) LetGo();
}

void ForceStopMove::Interrupt() { movementComponent->ResumeLastMove(); }

void ForceStopMove::LetGo() {
    // Update and the end of the skill may both come here; the flag lets only the first resume
    // movement.
    if (std::exchange(isHeld, false)) movementComponent->ResumeLastMove();
}

}
