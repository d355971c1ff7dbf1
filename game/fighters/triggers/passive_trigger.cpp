/*
 * Runs the common life of a passive: it is set up once, stepped while armed, and taken down by
 * Disarm. SetUp finds the caster's entity, its components and the config, then lets the derived
 * class subscribe in OnArmed. In each step Watch looks for the condition and CountDown ends the
 * active time. Bonuses are added to the current stats and remembered as a value per stack and a
 * number of stacks, so that TakeBack can remove exactly what was given.
 */
#include "game/fighters/triggers/passive_trigger.h"
#include "engine/core/guard.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/skills/core/casting.h"
#include "game/battle/skills/core/skill_utils.h"
#include "game/battle/skills/modifiers/status_icons.h"
#include "game/battle/world/entity_world.h"

namespace battle {

Ref<SpecialModifierVisualInfo> EventTriggerUtilities::GetModifierVisualInfo(const Ref<Entity>& entity,
                                                                            ModifierVisualType visualType) {
    auto icons = entity->GetComponent<ModifierCacheComponent>();
    return icons ? Cast<SpecialModifierVisualInfo>(icons->GetSpecialModifier(visualType)) : nullptr;
}

PassiveTrigger::PassiveTrigger(Ref<Skill> skill, const Dependencies& dependencies, authored::TriggerType triggerType,
                               authored::ModifierType modifierType)
    : skill(std::move(skill)), dependencies(dependencies), triggerType(triggerType), modifierType(modifierType) {}

// ---- Its life

void PassiveTrigger::OnEventFrameAdd(const Ref<EventFrame>& ef) {
    // The latest buff frame wins, unless the derived class asked to keep the first.
    if (ef->Type() == EventType::Buff && !(keepsFirstBuffFrame && buffEventFrame)) buffEventFrame = ef;
}

void PassiveTrigger::SetUp() {
    // The flag is raised before the work, so a second call returns at once, even if no config was
    // found.
    if (std::exchange(isSetUp, true)) return;
    caster = skill->Caster();
    entity = dependencies.entityWorld->GetEntity(caster->Id());
    attackComponent = entity->GetComponent<AttackComponent>();
    healthComponent = entity->GetComponent<HealthComponent>();
    vfxManager = ModifierVfxManager(entity);
    auto entries = dependencies.skillData.skillConfig->FindAllModifierConfigOf(triggerType, modifierType);
    // Of several matching entries the last one counts.
    if (!entries.empty()) config = entries.back()->GetPassiveSkillConfig();
    // Comes last, since OnArmed may use the entity, the components and the config.
    if (IsArmed()) OnArmed();
}

void PassiveTrigger::OnUpdate(float dt) {
    SetUp();
    if (IsArmed()) Step(dt);
}

void PassiveTrigger::Step(float dt) {
    // Watch goes before the countdown, so an active time begun in it already loses this step: 3
    // seconds at a step of 0.02 stand at 2.98 afterwards.
    Watch(dt);
    CountDown(dt);
    vfxManager.Update(dt);
}

void PassiveTrigger::CountDown(float dt) {
    // The test keeps OnExpire to the one step in which the time runs out; with no active time
    // nothing expires.
    if (duration > 0) {
        duration -= dt;
        if (duration <= 0) OnExpire();
    }
    // Told after OnExpire, so the icon shows a time that was renewed there.
    if (modifierVisualInfo) modifierVisualInfo->UpdateRemainingTime(duration);
}

void PassiveTrigger::Disarm() {
    // A trigger disarmed before its first step must not arm itself later.
    isSetUp = true;
    if (!IsArmed()) return;
    OnDisarm();
    TakeBack();
    if (modifierVisualInfo) modifierVisualInfo->UpdateRemainingTime(0);
    if (damageSystem) damageSystem->UnListenOnEntityTakeHpChange({this, &PassiveTrigger::OnEntityTakeHpChange});
    // Cleared last, because OnDisarm and the steps after it may still need it.
    config = nullptr;
}

void PassiveTrigger::ShowTimeOn(ModifierVisualType icon) {
    modifierVisualInfo = EventTriggerUtilities::GetModifierVisualInfo(entity, icon);
}

void PassiveTrigger::ListenToDamage() {
    damageSystem = dependencies.entityWorld->systemManager->GetSystem<DamageCalculationSystem>();
    // The system reports the health changes of all entities; OnEntityTakeHpChange picks out those
    // of the bearer.
    damageSystem->ListenOnEntityTakeHpChange({this, &PassiveTrigger::OnEntityTakeHpChange});
}

// Entities are used again, so the caster's is known by its health.
void PassiveTrigger::OnEntityTakeHpChange(const Ref<DamageInfo>& hit) {
    if (IsArmed() && hit->target && hit->target->GetComponent<HealthComponent>() == healthComponent) OnDamaged(*hit);
}

// ---- Conditions

float PassiveTrigger::HealthRatio() const { return healthComponent->CurHealth() / healthComponent->MaxHealth(); }

bool PassiveTrigger::Roll() const { return BattleUtils::RandomHit(config->successRate); }

// On the battle's clock: that of the pictures would let a replay go its own way.
bool PassiveTrigger::IsCoolingDown() const { return BattleUtils::time < cooledDownAt; }

// Stores the end, not a remainder, so no step is needed to run it down. At time 12 with a cooldown
// of 5 the trigger is ready again at 17.
void PassiveTrigger::StartCooldown() { cooledDownAt = BattleUtils::time + config->cooldown; }

void PassiveTrigger::Spend() {
    // Switches off the casting requirement of this skill; a skill without an id has none to switch
    // off.
    if (const auto id = caster->SkillId(skill)) caster->GetSkillCastingRequirement(*id)->SetEnable(false);
}

// ---- What it does

void PassiveTrigger::Grant(float attack, float def, float skillDamage) {
    // One value is kept for all stacks, so grants that follow each other without a TakeBack must
    // be equal.
    ++stack;
    attackBonus = attack;
    defBonus = def;
    skillDamageBonus = skillDamage;
    AddToStats(1);
}

void PassiveTrigger::GrantShares(float ofAttack, float ofDef) {
    Grant(attackComponent->originalAttackDamage * ofAttack, healthComponent->originalDef * ofDef);
}

void PassiveTrigger::GrantStack(float ofAttack, float ofDef, EffectPathIndex effect) {
    // The time is renewed before the limit is tested, so a full set of stacks is still prolonged
    // by each new event.
    StayActiveFor(config->duration);
    if (stack >= config->stack) return;
    GrantShares(ofAttack, ofDef);
    // The effect appears with the first stack only; further ones add stats in silence.
    if (stack == 1) vfxManager.AddVfx(effect);
}

void PassiveTrigger::TakeBackBonus() {
    // Three stacks of 10 attack take off 30. With no stacks the factor is 0 and nothing changes,
    // so a repeated call does no harm.
    AddToStats(float(-stack));
    stack = 0;
}

void PassiveTrigger::TakeBack() {
    TakeBackBonus();
    vfxManager.End();
}

void PassiveTrigger::AddToStats(float stacks) {
    const float attack = attackBonus * stacks, def = defBonus * stacks, skillDamage = skillDamageBonus * stacks;
    // Works on the current value by difference, so changes made by others in the meantime stay. A
    // bonus of 0 skips the setter.
    if (attack != 0) attackComponent->SetCurAttackDamage(attackComponent->CurAttackDamage() + attack);
    if (def != 0) healthComponent->SetCurDef(healthComponent->CurDef() + def);
    if (skillDamage != 0) attackComponent->SetCurSkillDamage(attackComponent->CurSkillDamage() + skillDamage);
}

Ref<EventFrame> PassiveTrigger::NewBuffFrame() const {
    // A clone, so that the derived class can fill in duration and strength for this one use.
    Ref<EventFrame> frame = EventFrame::CloneFromOtherBuff(buffEventFrame);
    frame->SetFrame(0);
    return frame;
}

Ref<DamageInfo> PassiveTrigger::NewHitOn(const Ref<Character>& target, DamageType type, float damage) const {
    return Make<DamageInfo>(DamageSource::Skill, type, entity, dependencies.entityWorld->GetEntity(target->Id()),
                            damage);
}

void PassiveTrigger::PlaySound(const std::string& path) const {
    if (!path.empty())
        Guard(LogLevel::Error, [&] { dependencies.environment->PlaySfx(EventFrame::OfSfx(0, {path, 1})); });
}

}
