/*
 * Runs the shared life of a timed modifier: it counts time, changes the target's stats and run
 * speed, plays effects, and sends hits and heals to the health component. The constructor looks up
 * the target's components once, and the other operations work through them. Each stat change goes
 * through Change and is noted as a loan, which End pays back with the opposite sign. Effects are
 * moved or updated from Update and stopped in End.
 */
#include "game/battle/skills/modifiers/timed_modifier.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/core/buffs.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/default_skill.h"
#include "game/battle/skills/data/animation_name.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/templates/template_args.h"
#include "game/config/stat_block.h"

namespace battle {

// Without a target the component Refs stay empty. Such a modifier can still count time and end,
// but must not read or lend stats, show effects, hurt or heal.
TimedModifier::TimedModifier(Terms terms, const Ref<Entity>& target) : terms(terms), target(target) {
    if (!target) return;
    health = target->GetComponent<HealthComponent>();
    attack = target->GetComponent<AttackComponent>();
    movement = target->GetComponent<MovementComponent>();
    mediator = target->GetComponent<CharacterMediatorComponent>();
    caching = target->GetComponent<CachingComponent>();
    if (auto built = target->GetComponent<CacheTemplateArgsComponent>()) templateArgs = built->args;
}

// What acts at once has no duration to follow.
float TimedModifier::Duration() const { return record && terms.duration > 0 ? record->duration : terms.duration; }

// The record's duration is read at each check: if it goes from 5 to 8 while the modifier runs, the
// end moves to 8. Duration() is called by its qualified name, so a subclass that overrides it
// changes TimeRemaining() but not this test. A duration of 0 is finished at the first check,
// unless bound to a skill.
bool TimedModifier::IsModifierFinish() const { return !terms.isBoundToSkill && elapsed >= TimedModifier::Duration(); }

// Time is added first, so the finish test below already counts this step and the timed effects get
// no update once the modifier is over.
void TimedModifier::Update(float dt) {
    elapsed += dt;
    if (loop.IsPlaying()) loop.MoveTo(PositionOf(loopPlace));
    if (vfxManager && !IsFinish()) vfxManager->Update(dt);
}

// Stat loans are undone by adding the negative amount, not by restoring an old value. With attack
// at 100, a loan of 20 and 30 added by someone else, 150 goes back to 130.
void TimedModifier::End(const Ref<Character>& character) {
    loop.Stop();
    if (vfxManager) vfxManager->End();
    // The exchange empties the slot as it reads it, and the loans are cleared below, so a second
    // End gives nothing back twice.
    if (auto speed = std::exchange(speedLoan, std::nullopt)) {
        character->AddAnimationSpeed(AnimationName::RUN, -speed->share);
        movement->RemoveRunSpeedModifier(speed->id);
    }
    for (const Loan& loan : loans) Change(loan.stat, -loan.amount);
    loans.clear();
}

// ---- Stats

float TimedModifier::Read(Stat stat) const {
    // Yields current values, which for a capped stat means the capped one. The two weights come
    // from the template arguments, so they need a target with a CacheTemplateArgsComponent.
    switch (stat) {
        case Stat::AttackDamage: return attack->CurAttackDamage();
        case Stat::SkillDamage: return attack->CurSkillDamage();
        case Stat::CritChance: return attack->CurCritChance();
        case Stat::CritDamage: return attack->CurCritDamageMul();
        case Stat::SkillCritChance: return attack->CurSkillCritChance();
        case Stat::Def: return health->CurDef();
        case Stat::MagicResist: return health->CurMagicResist();
        case Stat::MaxHealth: return health->MaxHealth();
        case Stat::DamageReduction: return health->CurDamageReduction();
        case Stat::MagicDamageBarrier: return health->CurMagicDamageBarrier();
        case Stat::DodgeChance: return health->DodgeChance();
        case Stat::KnockbackWeight: return float(templateArgs->abilities->KnockbackWeight);
        case Stat::KnockdownWeight: return float(templateArgs->abilities->KnockdownWeight);
    }
    return 0;
}

// A capped stat is changed beneath its cap, or the way back would end below where it began.
void TimedModifier::Change(Stat stat, float amount) {
    switch (stat) {
        case Stat::AttackDamage: return attack->SetCurAttackDamage(Read(stat) + amount);
        case Stat::SkillDamage: return attack->SetCurSkillDamage(Read(stat) + amount);
        // Say the cap is 1 and the uncapped chance 0.9. Lending 0.3 makes 1.2, and taking it back
        // gives 0.9 again; working from the capped 1 would end at 0.7.
        case Stat::CritChance: return attack->SetCurCritChance(attack->UncappedCritChance() + amount);
        case Stat::CritDamage: return attack->SetCurCritDamageMul(Read(stat) + amount);
        case Stat::SkillCritChance: return attack->SetCurSkillCritChance(attack->UncappedSkillCritChance() + amount);
        case Stat::Def: return health->SetCurDef(Read(stat) + amount);
        case Stat::MagicResist: return health->SetCurMagicResist(health->UncappedMagicResist() + amount);
        case Stat::MaxHealth: return health->SetMaxHealth(Read(stat) + amount);
        case Stat::DamageReduction: return health->AddDamageReduction(amount);
        case Stat::MagicDamageBarrier: return health->SetCurMagicDamageBarrier(Read(stat) + amount);
        case Stat::DodgeChance: return health->SetDodgeChance(Read(stat) + amount);
        case Stat::KnockbackWeight: templateArgs->abilities->KnockbackWeight += amount; return;
        case Stat::KnockdownWeight: templateArgs->abilities->KnockdownWeight += amount; return;
    }
}

// A negative amount is a valid loan and lowers the stat until End. Shares taken through LendShare
// build on the current value: two of 0.1 on 100 lend 10 and then 11, and End returns both.
void TimedModifier::Lend(Stat stat, float amount) {
    Change(stat, amount);
    loans.push_back({stat, amount});
}

// Reads the stat again after the change to learn what was really gained. If Def is 10, the share
// 0.5 and the setter stops at 12, the loan is noted as 2, not 5.
void TimedModifier::LendShareAsFarAsItGoes(Stat stat, float share) {
    float before = Read(stat);
    Change(stat, before * share);
    loans.push_back({stat, Read(stat) - before});
}

// The share is of the original run speed, so earlier speed changes don't compound with it. Call it
// at most once before End, because there is one slot for the id that End needs to remove the speed
// modifier.
void TimedModifier::LendRunSpeed(const Ref<Character>& character, float share) {
    speedLoan = {movement->AddRunSpeedModifier(movement->OriginalRunSpeed() * share).id, share};
    character->AddAnimationSpeed(AnimationName::RUN, share);
}

// ---- Effects

Vector3 TimedModifier::PositionOf(BodyPlace place) const {
    switch (place) {
        case BodyPlace::Head: return caching->GetHeadPivot()->Position();
        case BodyPlace::Spine: return caching->GetSpinePosition();
        case BodyPlace::Body: return caching->GetBodyPosition();
        case BodyPlace::Feet: return caching->GetFootPivotPosition();
        case BodyPlace::Position: break;
    }
    return mediator->Position();
}

void TimedModifier::ShowLoop(const std::string& path, BodyPlace place) {
    // Kept so that Update can move the loop to the same place on the body at each step.
    loopPlace = place;
    if (!path.empty()) loop.Play(mediator->GetGameObject(), path, PositionOf(place));
}

void TimedModifier::ShowLoop(EffectPathIndex index, BodyPlace place) { ShowLoop(HeldEffect::PathOf(index), place); }

void TimedModifier::ShowTimed(std::initializer_list<EffectPathIndex> indices) {
    // Made at the first call and reused, because emplacing again would destroy the manager that
    // holds the earlier effects.
    if (!vfxManager) vfxManager.emplace(target);
    for (EffectPathIndex index : indices) vfxManager->AddVfx(index);
}

void TimedModifier::ShowOnce(const std::string& path, const Vector3& position) const {
    // The namespace must be written out: inside the class, the plain name finds this method and
    // hides the free function.
    battle::ShowOnce(path, mediator->GetGameObject(), position);
}

// ---- Hits and heals

void TimedModifier::Hurt(const Ref<Entity>& caster, DamageType type, float damage, bool playBeHitVfx) const {
    const Ref<Character>& victim = target->GetComponent<SkillComponent>()->character;
    // An immune victim gets no hit at all, so no DamageInfo is made for it.
    if (DefaultSkill::IsCharacterDamageImmune(victim)) return;
    auto hit = Make<DamageInfo>(DamageSource::Skill, type, caster, target, damage);
    hit->playBeHitVfx = playBeHitVfx;
    hit->targetImmuneTypes = DefaultSkill::ShowImmuneTypes(victim);
    health->ReceiveDamage(hit);
}

void TimedModifier::Heal(float amount, bool enableHud) const {
    // A heal takes the same road as a hit but skips the immunity test in Hurt, so an immune
    // fighter can still be healed.
    health->ReceiveDamage(DamageInfo::Heal(target, amount)->SetEnableHUD(enableHud));
}

}
