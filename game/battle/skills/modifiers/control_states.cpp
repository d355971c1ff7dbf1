#include "game/battle/skills/modifiers/control_states.h"
#include "engine/render/particles.h"
#include "engine/render/trail.h"
#include "game/battle/animation/character_animation.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/gravity_controls.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/movement/requests.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/projectile.h"
#include "game/battle/skills/core/skill_utils.h"
#include "game/battle/skills/data/animation_name.h"
#include "game/battle/skills/modifiers/damage_over_time.h"
#include "game/battle/skills/modifiers/protections.h"
#include "game/battle/templates/template_args.h"
#include "game/battle/terms/effect_path_index.h"
#include "game/config/stat_builders.h"

namespace battle {

using Fx = EffectPathIndex;

namespace {

constexpr float airBlendTime = 0.1f;

float XOf(const Ref<Entity>& fighter) { return fighter->GetComponent<CharacterMediatorComponent>()->Position().x; }

bool FacesLeft(const Ref<Entity>& fighter) {
    return fighter->GetComponent<CharacterMediatorComponent>()->GetDirection() == Direction::Left;
}

void Head(const Ref<Character>& character, bool left) {
    if (left) character->SetMovingDirectionToLeft();
    else character->SetMovingDirectionToRight();
}

void HeadWhereHeFaces(const Ref<Character>& character) { Head(character, character->FacesLeft()); }

// After a skill or a flinch a fighter stands in a queued copy of "Idle", which has a name of its own.
bool PlaysOrIsStill(const Ref<Character>& character, std::string_view animation) {
    const std::string current = character->CurrentAnimationName();
    return current.empty() || AnimationMethods::SourceName(current) == animation;
}

void GiveRespite(const Ref<Character>& character, const auto& info) {
    if (info.respite > 0)
        character->AddModifier(Make<HardCcImmuneModifier>(HardCcImmuneBuff{{info.duration + info.respite}}));
}

[[noreturn]] void RaiseNoDuration(const Modifier& modifier) {
    Raise(ErrorKind::NotImplemented, modifier.Name() + " has no duration");
}

}

void ControlState::Seize(const Ref<Character>& character) {
    if (!mediator->IsGrounded()) movement->velocity = {};
    character->InterruptChannelingSkill();
}

void ControlState::Slide(const Ref<Character>& character, const DefaultDashInfo& dash, float blendTime) {
    character->Dash({.dashDistance = dash.distance, .dashDuration = dash.duration, .blendTime = blendTime});
}

Ref<DashRequest> ControlState::SlideThroughAir(const DefaultDashInfo& dash) {
    movement->velocity = {};
    auto request = Make<DashRequest>(AccessLevel::HighAccess, DashData{dash.distance, dash.duration, airBlendTime});
    movement->AddMovingRequest(request);
    return request;
}

// ---- Stun

StunModifier::StunModifier(const Info& info, const Ref<Entity>& target)
    : ControlState({ModifierType::Stun, info.duration}, target), info(info) {}

void StunModifier::OnAttach(const Ref<Character>& character) {
    Seize(character);
    character->PlayAnimation(AnimationName::BE_HIT);
    animTransitionDuration = info.animTransitionTime;
    targetCharacter = character;
    if (info.playVfx) ShowLoop(Fx::StunLoop, BodyPlace::Head);
}

void StunModifier::Update(float dt) {
    if (IsFinish()) return;
    TimedModifier::Update(dt);
    if (animTransitionDuration <= 0) return;
    animTransitionDuration -= dt;
    if (animTransitionDuration <= 0) targetCharacter->PlayAnimation(AnimationName::STUN);
}

// ---- Shackle

ShackleModifier::ShackleModifier(const Info& info, const Ref<Entity>& target)
    : ControlState({ModifierType::Shackle, info.duration}, target), info(info) {}

void ShackleModifier::OnAttach(const Ref<Character>& character) {
    Seize(character);
    character->PlayAnimation(AnimationName::SHACKLE);
    GiveRespite(character, info);
    if (!info.playVfx) return;
    ShowLoop(info.vfxPath.empty() ? HeldEffect::PathOf(Fx::ShackleLoop) : info.vfxPath, BodyPlace::Position);
}

// ---- Freeze

FreezeModifier::FreezeModifier(const Info& info, const Ref<Entity>& target)
    : ControlState({ModifierType::Freeze, info.duration}, target), info(info) {}

void FreezeModifier::OnReplaceOtherModifiers(const Ref<Character>&, const std::vector<Ref<Modifier>>& others) {
    if (auto old = FindReplaced<FreezeModifier>(others)) brokenOff = old->brokenOff;
}

void FreezeModifier::OnAttach(const Ref<Character>& character) {
    if (character->IsChanneling()) brokenOff = character->CurrentAnimationName();
    Seize(character);
    character->PauseAnimation();
    const Ref<GameObject>& model = mediator->GetGameObject();
    if (info.playLockVfx && mediator->IsGrounded()) lock.Play(model, Fx::Freeze, PositionOf(BodyPlace::Feet));
    if (info.playMaterialVfx) look.PutOn(model, Look::Frozen);
    GiveRespite(character, info);
}

void FreezeModifier::OnDetach(const Ref<Character>& character) {
    End(character);
    if (!brokenOff.empty() && character->CurrentAnimationName() == brokenOff)
        character->PlayAnimation(AnimationName::BE_HIT);
}

void FreezeModifier::End(const Ref<Character>& character) {
    character->UnpauseAnimation();
    lock.Stop();
    look.TakeOff();
}

// ---- Knockback

KnockbackModifier::KnockbackModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target,
                                     const ProjectileContact& contact)
    : ControlState({ModifierType::Knockback, info.dashInfo.duration}, target),
      info(info),
      contact(contact),
      caster(caster),
      belongsOnGround(templateArgs->heroData->GetHeroBasicStats()->clampPositionToGround) {}

