/*
 * Gives melee skills their special behavior by hooking into the cast, update, interrupt and finish
 * calls of DefaultMeleeSkill. OnCast runs the base cast first and then picks up the caster,
 * pending frames or components that the skill works with. What lasts beyond the cast, such as an
 * effect on the caster or an attack bonus, is kept in a member so that Interrupt can take it back.
 * Health, attack and movement are changed through components of the caster's entity.
 */
#include "game/fighters/generic/melee_variants.h"
#include "engine/core/guard.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/core/skill_utils.h"
#include "game/battle/skills/fighter/character_move.h"

namespace battle {

// ---- Aura

DefaultAuraSkill::DefaultAuraSkill(const Dependencies& dependencies)
    : DefaultMeleeSkill(dependencies),
      info(skillConfig->Extras<SkillInfo>()),
      activeTime(info.activeFrame / skillConfig->TimeScale()),
      deactiveTime(activeTime + info.duration) {}

// While isInitBuffDone is false, Buff frames are stored as templates for the pulses and never
// reach the timeline themselves.
void DefaultAuraSkill::AddEventFrame(const Ref<EventFrame>& eventFrame) {
    if (!isInitBuffDone && eventFrame->Type() == EventType::Buff) buffEventFrames.push_back(eventFrame);
    else DefaultSkill::AddEventFrame(eventFrame);
}

void DefaultAuraSkill::OnUpdate(float dt) {
    DefaultMeleeSkill::OnUpdate(dt);
    // Counts down even before activeTime, so the first pulse comes with the first update inside
    // the window.
    interval -= dt;
    // With activeFrame 1, a time scale of 2 and duration 3 the window runs from 0.5 to 3.5: the
    // scale shortens the wait, not the duration.
    if (interval > 0 || Elapsed() < activeTime || Elapsed() > deactiveTime) return;
    // Overshoot is dropped: an interval of 0.5 with updates of 0.2 pulses every 0.6.
    interval = info.auraInterval;
    // Loops over a copy, so an override of ActivateBuff may change buffEventFrames.
    for (const Ref<EventFrame>& frame : std::vector(buffEventFrames)) ActivateBuff(frame);
}

void DefaultAuraSkill::ActivateBuff(const Ref<EventFrame>& buffEventFrame) {
    // A clone, because the stored frame is needed again for the next pulse.
    Ref<EventFrame> pulse = EventFrame::CloneFromOtherBuff(buffEventFrame);
    pulse->SetFrame(0);
    // Calls the base version by name, since this class's override would store the clone instead of
    // scheduling it.
    DefaultSkill::AddEventFrame(pulse);
}

// ---- Passive

void DefaultPassiveSkill::OnCast(const Ref<Character>& caster) {
    DefaultMeleeSkill::OnCast(caster);
    if (PendingEventFrames().empty()) return;
    const Ref<EventFrame>& first = PendingEventFrames().front();
    if (!first->meleeDamage || !first->meleeDamage->meleeNotificationVfxPrefab) return;
    // IsCastingIgnoreSkills needs just this frame, not the effect. It stays null when the first
    // frame has no notification prefab.
    notifyingFrame = first;
    Guard(LogLevel::Error, [&] {
        damageVfxNotification =
            Make<LentEffect>(environment->ObtainSceneObject(notifyingFrame->meleeDamage->meleeNotificationVfxPrefab));
        damageVfxNotification->PutOn(character->SceneObject());
    });
}

// True while at least one skill of the comma-separated list is ongoing. Both the hits and the
// effect follow this answer, so the effect is hidden exactly when hits are ignored.
bool DefaultPassiveSkill::IsCastingIgnoreSkills() const {
    return notifyingFrame &&
           std::ranges::any_of(Split(notifyingFrame->meleeDamage->meleeIgnoreWhileSkillIdsAreUsing, ","),
                               [&](const std::string& id) { return character->IsSkillOngoing(id); });
}

void DefaultPassiveSkill::OnUpdate(float dt) {
    DefaultMeleeSkill::OnUpdate(dt);
    if (!damageVfxNotification || !damageVfxNotification->IsShowing()) return;
    damageVfxNotification->object->SetPosition(character->Position());
    damageVfxNotification->object->SetActive(!IsCastingIgnoreSkills());
}

void DefaultPassiveSkill::Interrupt() {
    DefaultMeleeSkill::Interrupt();
    if (damageVfxNotification) damageVfxNotification->End();
}

void DefaultPassiveSkill::OnFinish(const Ref<Character>& caster) {
    DefaultMeleeSkill::OnFinish(caster);
    if (damageVfxNotification) damageVfxNotification->End();
}

// ---- Patrol

void DefaultPatrolSkill::OnCast(const Ref<Character>& caster) {
    constexpr float searchRadius = 150;
    DefaultMeleeSkill::OnCast(caster);
    auto target = SkillUtils::FindTarget(environment, caster, searchRadius, AutoFindTargetMode::None);
    // A target at exactly the caster's x turns him left.
    Face(EntityOf(character), target->Position().x > caster->Position().x ? Direction::Right : Direction::Left);
}

void DefaultPatrolSkill::OnProjectileHitObstacles(const Ref<Projectile>& projectile, const Obstacles& hitObstacles) {
    DefaultMeleeSkill::OnProjectileHitObstacles(projectile, hitObstacles);
    auto me = EntityOf(character);
    auto mediator = me->GetComponent<CharacterMediatorComponent>();
    auto movement = me->GetComponent<MovementComponent>();
    mediator->UpdateDirection(Opposite(movement->direction));
    // Read back from the mediator so that both components hold the same direction.
    movement->UpdateDirection(mediator->GetDirection());
}

// ---- Fatal

void FatalSkill::OnCast(const Ref<Character>& caster) {
    DefaultMeleeSkill::OnCast(caster);
    entity = EntityOf(caster);
}

void FatalSkill::OnFinish(const Ref<Character>& caster) {
    DefaultMeleeSkill::OnFinish(caster);
    // Uses the entity kept by OnCast, which therefore has to come first.
    entity->GetComponent<HealthComponent>()->ChangeToDeath(DeathReason::InstantKill);
    Interrupt();
}

// ---- Double jump

DoubleJumpSkill::DoubleJumpSkill(const Dependencies& dependencies)
    : DefaultMeleeSkill(dependencies), hero(dependencies.hero) {}

void DoubleJumpSkill::OnCast(const Ref<Character>& caster) {
    DefaultMeleeSkill::OnCast(caster);
    // The first jump keeps the clip and timing of the base cast.
    if (hero->JumpOrder() <= 0) return;
    caster->PlayAnimation(skillConfig->Extras<DoubleJumpInfo>().animation);
    // Jump frames lose their delay; frames of other types keep theirs.
    for (const Ref<EventFrame>& frame : PendingEventFrames())
        if (frame->Type() == EventType::Jump) frame->SetFrame(0);
}

// ---- Last stand

LastStandSkill::LastStandSkill(const Dependencies& dependencies) : DefaultMeleeSkill(dependencies) {
    auto entries =
        skillConfig->FindAllModifierConfigOf(authored::TriggerType::OnHpDrop, authored::ModifierType::HpDropAttackBuff);
    // The last matching entry wins. Without one, buff stays null and OnUpdate does nothing.
    if (!entries.empty()) buff = entries.back()->hpDropAttackBuffConfig;
}

void LastStandSkill::OnCast(const Ref<Character>& caster) {
    DefaultMeleeSkill::OnCast(caster);
    attackComponent = EntityOf(caster)->GetComponent<AttackComponent>();
    healthComponent = EntityOf(caster)->GetComponent<HealthComponent>();
}

void LastStandSkill::OnUpdate(float) {
    // Without the interrupt check, an update after Interrupt would put the bonus back while health
    // is still low.
    if (!buff || IsInterrupted()) return;
    // Strictly below: with a threshold of 0.25 and 100 maximum health, 24 counts and 25 does not.
    SetBelowLevel(healthComponent->CurHealth() / healthComponent->MaxHealth() < buff->hpThreshold);
}

void LastStandSkill::Interrupt() {
    DefaultMeleeSkill::Interrupt();
    SetBelowLevel(false);
}

void LastStandSkill::SetBelowLevel(bool isBelow) {
    // Acts on a change of state alone, so the bonus is not stacked at every update, and Interrupt
    // without an active bonus changes nothing.
    if (std::exchange(justDropBelowLevel, isBelow) == isBelow) return;
    // Remembered so that the same amount is taken off later. Original damage 100 and scalePower
    // 0.2 give 20: a current 130 becomes 150, then 130 again, and changes made by others in
    // between survive.
    if (isBelow) attackBonus = attackComponent->originalAttackDamage * buff->scalePower;
    attackComponent->SetCurAttackDamage(attackComponent->CurAttackDamage() + (isBelow ? attackBonus : -attackBonus));
}

static const SkillClasses<DefaultAuraSkill, DefaultPassiveSkill, DefaultPatrolSkill, DoubleJumpSkill, LastStandSkill>
    classes;

}
