#include "game/battle/damage/health_component.h"
#include "game/battle/damage/damage_info.h"
#include "game/config/stat_builders.h"

namespace battle {

using config::StatsCap;

static float Capped(float value, const Ref<StatsCap>& caps, double StatsCap::*cap) {
    return caps ? float(std::min<double>(value, (*caps).*cap)) : value;
}

static float WithShare(float base, float share) { return std::max(0.0f, base * (1 + share)); }

static void SetShare(float& share, float base, float value) {
    if (base != 0) share = (value - base) / base;
}

HealthComponent::HealthComponent(const Ref<config::AbsHeroData>& heroData,
                                 const Ref<config::EntityAbilities>& abilities, Ref<StatsCap> statsCap)
    : HealthComponent(heroData->GetHeroBasicStats()->beatable, abilities, std::move(statsCap)) {}

HealthComponent::HealthComponent(bool beatable, const Ref<config::EntityAbilities>& abilities, Ref<StatsCap> statsCap)
    : StatConfig(abilities),
      originalMaxHealth(float(abilities->FinalHp())),
      originalDef(float(abilities->FinalDef())),
      originalMagicResist(float(abilities->FinalMagicResist())),
      originalDamageReduction(float(abilities->FinalDamageReduction())),
      originalDamageBlockPerAttack(float(abilities->FinalDamageBlockPerAttack())),
      originalMagicDamageBarrier(float(abilities->FinalMagicDamageBarrier())),
      originalDodgeChance(float(abilities->FinalDodgeChance())),
      blockChance(float(abilities->FinalBlockChance())),
      bossDamageReduction(float(abilities->FinalBossDamageReduction())),
      autoRecoveryHp{.point = float(abilities->FinalAutoRecoveryHpPerSecond())},
      sc(std::move(statsCap)),
      beatable(beatable) {
    SetCurHealth(originalMaxHealth);
}

void HealthComponent::SetCurHealth(float value) { health = std::clamp(value, 0.0f, MaxHealth()); }

float HealthComponent::MaxHealth() const { return std::max(1.0f, WithShare(originalMaxHealth, maxHealthDiffProp)); }

void HealthComponent::SetMaxHealth(float value) {
    if (originalMaxHealth > 0) SetShare(maxHealthDiffProp, originalMaxHealth, value);
}

float HealthComponent::MaxHpForDisplay() const { return std::max(MaxHealth(), originalMaxHealth); }

float HealthComponent::CurDef() const { return WithShare(originalDef, defenceDiffProp); }

void HealthComponent::SetCurDef(float value) { SetShare(defenceDiffProp, originalDef, value); }

float HealthComponent::CurMagicResist() const { return Capped(UncappedMagicResist(), sc, &StatsCap::magicResistance); }

float HealthComponent::UncappedMagicResist() const { return WithShare(originalMagicResist, magicResistDiffProp); }

void HealthComponent::SetCurMagicResist(float value) { SetShare(magicResistDiffProp, originalMagicResist, value); }

float HealthComponent::CurDamageReduction() const {
    return Capped(originalDamageReduction + damageReductionDiff, sc, &StatsCap::dmgReduction);
}

void HealthComponent::ReceiveDamage(const Ref<DamageInfo>& hit) {
    if (IsBeatable() || (beatable && hit->IsHealer)) damageList.push_back(hit);
}

AttackComponent::AttackComponent(const Ref<config::EntityAbilities>& abilities, Ref<StatsCap> statsCap)
    : originalCritChance(float(abilities->FinalCritChance())),
      originalAttackDamage(float(abilities->FinalAttack())),
      originalCritDamageMul(float(abilities->FinalCritDamage())),
      originalSkillDamage(float(abilities->FinalSkillDamage())),
      originalHpPerHit(float(abilities->FinalHpPerHit())),
      originalDamageAgainstBoss(float(abilities->FinalDamageAgainstBoss())),
      originalAttackSpeed(float(abilities->FinalAttackSpeed())),
      originalCooldownReduction(float(abilities->FinalCooldownReduction())),
      originalLifeSteal(float(abilities->FinalLifeSteal())),
      originalMissChance(float(abilities->FinalMissChance())),
      originalHpPercentPerKill(float(abilities->FinalHpPercentPerKill())),
      originalBonusAttackSpeed(float(abilities->BonusAttackSpeed)),
      originalSkillCritChance(float(abilities->FinalSkillCritChance())),
      originalSkillCritDmg(float(abilities->FinalSkillCritDamage())),
      originalPvpDamageBonus(float(abilities->FinalBonusPvpDamage())),
      CurPvpDamageBonus(originalPvpDamageBonus),
      sc(std::move(statsCap)) {}

float AttackComponent::CurAttackDamage() const { return WithShare(originalAttackDamage, attackDamageDiffProp); }

void AttackComponent::SetCurAttackDamage(float value) { SetShare(attackDamageDiffProp, originalAttackDamage, value); }

float AttackComponent::CurCritChance() const { return Capped(UncappedCritChance(), sc, &StatsCap::critRate); }

float AttackComponent::CurSkillCritChance() const { return Capped(UncappedSkillCritChance(), sc, &StatsCap::critRate); }

float AttackComponent::CurAttackSpeed() const { return Capped(originalAttackSpeed, sc, &StatsCap::atkSpeed); }

float AttackComponent::CurCooldownReduction() const {
    return Capped(originalCooldownReduction, sc, &StatsCap::cooldownReduction);
}

float AttackComponent::CurLifeSteal() const {
    return Capped(std::max(originalLifeSteal, 0.0f), sc, &StatsCap::lifeSteal);
}

float AttackComponent::CurMissChance() const { return std::max(originalMissChance, 0.0f); }

}