float KnockbackModifier::Duration() const { RaiseNoDuration(*this); }

bool KnockbackModifier::GoesLeft() const {
    if (info.alwaysKnockbackAccordingToCasterFacingDirection) return FacesLeft(caster);
    float x = mediator->Position().x;
    if (info.shouldKnockbackTowardProjectile) return contact.position.x <= x;
    return (info.shouldUseCasterPositionForKnockbackDirection ? XOf(caster) : contact.position.x) >= x;
}

void KnockbackModifier::OnAttach(const Ref<Character>& character) {
    Head(character, GoesLeft());
    if (mediator->IsGrounded()) Slide(character, info.dashInfo, -1);
    else SlideThroughAir(info.dashInfo)->SetForceClearVelocityXWhenFinish();
    if (info.shouldInterruptTargetSkill) character->InterruptChannelingSkill();
    if (info.shouldInterruptTargetSkill || PlaysOrIsStill(character, AnimationName::IDLE))
        character->PlayAnimation(AnimationName::BE_HIT);
    RaiseDust();
}

void KnockbackModifier::Update(float dt) {
    if (IsFinish()) return;
    TimedModifier::Update(dt);
    RaiseDust();
}

void KnockbackModifier::RaiseDust() {
    if (!mediator->IsGrounded()) return;
    if (dust.IsPlaying()) return dust.MoveTo(mediator->Position());
    dust.Play(mediator->GetGameObject(), Fx::KnockbackModifierLoop, PositionOf(BodyPlace::Feet),
              [duration = info.dashInfo.duration](const Ref<GameObject>& effect) {
                  auto particles = effect->GetBelow<ParticleSystem>();
                  if (!particles) return;
                  particles->Stop();
                  particles->duration = duration;
                  particles->Play();
              });
}

bool KnockbackModifier::IsModifierFinish() const {
    if (belongsOnGround && !mediator->IsGrounded()) return false;
    return TimedModifier::IsModifierFinish();
}

void KnockbackModifier::OnDetach(const Ref<Character>& character) {
    End(character);
    HeadWhereHeFaces(character);
    movement->velocity = {};
    if (PlaysOrIsStill(character, AnimationName::BE_HIT)) character->PlayAnimation(AnimationName::IDLE);
}

void KnockbackModifier::End(const Ref<Character>&) { dust.Stop(); }

// ---- Knockdown

namespace {

// The throw and its two bounces, by what their reach and their times are divided.
struct Shrinking {
    float reach, time;
};
constexpr std::array<Shrinking, 3> throws{{{1, 1}, {8, 2}, {16, 6}}};

}

KnockdownModifier::KnockdownModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target,
                                     const ProjectileContact& contact)
    : ControlState({ModifierType::Knockdown, info.duration}, target), info(info), contact(contact), caster(caster) {}

float KnockdownModifier::Duration() const { RaiseNoDuration(*this); }

bool KnockdownModifier::GoesLeft() const {
    if (info.shouldUseCasterFacingDirectionForKnockdownDirection) return FacesLeft(caster);
    if (info.shouldUserProjectileVelocityForKnockdownDirection) return contact.velocity.x < 0;
    float from = info.shouldUseCasterPositionForKnockdownDirection ? XOf(caster) : contact.position.x;
    return from >= mediator->Position().x;
}

void KnockdownModifier::OnAttach(const Ref<Character>& character) {
    targetCharacter = character;
    Head(character, GoesLeft());
    character->InterruptChannelingSkill();
    character->PlayAnimation(AnimationName::KNOCKDOWN);
    Throw();
    HeldEffect().Play(mediator->GetGameObject(), Fx::KnockdownModifierBegin, mediator->Position());  // it stays there
}

void KnockdownModifier::Update(float dt) {
    if (IsFinish()) return;
    TimedModifier::Update(dt);
    if (info.shouldPerformBouncing && count < int(throws.size()) && targetCharacter->IsOnGround()) Throw();
}

void KnockdownModifier::Throw() {
    auto [reach, time] = throws[std::size_t(count++)];
    targetCharacter->Jump({.jumpHeight = info.height / reach,
                           .jumpDurationReachMaxHeight = info.durationReachMaxHeight / time,
                           .jumpDistance = info.distance / reach,
                           .jumpDurationLandGround = info.durationLandGround / time},
                          {.floatingDuration = info.floatingDuration});
}

void KnockdownModifier::OnDetach(const Ref<Character>& character) { HeadWhereHeFaces(character); }

// ---- Bubble

BubbleModifier::BubbleModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target,
                               const ProjectileContact& contact)
    : ControlState({ModifierType::Bubble, info.duration}, target), info(info), contact(contact), caster(caster) {}

void BubbleModifier::OnAttach(const Ref<Character>& character) {
    const std::string& path = info.fxPath.empty() ? HeldEffect::PathOf(Fx::LastHopeFx) : info.fxPath;
    poison = Make<PoisonModifier>(
        PoisonBuff{{info.duration}, 0, info.damageInterval, info.damageScale, info.playVfx, path, info.damageType},
        caster, target);
    poison->OnAttach(character);
    Seize(character);
    character->PlayAnimation(AnimationName::SHACKLE);
    if (std::optional<bool> left = GoesLeft()) Head(character, *left);
    Drift(character);
}

std::optional<bool> BubbleModifier::GoesLeft() const {
    switch (info.directionMode) {
        case BubbleDirectionMode::UseCasterPosition: return XOf(caster) <= mediator->Position().x;
        case BubbleDirectionMode::UseProjectilePostion: return contact.position.x <= mediator->Position().x;
        case BubbleDirectionMode::UseCasterDirection: return !FacesLeft(caster);
        case BubbleDirectionMode::UseProjectileVelocity: return contact.velocity.x > 0;
        default: return {};
    }
}

void BubbleModifier::Drift(const Ref<Character>& character) {
    float speed = -info.floatSpeed.x;
    DefaultDashInfo drift{info.duration * speed, info.duration};
    if (mediator->IsGrounded()) return Slide(character, drift, 0);
    Ref<DashRequest> request = SlideThroughAir(drift);
    request->minSpeedOnAir = speed;
    request->SetGravityControl(Make<BubbleGravityControl>(info.floatSpeed.y));
}

void BubbleModifier::Update(float dt) {
    TimedModifier::Update(dt);
    if (!IsFinish()) poison->Update(dt);
}

void BubbleModifier::OnDetach(const Ref<Character>& character) {
    End(character);
    HeadWhereHeFaces(character);
    movement->velocity = {};
}

void BubbleModifier::End(const Ref<Character>& character) { poison->OnDetach(character); }

// ---- Blood bond

BloodBondModifier::BloodBondModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target)
    : ControlState({ModifierType::BloodBond, info.duration, false, info.isLifeCycleDependOnParentSkill}, target),
      info(info),
      caster(caster) {}

void BloodBondModifier::OnReplaceOtherModifiers(const Ref<Character>&, const std::vector<Ref<Modifier>>& others) {
    auto old = FindReplaced<BloodBondModifier>(others);
    if (!old) return;
    coreFx = std::exchange(old->coreFx, {});
    linkFXs = std::exchange(old->linkFXs, {});
    casterProjectiles = old->casterProjectiles;
    stackCount += old->stackCount;
    elapsedSinceLastDamage += old->elapsedSinceLastDamage;
}

void BloodBondModifier::OnAttach(const Ref<Character>& character) {
    Seize(character);
    character->PlayAnimation(AnimationName::SHACKLE);
    if (info.casterProjectile) casterProjectiles.push_back(info.casterProjectile);
    targetCharacter = character;
    hookPos = character->Position();
    const Ref<GameObject>& model = mediator->GetGameObject();
    coreFx.Play(model, Fx::BloodBondCoreFx, hookPos);
    linkFXs.emplace_back().Play(model, Fx::BloodBondLinkFx, hookPos,
                                [points = LinePoints()](const Ref<GameObject>& effect) {
                                    if (auto line = effect->GetBelow<Polyline>()) line->points = points;
                                });
}

std::vector<Vector3> BloodBondModifier::LinePoints() const {
    std::vector<Vector3> points = info.path;
    if (points.empty()) points.push_back(caster->GetComponent<CachingComponent>()->GetBodyPosition());
    Ref<GameObject> joint;
    if (!info.jointNames.empty()) joint = FindJoint(mediator->GetGameObject(), Split(info.jointNames, ","));
    points.push_back(joint ? joint->Position() : PositionOf(BodyPlace::Body));
    return points;
}

void BloodBondModifier::Update(float dt) {
    TimedModifier::Update(dt);
    if (IsFinish()) return;
    targetCharacter->SetPosition(hookPos);
    elapsedSinceLastDamage += dt;
    if (elapsedSinceLastDamage < info.interval) return;
    elapsedSinceLastDamage = 0;
    Hurt(caster, info.damageType, health->CurHealth() * info.damageScale * float(stackCount), false);
}

bool BloodBondModifier::IsCastByProjectile(const Ref<Projectile>& projectile) const {
    return std::find(casterProjectiles.begin(), casterProjectiles.end(), projectile) != casterProjectiles.end();
}

// Another bond takes the effects over; whether one comes is known only when the successor has been attached.
void BloodBondModifier::OnBeReplaced(const Ref<Character>& character) {
    character->ListenOnAttachModifier({this, &BloodBondModifier::OnSuccessorAttached});
}

void BloodBondModifier::OnSuccessorAttached() {
    targetCharacter->UnListenOnAttachModifier({this, &BloodBondModifier::OnSuccessorAttached});
    End(targetCharacter);
}

void BloodBondModifier::End(const Ref<Character>&) {
    coreFx.Stop();
    for (HeldEffect& line : linkFXs) line.Stop();
}

}
